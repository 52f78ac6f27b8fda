# Tests, the picture taker and the benchmarks; built by the target `everything` or by their own names.

file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/support/*.cpp)
add_library(test_support OBJECT EXCLUDE_FROM_ALL ${sources})
target_include_directories(test_support PUBLIC tests)
target_link_libraries(test_support PUBLIC GTest::gmock)
use_precompiled(test_support tests)

folders_in(tests folders)
list(REMOVE_ITEM folders support shot fuzz)
foreach(folder IN LISTS folders)
    file(GLOB_RECURSE sources tests/${folder}/*.cpp)
    program(test_${folder} tests/${folder} SOURCES ${sources} tests/main.cpp PRECOMPILED tests
        LINKS ${GAME} test_support)
    set_target_properties(test_${folder} PROPERTIES EXCLUDE_FROM_ALL ON)
    add_dependencies(test_${folder} content)
    gtest_discover_tests(test_${folder} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 NO_PRETTY_VALUES
        WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} PROPERTIES TIMEOUT 600)
endforeach()

file(GLOB benches CONFIGURE_DEPENDS bench/*.cpp)
foreach(source IN LISTS benches)
    cmake_path(GET source STEM name)
    program(bench_${name} bench/${name} SOURCES ${source} PRECOMPILED hot LINKS ${GAME} benchmark::benchmark)
    set_target_properties(bench_${name} PROPERTIES EXCLUDE_FROM_ALL ON)
    add_dependencies(bench_${name} content)
endforeach()

file(GLOB sources CONFIGURE_DEPENDS tests/shot/*.cpp)
program(shot tests/shot SOURCES ${sources} PRECOMPILED tests LINKS ${GAME} test_support)
set_target_properties(shot PROPERTIES EXCLUDE_FROM_ALL ON)
add_dependencies(shot content)
