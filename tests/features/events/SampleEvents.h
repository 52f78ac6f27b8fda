/*
 * Fills a running game with sample events: JSON text becomes an active event with a saved progress
 * record, which can then be edited by id. A contest is an entry with a ready leaderboard added,
 * handed on to runEvent, and the cup is a composite event made from several such calls. All of
 * this goes through the game's singletons, so the game has to be up before a call, and events with
 * the same id share one progress record.
 */
#pragma once
#include "data/formats/Json.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Ground.h"
#include "support/TestServer.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

namespace test {

constexpr rt::Milliseconds HOUR = 3'600'000, DAY = 24 * HOUR;
constexpr rt::Milliseconds FIRST_DAY =
    1'798'416'000'000;  // midnight of 28 December 2026, day 1 of the server's calendar

inline GroundOptions onDay(int day) {  // at noon
    // Days count from one: day 1 is 12 hours after FIRST_DAY, and day 3 is 60 hours after it.
    return {.now = FIRST_DAY + (day - 1) * DAY + 12 * HOUR, .live = true};
}

// Without these documents, the regatta's popups may open whenever the player comes home.
inline const std::map<std::string, rt::Value> WITHOUT_THE_RACE{
    {"RaceEventConfig", rt::Value::object({{"enabled", false}})}};

// Runs an event for 30 hours from now. The entry may name a shipped template.
inline const game::EventDef& runEvent(const std::string& id, std::string_view entryJson) {
    rt::Value entry = rt::parseJson(entryJson);
    // The merge comes before the lines below, so the fallback badge is used only if neither the
    // entry nor its template names one. The id and the times are set last and replace whatever
    // either of them holds.
    game::EventsDefaultConfigVO::mergeFiles(
        entry, game::EventsDefaultConfigVO::get()->events[entry["defaultConfigId"].text()]);
    if (!entry.has("badgeImage")) entry.set("badgeImage", "event_badge_kite");
    entry.set("id", id)
        .set("startTime", game::EventClock::now())
        .set("endTime", game::EventClock::now() + 30 * HOUR);
    const game::EventDef& event = game::Singleton::eventManager().activate(game::EventDef::from(entry));
    event.progress().save();
    return event;
}

// Members that are not named keep their values. A named one is replaced whole, so a new
// claimedGoals list drops the earlier goals instead of adding to them.
inline void changeProgress(std::string_view id, std::string_view membersJson) {
    rt::Value record = game::UserEventProgressVO::of(id).toJSONObject();
    // The parsed value has a name so that it lives as long as the loop over its members.
    const rt::Value members = rt::parseJson(membersJson);
    for (const auto& [key, value] : members.members()) record.set(key, value);
    game::Singleton::user().setEventProgress(record);
}

// Closes all popups until home stays quiet. Returns their names.
inline std::vector<std::string> closeWhatComes(Ground& ground) {
    std::vector<std::string> names;
    // Home counts as quiet after eight checks in a row without a popup, half a second apart, so
    // about four seconds. The wait is in the loop header so that it also runs after a continue.
    // Thirty names end the loop as well.
    for (int quiet = 0; quiet < 8 && names.size() < 30; ground.wait(0.5)) {
        game::BaseUIBuilderPopup* popup = game::FLPopUpManager::getCurrentPopUp();
        quiet = popup ? 0 : quiet + 1;
        // A popup that is already closing resets the count but is not named or closed again. The
        // comparison relies on the order of the State values.
        if (!popup || popup->state() >= game::BaseUIBuilderPopup::State::Closing) continue;
        names.push_back(popup->name());
        popup->closePopUp();
    }
    return names;
}

// After this, the player has won every level of the map.
inline void finishTheMap() {
    game::User& user = game::Singleton::user();
    user.unlockAllLevels();
    // Unlocking is not winning: the last level gets a score as well, and maxLevel is read after
    // the unlocking.
    user.setLevelScore(user.maxLevel(), 1000);
}

// A contest with that many players, in which our player is third. Its result has arrived.
inline const game::EventDef& runContest(const std::string& id, std::string_view module,
                                        std::string_view entryJson, int players = 5) {
    // Names repeat after seven players. The fifth is overlong and has a line break, so a contest
    // of the default size includes it.
    constexpr const char* NAMES[] = {
        "Bramble", "Clover", "Hazel", "Minnow", "Wwwwwwwwwwwwwwwwwwwwwwwwwwwwww\nwww", "Teasel", "Fern"};
    // The tiers run from lowest to highest. Where a tier has a "to", its amount is one less: 10
    // gives 9, 3 gives 2 and 1 gives 0.
    const rt::Value ranks = rt::parseJson(R"([
        {"id": "event_leaderboard_tier_bronze", "from": 10, "amount": 24, "rewards": [{"name": "coins", "amount": 10}]},
        {"id": "event_leaderboard_tier_silver", "from": 3, "to": 10, "amount": 9, "rewards": [{"name": "coins", "amount": 10}, {"name": "row_breaker", "amount": 1}]},
        {"id": "event_leaderboard_tier_gold", "from": 1, "to": 3, "amount": 2, "rewards": [{"name": "coins", "amount": 40}, {"name": "uranium", "amount": 10}, {"name": "rainbow", "amount": 1}]},
        {"id": "event_leaderboard_tier_platinum", "to": 1, "amount": 0, "rewards": [{"name": "coins", "amount": 100}, {"name": "uranium", "amount": 25}, {"name": "mystery_pack", "amount": 4}, {"name": "unlimited_lives", "amount": 1800000}]}])");
    // Our player's score of 96 is short of the first milestone's 100 but above its scoreToBeat of
    // 48.
    const rt::Value milestones = rt::parseJson(R"([
        {"score": 100, "scoreToBeat": 48, "rewards": [{"name": "coins", "amount": 10}]},
        {"score": 133, "scoreToBeat": 133, "rewards": [{"name": "coins", "amount": 10}, {"name": "butterfly", "amount": 1}]}])");
    rt::Value contest = rt::parseJson(R"({"rankPlacement": [0, 2, 9, 24], "finalRewards": [
        {"type": "currency", "name": "coins", "asset": "coin", "amount": 40},
        {"type": "currency", "name": "uranium", "asset": "gem", "amount": 10},
        {"type": "booster", "name": "row_breaker", "asset": "add_powerup_row_breaker_square", "amount": 1}]})");
    // The same tiers and milestones go in under several paths, so a change to either list reaches
    // all of them. The top-level finalRewards keeps its own list.
    contest.set("goals", ranks)
        .set({"_event", "finalRewards"}, ranks)
        .set({"_event", "intermediateRewards"}, milestones);
    contest.set({"_leaderboard", "rewards"}, ranks).set({"_leaderboard", "scoreRewards"}, milestones);

    rt::Value users;
    for (int rank = 0; rank < players; ++rank) {
        // 5 and 24 share no factor, so the portraits, which also serve as the other players' ids,
        // stay distinct for up to 24 players: 1, 6, 11, 16, 21, 2 and so on.
        const std::string portrait = std::string("profile_").append(std::to_string(rank * 5 % 24 + 1));
        users.add(rt::Value::object(
            {{"id", rank == 2 ? game::Singleton::gs().clientId() : portrait},
             {"isMe", rank == 2},
             {"rank", rank},
             {"score", 480 / (rank + 3)},
             {"origin", id},
             {"display", rt::Value::object({{"name", NAMES[rank % 7]}, {"asset", portrait}})}}));
    }
    // Our player is at index 2, so a contest needs at least three players.
    contest.set("users", users).set("user", users[2]);
    rt::Value entry = rt::parseJson(entryJson);
    // The entry's own members are copied last and win over the samples above. An entry without the
    // module adds nothing.
    for (const auto& [key, value] : entry[module].members()) contest.set(key, value);
    return runEvent(id, rt::toJson(entry.set(module, contest)));
}

// The Fizz Cup with the race to 150 wins ("first"), the contest for the most red fruit ("red"), and a daily
// challenge to collect ten stars.
inline const game::EventDef& runCup() {
    // The parts run before the events that name them: "red" before "legends", and both "first" and
    // "legends" before the cup.
    runContest("first", "leaderboard",
               R"({"type": "FIR", "forComposite": true, "badgeImage": "event_badge_kite",
        "leaderboard": {"endScore": 150}})");
    runContest("red", "leaderboard",
               R"({"type": "LES", "forComposite": true, "badgeImage": "event_badge_kite",
        "collection": {"questObject": {"quest_type": "Drink Collection", "target": "red", "forEvent": true}}})");
    runEvent("legends", R"({"type": "LEG", "forComposite": true, "composite": {"eventsIds": ["red"]},
        "popups": {"leaderboard_item": {"layout": "legend_leaderboard_item"}}})");
    // The two quests are alike, so the target is ten stars whichever one is current. The reset
    // time is one day in milliseconds, shorter than the event's 30 hours.
    const game::EventDef& cup =
        runContest("fizz", "leaderboard", R"({"type": "DRO", "title": "event_dizzyoff_title_1",
        "badgeImage": "event_badge_fizz", "noticeImageLg": "event_header_fizz", "playIcon": "event_token_fizz",
        "eoc": {}, "stopRepeat": false, "levelsValidation": ["event:DRO"], "composite": {"eventsIds": ["first", "legends"]},
        "popups": {"checkRewards_final": {"layout": "event_check_reward_element"}},
        "secondaryCollection": {"questObject": {"quest_type": "Star Collection"}, "questResetTime": 86400000,
            "quests": [{"questType": "Star Collection", "target": "stars", "targetAmount": 10},
                       {"questType": "Star Collection", "target": "stars", "targetAmount": 10}]}})");
    // Needs the activated event, so it comes after runContest.
    game::Singleton::eventManager().loadEOCLevel(cup);
    return cup;
}

}  // namespace test
