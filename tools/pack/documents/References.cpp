// What one file of content/ says of another: a level of its pieces and customers, a layout of its pictures
// and texts. The game would find such a slip only when somebody gets there.
#include "Steps.h"
#include "board/definitions/GameObjectType.h"
#include "core/Job.h"
#include "documents/PieceRules.h"

#include <algorithm>

namespace pack {
namespace {

using rt::Value;

constexpr int DEEPEST_STYLE = 8;

// All names of one kind. While there are none, their own file is missing or has a mistake, and any name
// passes.
struct Vocabulary {
    const char* what;
    std::set<std::string, std::less<>> names;
};

class Proofreader {
public:
    explicit Proofreader(Job&);

    void checkLevel(const Source&, const Value& level);
    void checkElement(const Source&, const Value& element);
    void checkPieces(const Source&, const Value& config);
    void checkPresets(const Source&, const Value& presets);

private:
    Value documentAt(const std::string& path);
    void checkPiece(const Source&, const Value& piece);
    void checkCells(const Source&, const Value& level, const Value& cells);
    const Vocabulary* vocabularyOf(std::string_view key, const Value& element, int depth = 0) const;
    const Vocabulary* vocabularyOfBlank(const std::string& blank, const Value& part, int depth) const;
    void expect(const Source&, const Value& name, const Vocabulary&);
    void note(const Source&, std::string_view word, const std::string& what);

    Job& _job;
    Value _styleSheet, _definitions;
    Vocabulary _textures{"drawing of content/art"}, _texts{"key of any en-US.json in texts"},
        _styles{"entry of layouts/styles.json"}, _rigs{"rig of rigs/rigs.json"},
        _pieces{"type of piece in GameObjectConfig"}, _colors{"colour in GameObjectConfig"},
        _modes{"level mode"};
};

void addKeys(Vocabulary& vocabulary, const Value& object) {
    for (const auto& [key, value] : object.members()) vocabulary.names.emplace(key);
}

// A source that cannot be read is named by the step that packs it.
Value documentOf(const Source& source) {
    try {
        return source.jsonObject();
    } catch (const rt::LoadError&) {
        return {};
    }
}

Proofreader::Proofreader(Job& job) : _job(job), _styleSheet(documentAt("layouts/styles.json")) {
    for (const Source& drawing : job.sources("art", ".svg")) _textures.names.insert(drawing.name());
    for (const Source& settings : job.sources("art", ".json"))
        addKeys(_textures, documentOf(settings)["aliases"]);
    for (const Source& texts : job.sources("texts", ".json"))
        if (texts.name() == "en-US") addKeys(_texts, documentOf(texts));
    addKeys(_styles, _styleSheet);
    addKeys(_rigs, documentAt("rigs/rigs.json"));
    const Value config = documentAt("config/GameObjectConfig.json");
    _definitions = config["definitions"];
    for (const auto& [name, definition] : _definitions.members()) {
        _pieces.names.emplace(definition["type"].text());
        _colors.names.emplace(definition["color"].text());
    }
    for (const rt::Name mode : game::ObjectiveType::ALL) _modes.names.emplace(mode.text());
}

Value Proofreader::documentAt(const std::string& path) {
    const auto source = _job.source(path);
    return source ? documentOf(*source) : Value();
}

void Proofreader::expect(const Source& source, const Value& name, const Vocabulary& vocabulary) {
    if (name.text().empty() || vocabulary.names.empty() || vocabulary.names.contains(name.text())) return;
    note(source, name.text(), std::string("is no ") + vocabulary.what);
}

void Proofreader::note(const Source& source, std::string_view word, const std::string& what) {
    _job.attempt([&] { source.failAtKey(word, what); });
}

// ---- levels ----

void Proofreader::checkLevel(const Source& source, const Value& level) {
    expect(source, level["mode"], _modes);
    for (const auto& [color, weight] : level["colors"].members()) expect(source, color, _colors);
    for (const char* list : {"object_db", "spawn_table"})
        for (const Value& piece : level[list].elements()) checkPiece(source, piece);
    for (const Value& goal : level["goals"].elements()) {
        expect(source, goal["object_type"], _pieces);
        expect(source, goal["color"], _colors);
        expect(source, goal["armature"], _rigs);
    }
    checkCells(source, level, level["objects"]);
    for (const auto& [layer, cells] : level["layers"].members()) checkCells(source, level, cells);
    for (const auto& [cell, what] : findMisusedPieces(level, _definitions)) note(source, cell, what);
}

void Proofreader::checkPiece(const Source& source, const Value& piece) {
    expect(source, piece["type"], _pieces);
    expect(source, piece["modifierType"], _pieces);
    expect(source, piece["color"], _colors);
}

void Proofreader::checkCells(const Source& source, const Value& level, const Value& cells) {
    const auto isBelow = [](int number, int limit) { return number >= 0 && number < limit; };
    for (const auto& [cell, piece] : cells.members()) {
        int column = -1, row = -1;
        std::sscanf(std::string(cell).c_str(), "%4d_%4d", &column, &row);
        if (!isBelow(column, level["width"].toInt(column + 1)) ||
            !isBelow(row, level["height"].toInt(row + 1)))
            note(source, cell, "is no cell of this board");
        if (piece.isNumber() && !isBelow(piece.toInt(), int(level["object_db"].size())))
            note(source, cell, "holds entry " + piece.toString() + ", which object_db does not have");
    }
}

// ---- layouts ----

void Proofreader::checkElement(const Source& source, const Value& element) {
    for (const Value& child : element.elements()) checkElement(source, child);
    for (const auto& [key, value] : element.members()) {
        checkElement(source, value);
        if (!value.isText() || value.text().starts_with('$')) continue;
        if (const Vocabulary* vocabulary = vocabularyOf(key, element)) expect(source, value, *vocabulary);
    }
}

// A key that fills a blank of the element's style means what the blank stands for.
const Vocabulary* Proofreader::vocabularyOf(std::string_view key, const Value& element, int depth) const {
    if (key == "texture") return &_textures;
    if (key == "localizeKey") return &_texts;
    if (key == "style") return &_styles;
    if (key == "rig") return &_rigs;
    if (!element.has("style") || depth == DEEPEST_STYLE) return nullptr;
    const Value& style = _styleSheet[element["style"].text()];
    const Vocabulary* own = vocabularyOfBlank("$" + std::string(key), style, depth + 1);
    return own ? own : vocabularyOf(key, style, depth + 1);
}

const Vocabulary* Proofreader::vocabularyOfBlank(const std::string& blank, const Value& part,
                                                 int depth) const {
    for (const auto& [key, value] : part.members())
        if (value.text() == blank) return vocabularyOf(key, part, depth);
    for (const Value& child : part["children"].elements())
        if (const Vocabulary* vocabulary = vocabularyOfBlank(blank, child, depth)) return vocabulary;
    return nullptr;
}

// ---- pieces and particles ----

void Proofreader::checkPieces(const Source& source, const Value& config) {
    for (const auto& [name, definition] : config["definitions"].members())
        for (const auto& [role, texture] : definition["textures"].members())
            expect(source, texture, _textures);
}

void Proofreader::checkPresets(const Source& source, const Value& presets) {
    for (const auto& [name, preset] : presets.members())
        for (const Value& texture : preset["key"].elements()) expect(source, texture, _textures);
}

}  // namespace

void checkReferences(Job& job) {
    Proofreader proofreader(job);
    for (const Source& source : job.sources("levels", ".json"))
        proofreader.checkLevel(source, documentOf(source));
    for (const Source& source : job.sources("layouts", ".json"))
        proofreader.checkElement(source, documentOf(source));
    for (const Source& source : job.sources("particles", ".json"))
        proofreader.checkPresets(source, documentOf(source));
    if (const auto source = job.source("config/GameObjectConfig.json"))
        proofreader.checkPieces(*source, documentOf(*source));
}

}  // namespace pack
