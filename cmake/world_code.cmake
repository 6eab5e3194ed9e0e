# Code that builds the world. Every machine must get the same bits from it, so the tests build it with several
# compilers, compare the worlds, and look that it takes no function from the C library's maths but the exact ones.
# Folders or single files.
set(WORLD_CODE
    engine/base/alone.cpp
    engine/base/exact.cpp
    engine/base/hash.cpp
    engine/base/log.cpp
    engine/base/math.cpp
    engine/base/noise.cpp
    engine/base/rng.cpp
    engine/base/text.cpp
    game/core/tables/props.cpp
    game/maps
    game/maps/bomb
    game/maps/island
    game/maps/land
    game/maps/places
    game/maps/vale
    game/worldkit/builder
)

# world_sources(result): all source files of the list, from the project's folder on.
function(world_sources result)
    get_filename_component(root "${CMAKE_CURRENT_FUNCTION_LIST_DIR}" DIRECTORY)
    set(found)
    foreach(entry ${WORLD_CODE})
        if(IS_DIRECTORY ${root}/${entry})
            file(GLOB files RELATIVE ${root} CONFIGURE_DEPENDS ${root}/${entry}/*.cpp)
            list(APPEND found ${files})
        else()
            list(APPEND found ${entry})
        endif()
    endforeach()
    set(${result} ${found} PARENT_SCOPE)
endfunction()
