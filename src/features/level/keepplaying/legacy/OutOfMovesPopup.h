#pragma once
#include "features/level/keepplaying/KeepPlayingController.h"
#include "features/level/keepplaying/ZivuzodeduController.h"
#include "features/level/popups/classic/ClassicLevelPopup.h"

namespace rt {
class Group;
class ScrollContainer;
}  // namespace rt

namespace game {

class HUDElement;
class SkelrigElement;

// The older out-of-moves popup: it alternates between the offer of more moves and what giving up costs, below
// a bar of counters. The functions for the layout with a helicopter are in OutOfMovesHelicopter.cpp.
class OutOfMovesPopup : public ClassicLevelPopup {
public:
    static inline rt::Weak<OutOfMovesPopup> testInstance;

    void displayPopUp(rt::Action shown = nullptr) override;
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void onExit() override;  // gives up
    void onKeepPlaying();
    void onZivuzodeduPurchase() { _offer->zivuzodeduPurchase(); }

protected:
    static constexpr std::string_view HELICOPTER_LAYOUT = "zivuzodedu_oom";

    OutOfMovesPopup(rt::Name popupName, std::string_view layoutName, LevelDef);

    void build() override;
    void bind(rt::Binder&) override;
    void postInit() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void trackOpen(std::string_view popupName = {}) override;
    virtual void addListeners();
    virtual bool mayBringTheHelicopter() const { return true; }
    bool hasHelicopter() const { return _offer && _offer->isValid(); }
    void listenToVideoButtons();

    std::string _preFailLayoutName = "outofmoves_item";
    rt::Ref<ZivuzodeduController> _offer;
    ContainerButton *_ads_button = nullptr, *_adButton = nullptr;

private:
    void onVideo();
    void showPrice();
    void showBoosters(const rt::Value& boosters);
    void checkEvents();
    void startAnimation();
    SkelrigElement& addCharacter(rt::Container& spot, rt::Name armature);
    void addTopHUD();
    void cycleItems();
    void buyMoves();

    void bindHelicopter(rt::Binder&);
    void showBundle();
    void startPopupEffects();
    void zivuzodeduSetup();
    void zivuzodeduEnterComplete();
    void onCrateFall();

    rt::Ref<KeepPlayingController> _keepPlaying;
    rt::Weak<HUDElement> _topHUD;
    bool _offerWasDeclined = false;
    SkelrigElement* _crate = nullptr;

    ContainerButton *_giveup_button = nullptr, *_continue_button = nullptr, *_purchaseButton = nullptr;
    rt::TextField *_payAmount = nullptr, *_moveAmount = nullptr, *_outofmoves_text = nullptr,
                  *_ads_lives = nullptr, *_adButtonTF = nullptr;
    rt::Container *_boosters = nullptr, *_moves_booster = nullptr, *_lostSprite = nullptr,
                  *_raskospot = nullptr, *_fusePos = nullptr;
    std::array<rt::Image*, 4> _boosterImages{};
    rt::ScrollContainer* _lostItems = nullptr;
    rt::DisplayObject *_lightsOn1 = nullptr, *_lightsOn2 = nullptr, *_vessaPreGameIcon = nullptr;
    rt::Image* _playButtonImage = nullptr;

    rt::Container *_zivuzodeduDB = nullptr, *_zivuzodeduHolder = nullptr, *_discountBadge = nullptr;
    rt::Group* _zivuzodeduRewards = nullptr;
    rt::TextField *_zivuzodeduPriceText = nullptr, *_zivuzodeduDiscountText = nullptr;
    std::array<rt::DisplayObject*, 6> _cloudsWhite{};
    std::array<rt::DisplayObject*, 3> _cloudsDark{};
    std::array<rt::DisplayObject*, 4> _rays{};
};

}  // namespace game
