#include "app/startup/ClockMender.h"

#include "data/Log.h"
#include "runtime/Runtime.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/UserCleanUp.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Milliseconds MOST_DRIFT = 120'000;

enum class Moment {
    Past,  // when something was done
    Due    // when something comes
};

// A star stands for any text. A record without a key is the player's state.
constexpr struct {
    std::string_view record, path;
    Moment moment;
} MOMENTS[] = {
    {"com.fernlight.match.controller.LocalPersistence", "lastSavedTime", Moment::Past},
    {"com.fernlight.match.controller.LifeManager", "lastReplenishTimestamp", Moment::Past},
    {"com.fernlight.match.controller.LifeManager", "_video_ad_timestamp", Moment::Past},
    {"com.fernlight.match.controller.DailyBonusManager", "dailyBonusLastReward", Moment::Past},
    {"com.fernlight.match.controller.IronSourceManager", "*.*", Moment::Past},
    {"com.fernlight.match.controller.PlaySessionManager", "last_*", Moment::Past},
    {"com.fernlight.match.quests.QuestLog", "lastOnlineTime", Moment::Past},
    {"com.fernlight.match.features.events.raceEvent.persistence.RaceEventPersistence", "round.startTime",
     Moment::Past},
    {"com.fernlight.match.features.events.raceEvent.persistence.RaceEventPersistence",
     "round.lastProgressionTimestamp", Moment::Past},
    {"", "dailyBonusLastReward", Moment::Past},
    {"", "lastSocialChannelTimestamps.*.*", Moment::Past},
    {"", "statsPopupsShown*", Moment::Past},
    {"", "purchases.*.last_purchase_ut", Moment::Past},
    {"", "features.Ads.interstitial.lastFirstStart", Moment::Past},
    {"", "features.Misc.userStateEventsLastFix", Moment::Past},
    {"", "features.NUX.lastSeenSale", Moment::Past},
    {"", "features.Narrative.lastTimeClaimed*.date", Moment::Past},
    {"", "features.Rating.LastTimeCount", Moment::Past},
    {"", "quests.firstTimeQuestsWereActive", Moment::Due},  // the end of the set that began it
    {"", "quests.quests_expiration", Moment::Due},
    {"", "boxStore.*.give_free", Moment::Due},
    {"", "boxStore.*.timer", Moment::Due},
    {"", "features.Heist.freeEquipmentTime", Moment::Due},
    {"", "features.Ads.*.timeCap", Moment::Due},
};

bool matches(std::string_view name, std::string_view pattern) {
    const std::size_t star = pattern.find('*');
    if (star == pattern.npos) return name == pattern;
    return name.starts_with(pattern.substr(0, star)) && name.ends_with(pattern.substr(star + 1));
}

// Hands every moment at that path to `change`, in milliseconds. The saves hold some in seconds.
void changeMoments(Value& record, std::string_view path,
                   const std::function<rt::Milliseconds(rt::Milliseconds)>& change) {
    constexpr double FIRST_IN_MILLISECONDS = 1e11;  // as seconds, that would be the year 5138
    const std::size_t dot = std::min(path.find('.'), path.size());
    const std::string_view name = path.substr(0, dot), rest = path.substr(std::min(dot + 1, path.size()));
    const auto changed = [&](Value member) {
        if (!rest.empty()) changeMoments(member, rest, change);
        if (!rest.empty() || !member.isNumber()) return member;
        const int unit = member.toDouble() < FIRST_IN_MILLISECONDS ? 1000 : 1;
        const rt::Milliseconds before = Value(member.toDouble() * unit).toInt64(), after = change(before);
        return after == before ? member : Value(double(after) / unit);
    };
    const Value all = record;
    for (const auto& [key, member] : all.members())
        if (matches(key, name)) record.set(key, changed(member));
    for (std::size_t i = 0; name == "*" && i < all.elements().size(); ++i)
        record.setElement(i, changed(all[i]));
}

Value recordNamed(std::string_view key) {
    return key.empty() ? Singleton::gs().state() : Singleton::gs().recover(key);
}

void keep(std::string_view record, const Value& before, const Value& after) {
    if (!record.empty()) return Singleton::gs().persist(record, 0, after);
    for (const auto& [key, member] : after.members())
        if (member != before[key]) Singleton::gs().edit({key}, member);
}

}  // namespace

void putStoredMomentsRight() {
    const rt::Milliseconds now = rt::runtime().time().now();
    rt::Milliseconds latest = now;
    for (const auto& [record, path, moment] : MOMENTS) {
        if (moment != Moment::Past) continue;
        Value stored = recordNamed(record);
        changeMoments(stored, path, [&](rt::Milliseconds past) {
            latest = std::max(latest, past);
            return past;
        });
    }
    const rt::Milliseconds ahead = latest - now;
    if (ahead <= MOST_DRIFT) return;

    rt::getLogger("Startup").warn("The clock was %.1f hours ahead; what the player waits for moves back",
                                  double(ahead) / 3'600'000);
    UserCleanUp::takeBackIfItWasEarly();
    for (const auto& [record, path, moment] : MOMENTS) {
        const Value before = recordNamed(record);
        Value after = before;
        changeMoments(after, path,
                      [&](rt::Milliseconds stored) { return stored > now ? stored - ahead : stored; });
        if (after != before) keep(record, before, after);
    }
}

}  // namespace game
