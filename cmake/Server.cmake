# The game's server: its core, which the tests link too, and the program that puts it on a socket.
pkg_check_modules(SQLITE REQUIRED sqlite3)
pkg_check_modules(HTTPLIB REQUIRED cpp-httplib)

file(GLOB_RECURSE sources CONFIGURE_DEPENDS server/*.cpp)
list(FILTER sources EXCLUDE REGEX "server/program/")
add_library(server OBJECT ${sources})
target_include_directories(server PUBLIC ${PROJECT_SOURCE_DIR})
target_link_libraries(server PUBLIC ${SQLITE_LIBRARIES})
use_precompiled(server game)

program(hollowmere-server server/hollowmere-server SOURCES server/program/main.cpp
    LINKS server data ${HTTPLIB_LIBRARIES} ssl crypto)
target_compile_options(hollowmere-server PRIVATE ${HTTPLIB_CFLAGS})
add_dependencies(hollowmere hollowmere-server)
