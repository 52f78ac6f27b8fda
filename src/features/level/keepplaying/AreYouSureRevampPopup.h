#pragma once
#include "features/level/keepplaying/KeepPlayingPopup.h"

namespace game {

// The last popup before a level is lost: it shows what giving up costs, and offers more moves again. It
// looks the same on hard levels, so `_popupBgHard` is always hidden.
class AreYouSureRevampPopup : public KeepPlayingPopup {
public:
    static constexpr rt::Name NAME = "AreYouSureRevampPopup";
    explicit AreYouSureRevampPopup(LevelDef);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onGiveUp() override;
    void showTheCost();

    rt::TextField *_youWillLoseText = nullptr, *_heartText = nullptr;
    rt::Container *_starsContainer = nullptr, *_rewardsContainer = nullptr, *_giveUpContainer = nullptr;
    rt::DisplayObject *_popupBg = nullptr, *_popupBgHard = nullptr;
    rt::DisplayObject *_heartAtStake = nullptr, *_endlessHeart = nullptr, *_keyAtStake = nullptr;
};

}  // namespace game
