#include "features/promotions/PopupFlowManager.h"

#include "features/loading/LoadingPopup.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {

using namespace NotificationType;

// Asks the popup itself, as a popup that is closed by force sends no message.
static bool isOpen(const rt::Weak<BaseUIBuilderPopup>& popup) {
    return popup && popup.get()->state() == BaseUIBuilderPopup::State::Open;
}

PopupFlowManager& Singleton::popupFlowManager() {
    return service<PopupFlowManager>();
}

void PopupFlowManager::injectDependencies(ServicesManager&) {
    on(bus(), START_GAME, [this] {
        FLPopUpManager::clearQueue();  // home's remaining popups must not cover the level
        FLPopUpManager::closeAllPopUps();
        _shown.erase(std::string(OUT_OF_LIVES));
    });
    on(bus(), OUT_OF_LIFE, [this] { setShown(OUT_OF_LIVES); });  // RootScreen opens the popup
    listenForLoadingPopups();
    Singleton::ratingManager();  // created here, so that it hears of the first win
    on(bus(), SHOW_DAILY_BONUS_POPUP, [] { NamedPopups::queueOnce("DailyWheelPopup"); });
    on(bus(), DAILY_LOGIN_CLAIM_EXPIRATION, [] { NamedPopups::display("DailyLoginMissADayPopup"); });
    on(bus(), EVENT_SPECIAL_FLOW, [this] { eventSpecialFlow(); });
    on(bus(), WEEKEND_LEAGUE_ROUND_FINISHED, [this] { checkWeekendLeagueRewards(); });
    on(bus(), NOT_ENOUGH_PEARLS, [](int needed) {
        if (needed != 0) NamedPopups::display("NarrativeNotEnoughPearlsPopup", {.amount = needed});
    });
    on(bus(), NOT_ENOUGH_SEASONAL_TOKENS, [](int lacking) {
        if (lacking != 0) NamedPopups::display("NarrativeNotEnoughSeasonalTokensPopup");
    });
    on(bus(), STORE_POPUP_OPEN, [this](const StoreWish& wish) { openStorePopup(wish.minValue); });
    on(bus(), DISPLAY_SETTINGS_SLIDEOUT, [] { NamedPopups::queue("MainMapSettingsRevampPopup"); });
    on(bus(), SHOW_QUESTS, [] { NamedPopups::queue("BottomHUDPopup", {.subject = "quests"}); });
    on(bus(), STORE_POPUP_CLOSED, [this] { _storePopup = nullptr; });
}

bool PopupFlowManager::offer(const std::string& name, const rt::Ref<BaseUIBuilderPopup>& popup, Place place,
                             rt::Action shown) {
    if (!popup || isOffered(name)) return false;
    _offered[name] = *popup;
    rt::Action note = [this, name, shown = std::move(shown)] {
        setShown(name);
        if (shown) shown();
    };
    place == Place::First ? popup->insertFirstInQueue(std::move(note)) : popup->pushToQueue(std::move(note));
    return true;
}

bool PopupFlowManager::isOffered(const std::string& name) const {
    const auto known = _offered.find(name);
    return isShown(name) || (known != _offered.end() && known->second);
}

// Both popups close themselves on "hideLoadingPopup".
void PopupFlowManager::listenForLoadingPopups() {
    on(bus(), SHOW_LOADING_POPUP, [this] {
        if (isOpen(_loadingPopup)) return;
        const auto popup = rt::make<LoadingPopup>();
        _loadingPopup = *popup;
        popup->displayPopUp();
    });
    on(bus(), SHOW_NARRATIVE_LOADING_POPUP, [this] {
        if (!isOpen(_narrativeLoadingPopup))
            _narrativeLoadingPopup = NamedPopups::display("NarrativeLoadingPopup");
    });
}

void PopupFlowManager::openStorePopup(int minValue) {
    if (isOpen(_storePopup)) return;
    const std::string variant = BootstrapConfig::getFeaturesConfig()->storeVariant;
    _storePopup = NamedPopups::display(
        "RevampStorePopup", {.subject = variant.empty() ? "control" : variant, .amount = minValue});
}

}  // namespace game
