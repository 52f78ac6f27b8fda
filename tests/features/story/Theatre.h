#pragma once
#include "features/story/NarrativePersistence.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
#include "services/GameConfig.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoryNotifications.h"
#include "services/player/User.h"
#include "support/Game.h"
#include "support/Story.h"

namespace test {

constexpr const char* THE_PLAYER = "NarrativeVignettesTVPopup";
constexpr double THE_INTRO = 7;  // seconds

inline int balanceOf(const char* currency) {
    return game::Singleton::user().getCurrencyBalance(currency);
}

inline void give(int amount, const char* currency) {
    game::Singleton::user().addCurrency(amount, currency, game::User::Source::Earned);
}

inline game::NarrativeSeason& season(int id) {
    return *game::Singleton::narrativeManager().getSeason(id);
}

// Shows the story page with the first season's cover. The player has already had the lesson about stories.
inline void goToTheStoryPage(Game& game, int level = 14) {
    game.toHub(level);
    game::Singleton::user().setNarrativeFTUEShown(true);
    game.wait(1);
    bus().send(game::NotificationType::CHANGE_CURRENT_SCREEN, "narrative");
    game.wait(1);
}

inline void watch(Game& game) {
    game.press("NarrativeSeasonCoverElement/playButton");
    game.wait(THE_INTRO + 0.5);
}

inline void turnPage(Game& game, double seconds = 1) {
    game.tap(rt::Point{game.stage().stageWidth() / 2, game.stage().stageHeight() * 0.4f});
    game.wait(seconds);
}

// Opens season 1 at the given line. Before that, the story page must show the season's cover.
inline void watchFrom(Game& game, game::StoryPosition position) {
    season(1).moveTo(position);
    watch(game);
}

}  // namespace test
