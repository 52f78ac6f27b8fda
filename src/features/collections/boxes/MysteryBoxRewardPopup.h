#pragma once
#include "features/collections/CollectibleDefs.h"
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class TextField;
}

namespace game {

class CollectibleRowActive;

struct BoxRevealOptions {
    enum class Source { Small, Large };  // the picture of the box

    bool duplicate = false;
    double totalPrice = 0;
    Source source = Source::Small;
    bool lastBox = false;  // the last box of its purchase, after which the pictures are freed
    bool vip = false;
    bool onItsOwn = false;                 // true: the component did not come from a box
    std::vector<std::string> stillToCome;  // the new components that later boxes of the same purchase reveal
    std::string titleKey;                  // a title in place of the usual one
};

// A granted component comes out of a box, and flies into its row or, if the player already had it, into the
// duplicate meter. If its set then lacks only one component, the popup offers the missing component, and the
// exit callback waits for that offer.
class MysteryBoxRewardPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "MysteryBoxRewardPopup";
    using Options = BoxRevealOptions;

    explicit MysteryBoxRewardPopup(ComponentDef component, Options options = {})
        : UIBuilderPopup(NAME, "mystery_box_reward_popup"), _component(std::move(component)),
          _options(options) {}

    const ComponentDef& componentDef() const { return _component; }

private:
    void build() override;
    void bind(rt::Binder&) override;
    void init() override;
    void centerPopup() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void onExitCallback() override;

    void chooseBox();
    void showMeter(int value);
    void onBoxTapped();
    void burst();
    void revealRarity();
    void flyIntoRow();
    void flyIntoMeter();
    void slideUp(rt::DisplayObject&);
    void checkLastComponentOffer();
    bool offerLastComponent();

    ComponentDef _component;
    Options _options;
    int _meterValue = 0;
    float _barWidth = 0;
    rt::Value _offerData;

    rt::Container *_boxSprite = nullptr, *_particlePos = nullptr, *_collectionsRow = nullptr,
                  *_duplicateMeter = nullptr, *_light = nullptr;
    rt::Image *_boxSmallBody = nullptr, *_boxSmallLid = nullptr, *_boxLargeBody = nullptr,
              *_boxLargeLid = nullptr;
    rt::Image *_body = nullptr, *_lid = nullptr;  // the parts of the visible box
    rt::Image *_rareComponent = nullptr, *_componentImage = nullptr;
    rt::DisplayObject *_tapArea = nullptr, *_tapText = nullptr, *_continueButton = nullptr,
                      *_duplicateMeterBar = nullptr;
    rt::TextField *_title = nullptr, *_rareText = nullptr, *_flavor = nullptr, *_meterTF = nullptr;
    rt::Scope _closedBox{*this};
};

}  // namespace game
