#include "features/social/avatars/AvatarsManager.h"

#include "board/definitions/LevelDef.h"
#include "features/social/avatars/AvatarGoals.h"
#include "features/social/data/SocialDataManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/SocialNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

#include <algorithm>

namespace game {
namespace {

using namespace NotificationType;
using namespace UserData;
using rt::Value;
using Text = std::string_view;

Value kept(Text member) {
    return Singleton::user().getFeatureData(F_AVATARS, member);
}

void keep(Text member, Value value) {
    Singleton::user().setFeatureData(F_AVATARS, member, std::move(value));
}

const SavedMembers AVATARS{"features.Avatars",
                           {{"firstLevel", Take::Offered},
                            {"selectedIndex", Take::Offered},
                            {"avatarFTUE", Take::Further},
                            {"avatarsList", Take::Further, When::Noted},
                            {"levelsPlayed", Take::Further},
                            {"levelProgress", Take::Further},
                            {"purchased", Take::Earned},
                            {"spend", Take::Earned}}};

std::string entryOf(const AvatarDef& avatar) {
    return User::composeFeatureDataMember({DM_AVATAR_LIST, avatar.avatarId});
}

int minLevel() {
    return BootstrapConfig::getFeaturesConfig()->avatarFeature["minLevel"].toInt();
}

Text goalKeyOf(const LevelDef& level) {
    const bool goesByFigure = level.mode == "collect_target" || level.mode == "boss_battle";
    const std::string figure = level.firstArmature();  // "vessa_collection" is a costume of "vessa"
    return AvatarGoals::goalKeyOf(goesByFigure ? Text(figure).substr(0, figure.find('_')) : Text(level.mode));
}

}  // namespace

AvatarsManager& Singleton::avatarsManager() {
    return service<AvatarsManager>();
}

void AvatarsManager::injectDependencies(ServicesManager&) {
    if (enabled() && kept(DM_FIRST_LEVEL).toInt() == 0)
        keep(DM_FIRST_LEVEL, Singleton::user().unlockedLevelId());
    on(bus(), PRE_MAP_READY, [this] { checkUnlockedAvatars(); });
    on(bus(), CHECK_FOR_UNLOCKED_AVATARS, [this] { checkUnlockedAvatars(); });
}

bool AvatarsManager::enabled() const {
    return BootstrapConfig::getFeaturesConfig()->avatarFeature["enabled"].toBool() &&
           Singleton::user().unlockedLevelId() >= minLevel();
}

// ---- winning avatars ----

bool AvatarsManager::isUnlocked(const AvatarDef& avatar) {
    return kept(entryOf(avatar)).isObject();
}

int AvatarsManager::unlockedCount() const {
    return int(std::ranges::count_if(AvatarsConfigVO::get()->avatars, &isUnlocked));
}

double AvatarsManager::percentAvatarsUnlocked() const {
    const std::size_t all = AvatarsConfigVO::get()->avatars.size();
    return all == 0 ? 0 : unlockedCount() / double(all);
}

bool AvatarsManager::canUnlock(Text avatarId) const {
    const auto config = AvatarsConfigVO::get();
    const AvatarDef* avatar = config->find(avatarId);
    return avatar && !isUnlocked(*avatar);
}

void AvatarsManager::claimAvatarReward(Text avatarId, Bought bought) {
    const auto config = AvatarsConfigVO::get();
    if (canUnlock(avatarId)) unlockAvatar(*config->find(avatarId), bought, From::Play);
}

// Home announces each avatar whose DM_AVATAR_REWARD_SEEN is false.
void AvatarsManager::unlockAvatar(const AvatarDef& avatar, Bought bought, From from) {
    const bool isBought = bought == Bought::Yes;
    keep(entryOf(avatar), Value::object()
                              .set(DM_AVATAR_NAME, avatar.avatarName)
                              .set(DM_AVATAR_MENU_SEEN, isBought)
                              .set(DM_AVATAR_REWARD_SEEN, isBought || from == From::Tutorial)
                              .set(DM_AVATAR_UNLOCKED_TIME, rt::now())
                              .set(DM_AVATAR_PURCHASED, isBought));
    _lastUnlocked = avatar;
    bus().send(AVATAR_UNLOCKED, avatar.avatarId);
    bus().send(SELECTED_AVATAR_CHANGED);
}

// Until the tutorial has introduced avatars, the player has only the first one, which comes without a popup.
void AvatarsManager::checkUnlockedAvatars(From from) {
    const auto config = AvatarsConfigVO::get();
    const bool areIntroduced = kept(DM_AVATAR_FTUE).toBool();
    if (!areIntroduced && Singleton::user().unlockedLevelId() < minLevel()) return;
    for (const AvatarDef& avatar : config->avatars) {
        if (isUnlocked(avatar) || !AvatarGoals::goalAchieved(avatar)) continue;
        if (areIntroduced) {
            unlockAvatar(avatar, Bought::No, from);
            Singleton::trackingManager().gameBonusItem(avatar.avatarId, 1, avatar.goalType);
        } else if (avatar.goalType == AvatarGoals::LEVEL_REACH && avatar.requiredGoalAmount == minLevel()) {
            unlockAvatar(avatar, Bought::No, from);
            setSeen(avatar);
        }
    }
}

void AvatarsManager::setSeen(const AvatarDef& avatar) {
    keep(entryOf(avatar),
         kept(entryOf(avatar)).set(DM_AVATAR_MENU_SEEN, true).set(DM_AVATAR_REWARD_SEEN, true));
}

std::optional<AvatarDef> AvatarsManager::getLastUnlockedAvatar() {
    if (_lastUnlocked) setSeen(*_lastUnlocked);  // or home would announce it as well
    return std::exchange(_lastUnlocked, std::nullopt);
}

// Adds the win to the counter for an avatar's goal. Wins in an event's levels are always added. A level of
// the main map is added only once, and only if the player has won a new level since avatars became available.
void AvatarsManager::onLevelWin(const LevelDef& level) {
    const std::string id = std::to_string(level.numericId);
    Value played = kept(DM_LEVELS_PLAYED);
    if (!played.isObject()) played = Value::object({{"levels", Value::object()}});
    const bool isNew = !played.has(id);
    const bool hasBegun = kept(DM_FIRST_LEVEL).toInt() < Singleton::user().unlockedLevelId();
    const Text goal = goalKeyOf(level);
    if (!goal.empty() && (!level.source.empty() || (hasBegun && isNew))) {
        Value counts = kept(DM_LEVEL_PROGRESS);
        if (!counts.isObject()) counts = Value::object();
        keep(DM_LEVEL_PROGRESS, counts.set(goal, counts[goal].toInt() + 1));
    }
    if (isNew) keep(DM_LEVELS_PLAYED, played.set(id, "played"));
}

// ---- wearing an avatar ----

int AvatarsManager::selectedIndex() const {
    return kept(DM_SELECTED_INDEX).toInt();
}

void AvatarsManager::setSelectedIndex(int id) {
    if (id == selectedIndex()) return;
    keep(DM_SELECTED_INDEX, id);
    SocialDataManager& profile = SocialDataManager::instance();
    SocialDataVO shown = profile.getData();
    shown.selectedAvatar = id;
    profile.setData(shown);
    bus().send(SELECTED_AVATAR_CHANGED, selectedId());
}

void AvatarsManager::equipAvatar(const AvatarDef& avatar) {
    setSelectedIndex(avatar.id);
    if (!isUnlocked(avatar)) return;
    setSeen(avatar);
    bus().send(SELECTED_AVATAR_CHANGED);
}

std::string AvatarsManager::selectedId() const {
    const auto config = AvatarsConfigVO::get();
    const AvatarDef* worn = config->at(selectedIndex());
    return worn ? worn->avatarId : "";
}

std::string AvatarsManager::getAvatarAssetIdFromAvatarIdString(Text avatarId) const {
    const auto config = AvatarsConfigVO::get();
    const AvatarDef* avatar = config->find(avatarId);
    return avatar ? avatar->avatarAsset : std::string(avatarId);
}

std::string AvatarsManager::portraitAt(int id) const {
    const auto config = AvatarsConfigVO::get();
    const AvatarDef* avatar = enabled() ? config->at(id) : nullptr;
    return avatar ? avatar->avatarAsset : std::string(DEFAULT_PORTRAIT);
}

}  // namespace game
