# Flags, the compiler cache and the precompiled headers.

option(SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(QUICK "Optimise little, for the shortest way from an edit to a test" OFF)
option(TRACE_READERS "Let the fuzzer see which ways its inputs take" OFF)

set(COMMON_FLAGS -std=c++20 -g1 -pthread -fno-pie -Wall -Wextra -Werror
    -Wno-missing-field-initializers)
# Clang builds what ships, in half the time; GCC has the sanitizers, so both read the code.
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    list(APPEND COMMON_FLAGS -Wno-missing-designated-field-initializers -Wno-bitwise-instead-of-logical
        -Wno-deprecated-declarations -Wno-macro-redefined -Wno-unused-lambda-capture -Wno-unused-private-field)
    set(MAKE_PCH -fpch-instantiate-templates -Xclang -fno-pch-timestamp)
else()
    list(APPEND COMMON_FLAGS -Wno-maybe-uninitialized -Wno-restrict)
    # It suspects whatever takes a reference and answers one, and each EXPECT below an `if`.
    if(CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
        list(APPEND COMMON_FLAGS -Wno-dangling-reference -Wno-dangling-else)
    endif()
    set(USE_PCH -fpch-preprocess)
endif()
add_link_options(-fuse-ld=mold -pthread -no-pie)
if(SANITIZE)
    # The four checks left out double the build time, and the address sanitizer sees most of what they see.
    set(sanitizers -fsanitize=address,undefined -fno-sanitize=null,alignment,object-size,vptr
        -fno-sanitize-recover=all)
    list(APPEND COMMON_FLAGS ${sanitizers} -fno-omit-frame-pointer -D_GLIBCXX_ASSERTIONS)
    add_link_options(${sanitizers})
endif()
# Objects are shared with other checkouts, so they name their files from the checkout's own folder.
list(APPEND COMMON_FLAGS -ffile-prefix-map=${PROJECT_SOURCE_DIR}/=)
add_compile_options(${COMMON_FLAGS})

# These settings let a second checkout, or a clean build, take every object from the cache.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        ${CCACHE})
endif()

# CMake's own precompiled headers carry the checkout's path, which defeats the cache. Ours have a checksum of
# their preprocessed text beside them, and the cache goes by that. Each has an optimisation level, which
# it passes on to its users: the compiler cannot mix them.
function(precompile name level header)
    set(LEVEL_OF_${name} ${level} PARENT_SCOPE)
    set(out ${PROJECT_BINARY_DIR}/pch/${name}.h)
    file(RELATIVE_PATH source ${PROJECT_BINARY_DIR}/pch ${header})
    file(CONFIGURE OUTPUT ${out} CONTENT "#include \"${source}\"\n")
    set(compile ${CMAKE_CXX_COMPILER} ${COMMON_FLAGS} ${level} -I${PROJECT_SOURCE_DIR}/src -x c++-header ${out})
    add_custom_command(OUTPUT ${out}.gch
        COMMAND ${compile} ${MAKE_PCH} -MD -MF ${out}.d -o ${out}.gch
        COMMAND ${compile} -E -P -dD | sha256sum > ${out}.gch.sum
        DEPFILE ${out}.d
        COMMENT "Precompiling ${name}.h")
    add_custom_target(pch_${name} DEPENDS ${out}.gch)
endfunction()

function(use_precompiled target name)
    get_target_property(sources ${target} SOURCES)
    set_source_files_properties(${sources} PROPERTIES OBJECT_DEPENDS ${PROJECT_BINARY_DIR}/pch/${name}.h.gch)
    target_compile_options(${target} PRIVATE ${LEVEL_OF_${name}} ${USE_PCH} "SHELL:-include pch/${name}.h")
    add_dependencies(${target} pch_${name})
endfunction()

# libbacktrace lies among GCC's own files, and so does its header.
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libbacktrace.a OUTPUT_VARIABLE library)
    cmake_path(GET library PARENT_PATH folder)
    set_source_files_properties(src/data/CallStack.cpp PROPERTIES COMPILE_OPTIONS -idirafter${folder}/include)
endif()
