#include "features/events/streak/MapAvatar.h"

#include "features/events/EventManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/social/pictures/SocialMugshotFetcher.h"
#include "features/store/SubscriptionManager.h"
#include "runtime/display/Image.h"
#include "services/config/ThemeManager.h"

namespace game {
namespace {

constexpr const char *TRUCK = "truck", *VIP_TRUCK = "truck_vip";
constexpr rt::Size DRIVER{83.5f, 83.5f};

const EventWinStreakDef* runningStreak() {
    const EventDef* event = Singleton::eventManager().runningStreak();
    return event && event->winstreak ? &*event->winstreak : nullptr;
}

bool hasVipTruck() {
    return !Singleton::subscriptionManager().getSubscriptionData(VIP_TRUCK).isNothing();
}

// Empty if the streak has no art of its own.
std::string streakArt(std::vector<std::string> EventWinStreakDef::*vip,
                      std::vector<std::string> EventWinStreakDef::*plain) {
    const int id = MapAvatar::getWinStreakTruckId();
    const auto entryOf = [id](const std::vector<std::string>& names) {
        const bool isOwn = id < std::ssize(names) && names[std::size_t(id)] != EventWinStreakDef::DEFAULT_ART;
        return isOwn ? names[std::size_t(id)] : "";
    };
    if (id < 0) return {};
    const std::string forSubscribers = entryOf(runningStreak()->*vip);
    const bool isVip = !forSubscribers.empty() && Singleton::themeManager().validateThemeCondition(TRUCK);
    return isVip ? forSubscribers : entryOf(runningStreak()->*plain);
}

std::string chooseTruck() {
    const std::string own = streakArt(&EventWinStreakDef::vipTrucks, &EventWinStreakDef::trucks);
    if (!own.empty()) return own;
    const ThemeManager& themes = Singleton::themeManager();
    const std::string season = themes.assetsAvailable() ? themes.currentSeasonalName() : "";
    if (season.empty()) return hasVipTruck() ? VIP_TRUCK : TRUCK;
    return std::string("truck_").append(season).append(
        season == ThemeManager::HALLOWEEN && hasVipTruck() ? "VIP" : "");
}

void show(rt::Image& driver, const rt::Texture& picture) {
    driver.setTexture(picture);
    driver.setBox(DRIVER);
}

}  // namespace

int MapAvatar::getWinStreakTruckId() {
    const EventWinStreakDef* streak = runningStreak();
    if (!streak) return -1;
    const EventDef& event = *Singleton::eventManager().runningStreak();
    if (const int reached = streak->goalsReachedBy(event.progress().currentProgress)) return reached;
    return hasVipTruck() || (!streak->trucks.empty() && streak->trucks[0] == EventWinStreakDef::DEFAULT_ART)
               ? -1
               : 0;
}

std::string MapAvatar::getParticleTruckTexture() {
    const std::string own =
        streakArt(&EventWinStreakDef::vipParticleTrucks, &EventWinStreakDef::particleTrucks);
    return own.empty() ? TRUCK : own;
}

void MapAvatar::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    auto* chosen = _sprite->find<rt::Container>(chooseTruck());
    if (!chosen) chosen = _sprite->find<rt::Container>(TRUCK);
    if (!chosen) return;
    for (const auto& truck : chosen->parent()->children()) truck->setVisible(truck.get() == chosen);

    auto& driver = part<rt::Image>(*chosen, "avatarImage");
    driver.setVisible(getWinStreakTruckId() < 0 || !runningStreak()->map_hideMugshot);
    if (driver.visible()) showDriver(driver);
}

void MapAvatar::showDriver(rt::Image& driver) {
    const AvatarsManager& avatars = Singleton::avatarsManager();
    if (avatars.enabled()) return show(driver, texture(avatars.selectedPortrait()));
    show(driver, texture("fb_portrait_orlo"));
    if (!Singleton::socialInterface().isFacebookConnected()) return;
    SocialMugshotFetcher::instance().fetchMugshotById(
        SocialDataManager::instance().me().profile().fbUid,
        guarded([shown = rt::Weak(driver)](const rt::Texture& picture) {
            shown.with([&](rt::Image& image) { show(image, picture); });
        }));
}

}  // namespace game
