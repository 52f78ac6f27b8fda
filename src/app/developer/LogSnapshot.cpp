// A snapshot of the player's state for the backend's log.
#include "features/events/EventManager.h"
#include "features/heist/HeistManager.h"
#include "features/promotions/CriteriaManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/SIWAManager.h"
#include "features/store/PiggyBankManager.h"
#include "services/Singleton.h"
#include "services/analytics/LoggingManager.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

namespace game {
namespace {

std::string line(std::string_view title, const rt::Value& value) {
    return std::string(title) + ": " + value.toString() + "\n";
}

std::string heading(std::string_view title) {
    return line("[LoggingManager] " + std::string(title), "");
}

std::string idsOf(const auto& events) {
    std::string ids;
    for (const EventDef& event : events) ids += event.id + " - ";
    return (ids.empty() ? "None" : ids) + "\n";
}

std::string userInfo() {
    const User& user = Singleton::user();
    const char* account = Singleton::socialInterface().isFacebookConnected() ? "Connected to Facebook\n"
                          : Singleton::siwaManager().isAppleConnected()      ? "Connected to Siwa\n"
                                                                             : "";
    return heading("User Info") + line("Unlocked Level", user.unlockedLevelId()) +
           line("Payer", user.isPayer()) + account +
           line("InfiniteLives", Singleton::lifeManager().infiniteActive());
}

std::string deltaInfo() {
    std::string labels;
    for (const std::string& label : Singleton::gs().configLabels()) labels += label + " - ";
    return heading("Deltas") + labels + "\n";
}

std::string eventsInfo() {
    const EventManager& events = Singleton::eventManager();
    return heading("Active Events") + idsOf(events.getActiveEvents()) +
           heading("Pending Dismiss/Claim Events") + idsOf(events.getEventsWithUnshownEndPopup());
}

std::string featuresInfo() {
    const auto offers = [](std::string_view key) {
        return Singleton::criteriaManager().isValidCriteria("offers", key).toBool();
    };
    return heading("Features") + line("Heist", Singleton::heistManager().isHeistActive()) +
           line("VessaSavings", Singleton::piggyBankManager().enabled()) +
           line("Zivuzodedu", offers("zivuzodedu")) + line("Pregame Offer", offers("pregameOffer"));
}

}  // namespace

std::string LoggingManager::snapshot(const LoggingManagerConfigVO& wanted) {
    return (wanted.userInfo ? userInfo() : "") + (wanted.deltaInfo ? deltaInfo() : "") +
           (wanted.eventsInfo ? eventsInfo() : "") + (wanted.featuresInfo ? featuresInfo() : "");
}

}  // namespace game
