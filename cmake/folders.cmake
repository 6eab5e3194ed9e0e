# Every folder of sources is one library, and every folder of tests one program: a new file needs no line here.

# source_folder(name folder DEPENDS libraries...): the library `name` from all sources of the folder.
function(source_folder name folder)
    cmake_parse_arguments(ARG "" "" "DEPENDS" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    if(sources)
        add_library(${name} STATIC ${sources})
        target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
        target_link_libraries(${name} PUBLIC ${ARG_DEPENDS})
        quick(${name} common_headers)
    else()
        add_library(${name} INTERFACE)
        target_include_directories(${name} INTERFACE ${PROJECT_SOURCE_DIR})
        target_link_libraries(${name} INTERFACE ${ARG_DEPENDS})
    endif()
endfunction()

# test_folder(name folder DEPENDS libraries...): the test program `name` from all sources of the folder and its subfolders.
function(test_folder name folder)
    cmake_parse_arguments(ARG "" "" "DEPENDS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    if(WIN32)  # several processes that play over ENet and a bad line, and a web server: for Linux only
        list(FILTER sources EXCLUDE REGEX "/(enet|killed_and_back|lobby|room_processes|web|updater)_test.cpp$")
    endif()
    if(NOT sources)
        return()
    endif()
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE ${ARG_DEPENDS} GTest::gtest_main)
    if(folder MATCHES "^game/")
        quick(${name} game_test_headers)
    else()
        quick(${name} test_headers)
    endif()
    # Both limits [s] are for what hangs: a slow machine that does other things too keeps well below them.
    gtest_discover_tests(${name} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} DISCOVERY_MODE PRE_TEST
                         DISCOVERY_TIMEOUT 120 PROPERTIES TIMEOUT 600 LABELS ${name})
endfunction()
