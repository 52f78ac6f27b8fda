#include "core/Source.h"

#include "data/Errors.h"
#include "data/formats/Json.h"

namespace pack {

rt::Value Source::jsonObject() const {
    rt::Value document = rt::parseJson(text, path.string());
    if (!document.isObject()) fail(1, "the file must hold one object: {...}");
    return document;
}

pugi::xml_document Source::xml() const {
    pugi::xml_document document;
    const auto result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata);
    if (!result) fail(lineAt(result.offset), result.description());
    return document;
}

int Source::lineAt(std::size_t offset) const {
    return 1 + int(std::ranges::count(std::string_view(text).substr(0, offset), '\n'));
}

int Source::lineOf(std::string_view words) const {
    const std::size_t offset = text.find(words);
    return offset == text.npos ? 1 : lineAt(offset);
}

void Source::fail(int line, const std::string& what) const {
    throw rt::LoadError(path.string() + ":" + std::to_string(line) + ": " + what);
}

void Source::failAtKey(std::string_view key, const std::string& what) const {
    const std::string quoted = '"' + std::string(key) + '"';
    fail(lineOf(quoted), quoted + " " + what);
}

void UniqueNames::claim(const std::string& name, const Source& source, int line) {
    const auto [holder, isNew] = _holders.emplace(name, source.path);
    if (!isNew) source.fail(line, "the name \"" + name + "\" is taken by " + holder->second.string());
}

}  // namespace pack
