// Helpers for tests of a level: coins, videos, events, and a round that runs out of moves.
#pragma once
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/promotions/CriteriaManager.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Adverts.h"
#include "support/Player.h"

namespace test {

inline const game::LevelDef& levelNumber(int id) {
    return *game::BootstrapConfig::getLevelDictionary().find(id);
}

inline void setCoins(int coins) {
    game::User& user = game::Singleton::user();
    (void)user.spendCurrency(Player::coins(), "coins");
    user.addCurrency(coins, "coins", game::User::Source::Earned);
}

inline void offerVideosForMoves() {
    offerVideos(
        "OOM",
        R"({"opportunityMethod": 1, "impressionsPerLevel": 1, "timeCap": 24, "dte_oom_ads_moves": 3})");
}

inline void offerVideosForBoosters(int losesToTrigger = 0) {
    rt::Value zone = rt::parseJson(R"({"boosterTypes": {"rainbow": 1}, "screensIds": ["mainMapScreen"],
                                       "tweenEffect": true, "animationSpeed": 0.5})");
    offerVideos("PregameBooster", rt::toJson(zone.set("losesToTrigger", losesToTrigger)));
}

inline void activate(std::string_view event) {
    game::Singleton::eventManager().activate(
        game::EventDef::from(rt::parseJson(event).set("levelsValidation", rt::Value::array({"mainMap"}))));
}

constexpr std::string_view A_LEAGUE =
    R"({"id": "league", "type": "PVP", "subtype": "WL", "collection": {"questObject": {}, "pointSystem": [1, 2, 3]}})";

// Replaces a rule of CriteriaManager by one that always holds and returns this extra data.
inline void pass(const char* kind, const char* rule, const std::string& extra = "{}") {
    rt::Value rules = game::BootstrapConfig::getConfig("CriteriaObjectsConfig");
    rules.set(
        {"criteriaObjects", kind, rule},
        rt::parseJson(
            R"({"active": true, "criteria": [{"id": "a", "defaultCriteria": true}], "extraData": {"a": )" +
            extra + "}}"));
    game::Singleton::bootstrapConfig().store("CriteriaObjectsConfig", rules);
    game::Singleton::criteriaManager().read({true, rules["criteriaObjects"]});
}

// Skips to the last move and plays it.
inline void runOutOfMoves(Player& player) {
    game::MatchManager& match = Player::board().matchManager();
    if (match.move() == 0) player.swipeOnce();  // the first move costs the heart
    player.waitForTheBoard();
    match.setMove(match.move() + match.moveLeft() - 1);
    player.swipeOnce();
    player.waitToSee("OOMRevampPopup", 30);
}

}  // namespace test
