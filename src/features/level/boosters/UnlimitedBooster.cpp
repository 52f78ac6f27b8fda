#include "features/level/boosters/UnlimitedBooster.h"

#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"

namespace game {

UnlimitedBooster::UnlimitedBooster(std::string_view name, rt::Milliseconds start, rt::Milliseconds expiration,
                                   bool isActive)
    : name(name), startTime(start), expirationTime(expiration), activated(isActive) {
    calculateInternalTime();
}

void UnlimitedBooster::calculateInternalTime() {
    internalTimer = expirationTime - rt::now();
}

rt::Value UnlimitedBooster::convertToObject() const {
    return rt::Value::object({{"boosterName", name},
                              {"boosterExpirationTime", expirationTime},
                              {"boosterStartTime", startTime},
                              {"boosterIsActive", activated}});
}

namespace UnlimitedBoosterView {
namespace {

void tell(const rt::Message<UnlimitedBoosterNews>& message, std::string_view boosterName,
          std::string text = {}) {
    bus().send(message, {std::string(boosterName), std::move(text)});
}

}  // namespace

void updatePreLevelInfiniteBoosterTime(const UnlimitedBooster& booster) {
    tell(NotificationType::UPDATE_UNLIMITED_PRE_LEVEL_TIME, booster.name,
         TimeFormat::formatTimeAbvSimplified(double(booster.internalTimer) / 1000));
}

void updateInventoryInfiniteBoosterTime(const UnlimitedBooster& booster) {
    const std::int64_t seconds = booster.internalTimer / 1000;
    tell(NotificationType::UPDATE_UNLIMITED_INVENTORY_TIME, booster.name,
         Singleton::textManager().getText("unlimited_for_generic") + " " +
             std::to_string(seconds / 3600 % 24) + "h " + std::to_string(seconds / 60 % 60) + "m " +
             std::to_string(seconds % 60) + "s");
}

void removeInfiniteBoosterFromPreLevel(std::string_view boosterName) {
    tell(NotificationType::REMOVE_UNLIMITED_PRE_LEVEL_UI, boosterName);
}

void removeInfiniteBoosterFromInventory(std::string_view boosterName) {
    tell(NotificationType::REMOVE_UNLIMITED_INVENTORY_UI, boosterName);
}

}  // namespace UnlimitedBoosterView
}  // namespace game
