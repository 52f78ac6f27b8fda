#pragma once
#include "features/level/keepplaying/KeepPlayingPopup.h"
#include "features/level/keepplaying/ZivuzodeduController.h"

namespace game {

class SkelrigElement;

// The moves have run out: what is left to do, what is at stake, and more moves for coins or a video. If
// the helicopter has an offer, it flies in and drops its crate.
class OOMRevampPopup : public KeepPlayingPopup {
public:
    static constexpr rt::Name NAME = "OOMRevampPopup";
    explicit OOMRevampPopup(LevelDef);

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    struct Header {  // the popup has a big one, and a small one for use below the top bar
        rt::DisplayObject* back = nullptr;
        rt::Container *raskoPosition = nullptr, *firePosition = nullptr;
    };

    void build() override;
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    void onGiveUp() override;
    bool hasRoomForTwoButtons() const override { return !_offer->isValid(); }
    void showWhatIsLeft();
    void addSignContainer();
    void setBackground();
    void setHeader();

    void showBundle();
    void flyIn();
    void onCrateLanded();
    void onBundleBought();

    rt::Ref<ZivuzodeduController> _offer;
    rt::Scope _arrival{*this};
    SkelrigElement *_helicopter = nullptr, *_crate = nullptr;

    Header _big, _small;
    rt::Image *_backgroundImage = nullptr, *_headerBoundsImage = nullptr;
    rt::Container *_bubblesContainer = nullptr, *_starsReference = nullptr, *_rewardsReference = nullptr;
    rt::Container *_signContainer = nullptr, *_boardGiveUp = nullptr, *_armaturePlaceHolder = nullptr;
    rt::TextField *_mainText = nullptr, *_newCost = nullptr, *_oldCost = nullptr;
    ContainerButton *_giveUpButton2 = nullptr, *_zivuzodeduButton = nullptr;
    rt::Group* _zivuzodeduRewardsContainer = nullptr;
};

}  // namespace game
