// Two classes of one name link without a word and then run each other's code. It happens most easily when a
// real service arrives and its stand-in is forgotten.
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>

TEST(Sources, define_no_class_twice) {
    const std::regex definition(R"(^(?:class|struct) (\w+)(?: final)? (?:: .*|\{.*))");
    std::map<std::string, std::string> places;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
        if (entry.path().filename() == "Happening.h") continue;  // its names are always spelt `happened::…`
        if (entry.path() == "src/app/editor/files/LevelLoader.h") continue;  // and this one `editor::…`
        std::ifstream file(entry.path());
        for (std::string line; entry.is_regular_file() && std::getline(file, line);) {
            std::smatch found;
            if (!std::regex_match(line, found, definition)) continue;
            const auto [place, isNew] = places.emplace(found[1], entry.path());
            EXPECT_TRUE(isNew) << found[1] << " is in " << place->second << " and in " << entry.path();
        }
    }
    EXPECT_TRUE(places.contains("Singleton"));
}
