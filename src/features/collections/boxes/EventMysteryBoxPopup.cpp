// Sells the box of a live event for that event's own currency.
#include "features/collections/CollectibleManager.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxRewardSequence.h"
#include "features/events/EventManager.h"
#include "features/events/popups/EventPopup.h"
#include "features/rewards/Rewards.h"
#include "runtime/text/TextField.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

class EventMysteryBoxPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventMysteryBoxPopup";
    explicit EventMysteryBoxPopup(const EventDef& event)
        : EventPopup(NAME, event.layoutOf("mystery_box", "event_holidaily_mystery_box_store_popup"), event,
                     BackKey::Closes),
          _module(*event.mysterybox),
          _boxStoreObject(rt::readRecord<AbstractStoreObject>(rt::writeRecord(_module.boxStoreObject))) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void refresh();
    void buy();

    EventMysteryBoxDef _module;
    AbstractStoreObject _boxStoreObject;
    ContainerButton *_button_help = nullptr, *_button_close = nullptr, *_addCoal = nullptr,
                    *_mboxSmallBtn = nullptr;
    rt::TextField *_coalText = nullptr, *_smallBoxTF = nullptr;
    rt::DisplayObject* _smallLockedImg = nullptr;
};

void EventMysteryBoxPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("button_help", _button_help);
    b.need("button_close", _button_close);
    b.need("addCoal", _addCoal);
    b.need("mboxSmallBtn", _mboxSmallBtn);
    b.need("coalText", _coalText);
    b.need("smallBoxTF", _smallBoxTF);
    b.need("smallLockedImg", _smallLockedImg);
}

void EventMysteryBoxPopup::init() {
    EventPopup::init();
    on(bus(), NotificationType::CURRENCY_UPDATED, [this] { refresh(); });
    tap(_button_help, [this] { showHelp(); });
    tap(_button_close, [this] { closePopUp(); });
    tap(_mboxSmallBtn, [this] { buy(); });
    tap(_addCoal, [this] {
        NamedPopups::display("EventCurrencyStorePopup", {.eventId = _event.id, .subject = _module.currency});
    });
    exitWhenItExpires();
    _mboxSmallBtn->alphaWhenDisabled = 1;
    refresh();
}

void EventMysteryBoxPopup::refresh() {
    _mboxSmallBtn->setEnabled(_module.canPurchase());
    _smallLockedImg->setVisible(!_module.canPurchase());
    _coalText->setText(std::to_string(Singleton::user().getCurrencyBalance(_module.currency)));
    _smallBoxTF->setText(std::to_string(_boxStoreObject.price()));
}

void EventMysteryBoxPopup::buy() {
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    const Rewards drawn = BoxOpening::tableOf(_module.lootTable).whatCanBeWon().rollForPrize();
    if (rewards.validateRewardFromRewards(drawn).empty() || !_boxStoreObject.buy()) return;
    Singleton::collectibleManager().duplicateMeter = Singleton::user().collectionDuplicateMeter();
    const Rewards granted = rewards.claimRewards(drawn, "mysteryBox_event");
    // Shows the prizes at once: in the queue, their popups might wait until this popup is closed.
    BoxRewardSequence::show({}, granted, BoxRewardSequence::DuplicateBoxes::Kept);
}

const PopupClasses::Entry ENTRY{
    EventMysteryBoxPopup::NAME, [](const PopupContext& context) {
        const EventDef* event = Singleton::eventManager().getEvent(context.eventId);
        return event && event->mysterybox ? rt::make<EventMysteryBoxPopup>(*event) : nullptr;
    }};

}  // namespace
}  // namespace game
