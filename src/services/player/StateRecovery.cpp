#include "services/player/StateRecovery.h"

#include "data/StringUtil.h"
#include "runtime/Runtime.h"

#include <algorithm>
#include <limits>
#include <map>
#include <vector>

namespace game::StateRecovery {
namespace {

using rt::Value;
using Path = std::vector<std::string_view>;

enum class Take {
    Further,     // the larger number, and every mark
    Fewer,       // the smaller number above 0: a best attempt, or the earlier day
    Earned,      // the backend's, and what was earned or spent here since the copies parted
    TimeLeft,    // of the end of a time: what is left of it here follows what is left of the backend's
    Offered,     // the backend's, where it has one
    ThisDevice,  // this device's, where it has one
    Feature      // its feature says: see the Rules
};

// A star stands for any key or end of a key. A rule holds for all that is below, except where a later line
// names it. What no line names is Offered.
constexpr struct {
    std::string_view path;
    Take take;
} TABLE[] = {
    // The way along the map
    {"maxLevel", Take::Further},
    {"unlockedLevelId", Take::Further},
    {"savedMaxLevel", Take::Further},
    {"levels", Take::Further},
    {"levels.*.statsFirstWinAttempt", Take::Fewer},
    {"levels.*.firstWinAttempt", Take::Fewer},  // the fewer, the more stars
    {"currentMapLevel", Take::ThisDevice},      // a level may be open, and is booked there
    {"currentLevel", Take::ThisDevice},
    {"stats*", Take::Further},
    {"statsInstallTimestamp", Take::Fewer},
    {"wonLast*", Take::ThisDevice},

    // Goods
    {"coinsBalance", Take::Offered},  // to which the wallet adds its own
    {"wallet", Take::ThisDevice},
    {"uranium", Take::Earned},
    {"coal", Take::Earned},
    {"boosters", Take::Earned},
    {"pregameBoosters", Take::Earned},
    {"unlimitedBoosters", Take::Further},
    {"unlimitedBoosters.*.boosterExpirationTime", Take::TimeLeft},
    {"unlimitedHeartsUntil", Take::TimeLeft},
    {"eventCurrencies", Take::Earned},
    {"claims", Take::Further},
    {"unseenPrizes", Take::Further},

    // Purchases
    {"lastPurchaseTimestamp", Take::Further},
    {"purchases", Take::Further},
    {"purchases.*.purchase_qty", Take::Earned},
    {"purchases.*.*.purchase_qty", Take::Earned},
    {"bundles", Take::Further},
    {"currencyTransactions", Take::Further},
    {"subscriptions", Take::ThisDevice},

    // First times, and what has been shown
    {"oneTimeSeen_*", Take::Further},
    {"vignette", Take::Further},
    {"adjust", Take::Further},
    {"ftue*", Take::Further},
    {"tutorialLevelCompleted", Take::Further},
    {"eventIntroSeen", Take::Further},
    {"notificationVolume*", Take::Further},
    {"lastSocialChannelTimestamps", Take::Further},
    {"connectedToFB", Take::ThisDevice},

    // Each day
    {"dailyLogin", Take::Further},
    {"dailyBonusLastReward", Take::Further},
    {"quests", Take::Feature},
    {"eventQuests", Take::Further},

    // Events
    {"events", Take::Feature},
    {"lootPool_progress_*", Take::Further},

    // Collections and their boxes
    {"collection*", Take::Further},
    {"collectionsDuplicateMeter", Take::Earned},
    {"boxStore", Take::Further},
    {"boxStore.boxPurchases", Take::Earned},
    {"boxStore.stickerPackPurchases", Take::Earned},

    // The features' records
    {"features", Take::Further},
    {"features.Avatars.firstLevel", Take::Offered},
    {"features.Avatars.selectedIndex", Take::Offered},
    {"features.Avatars.coins", Take::Earned},
    {"features.Avatars.uranium", Take::Earned},
    {"features.CascadeSales.CascadeSalesEvent.pendingPurchase", Take::ThisDevice},
    {"features.Components.duplicatedAmount", Take::Earned},
    {"features.ConfigModifier", Take::Offered},
    {"features.Diorama", Take::Feature},
    {"features.FirstTryWin.firstLevel", Take::Offered},
    {"features.FirstTryWin.history", Take::Earned},
    {"features.FirstTryWin.stars", Take::Earned},
    {"features.Heist", Take::Feature},
    {"features.LastOfferWithSameDiscount", Take::Offered},
    {"features.Misc.owedSpin", Take::ThisDevice},
    {"features.Misc.owedWin", Take::ThisDevice},
    {"features.Misc.round", Take::Feature},
    {"features.NUX.saleSeenOnSession", Take::ThisDevice},
    {"features.Narrative", Take::Offered},
    {"features.Narrative.FTUEShown", Take::Further},
    {"features.Narrative.tutorialShown", Take::Further},
    {"features.Narrative.pearls", Take::Earned},
    {"features.Narrative.seasonal_token*", Take::Earned},
    {"features.Narrative.seasons", Take::Feature},
    {"features.Narrative.seasonalSeasons", Take::Feature},
    {"features.Race", Take::Feature},
    {"features.SessionQuantitySale", Take::Offered},
    {"features.Stickers.stickers.*.duplicatedAmount", Take::Earned},
    {"features.ZivuzodeduSale", Take::Offered},
};

std::map<std::string_view, Rule::Merge>& featureRules() {
    static std::map<std::string_view, Rule::Merge> rules;
    return rules;
}

enum class Place { Elsewhere, Here, Below };

Place placeOf(std::string_view pattern, const Path& path) {
    const auto isNamed = [](std::string_view key, std::string_view name) {
        return name.ends_with('*') ? key.starts_with(name.substr(0, name.size() - 1)) : name == key;
    };
    const Path names = rt::StringUtil::split(pattern, '.');
    if (names.size() < path.size() || !std::equal(path.begin(), path.end(), names.begin(), isNamed))
        return Place::Elsewhere;
    return names.size() == path.size() ? Place::Here : Place::Below;
}

// ---- values that have no members ----

Value fewerOf(const Value& own, const Value& offered) {
    if (own.toDouble() <= 0) return offered;
    return offered.toDouble() <= 0 || own.toDouble() < offered.toDouble() ? own : offered;
}

Value allOf(const Value& own, Value offered) {
    for (const Value& element : own.elements())
        if (!std::ranges::count(offered.elements(), element)) offered.add(element);
    return offered;
}

Value furtherOf(const Value& own, const Value& offered) {
    if (own.isNumber() && offered.isNumber()) return own.toDouble() > offered.toDouble() ? own : offered;
    if (own.isArray() && offered.isArray()) return allOf(own, offered);
    if (own.isBool() && offered.isBool()) return own.toBool() || offered.toBool();
    return offered == "" ? own : offered;
}

Value sumOf(const Copies& copies) {
    if (!copies.own.isNumber() || !copies.offered.isNumber()) return copies.offered;
    const std::int64_t sum = copies.offered.toInt64() + copies.own.toInt64() - copies.common.toInt64();
    return std::clamp<std::int64_t>(sum, 0, std::numeric_limits<int>::max());
}

Value timesTogether(const Value& own, const Value& offered) {
    const rt::Milliseconds now = rt::runtime().time().now(), here = own.toInt64(), there = offered.toInt64();
    return here > now && there > now ? here + there - now : std::max(here, there);
}

Value valueOf(Take take, const Copies& copies) {
    const auto& [own, offered, common] = copies;
    if (own.isNothing() || offered.isNothing()) return own.isNothing() ? offered : own;
    switch (take) {
    case Take::Further:
    case Take::Feature: return furtherOf(own, offered);
    case Take::Fewer: return fewerOf(own, offered);
    case Take::Earned: return sumOf(copies);
    case Take::TimeLeft: return timesTogether(own, offered);
    case Take::ThisDevice: return own;
    case Take::Offered: break;
    }
    return offered;
}

// ---- the tree ----

Value mergeBelow(Path& path, Take take, const Copies& copies) {
    bool isDivided = false;
    for (const auto& row : TABLE) {
        const Place place = placeOf(row.path, path);
        isDivided |= place == Place::Below;
        if (place != Place::Here) continue;
        take = row.take;
        if (const auto rule = featureRules().find(row.path); rule != featureRules().end())
            return rule->second(copies);
    }
    // What comes from one copy comes whole.
    isDivided |= take != Take::Offered && take != Take::ThisDevice;
    const auto mayHaveMembers = [](const Value& value) { return value.isObject() || value.isNothing(); };
    const bool isTree = copies.own.isObject() || copies.offered.isObject();
    if (!isDivided || !isTree || !mayHaveMembers(copies.own) || !mayHaveMembers(copies.offered))
        return valueOf(take, copies);

    Value merged = Value::object();
    for (const Value* copy : {&copies.offered, &copies.own})
        for (const auto& [key, value] : copy->members()) {
            if (merged.has(key)) continue;
            path.push_back(key);
            merged.set(key, mergeBelow(path, take, copies[key]));
            path.pop_back();
        }
    return merged;
}

Value mergeApart(Take take, const Copies& copies) {
    Path nowhere{"", ""};  // no line of the table names it
    return mergeBelow(nowhere, take, copies);
}

}  // namespace

Rule::Rule(std::string_view path, Merge merge) {
    featureRules().emplace(path, merge);
}

Value merge(const Copies& copies) {
    Path path;
    return mergeBelow(path, Take::Offered, copies);
}

Value further(const Copies& copies) {
    return mergeApart(Take::Further, copies);
}

Value earned(const Copies& copies) {
    return mergeApart(Take::Earned, copies);
}

}  // namespace game::StateRecovery
