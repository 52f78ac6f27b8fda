#include "documents/TutorialRules.h"

#include "features/tutorial/cards/CardKind.h"
#include "features/tutorial/layers/OverlayType.h"
#include "services/bus/GameCommand.h"

#include <algorithm>

namespace pack {
namespace {

using rt::Value;
using Words = std::string_view;  // with spaces between them

constexpr Words PLACEMENT =
    "position x y offsetX offsetY PoffsetX PoffsetY LoffsetX LoffsetY Protation Lrotation";

struct Command {
    std::string_view name;
    Words options = {}, moreOptions = {};
};
constexpr Command COMMANDS[] = {
    {"pauseGame"},
    {"resumeGame"},
    {"dispatchEvent", "type name data"},
    {"playSound", "name delay"},
    {"deactivateTutorial"},
    {"showNarration", "width height", PLACEMENT},
    {"hideNarration"},
    {"addBalloon",
     "id text layout asset text_asset text_sprite_layout bubble_x_offset bubble_y_offset bubble_x_offset_1tw "
     "bubble_y_offset_1tw",
     PLACEMENT},
    {"addArrow", "id from to", PLACEMENT},
    {"addCharacter", "id", PLACEMENT},
    {"addButton", "id text", PLACEMENT},
    {"removeBalloon", "id"},
    {"removeArrow", "id"},
    {"removeCharacter", "id"},
    {"removeButton", "id"},
    {"showOverlay",
     "type force_type objects not_clickable ftuehand half xShift yShift area use_negative use_glow "
     "highlight_items without_overlay no_skip_button force_no_skip_button skip_button_yOffset tap_anywhere "
     "tap_anywhere_yOffset"},
    {"hideOverlay"},
    {"addHole", "type objects not_clickable ftuehand width height margin", PLACEMENT},
    {"tutorialAllowSettings"},
    {"tutorialDisallowSettings"},
    {"animateArrow", "position scale scaleY offsetX offsetY"},
    {"booster", "type"},
    {"cancel_booster"},
    {"setLife"},
};

bool isAmong(std::string_view word, Words words) {
    const auto spaced = [](std::string_view text) { return std::string(" ").append(text).append(" "); };
    return !word.empty() && spaced(words).find(spaced(word)) != std::string::npos;
}

struct TutorialReader {
    void complain(std::string_view word, std::string_view what) { report.mistakes.emplace_back(word, what); }
    void expect(std::string_view word, Words words, std::string_view what) {
        if (!isAmong(word, words)) complain(word, std::string("is no ").append(what));
    }
    void expectKeys(const Value& object, Words keys, std::string_view what) {
        for (const auto& [key, value] : object.members()) expect(key, keys, what);
    }

    void readTutorial(const std::string& key, const Value& entry) {
        expectKeys(entry,
                   "id numericId type level forced useFTWStarsAsAmountForRewards steps start_trigger "
                   "complete_trigger rewards extraData",
                   "key of a tutorial");
        if (entry["id"].text() != key) complain(key, "must have its key for its id");
        if (key.starts_with("FTUE_LEVEL_") && key != "FTUE_LEVEL_" + entry["numericId"].toString())
            complain(key, "must have its level for its numericId");
        if (!entry.has("type")) return;
        expect(entry["type"].text(), "level pregame map trigger quest event uranium", "type of tutorial");
        if (entry["start_trigger"].empty()) complain(key, "has no start_trigger");
        readTrigger(entry["start_trigger"]);
        readTrigger(entry["complete_trigger"]);
        for (const Value& step : entry["steps"].elements()) {
            expectKeys(step, "type commands next_trigger hm_ftue_num where what", "key of a step");
            readTrigger(step["next_trigger"]);
            for (const Value& line : step["commands"].elements()) readCommand(line.text());
        }
    }

    void readTrigger(const Value& trigger) {
        if (trigger.empty()) return;
        expectKeys(trigger, "origin name", "key of a trigger");
        const std::string_view origin = trigger["origin"].text(), name = trigger["name"].text();
        expect(origin, "notification board animation_manager command tutorial", "origin of a trigger");
        if (origin == "tutorial")
            expect(name, "immediate tutorialStart tutorialNextStep tutorialStepComplete",
                   "event of a tutorial");
        if (origin == "command" && std::ranges::count(COMMANDS, name, &Command::name) == 0)
            complain(name, "is no step command");
    }

    void readCommand(std::string_view line) {
        const auto [name, param] = game::GameCommand::fromString(line);
        const Command* command = std::ranges::find(COMMANDS, name, &Command::name);
        if (command == std::end(COMMANDS)) return complain(name, "is no step command");
        if (std::ranges::count(game::GameCommand::replaceSpace(line), ' ') % 2 != 0)
            complain(line.substr(0, line.find('"')), "has an option without a value, or a space in a value");
        for (const auto& [option, value] : param.members()) {
            if (!isAmong(option, command->options) && !isAmong(option, command->moreOptions))
                complain(option, "is no option of " + name);
            if (isAmong(option, "objects ftuehand") && !value.isArray())
                complain(option, "must be a list, in JSON without spaces");
            if (option == "text") report.texts.insert(value.toString());
            if (option == "asset" || option == "text_asset") report.textures.insert(value.toString());
        }

        const std::string_view type = param["type"].text();
        if (name == "dispatchEvent") expect(type, "notification board", "type of dispatchEvent");
        if (name == "addHole")
            expect(type, "rectangle board boosters customer portal settings", "type of hole");
        if (name == "showOverlay" &&
            std::ranges::count(game::OVERLAY_TYPES, type, &game::OverlayType::name) == 0)
            complain(type, "is no type of overlay");
    }

    LessonReport report;
};

// The award card only shows a booster. Returns true if a tutorial of that level really gives it.
bool topsUp(const Value& tutorialConfig, const std::string& level, const Value& booster) {
    for (const auto& [id, tutorial] : tutorialConfig["tutorial"].members()) {
        if (tutorial["type"] != "level" || tutorial["level"].toString() != level) continue;
        for (const Value& line : tutorial["steps"][0]["commands"].elements()) {
            const Value param = game::GameCommand::fromString(line.text()).param;
            if (param["name"] == "incrementBooster" && param["data"]["booster"] == booster) return true;
        }
    }
    return false;
}

}  // namespace

LessonReport readCards(const Value& ftueConfig, const Value& tutorialConfig) {
    LessonReport report;
    for (const auto& [level, entry] : ftueConfig["levels"].members()) {
        const std::string name = entry["ftue"].toString();
        const Value& args = entry["args"];
        const auto* card = std::ranges::find(game::CARD_KINDS, name, &game::CardKind::name);
        if (name == game::AWARD_CARD) {
            if (!topsUp(tutorialConfig, level, args["boosterType"]))
                report.mistakes.emplace_back(args["boosterType"].text(),
                                             "is shown in level " + level +
                                                 ", but no tutorial there gives it");
        } else if (card == std::end(game::CARD_KINDS)) {
            report.mistakes.emplace_back(name, "is no card");
        } else {
            if (args["width"].toInt() < card->width || args["height"].toInt() < card->height)
                report.mistakes.emplace_back(name, "needs a board of " + std::to_string(card->width) + " x " +
                                                       std::to_string(card->height));
            for (const std::string_view key : {card->title, card->body, card->secondPage})
                if (!key.empty()) report.texts.emplace(key);
        }
    }
    return report;
}

LessonReport readTutorials(const Value& tutorialConfig) {
    TutorialReader reader;
    for (const auto& [key, entry] : tutorialConfig["tutorial"].members())
        if (entry.isObject()) reader.readTutorial(key, entry);
    return reader.report;
}

}  // namespace pack
