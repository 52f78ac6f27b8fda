/*
 * Parses level files, each a JSON object from id to level, by paths relative to the working
 * directory.
 */
#include "support/ShippedLevels.h"

#include "data/Errors.h"
#include "data/formats/Json.h"

#include <filesystem>
#include <fstream>
#include <sstream>

namespace test {

rt::Value levelsIn(const std::string& file) {
    std::ifstream stream(file);
    if (!stream) throw rt::LoadError(file + " cannot be read; run this from the root of the checkout");
    std::ostringstream text;
    text << stream.rdbuf();
    return rt::parseJson(text.str(), file);
}

rt::Value shippedLevel(int id) {
    char path[64];
    // The file name is padded but the key inside is not: level 7 is "7" in 007.json.
    std::snprintf(path, sizeof path, "content/levels/%03d.json", id);
    return levelsIn(path)[std::to_string(id)];
}

std::map<int, rt::Value> shippedLevels() {
    std::map<int, rt::Value> levels;
    for (const auto& file : std::filesystem::directory_iterator("content/levels")) {
        if (file.path().extension() != ".json") continue;
        const rt::Value document = levelsIn(file.path());
        // Ids are text in JSON and become numbers here; a repeated id keeps the record read last.
        for (const auto& [id, level] : document.members()) levels[rt::Value(id).toInt()] = level;
    }
    return levels;
}

}  // namespace test
