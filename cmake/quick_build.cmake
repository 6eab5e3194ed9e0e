# The standard headers, glm and fmt are compiled once for all sources, and GoogleTest once for all tests. Only names of
# the system and no path of this checkout, so that others find the outcome in the compiler's cache.
option(QUICK_BUILD "Compile common headers ahead; OFF finds files that lack an include" ON)
set(COMMON_HEADERS <algorithm> <array> <cmath> <cstdint> <cstring> <functional> <map> <memory> <optional> <span> <string>
    <string_view> <unordered_map> <variant> <vector> <fmt/core.h> <glm/glm.hpp> <glm/gtc/quaternion.hpp>)

function(headers_ahead name library)
    file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
    add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/${name}.cpp)
    target_link_libraries(${name} PRIVATE fmt::fmt ${library})
    target_precompile_headers(${name} PRIVATE ${ARGN})
    set_target_properties(${name} PROPERTIES
        CXX_COMPILER_LAUNCHER "${PROJECT_SOURCE_DIR}/cmake/precompile.sh;${CMAKE_CXX_COMPILER_LAUNCHER}")
endfunction()
if(QUICK_BUILD)
    headers_ahead(common_headers fmt::fmt ${COMMON_HEADERS})
    headers_ahead(test_headers GTest::gtest ${COMMON_HEADERS} <gtest/gtest.h>)
endif()

# A group's files are included, so their own types look to the compiler as if others could use them.
if(QUICK_BUILD AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    add_compile_options(-Wno-subobject-linkage)
endif()

# quick(target headers): its sources get common_headers or test_headers.
function(quick target headers)
    if(QUICK_BUILD)
        target_precompile_headers(${target} REUSE_FROM ${headers})
    endif()
endfunction()

# together(result files...): neighbours of a folder in groups of up to four, each compiled as one: three files together cost
# little more than one alone. Some files begin a group by their name's hash, so that a new file changes only the group that
# it comes into. World code stays alone, since a test looks into its object files.
function(together result)
    if(NOT QUICK_BUILD)
        set(${result} ${ARGN} PARENT_SCOPE)
        return()
    endif()
    world_sources(world)
    set(compiled)
    set(groups)
    set(group)
    foreach(file ${ARGN})
        cmake_path(RELATIVE_PATH file BASE_DIRECTORY ${PROJECT_SOURCE_DIR} OUTPUT_VARIABLE path)
        if(path IN_LIST world)
            list(APPEND compiled ${file})
            continue()
        endif()
        cmake_path(GET path PARENT_PATH folder)
        string(MD5 sum ${path})
        if(NOT group OR NOT folder STREQUAL folder_of_group OR size EQUAL 4 OR sum MATCHES "^[0-3]")
            set(group ${PROJECT_BINARY_DIR}/together/${path})  # named after its first file
            set(folder_of_group ${folder})
            set(size 0)
            set(text_${group} "")
            list(APPEND groups ${group})
        endif()
        string(APPEND text_${group} "#include \"${path}\"\n")
        math(EXPR size "${size} + 1")
    endforeach()
    foreach(group ${groups})
        file(CONFIGURE OUTPUT ${group} CONTENT "${text_${group}}")
    endforeach()
    set(${result} ${compiled} ${groups} PARENT_SCOPE)
endfunction()
