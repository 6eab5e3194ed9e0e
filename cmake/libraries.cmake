# General libraries, all from the distribution's packages; for Windows, windows/libraries.sh has built them.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
if(NOT WIN32)
    find_package(benchmark REQUIRED)
endif()
find_package(fmt REQUIRED)
include(GoogleTest)

set(needed sdl2 epoxy bullet sndfile physfs freetype2 libzstd libsodium libenet libcurl)
if(NOT WIN32)  # there it is looked for when the game runs
    list(APPEND needed openal)
endif()
foreach(library ${needed})
    pkg_check_modules(${library} REQUIRED IMPORTED_TARGET GLOBAL ${library})
endforeach()
# SDL asks for -D_REENTRANT, which means nothing today and would keep its users from the headers compiled ahead.
set_target_properties(PkgConfig::sdl2 PROPERTIES INTERFACE_COMPILE_OPTIONS "")
find_library(TINYGLTF tinygltf REQUIRED)
find_library(MESHOPTIMIZER meshoptimizer REQUIRED)
find_library(STB stb REQUIRED)
find_library(RECAST Recast REQUIRED)  # Debian's librecast-dev has no pkg-config file
find_library(DETOUR Detour REQUIRED)
