# How everything is compiled.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
if(NOT CMAKE_BUILD_TYPE)
    set(CMAKE_BUILD_TYPE Release)
endif()
find_program(CCACHE ccache)
if(CCACHE)
    # Paths below the project count as relative, so a second checkout finds what the first one compiled.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
                                    CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
                                    ${CMAKE_CURRENT_LIST_DIR}/cached.sh)
endif()

option(WARNINGS_AS_ERRORS "Stop at warnings" ON)
# Every machine builds the same world: no fused operations that the source does not name, no fast-math.
add_compile_options(-Wall -Wextra -ffp-contract=off)
if(WARNINGS_AS_ERRORS)
    add_compile_options(-Werror)
endif()
if(WIN32)  # M_PI; no macros named min and max; Windows 10
    add_compile_definitions(_USE_MATH_DEFINES NOMINMAX _WIN32_WINNT=0x0A00)
    find_library(MATHS maths REQUIRED)  # before the compiler's own, so last of all libraries
    string(PREPEND CMAKE_CXX_STANDARD_LIBRARIES "${MATHS} ")
endif()
if(WIN32 OR SERVER_ONLY)  # so that a crash report leads to the line; players on Windows get the program without it
    add_compile_options(-g1)
endif()
find_program(LLD ld.lld)
if(LLD AND NOT WIN32)  # links in half the time
    add_link_options(-fuse-ld=lld)
endif()
set(CMAKE_CXX_FLAGS_RELEASE "-O2")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g")
# The last one is not among "undefined": each processor makes another whole number of a real that does not fit.
set(SANITIZERS -fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all -fno-omit-frame-pointer)
list(JOIN SANITIZERS " " CMAKE_CXX_FLAGS_SANITIZERS)
set(CMAKE_CXX_FLAGS_SANITIZERS "-O1 -g ${CMAKE_CXX_FLAGS_SANITIZERS}")
set(CMAKE_CXX_FLAGS_THREADS "-O1 -g -fsanitize=thread -fno-omit-frame-pointer")
