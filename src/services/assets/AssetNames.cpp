#include "services/assets/AssetNames.h"

#include "data/Value.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <vector>

namespace game {
namespace {

std::string lastComponent(std::string_view url) {
    std::string_view last = url.substr(0, url.find('?'));
    last.remove_prefix(last.find_last_of("/\\") + 1);
    if (last.empty())
        throw std::invalid_argument("Could not extract name from String '" + std::string(url) + "'");
    std::string component(last);
    for (std::size_t at; (at = component.find("%20")) != component.npos;) component.replace(at, 3, " ");
    return component;
}

std::vector<std::string> fieldsOf(std::string_view name) {
    std::vector<std::string> fields(1);
    for (const char letter : name) {
        if (letter == '-')
            fields.emplace_back();
        else
            fields.back() += letter;
    }
    return fields;
}

bool isLetterAndDigits(std::string_view field, std::string_view letters) {
    return !field.empty() && letters.find(field[0]) != letters.npos &&
           field.find_first_not_of("0123456789", 1) == field.npos;
}

std::size_t fieldsInSceneName(const std::vector<std::string>& fields) {
    const std::string& first = fields[0];
    if (first == "sounds" || first.starts_with("TextConfig")) return std::min<std::size_t>(fields.size(), 2);
    if (fields.size() == 3 && isLetterAndDigits(first, "CE")) return 2;
    if (fields.size() == 4 && isLetterAndDigits(first, "CUR")) return 3;
    return 1;
}

}  // namespace

std::string getBasenameFromUrl(std::string_view url) {
    const std::string component = lastComponent(url);
    return component.substr(0, component.find('.'));
}

std::string getExtensionFromUrl(std::string_view url) {
    const std::string component = lastComponent(url);
    const std::size_t dot = component.rfind('.');
    if (dot == component.npos) return "";
    const std::string extension = component.substr(dot + 1);
    const auto isAllowed = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-'; };
    return std::ranges::all_of(extension, isAllowed) ? extension : "";
}

std::string getSceneFromFileName(std::string_view fileName) {
    const auto fields = fieldsOf(fileName.substr(0, fileName.find('.')));
    std::string scene = fields[0];
    for (std::size_t i = 1; i < fieldsInSceneName(fields); ++i) scene += '-' + fields[i];
    return scene;
}

std::optional<float> getScale(std::string_view assetName) {
    const auto fields = fieldsOf(assetName);
    if (fields.size() < 3 || !(fields[2].starts_with('s') || fields[2].starts_with('x'))) return std::nullopt;
    const auto number = float(rt::textToNumber(fields[2].substr(1)));
    if (!std::isnormal(number) || number < 0) return std::nullopt;
    return fields[2][0] == 's' ? number : 1 / number;
}

}  // namespace game
