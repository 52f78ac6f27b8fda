#include "features/rewards/Rewarder.h"

#include "data/Log.h"
#include "data/OrderedMap.h"
#include "features/rewards/Reward.h"
#include "features/rewards/RewardGeneralSystem.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/TapAnywhereRewardPopup.h"
#include "services/analytics/TrackingManager.h"
#include "services/device/CrashUploader.h"
#include "services/gs/GS.h"
#include "services/sound/SoundIds.h"
#include "services/sound/SoundNotification.h"

namespace game {

static void report(const std::string& what) {
    rt::getLogger("Rewards").warn("%s", what.c_str());
    Singleton::crashUploader().uploadErrorCustomText(what);
}

rt::Ref<BaseUIBuilderPopup> makeRewardPopup(const RewardDef& reward, const RewardOccasion& occasion) {
    if (!canBeShown(reward)) return nullptr;
    if (const auto* make = RewardPopupClasses::find(reward.type)) return (*make)(reward, occasion);
    return rt::make<RewardPopup>(reward, RewardPopup::Options{.eventId = occasion.eventId,
                                                              .goalID = occasion.goalId,
                                                              .messageKey = occasion.messageKey});
}

rt::Ref<BaseUIBuilderPopup> makeRewardPopup(const Rewards& parts, const RewardOccasion& occasion) {
    if (parts.empty()) return nullptr;
    return parts.size() == 1 ? makeRewardPopup(parts.front(), occasion)
                             : rt::make<TapAnywhereRewardPopup>(parts);
}

std::vector<Rewards> byPrize(const Rewards& granted) {
    std::vector<Rewards> prizes;
    for (const RewardDef& reward : granted) {
        const bool isTheRest = !prizes.empty() && !reward.originalRewardName.empty() &&
                               reward.originalRewardName == prizes.back().front().name;
        if (!isTheRest) prizes.emplace_back();
        prizes.back().push_back(reward);
    }
    return prizes;
}

}  // namespace game

namespace game::Rewarder {
namespace {

constexpr int MOST_REPLACEMENTS = 16;  // a longer chain of replacements would never end

std::unique_ptr<Reward> rewardFor(const RewardDef& def, Text origin) {
    if (def.empty() || def.type == REWARD_TEAM_VS_TEAM_POINTS) return nullptr;
    if (const auto* make = RewardClasses::find(def.type)) return (*make)(def, origin);
    report("no logic found for " + def.type + " from " + std::string(origin));
    return nullptr;
}

RewardDef award(Reward& reward, Text origin, Tracking tracking) {
    if (!reward.canBeAwarded()) return {};
    Singleton::gs().saveSoon();
    reward.award();
    const RewardDef& given = reward.def();
    SoundNotification::play(SoundIds::SOUND_CLAIM_QUEST_REWARD_URANIUM);
    if (tracking == Tracking::On)
        Singleton::trackingManager().collectionsBonus(given.name, given.wholeAmount(),
                                                      given.getTrackingType(), origin);
    return given;
}

// Checks again what fits, because an earlier reward of the same claim may have filled the player's stock.
void claimInto(Rewards& granted, const RewardDef& def, Text origin, Tracking tracking, int turns = 0) {
    for (const RewardDef& part : Singleton::rewardGeneralSystem().whatFits(def)) {
        auto reward = rewardFor(part, origin);
        const bool resolves = reward && reward->replacement();
        if (resolves && turns < MOST_REPLACEMENTS) {
            claimInto(granted, *reward->replacement(), origin, Tracking::On, turns + 1);
            continue;
        }
        if (resolves) {
            report("The reward " + def.toString() + " never comes to anything");
            reward = rewardFor(consolationPrize(), origin);
        }
        granted.push_back(reward && !reward->replacement() ? award(*reward, origin, tracking) : RewardDef());
    }
}

// Two types ignore the mode: an avatar is always shown at once, and a pack is always queued.
RewardShow::Mode modeFor(const RewardDef& reward, const RewardShow& show) {
    if (reward.type == REWARD_AVATAR) return RewardShow::AtOnce;
    return reward.type == REWARD_STICKER_PACK ? RewardShow::Queued : show.mode;
}

// Removes the stickers that came from packs, and returns them by pack. Each pack has its own popup, which
// opens after those of the other rewards.
rt::OrderedMap<Rewards> takePacksOutOf(Rewards& rewards) {
    rt::OrderedMap<Rewards> packs;
    std::erase_if(rewards, [&](const RewardDef& reward) {
        if (!reward.parent.empty()) packs[reward.parent].push_back(reward);
        return !reward.parent.empty();
    });
    return packs;
}

void open(BaseUIBuilderPopup& popup, RewardShow::Mode mode) {
    switch (mode) {
    case RewardShow::Queued: return popup.pushToQueue();
    case RewardShow::First: return popup.insertFirstInQueue();
    case RewardShow::AtOnce: return popup.displayPopUp();
    }
}

}  // namespace

RewardDef claimReward(const RewardDef& def, Text origin, Tracking tracking) {
    return claimRewards({def}, origin, tracking).front();
}

Rewards claimRewards(const Rewards& rewards, Text origin, Tracking tracking) {
    Rewards granted;
    for (const RewardDef& reward : rewards) claimInto(granted, reward, origin, tracking);
    return granted;
}

void makeTimeWhole(const Rewards& told, const Rewards& all) {
    constexpr double WORTH_IT = 60'000;
    for (RewardDef lost : told) {
        const std::unique_ptr<Reward> given = lost.isTimed() ? rewardFor(lost, "time") : nullptr;
        if (!given || !given->canBeAwarded()) continue;
        lost.amount = -double(std::max<rt::Milliseconds>(given->timeLeft(), 0));
        for (const RewardDef& other : all)
            if (other.type == lost.type && other.name == lost.name) lost.amount += other.amount;
        if (lost.amount >= WORTH_IT) rewardFor(lost, "time")->award();
    }
}

void showRewardPopup(const RewardDef& reward, RewardShow show) {
    showRewardPopups({reward}, std::move(show));
}

void showRewardPopups(const Rewards& rewards, RewardShow show) {
    Rewards shown = rewards;
    std::erase_if(shown, [](const RewardDef& reward) { return reward.empty(); });

    const rt::OrderedMap<Rewards> packs = takePacksOutOf(shown);
    std::vector<std::pair<rt::Ref<BaseUIBuilderPopup>, RewardShow::Mode>> popups;
    if (show.inOnePopup && !shown.empty()) {
        popups.emplace_back(rt::make<TapAnywhereRewardPopup>(shown), show.mode);
    } else {
        for (Rewards& prize : byPrize(shown)) {
            RewardDef& reward = prize.front();
            if (reward.type == REWARD_AVATAR && !show.useAvatarPopUp) reward.type.clear();
            if (auto popup = makeRewardPopup(prize, {.eventId = show.eventId,
                                                     .rolledStickers = show.rolledStickers,
                                                     .messageKey = show.messageKey}))
                popups.emplace_back(std::move(popup), modeFor(reward, show));
        }
    }
    for (const auto& [pack, stickers] : packs)
        popups.emplace_back(
            makeRewardPopup({std::string(REWARD_STICKER_PACK), pack}, {.rolledStickers = stickers}),
            RewardShow::Queued);
    if (popups.empty()) return show.onClose ? show.onClose() : void();
    popups.back().first->setExitCallback(std::move(show.onClose));
    for (const auto& [popup, mode] : popups) open(*popup, mode);
}

}  // namespace game::Rewarder
