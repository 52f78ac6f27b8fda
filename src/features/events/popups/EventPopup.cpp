#include "features/events/popups/EventPopup.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/events/popups/EventHelpPopup.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardPopup.h"
#include "features/story/AssetLoaderController.h"
#include "features/story/Narrative.h"
#include "features/story/Vignettes.h"
#include "runtime/text/TextField.h"
#include "services/ScreenID.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

namespace game {

const EventDef* EventPopup::eventOf(const PopupContext& context) {
    return Singleton::eventManager().getConfiguredEvent(context.eventId);
}

void EventPopup::afterVignette(const std::string& vignette, const std::function<void()>& then) {
    User& user = Singleton::user();
    if (vignette.empty() || Singleton::narrativeManager().switchedOn() || user.getVignetteWatched(vignette))
        return then();
    user.setVignetteWatched(vignette);
    AssetLoaderController::instance().loadScenesForVignettesOnDemand(
        [vignette, then] { rt::make<VignettePopup>(vignette, then)->displayPopUp(); }, vignette);
}

std::vector<std::string> VignetteDataManager::vignettesOfEvents() {
    std::vector<std::string> keys;
    for (const EventDef& event : Singleton::eventManager().getActiveEvents())
        keys.insert(keys.end(), {event.startVignette, event.midVignette, event.endVignette});
    return keys;
}

void EventPopup::openMap(const std::string& eventId) {
    bus().send(NotificationType::FORCE_CLOSE_POPUPS);
    EventManager& events = Singleton::eventManager();
    if (const EventDef* event = events.getEvent(eventId); event && event->minimap)
        events.mapFlowOf(*event).showMapPopup();
}

std::string EventPopup::questIconOf(const EventDef& event) {
    const rt::Value& quest = event.getQuestObject();
    return quest.isObject() ? GenericQuestManager::getIconTexture(QuestVO::from(quest)) : event.badgeImage;
}

void EventPopup::displayPopUp(rt::Action shown) {
    const bool hasEndedMeanwhile = !_event.expired && hasExpired() && FLPopUpManager::hasPopupInQueue(*this);
    if (hasEndedMeanwhile && ScreenID::active() == ScreenID::MAIN_MAP_SCREEN)
        return BaseUIBuilderPopup::closePopUp();
    UIBuilderPopup::displayPopUp(std::move(shown));
}

void EventPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.maybe("timerText", _timerText);
}

void EventPopup::init() {
    // Without a server, some events last for decades. They show no countdown.
    constexpr double A_YEAR = 365 * 86'400'000.0;
    UIBuilderPopup::init();
    if (_timerText) Singleton::eventManager().startTimer(*_timerText, _event.id);
    if (rt::DisplayObject* timer = _sprite->find("timer"))
        timer->setVisible(!hasExpired() && _event.endTime - EventClock::now() < A_YEAR);
}

bool EventPopup::hasExpired() const {
    const EventDef* event = Singleton::eventManager().getConfiguredEvent(_event.id);
    return !event || event->expired;
}

bool EventPopup::tellIfOffline(std::string_view textKey, std::string_view buttonKey) {
    if (Singleton::networkAvailable()) return false;
    TextManager& texts = Singleton::textManager();
    rt::make<GenericPopup>(texts.getText("no_internet_connection_title"), texts.getText(textKey),
                           buttonKey.empty() ? "" : texts.getText(buttonKey))
        ->pushToQueue();
    return true;
}

void EventPopup::exitWhenItExpires() {
    on(bus(), NotificationType::EVENT_EXPIRED, [this](const AboutEvent& expired) {
        if (expired.id == _event.id && !isClosing()) onExit();
    });
}

void EventPopup::showHelp() const {
    rt::make<EventHelpPopup>(_event)->displayPopUp();
}

void EventPopup::showBalance(rt::TextField& field, const std::string& currency) {
    const auto show = [shown = rt::Weak(field), currency] {
        if (shown) shown.get()->setText(std::to_string(Singleton::user().getCurrencyBalance(currency)));
    };
    show();
    on(bus(), NotificationType::CURRENCY_UPDATED, show);
}

void EventPopup::showPrizes(rt::Container& place, const Rewards& rewards, float width, float largestScale) {
    constexpr float PITCH = 112;
    const auto count = float(rewards.size());
    const float scale = std::min(largestScale, width / (PITCH * count));
    place.removeChildren();
    for (float column = (1 - count) / 2; const RewardDef& reward : rewards) {
        auto& element = place.add<RewardElement>(reward, RewardElement::PLAIN_LAYOUT);
        element.alignPivot();
        element.setScale(scale);
        element.setX(column++ * PITCH * scale);
    }
}

void SingleRewardPopup::takeTheEventsWords() {
    const EventDef* event = Singleton::eventManager().getEvent(_options.eventId);
    const auto words = event ? event->getPopup("reward") : std::nullopt;
    if (!words) return;
    if (!words->bannerText.empty()) _title->setText(localized(words->bannerText));
    if (!words->message.empty()) _message->setText(localized(words->message));
}

}  // namespace game
