#include "services/bus/GameCommand.h"

#include "data/formats/Json.h"

#include <cctype>

namespace game {
namespace {

constexpr std::string_view PROTECTED_SPACE = "&nbsp;";

std::vector<std::string_view> cutAtSpaces(std::string_view text) {
    std::vector<std::string_view> pieces;
    for (std::size_t space; (space = text.find(' ')) != text.npos; text.remove_prefix(space + 1))
        pieces.push_back(text.substr(0, space));
    pieces.push_back(text);
    return pieces;
}

}  // namespace

GameCommand GameCommand::fromString(std::string_view text) {
    const std::string line = replaceSpace(text);
    const std::vector<std::string_view> pieces = cutAtSpaces(line);

    GameCommand command{.name = std::string(pieces.front())};
    for (std::size_t i = 1; i + 1 < pieces.size(); i += 2) {
        const std::string_view key = pieces[i].substr(pieces[i].empty() ? 0 : 1);
        const std::string value = restoreSpace(pieces[i + 1]);
        command.param.set(key, rt::tryParseJson(value).value_or(value));
    }
    return command;
}

std::string GameCommand::replaceSpace(std::string_view text) {
    std::string result;
    bool quoted = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '"') quoted = !quoted && text.find('"', i + 1) != text.npos;
        if (quoted && std::isspace(static_cast<unsigned char>(text[i])))
            result += PROTECTED_SPACE;
        else
            result += text[i];
    }
    return result;
}

std::string GameCommand::restoreSpace(std::string_view text) {
    std::string result(text);
    for (std::size_t at = 0; (at = result.find(PROTECTED_SPACE, at)) != result.npos;)
        result.replace(at, PROTECTED_SPACE.size(), " ");
    return result;
}

}  // namespace game
