// The popups of a map whose nodes cost keys. Players earn the keys with the stars of the main map.
#pragma once
#include "features/events/popups/EventPopup.h"
#include "features/store/AbstractStoreObject.h"
#include "features/store/CountersAbove.h"

namespace game {

// Sells keys, or leads to a level where the player can earn some.
class BuyKeysPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "BuyKeysPopup";
    explicit BuyKeysPopup(const EventDef&, rt::Weak<rt::TextField> keyCount = nullptr,
                          rt::Weak<BaseUIBuilderPopup> mapPopup = nullptr);

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    void buy();
    void goAndPlay();

    AbstractStoreObject _pack;
    rt::Weak<rt::TextField> _keyCount;
    rt::Weak<BaseUIBuilderPopup> _mapPopup;
    CountersAbove _counters;
    rt::TextField *_keyAmount = nullptr, *_keyCost = nullptr;
    ContainerButton *_button_buy = nullptr, *_button_play = nullptr, *_button_close = nullptr;
};

// Opens when the player comes home with enough keys for the next node.
class EnoughKeysPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EnoughKeysPopup";
    explicit EnoughKeysPopup(const EventDef& event)
        : EventPopup(NAME, "bnb_event_sufficient_keys_popup", event, BackKey::Closes) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    rt::TextField* _keyAmount = nullptr;
    ContainerButton *_button_yes = nullptr, *_button_no = nullptr;
};

}  // namespace game
