/*
 * Tables of inputs and expected answers pin down how an asset's address or file name is taken
 * apart into base name, extension, scene and scale.
 */
#include "services/assets/AssetNames.h"

using namespace game;

TEST(AssetNames, a_file_gives_its_name_and_extension) {
    // Slash and backslash both end a folder, the query goes even if it holds a slash itself, and
    // %20 is decoded. With several dots the name stops at the first and the extension starts after
    // the last, so "a.b.png" gives "a" and "png".
    const std::array<const char*, 3> cases[] = {
        {"spritesheets/perm-0.png", "perm-0", "png"}, {"a.b.png", "a", "png"},
        {"http://host/x.png?v=3/4", "x", "png"},      {"a/b\\c", "c", ""},
        {"my%20file.png", "my file", "png"},          {"notes.a b", "notes", ""},
    };
    for (const auto& [url, name, extension] : cases) {
        EXPECT_EQ(getBasenameFromUrl(url), name);
        EXPECT_EQ(getExtensionFromUrl(url), extension);
    }
    EXPECT_THROW(getBasenameFromUrl("folder/"), std::invalid_argument);
}

TEST(AssetNames, a_file_belongs_to_the_scene_that_its_name_begins_with) {
    const std::pair<const char*, const char*> cases[] = {
        {"uiMap-1.xml", "uiMap"},
        {"episode_12.zobj", "episode_12"},
        {"sounds-perm-board.zlib", "sounds-perm"},
        {"sounds.zlib", "sounds"},
        {"TextConfig_en-US.data", "TextConfig_en-US"},
        {"C-1153-0.png", "C-1153"},
        {"C1-C-1001-0.png", "C1-C-1001"},
        {"C-1153.png", "C"},
        {"spindle-3.png", "spindle"},
        {"Chest-0-s2.png", "Chest"},
    };
    for (const auto& [file, scene] : cases) EXPECT_EQ(getSceneFromFileName(file), scene);
}

TEST(AssetNames, the_third_field_may_give_a_scale) {
    EXPECT_EQ(getScale("bg-0-s2"), 2);
    EXPECT_EQ(getScale("bg-0-x4"), 0.25);
    // The letter sets the direction: s2 multiplies to 2, x4 divides to 1/4. A zero, a missing
    // letter or a missing second field gives no scale.
    for (const char* name : {"bg-s2", "bg-0-s0", "bg-0-x0", "bg-0-2", "bg-0-sky"})
        EXPECT_FALSE(getScale(name)) << name;
}
