#include "Ledger.h"

#include "data/formats/Json.h"
#include "features/events/maps/territory/TerritoryEventLevelFlowManager.h"
#include "features/promotions/campaigns/CampaignActions.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "support/Possessions.h"

namespace journey {
namespace {

using game::Singleton;
using rt::Value;

// Values that may differ after the game was killed: times, counts of what was seen, tried or lost, places on
// maps (a map may show its last step again), and what each start of the game sets. All other values are what
// the player owns, or record what has been paid.
constexpr std::string_view OF_NO_VALUE[] = {
    "stats",
    "adjust.",  // which reports were sent
    "oneTimeSeen_",
    "currentLevel",  // each start sets it anew
    "owedGifts",     // holdings() counts them
    "dailyBonusRewardKey",
    "dailyBonusJackpotKey",
    "fulfilledPayments",  // forgotten once the phone has closed the order
    "lastSocialChannelTimestamps",
    "tutorialLevelCompleted",
    "features.Ads.interstitial",
    "features.Avatars.firstLevel",
    "features.Diorama.dioramaLastSavedTime",
    "features.Diorama.latestDiorama",
    "features.FirstTryWin.levelsPlayedTimes",
    "features.Misc.owedBonus",      // the score in it grows until the celebration begins
    "features.Heist.currentFloor",  // the next start may open the stairs after a won floor
    "features.Heist.hints.",
    "features.NUX.",
    "features.Narrative.newNarrativeContent",
    "features.PregameOffer.levelsPlayed",
    "features.Race.round.bots",  // rivals advance by the clock, as soon as the race is looked at
    "features.Rating.SessionCount",
    "features.SessionQuantitySale.",
    "quests.quests_expiration",
    "subscriptions.VIP_Status",
    "unseenPrizes.boxContents",  // after a kill, the game may show these two prizes again
    "unseenPrizes.wonLevel"};

constexpr std::string_view ENDS_OF_NO_VALUE[] = {
    ".score",         ".requirement.count",  // they grow while the level goes on
    ".levelIdPlayed", ".teamPicked",        ".unlockedAt",       "Seen",       "Viewed",      ".shown",
    ".lastLevelWon",  ".territoryStatus",   ".boosterStartTime", ".hardFails", ".mediumFails"};

bool isOfValue(std::string_view path) {
    constexpr std::string_view RIVALS = ".pvpRealUsers";  // the server sends them again
    return path.find(".stats") == path.npos && path.find(".previous") == path.npos &&
           path.find(RIVALS) == path.npos &&
           std::ranges::none_of(ENDS_OF_NO_VALUE,
                                [path](std::string_view end) { return path.ends_with(end); }) &&
           std::ranges::none_of(OF_NO_VALUE,
                                [path](std::string_view start) { return path.starts_with(start); });
}

// The cart chase's map marks a cart as newly won until the player has seen it there. That mark may differ.
bool areTheSameTrucks(std::string_view path, const Value& before, const Value& after) {
    using Flow = game::TerritoryEventLevelFlowManager;
    const auto isHis = [](const Value& truck) {
        return truck == int(Flow::USER_CLAIMED) || truck == int(Flow::PREV_UNCLAIMED) ||
               truck == int(Flow::PREV_AI_CLAIMED);
    };
    return path.ends_with(".territoryNodes") &&
           std::ranges::equal(before.elements(), after.elements(), [&](const Value& a, const Value& b) {
               return a == b || (isHis(a) && isHis(b));
           });
}

// Describes the first value that differs; empty if there is none.
std::string difference(const Value& before, const Value& after, const std::string& path) {
    if (before == after || !isOfValue(path) || areTheSameTrucks(path, before, after)) return {};
    const auto mayHaveMembers = [](const Value& value) { return value.isObject() || value.isNothing(); };
    if (!mayHaveMembers(before) || !mayHaveMembers(after))
        return path + " from " + rt::toJson(before) + " to " + rt::toJson(after);
    for (const Value& one : {before, after})
        for (const auto& [key, value] : one.members())
            if (const std::string found = difference(
                    before[key], after[key], path.empty() ? key : std::string(path).append(".").append(key));
                !found.empty())
                return found;
    return {};
}

// What the player owns, and the campaigns' gifts that they have seen but not yet received: after a kill, the
// next start pays these.
Value holdings() {
    constexpr std::pair<std::string_view, const char*> COUNTED[] = {
        {"coins", "coins"}, {"uranium", "gems"}, {"booster", "boosters"}, {"pregame_booster", "boosters"}};
    Value all = test::possessions();
    for (const auto& [gift, receipt] : game::CampaignActions::owedGifts()) {
        const Value& items = gift.data["items"];
        for (const Value& item : (items.isArray() ? items : Value::array({gift.data})).elements())
            for (const auto& [kind, name] : COUNTED)
                if (item["subtype"] == kind) all.set(name, all[name].toInt() + item["amount"].toInt(1));
    }
    return all;
}

}  // namespace

void Ledger::look() {
    _earlier = std::exchange(_latest, holdings());
    if (_earlier != _latest) _paidAt = rt::now();
    _marks = {};
}

bool Ledger::wasPaidJustNow() const {
    constexpr rt::Milliseconds JUST_NOW = 1500;
    return rt::now() - _paidAt < JUST_NOW;
}

void Ledger::lookOnceMore() {
    // Else the state includes a later payment, or lacks a gift that the next start pays.
    if (holdings() == _latest && game::CampaignActions::owedGifts().empty()) _marks = Singleton::gs().state();
}

std::string Ledger::afterAKill() const {
    const Value now = holdings();
    if (now != _earlier && now != _latest)
        return "a kill has turned " + rt::toJson(_latest) + " into " + rt::toJson(now);
    const bool wasSaved = now == _latest;  // else the save is from before the payment
    const std::string lost =
        _marks.isAbsent() || !wasSaved ? "" : difference(_marks, Singleton::gs().state(), "");
    return lost.empty() ? "" : "a prize was paid, and a kill has changed " + lost;
}

}  // namespace journey
