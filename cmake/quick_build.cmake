# Headers that nearly all sources include are compiled once: those of the system for engine/ and standin/, those of the
# engine too for game/ and tools/, and GoogleTest for the tests.
option(QUICK_BUILD "Compile common headers ahead; OFF finds files that lack an include" ON)
set(COMMON_HEADERS <algorithm> <array> <cmath> <cstdint> <cstring> <functional> <map> <memory> <optional> <span> <string>
    <string_view> <unordered_map> <variant> <vector> <fmt/core.h> <glm/glm.hpp> <glm/gtc/quaternion.hpp>)

# In angle brackets, or the folder of this checkout would stand in the list and no other one find the outcome in the
# compiler's cache.
set(ENGINE_HEADERS <engine/anim/anim.h> <engine/input/input.h> <engine/physics/physics.h> <engine/scene/drawable.h>
    <engine/scene/light.h> <engine/scene/graphics.h> <engine/tree/game.h> <engine/tree/timing.h>)

function(headers_ahead name libraries)
    cmake_path(GET CMAKE_CURRENT_FUNCTION_LIST_DIR PARENT_PATH root)
    file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
    add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/${name}.cpp)
    target_include_directories(${name} PRIVATE ${root})
    target_link_libraries(${name} PRIVATE ${libraries})
    target_precompile_headers(${name} PRIVATE ${ARGN})
    # Always made here: headers compiled in another checkout know their files by other times, and the compiler would then
    # read a file once more that names itself once only.
    set_target_properties(${name} PROPERTIES CXX_COMPILER_LAUNCHER "${root}/cmake/precompile.sh")
endfunction()
if(QUICK_BUILD)
    headers_ahead(common_headers fmt::fmt ${COMMON_HEADERS})
    headers_ahead(game_headers fmt::fmt ${COMMON_HEADERS} ${ENGINE_HEADERS})
    if(NOT SERVER_ONLY)
        headers_ahead(test_headers "fmt::fmt;GTest::gtest" ${COMMON_HEADERS} <gtest/gtest.h>)
        headers_ahead(game_test_headers "fmt::fmt;GTest::gtest" ${COMMON_HEADERS} <gtest/gtest.h> ${ENGINE_HEADERS})
    endif()
endif()

# quick(target headers): its sources get those headers.
function(quick target headers)
    if(QUICK_BUILD)
        target_precompile_headers(${target} REUSE_FROM ${headers})
    endif()
endfunction()
