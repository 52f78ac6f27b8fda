# The packer, and the target `content`, which brings package/ up to date with content/.
pkg_check_modules(PACKER REQUIRED librsvg-2.0 libxxhash lame libwebpmux)

file(GLOB_RECURSE packer_files CONFIGURE_DEPENDS tools/pack/*.cpp tools/pack/*.h)

# Whatever was packed or cached by other code than today's is made again: the packer knows a checksum of the
# sources that match each of these patterns.
set(recipes "#pragma once\n")
function(recipe name pattern)
    list(FILTER packer_files INCLUDE REGEX "tools/pack/${pattern}")
    foreach(file IN LISTS packer_files)
        file(MD5 ${file} sum)
        string(APPEND sums ${sum})
    endforeach()
    string(MD5 sum "${sums}")
    set(recipes "${recipes}constexpr const char* ${name} = \"${sum}\";\n" PARENT_SCOPE)
endfunction()
recipe(PACKER_RECIPE "")
recipe(SVG_RECIPE "art/Svg")
recipe(SOUND_RECIPE "sound/(Instrument|Studio|Mp3)")
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/recipes/Recipes.h CONTENT "${recipes}")
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${packer_files})

list(FILTER packer_files EXCLUDE REGEX "main.cpp$|\\.h$")
add_library(packer OBJECT ${packer_files})
target_include_directories(packer PUBLIC tools/pack PRIVATE ${PROJECT_BINARY_DIR}/recipes)
target_include_directories(packer SYSTEM PRIVATE ${PACKER_INCLUDE_DIRS})
target_link_libraries(packer PUBLIC ${PACKER_LIBRARIES})
use_precompiled(packer game)

# Of the game it needs only the records of a skeleton, the reader of a tutorial's commands, and the curves of a race.
program(pack tools/pack SOURCES tools/pack/main.cpp src/runtime/rig/SkeletonData.cpp src/runtime/clock/Ease.cpp
    src/services/bus/GameCommand.cpp src/features/events/race/ProgressionStrategy.cpp
    LINKS packer data)

add_custom_target(content ALL COMMAND pack WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} COMMENT "Packing content")
add_dependencies(everything content)
