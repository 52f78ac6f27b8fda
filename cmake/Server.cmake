# The game's server: its core, which the tests link too, and the program that puts it on a socket.
pkg_check_modules(SQLITE REQUIRED sqlite3)
pkg_check_modules(HTTPD REQUIRED libmicrohttpd)

file(GLOB_RECURSE sources CONFIGURE_DEPENDS server/*.cpp)
list(FILTER sources EXCLUDE REGEX "server/program/")
add_library(server OBJECT ${sources})
target_include_directories(server PUBLIC ${PROJECT_SOURCE_DIR})
target_link_libraries(server PUBLIC ${SQLITE_LIBRARIES} ${HTTPD_LIBRARIES})
use_precompiled(server game)

program(hollowmere-server server/hollowmere-server SOURCES server/program/main.cpp
    LINKS server data)
add_dependencies(hollowmere hollowmere-server)
