#include "features/events/popups/EventIntroPopup.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/modules/EventRoundsModule.h"
#include "features/events/popups/EventHelpPopup.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/RewardElement.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/bus/NotificationType.h"
#include "services/config/ConfigsNames.h"
#include "services/config/ThemeManager.h"
#include "services/player/Components.h"
#include "ui/ContainerButton.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace EventTypes;

const PopupClasses::Entry ENTRY{EventIntroPopup::NAME, EventPopup::named<EventIntroPopup>};

std::string_view keyOf(EventIntroPopup::Occasion occasion) {
    constexpr std::string_view KEYS[] = {"intro", "reminder", "cooldown"};
    return KEYS[int(occasion)];
}

const RewardDef* firstComponentOf(const EventDef& event) {
    for (const EventGoalDef& goal : event.getGoals())
        for (const RewardDef& reward : goal.rewards)
            if (event.minimap && reward.type == Rewarder::REWARD_COMPONENT) return &reward;
    return nullptr;
}

// The last goal's prize, or in a contest the winner's.
Rewards prizeOf(const EventDef& event) {
    if (event.tvt && event.roundsModule) {
        const int round = std::max(0, event.roundsModule->currentRound());
        const Rewards won = event.roundsModule->getRoundRewards(round, 0, RoundDef::Outcome::Won);
        if (!won.empty()) return won;
    } else if (event.standings()) {
        if (const Rewards winners = event.standings()->getRewardsForRank(0); !winners.empty()) return winners;
    }
    return event.getGoals().empty() ? Rewards() : event.getGoals().back().rewards;
}

void playEvent(const std::string& eventId) {
    if (const EventDef* event = Singleton::eventManager().getEvent(eventId))
        Singleton::popupFlowManager().eventPlayPopup(*event);
}

}  // namespace

EventIntroPopup::EventIntroPopup(const EventDef& event, Options options)
    : EventPopup(options.popupName, event.layoutOf(keyOf(options.occasion), options.defaultLayout), event,
                 BackKey::Closes),
      _definition(event.getPopup(keyOf(options.occasion)).value_or(EventPopupDef{})), _info(options.info) {}

void EventIntroPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.maybe("title", _title);
    b.maybe("message", _message);
    b.maybe("message2", _message2);
    b.maybe("imageInstance", _imageInstance);
    b.maybe("badge", _badge);
    b.maybe("prizes", _prizes);
    b.maybe("turboIcon", _turboIcon);
    b.maybe("collectionImage", _collectionImage);
    b.maybe("button_close", _button_close);
    b.maybe("eventBtn", _eventBtn);
    b.maybe("playBtn", _playBtn);
    b.maybe("helpButton", _helpButton);
}

void EventIntroPopup::init() {
    EventPopup::init();
    UserEventProgressVO::markAsShown(_event.id, UserEventProgressVO::EXPLAINED);
    if (rt::DisplayObject* timer = _sprite->find("timer"); timer && _event.kind().stake == EventKind::Streak)
        timer->setVisible(false);
    showTexts();
    if (_imageInstance && !_definition.image.empty())
        RewardElement::showIcon(*_imageInstance, _definition.image);
    if (_badge && !_event.badgeImage.empty()) RewardElement::showIcon(*_badge, _event.badgeImage);
    showWhatThereIsToWin();

    tap(_button_close, [this] { onExit(); });
    tap(_helpButton, [this] { onHelp(); });
    for (ContainerButton* play : {_eventBtn, _playBtn}) tap(play, [this] { onPlay(); });
    if (_info && _button_close) _button_close->setVisible(false);
    if (_info && _playBtn)
        part<rt::TextField>(*_playBtn, "contemp_stroke_86").setText(localized("play_button_label"));

    if (_turboIcon) {
        const EventDef* highlighted = Singleton::eventManager().highlightedEvent();
        _turboIcon->setVisible(highlighted && !highlighted->playIcon.empty());
        if (_turboIcon->visible()) RewardElement::showIcon(*_turboIcon, highlighted->playIcon);
    }
    exitWhenItExpires();
    setBackground();
}

void EventIntroPopup::showTexts() {
    std::string message = _definition.message.empty() ? "" : localized(_definition.message);
    if (!_definition.message2.empty())
        message.append(message.empty() ? "" : "\n").append(localized(_definition.message2));
    if (_message && !message.empty()) _message->setText(message);
    if (_message2 && !_definition.buttonKey.empty()) _message2->setText(localized(_definition.buttonKey));
    if (_title && !_definition.bannerText.empty()) _title->setText(localized(_definition.bannerText));
}

void EventIntroPopup::showWhatThereIsToWin() {
    constexpr float WIDTH = 420;
    if (const RewardDef* component = firstComponentOf(_event); component && _collectionImage) {
        RewardElement::showIcon(*_collectionImage, collectibleOf(component->name));
        _collectionImage->setVisible(true);
        if (rt::DisplayObject* usual = _sprite->find("single_reward")) usual->setVisible(false);
    }
    if (!_prizes) return;
    Rewards prizes = prizeOf(_event);
    for (const std::string& picture : _definition.images) prizes.push_back({.asset = picture});
    showPrizes(*_prizes, prizes, WIDTH);
    for (const auto& shown : _prizes->children())
        if (const auto element = shown.as<RewardElement>())
            element->amount().setVisible(!element->reward().empty());
}

void EventIntroPopup::setBackground() {
    if (!_backgrounds.quadSprite || !_backgrounds.orderFulfillmentMode) return;
    _backgrounds.orderFulfillmentMode->setVisible(true);
    for (const auto& child : _backgrounds.orderFulfillmentMode->children())
        child->setTint(ThemeManager::getColorOf("popups_icons", "normal"));
}

void EventIntroPopup::onPlay() {
    const rt::Ref<EventIntroPopup> self(this);
    closePopUp();
    if (!_info && !hasExpired()) afterVignette(_event.startVignette, [self] { self->showEventPopup(); });
}

void EventIntroPopup::showEventPopup() {
    const EventKind& kind = _event.kind();
    if (kind.road == EventKind::Trail) return openMap(_event.id);
    if (kind.isForTeams()) return playEvent(_event.id);
    if (_event.type == EVENT_TYPE_COLLECTION) return rt::make<EventHelpPopup>(_event)->insertFirstInQueue();
    if (_event.type == EVENT_TYPE_PLAYER_VS_PLAYER) return explainThePrizes();
    const bool opensByItself = !kind.intro.empty() || _event.login;
    if (!opensByItself && !kind.home.empty()) NamedPopups::queueFirst(kind.home, {.eventId = _event.id});
}

void EventIntroPopup::explainThePrizes() {
    bus().send(NotificationType::FORCE_CLOSE_POPUPS);
    if (_event.isWeekendLeague()) return;
    const auto prizes =
        makePopupNamed("EventLeaderBoardHelpPopupV2",
                       {.eventId = _event.id, .onConfirm = [id = _event.id] { playEvent(id); }});
    rt::make<EventHelpPopup>(_event, EventHelpPopup::Options{.introPopup = prizes})->insertFirstInQueue();
}

}  // namespace game
