// Checks the names by which one file of content/ refers to others: a level to pieces and customers, a layout
// to pictures and texts. In the game, a wrong name would show only when a player gets there.
#include "Steps.h"
#include "board/definitions/GameObjectType.h"
#include "core/Job.h"
#include "data/NumberRanges.h"
#include "documents/PieceRules.h"
#include "documents/TutorialRules.h"
#include "features/events/race/ProgressionStrategy.h"

#include <algorithm>

namespace pack {
namespace {

using rt::Value;

constexpr int DEEPEST_STYLE = 8;

// All names of one kind. If there are none, the file that defines them is missing or has a mistake, and any
// name passes.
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
    void checkPrizes(const Source&, const Value& document, std::string_view key = {});
    void checkRewardKinds(const Source&, const Value& rewards);
    void checkDioramas(const Source&, const Value& config);
    void checkChestTiers(const Source&, const Value& tiers);
    void checkVaults(const Source&, const Value& seasons);
    void checkLessons(const Source&, const LessonReport&);
    void checkCards(const Source&, const Value& config);

private:
    Value documentAt(const std::string& path);
    void learnPrizes();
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
    Vocabulary _rewards{"entry of RewardsConfig"}, _loot{"prize, and no table of LootConfig"},
        _tables{"table of LootConfig"}, _replacements{"list of RewardsReplacementConfig"},
        _rewardTypes{"type of reward"};
};

void addKeys(Vocabulary& vocabulary, const Value& object) {
    for (const auto& [key, value] : object.members()) vocabulary.names.emplace(key);
}

// A source that cannot be read is reported by the step that packs it.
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
    for (const char* rolled : {"random", "random1", "random2", "random3", "random4", "random5"})
        _colors.names.emplace(rolled);
    for (const rt::Name mode : game::ObjectiveType::ALL) _modes.names.emplace(mode.text());
    learnPrizes();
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

// Returns the names that are allowed as the key's value; null allows any. An element's "icon" may fill the
// blank "$icon" in its style: if the style has {"texture": "$icon"}, "icon" must name a texture.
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

// ---- tutorials and cards ----

void Proofreader::checkLessons(const Source& source, const LessonReport& report) {
    for (const auto& [word, what] : report.mistakes)
        _job.attempt([&] { source.fail(source.lineOf(word), '"' + word + "\" " + what); });
    for (const auto& [names, vocabulary] :
         {std::pair(&report.texts, &_texts), std::pair(&report.textures, &_textures)})
        for (const std::string& name : *names)
            if (!vocabulary->names.empty() && !vocabulary->names.contains(name))
                _job.attempt(
                    [&] { source.fail(source.lineOf(name), '"' + name + "\" is no " + vocabulary->what); });
}

void Proofreader::checkCards(const Source& source, const Value& config) {
    checkLessons(source, readCards(config, documentAt("config/tutorial/TutorialConfig.json")));
}

// ---- prizes ----

// A loot table's row may be one of these, something that the store sells, an avatar, or another table.
constexpr const char* LOOT_WORDS[] = {"life",
                                      "unlimited_lives",
                                      "unlimited_extra_moves",
                                      "unlimited_double_rainbow",
                                      "unlimited_rainbow",
                                      "uranium",
                                      "coal",
                                      "component",
                                      "vessa_coins",
                                      "heist_bag",
                                      "weekend_league_key",
                                      "pearls",
                                      "sticker"};
constexpr const char* DRAWN_COMPONENTS[] = {
    "component-common",        "component-uncommon",        "component-rare",       "component-epic",
    "unique-component-common", "unique-component-uncommon", "unique-component-rare"};
constexpr const char* REWARD_TYPES[] = {
    "currency",          "event_currency", "booster",      "pregame_booster", "life",    "unlimited_lives",
    "unlimited_booster", "component",      "sticker_pack", "loot-table",      "avatar",  "vessa_coins",
    "heist_bag",         "stars",          "pearls",       "seasonal_token",  "sticker", "collection_sticker",
    "tvt_points",        "wheel"};

void Proofreader::learnPrizes() {
    for (const Source& source : _job.sources("config", ".json")) {
        const std::string name = source.name();
        const Value document = documentOf(source);
        if (name == "RewardsConfig") addKeys(_rewards, document);
        if (name == "RewardsReplacementConfig") addKeys(_replacements, document);
        if (name == "LootConfig") addKeys(_tables, document["definitions"]);
        if (name == "AvatarsConfig")
            for (const Value& avatar : document["avatars"].elements())
                _loot.names.emplace(avatar["avatarId"].text());
        if (name != "StoreConfig") continue;
        for (const auto& [key, item] : document.members())
            if (item["type"] == "booster" || item["type"] == "pregame_booster" || item["type"] == "currency")
                _loot.names.emplace(item["name"].text());
    }
    _loot.names.insert(_tables.names.begin(), _tables.names.end());
    _loot.names.insert(std::begin(LOOT_WORDS), std::end(LOOT_WORDS));
    _rewardTypes.names.insert(std::begin(REWARD_TYPES), std::end(REWARD_TYPES));
    for (Vocabulary* words : {&_loot, &_rewardTypes})
        words->names.insert(std::begin(DRAWN_COMPONENTS), std::end(DRAWN_COMPONENTS));
}

void Proofreader::checkDioramas(const Source& source, const Value& config) {
    for (const Value& diorama : config["dioramas"].elements()) {
        if (diorama["stickers"].empty())
            note(source, "dioramas", "has no stickers for diorama " + diorama["id"].toString());
        for (const Value& sticker : diorama["stickers"].elements())
            expect(source, sticker.isObject() ? sticker["id"] : sticker, _textures);
    }
}

void Proofreader::checkChestTiers(const Source& source, const Value& tiers) {
    for (const auto& [key, tier] : tiers.members()) {
        const auto canComeOut = [](const Value& reward) { return reward["weight"].toDouble() > 0; };
        if (std::ranges::none_of(tier["rewards"].elements(), canComeOut))
            note(source, key, "has no reward with a weight");
    }
}

// The heist's golden floors are listed in "HeistConfig" and also marked in the tables of its seasons. The two
// must agree.
void Proofreader::checkVaults(const Source& source, const Value& seasons) {
    std::set<int> golden;
    const Value config = documentAt("config/heist/HeistConfig.json");
    for (const Value& floor : config["goldenVaults"].elements()) golden.insert(floor.toInt());
    for (const auto& [id, table] : seasons["tables"].members()) {
        for (const auto& [floors, entry] : table.members()) {
            const bool isGolden = entry["floorRarity"] == "gold" || entry["floorRarity"] == "jackpot";
            const auto differs = [&](int floor) { return golden.contains(floor) != isGolden; };
            if (std::ranges::any_of(rt::numbersIn(floors), differs))
                note(source, floors, "and goldenVaults of HeistConfig disagree");
            if (!seasons["rewards_pools"].has(entry["rewardId"].text()))
                note(source, entry["rewardId"].text(), "is no pool");
        }
    }
}

void Proofreader::checkRewardKinds(const Source& source, const Value& rewards) {
    for (const auto& [name, reward] : rewards.members()) {
        expect(source, reward["type"], _rewardTypes);
        expect(source, reward["asset"], _textures);
        if (reward["type"] == "loot-table") expect(source, reward["name"], _tables);
    }
}

// Checks the names of prizes. Any document may contain them, under these keys:
//
//     "reward_type"            what a loot table may give (see LOOT_WORDS)
//     "reward_name"            an entry of RewardsConfig, an avatar or a component
//     "replacement"            a list of RewardsReplacementConfig
//     "*Loot"                  a table of LootConfig
//     "*reward", "*rewards"    {name, amount}, or a list of these: the name is an entry of RewardsConfig
void Proofreader::checkPrizes(const Source& source, const Value& value, std::string_view key) {
    for (const Value& element : value.elements()) checkPrizes(source, element, key);
    const bool isPrize = key.ends_with("ewards") || key.ends_with("eward");
    if (isPrize && value.has("amount") && !value.has("type")) expect(source, value["name"], _rewards);
    if (key.ends_with("Loot")) expect(source, value, _tables);
    expect(source, value["replacement"], _replacements);
    expect(source, value["reward_type"], key == "extraQuestsReward" ? _rewards : _loot);
    if (const auto name = value["reward_name"].text();
        !name.starts_with("avatar_") && !name.starts_with("component_"))
        expect(source, value["reward_name"], _rewards);

    // Anywhere below "extraQuestsReward", a "reward_type" must be an entry of RewardsConfig. So this key is
    // passed on in place of the inner ones.
    for (const auto& [inner, member] : value.members())
        checkPrizes(source, member, key == "extraQuestsReward" ? key : inner);
}

// Checks the curves by which the bots advance in the boat race. At a gap in its curve, a boat would jump.
void checkCurves(const Source& source, const Value& document) {
    for (const auto& strategy : rt::readRecord<game::RaceEventProgressionStrategyVO>(document).strategies) {
        try {
            game::StepInterpolatedStrategy(strategy).validate();
        } catch (const rt::LoadError& error) {
            source.failAtKey(strategy.name, error.what());
        }
    }
}

}  // namespace

void checkReferences(Job& job) {
    Proofreader proofreader(job);
    for (const Source& source : job.sources("levels", ".json")) {
        const Value levels = documentOf(source);
        for (const auto& [id, level] : levels.members()) proofreader.checkLevel(source, level);
    }
    for (const Source& source : job.sources("layouts", ".json"))
        proofreader.checkElement(source, documentOf(source));
    for (const Source& source : job.sources("particles", ".json"))
        proofreader.checkPresets(source, documentOf(source));
    for (const Source& source : job.sources("config", ".json")) {
        const Value document = documentOf(source);
        proofreader.checkPrizes(source, document);
        if (source.name() == "TutorialConfig") proofreader.checkLessons(source, readTutorials(document));
        if (source.name() == "FTUEConfig") proofreader.checkCards(source, document);
        if (source.name() == "RaceEventProgressionStrategyConfig") checkCurves(source, document);
        if (source.name() == "RewardsConfig") proofreader.checkRewardKinds(source, document);
        if (source.name() == "DioramaProgressionConfig" || source.name() == "DioramaConfig")
            proofreader.checkDioramas(source, document);
        if (source.name() == "HeistEventsConfig") proofreader.checkVaults(source, document);
        if (source.name() == "DioramaChestConfig") proofreader.checkChestTiers(source, document);
    }
    if (const auto source = job.source("config/GameObjectConfig.json"))
        proofreader.checkPieces(*source, documentOf(*source));
}

}  // namespace pack
