// If two classes have the same name in the same namespace, the linker accepts them silently, and each may run
// the other's code. This happens most easily when a real service is added and its stand-in is not removed.
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>

TEST(Sources, define_no_class_twice) {
    const std::regex opening(R"(^namespace ([\w:]*) ?\{)"), closing(R"(^\}  // namespace.*)");
    const std::regex definition(R"(^(?:class|struct) (\w+)(?: final)? (?:: .*|\{.*))");
    std::map<std::string, std::string> places;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
        std::vector<std::string> scopes;  // names of the open namespaces; an unnamed one is empty
        std::ifstream file(entry.path());
        for (std::string line; entry.is_regular_file() && std::getline(file, line);) {
            std::smatch found;
            if (std::regex_match(line, found, opening)) scopes.push_back(found[1]);
            if (std::regex_match(line, closing) && !scopes.empty()) scopes.pop_back();
            if (!std::regex_match(line, found, definition) || std::ranges::count(scopes, "")) continue;
            std::string name = found[1];
            for (auto scope = scopes.rbegin(); scope != scopes.rend(); ++scope) name = *scope + "::" + name;
            const auto [place, isNew] = places.emplace(name, entry.path());
            EXPECT_TRUE(isNew) << name << " is in " << place->second << " and in " << entry.path();
        }
    }
    EXPECT_TRUE(places.contains("game::Singleton"));
}
