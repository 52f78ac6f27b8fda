#pragma once
#include "data/formats/Json.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Quests.h"
#include "support/Services.h"

#include <gmock/gmock.h>

namespace test {

constexpr double HOUR = 3600, DAY = 24 * HOUR;  // seconds

inline int held(std::string_view currency) {
    return game::Singleton::user().getCurrencyBalance(currency);
}

inline game::GenericQuestManager& quests() {
    return game::Singleton::questManager();
}

inline std::vector<std::string> progressOfTheSet() {
    std::vector<std::string> texts;
    for (const auto& quest : quests().getActiveQuests()) texts.push_back(quest->simpleProgressText());
    return texts;
}

// A player before level 17, without screens. Changes to the packaged configuration stay after a restart.
struct QuestGround : testing::Test {
    QuestGround() {
        arrive();
        game::Singleton::user().setUnlockedLevelId(16);
        game::Singleton::user().advanceToNextLevel(16);
    }

    void lay(const std::string& document, std::string_view members) {
        const rt::Value changes = rt::parseJson(members);
        for (const auto& [key, value] : changes.members()) laid.set({document, key}, value);
        arrive();
    }
    void comeBackAfter(double seconds) {
        game.restart(seconds);
        arrive();
    }
    void pass(double seconds) { game.runtime().time().advance(seconds); }

    Services game;
    rt::Value laid;

private:
    void arrive() {
        game::BootstrapConfig& config = game::Singleton::bootstrapConfig();
        for (const auto& [name, changes] : laid.members()) {
            rt::Value document = config.stored(name);
            for (const auto& [key, value] : changes.members()) document.set(key, value);
            config.store(name, document);
        }
        config.getLevelDictionary().loadLevelFileToLevelDict("episode_1");
    }
};

}  // namespace test
