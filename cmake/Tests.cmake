# Tests, the picture taker and the benchmarks; built by the target `everything` or by their own names.

file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/support/*.cpp)
add_library(test_support OBJECT EXCLUDE_FROM_ALL ${sources})
target_include_directories(test_support PUBLIC tests)
target_link_libraries(test_support PUBLIC GTest::gmock server)
target_sources(test_support INTERFACE $<TARGET_OBJECTS:server>)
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
target_compile_options(test_board PRIVATE -Wno-trigraphs)  # its pictures are full of question marks

target_compile_options(test_data PRIVATE -Wno-attributes)  # for Clang, which does not know noipa
target_link_libraries(test_pack PRIVATE packer)
add_dependencies(test_server hollowmere-server)
add_dependencies(test_play hollowmere)

# For whoever works in one folder: `tools/build check test_store` builds tests/store from tests/features/store
# alone. Each program is as large as the game, so these are built only by their names.
foreach(floor services ui features app)
    folders_in(tests/${floor} folders)
    foreach(folder IN LISTS folders)
        file(GLOB_RECURSE sources tests/${floor}/${folder}/*.cpp)
        add_executable(test_${folder} EXCLUDE_FROM_ALL ${sources} tests/main.cpp)
        set_target_properties(test_${folder} PROPERTIES OUTPUT_NAME ${folder}
            RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/tests)
        target_link_libraries(test_${folder} PRIVATE ${GAME} test_support)
        use_precompiled(test_${folder} tests)
        add_dependencies(test_${folder} content)
    endforeach()
endforeach()

# The fuzzer is built only by its name, and takes its examples from a package that ./play or ./check has made.
# What it has found is played again by test_app.
set(fuzzing tests/fuzz/Readers.cpp tests/fuzz/Mutator.cpp)
target_sources(test_app PRIVATE ${fuzzing})
add_executable(fuzz EXCLUDE_FROM_ALL tests/fuzz/main.cpp tests/fuzz/Coverage.cpp ${fuzzing})
set_target_properties(fuzz PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/tests)
target_link_libraries(fuzz PRIVATE ${GAME} test_support)
use_precompiled(fuzz tests)
if(TRACE_READERS)
    foreach(folder data runtime services board effects server)
        target_compile_options(${folder} PRIVATE -fsanitize-coverage=trace-pc)
    endforeach()
endif()

# Level designers wait for this one, so it takes no more of the game than the rules.
file(GLOB sources CONFIGURE_DEPENDS tests/support/levels/*.cpp tests/support/*Levels.cpp)
add_library(level_support OBJECT EXCLUDE_FROM_ALL ${sources} tests/support/Hand.cpp tests/support/TestBoard.cpp)
target_include_directories(level_support PUBLIC tests)
target_link_libraries(level_support PUBLIC GTest::gmock)
use_precompiled(level_support tests)
program(bench_board bench/board SOURCES bench/board.cpp PRECOMPILED hot LINKS data board level_support)
set_target_properties(bench_board PROPERTIES EXCLUDE_FROM_ALL ON)

file(GLOB benches CONFIGURE_DEPENDS bench/*.cpp)
list(FILTER benches EXCLUDE REGEX "/board\\.cpp$")
foreach(source IN LISTS benches)
    cmake_path(GET source STEM name)
    program(bench_${name} bench/${name} SOURCES ${source} PRECOMPILED hot LINKS ${GAME} benchmark::benchmark)
    set_target_properties(bench_${name} PROPERTIES EXCLUDE_FROM_ALL ON)
    add_dependencies(bench_${name} content)
endforeach()

target_link_libraries(bench_contests PRIVATE test_support)
target_link_libraries(bench_frame PRIVATE test_support)
add_dependencies(bench_startup hollowmere-server)
target_link_libraries(bench_home PRIVATE test_support)
target_link_libraries(bench_homecomings PRIVATE test_support)
target_link_libraries(bench_mornings PRIVATE test_support)
target_link_libraries(bench_slips PRIVATE test_support)
target_link_libraries(bench_tracking PRIVATE test_support)
target_link_libraries(bench_server PRIVATE test_support)
add_dependencies(bench_server hollowmere-server)

file(GLOB sources CONFIGURE_DEPENDS bench/journey/*.cpp)
program(bench_journey bench/journey SOURCES ${sources} PRECOMPILED tests LINKS ${GAME} test_support)
set_target_properties(bench_journey PROPERTIES EXCLUDE_FROM_ALL ON)
add_dependencies(bench_journey content)
add_test(NAME Journey.a_first_day COMMAND bench_journey --days 1 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
add_test(NAME Journey.three_days_of_the_calendar COMMAND bench_journey --live --days 3
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
add_test(NAME Journey.events_end_while_he_is_away
    COMMAND bench_journey --live --level 93 --from 7 --days 3 --seed 1 --absences 15
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

file(GLOB sources CONFIGURE_DEPENDS bench/ways/*.cpp)
program(bench_ways bench/ways SOURCES ${sources} PRECOMPILED tests LINKS ${GAME} test_support)
set_target_properties(bench_ways PROPERTIES EXCLUDE_FROM_ALL ON)
add_dependencies(bench_ways content)

file(GLOB sources CONFIGURE_DEPENDS tests/shot/*.cpp)
file(GLOB_RECURSE galleries CONFIGURE_DEPENDS tests/*Gallery.cpp)
list(FILTER galleries EXCLUDE REGEX "tests/support/")
program(shot tests/shot SOURCES ${sources} ${galleries} PRECOMPILED tests LINKS ${GAME} test_support)
set_target_properties(shot PROPERTIES EXCLUDE_FROM_ALL ON)
add_dependencies(shot content)

program(bench_screens bench/screens SOURCES bench/screens/main.cpp ${galleries} PRECOMPILED tests
    LINKS ${GAME} test_support)
set_target_properties(bench_screens PROPERTIES EXCLUDE_FROM_ALL ON)
add_dependencies(bench_screens content)
