#pragma once
#include "features/level/keepplaying/KeepPlayingController.h"
#include "features/level/popups/shared/RevampBasePopup.h"
#include "features/level/popups/shared/RewardsRevampElement.h"

namespace game {

// The out-of-moves popup and its "are you sure?" both show what is at stake, and the buttons for more moves.
class KeepPlayingPopup : public RevampBasePopup {
public:
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void closePopUpFromBackButton() override { onGiveUp(); }

    void onPlayButton() { purchase("keepPlaying", &KeepPlayingController::onKeepPlaying); }
    void onKeepPlayingOnlyCoins() {
        purchase("keepPlayingCoins", &KeepPlayingController::onKeepPlayingCoins);
    }
    void onKeepPlayingOnlyAd() { purchase("keepPlayingAds", &KeepPlayingController::onKeepPlayingAd); }

protected:
    KeepPlayingPopup(rt::Name popupName, std::string_view layoutName, LevelDef, bool usesDualButton);

    void build() override;
    void bind(rt::Binder&) override;
    void init() override;
    virtual void onGiveUp() = 0;
    virtual bool hasRoomForTwoButtons() const { return true; }

    std::string textByAttempt(std::string_view keyPrefix) const;  // the third one if no stars are at stake
    void addStars(rt::Container& marker, bool stressed);
    void addRewards(rt::Container& marker, GamePopupType);  // in place of those that it has added before

    rt::Ref<KeepPlayingController> _keepPlaying;
    bool _useX;  // a cross in place of the button that gives up
    ContainerButton *_giveUpButton = nullptr, *_buttonExit = nullptr;
    rt::Container* _popup = nullptr;
    std::array<rt::TextField*, 3> _priceTexts{};  // the subclass binds the first two

private:
    using Purchase = void (KeepPlayingController::*)(KeepPlayingController::Answer);
    void purchase(std::string_view clickCode, Purchase);
    void onAnswer(KeepPlayingController::Outcome);
    void initKeepPlayingButtons();
    bool hasTwoButtons() const;  // coins and a video
    int attempt() const;

    bool _usesDualButton;
    rt::Ref<IExtraMovesController> _extraMovesController;
    RewardsRevampElement* _rewards = nullptr;
    rt::TextField* _variantAdMoves = nullptr;
    ContainerButton *_playButton = nullptr, *_variantPlayButton = nullptr, *_variantAdButton = nullptr;
    rt::DisplayObject *_prizeCoin = nullptr, *_prizeAd = nullptr, *_variantContainer = nullptr;
};

}  // namespace game
