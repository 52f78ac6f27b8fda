#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// One place in the row of boosters before a level. The row decides what it shows.
class BoosterElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "BoosterElement";
    static constexpr std::string_view LOCKED = "locked";  // pass this as the name to show a lock

    explicit BoosterElement(bool isUnlimited = false)
        : UIBuilderUIElement(NAME, "booster", Scaling::ToParent), _isUnlimited(isUnlimited) {}
    void init(std::string_view name, std::string_view assetName, int amount);

    const std::string& boosterName() const { return _boosterName; }
    bool isUnlimited() const { return _isUnlimited; }  // becomes false when the free time ends
    bool enabled() const { return _enabled; }
    ContainerButton* button() const { return _unlockedBooster; }

    void setAmount(int);
    void setSelected(bool);
    void disable();
    void removeListener() { _listening.end(); }

private:
    void bind(rt::Binder&) override;
    void becomeUnlimited();
    void redraw();

    std::string _boosterName;
    int _amount = 0;
    bool _isUnlimited, _enabled = true, _selected = false;
    rt::Scope _listening{*this};

    ContainerButton *_unlockedBooster = nullptr, *_booster_lock = nullptr;
    rt::Image *_icon = nullptr, *_icon_unlimited = nullptr;
    rt::DisplayObject *_plus = nullptr, *_check = nullptr, *_countBG = nullptr, *_unlimitedInfo = nullptr;
    rt::TextField *_countTF = nullptr, *_unlimitedTimeLeft = nullptr;
};

}  // namespace game
