#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

struct BoostersChange;

// One slot of the booster row before a level. A tap chooses its booster or puts it back; if the player has
// none, the tap offers it for sale. An unlimited booster is always chosen. If the constructor gets
// PRE_GAME_LOCKED as the name, the slot is locked; with AD_PLACEMENT it offers a video.
class PregameBoosterRevampElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "PregameBoosterRevampElement";
    static constexpr std::string_view LAYOUT_NAME = "ftw_revamp_pregame_booster_button_element";
    static constexpr std::string_view AD_PLACEMENT = "icon_adsense_small", PRE_GAME_LOCKED = "icon_lock";

    explicit PregameBoosterRevampElement(std::string_view boosterName)
        : UIBuilderUIElement(NAME, LAYOUT_NAME, Scaling::ToParent), _boosterName(boosterName) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    void becomeBoosterSlot();
    void onBoostersChange(const BoostersChange& change);
    void onToggle();
    void setUI();
    bool isUnlimited() const;
    int stock() const;

    std::string _boosterName;
    ContainerButton* _pregameButton = nullptr;
    rt::Image *_backgroundImage = nullptr, *_pregameImage = nullptr;
    rt::DisplayObject *_lockIcon = nullptr, *_checkImage = nullptr;
    rt::Container *_amountContainer = nullptr, *_unlimitedContainer = nullptr;
    rt::TextField *_amountText = nullptr, *_unlimitedText = nullptr;
};

}  // namespace game
