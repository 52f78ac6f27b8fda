#include "sound/Script.h"

#include <sstream>

namespace pack {
namespace {

// A "#" starts a comment unless it is within a word, as in F#4.
std::vector<std::string> wordsOf(const std::string& line) {
    std::istringstream text(line);
    std::vector<std::string> words;
    for (std::string word; text >> word && word[0] != '#';) {
        if (word.ends_with(':')) word.pop_back();
        if (!word.empty()) words.push_back(word);
    }
    return words;
}

ScriptBlock beginBlock(const Source& source, int line, const std::vector<std::string>& words) {
    const std::string& kind = words[0];
    if (words.size() != 2 || (kind != "instrument" && kind != "phrase" && kind != "sound"))
        source.fail(line, "a line at the margin is \"instrument\", \"phrase\" or \"sound\", and a name");
    return {kind, words[1], line};
}

void addWords(ScriptLine& target, int line, std::span<const std::string> words) {
    for (const std::string& word : words) {
        const std::size_t equals = word.find('=');
        if (equals == word.npos)
            target.words.push_back({word, line});
        else
            target.settings[word.substr(0, equals)] = word.substr(equals + 1);
    }
}

}  // namespace

std::vector<ScriptBlock> readScript(const Source& source) {
    std::vector<ScriptBlock> blocks;
    std::istringstream text(source.text);
    std::string content;
    for (int line = 1; std::getline(text, content); ++line) {
        const auto words = wordsOf(content);
        if (words.empty()) continue;
        if (blocks.empty() || !std::isspace(std::uint8_t(content[0]))) {
            blocks.push_back(beginBlock(source, line, words));
            continue;
        }
        auto& lines = blocks.back().lines;
        const bool continues = words[0] == "|" && !lines.empty();
        if (!continues) lines.push_back({&source, line, words[0]});
        addWords(lines.back(), line, std::span(words).subspan(continues ? 0 : 1));
    }
    return blocks;
}

void ScriptLine::allowOnly(std::initializer_list<std::string_view> settingNames) const {
    for (const auto& [name, value] : settings)
        if (std::ranges::count(settingNames, name) == 0) fail('"' + name + "\" is no setting of " + command);
}

std::string ScriptLine::text(std::string_view setting, std::string_view otherwise) const {
    const auto found = settings.find(setting);
    return found == settings.end() ? std::string(otherwise) : found->second;
}

double ScriptLine::number(std::string_view setting, double otherwise, double least, double most) const {
    return settings.contains(setting) ? toNumber(text(setting), least, most) : otherwise;
}

double ScriptLine::onlyNumber(double least, double most) const {
    if (words.size() != 1) fail(command + " takes one number");
    return toNumber(words[0].text, least, most);
}

double ScriptLine::toNumber(const std::string& text, double least, double most) const {
    const double value = rt::textToNumber(text);
    if (!text.empty() && value >= least && value <= most) return value;
    fail('"' + text + "\" is no number from " + rt::numberToText(least) + " to " + rt::numberToText(most));
}

void ScriptLine::fail(const Word& word, const std::string& what) const {
    source->fail(word.line, '"' + word.text + "\" " + what);
}

}  // namespace pack
