#pragma once
#include "features/collections/BoxStoreItemVO.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class ScrollContainer;
class TextField;
}  // namespace rt

namespace game {

class BoxStoreConfirmation;

// The boxes' section of the bottom popup. It has two faces: the duplicate meter over the list of boxes, and
// the confirmation for a single box.
class MysteryBoxPanel : public UIBuilderUIElement {
public:
    MysteryBoxPanel()
        : UIBuilderUIElement("MysteryBoxPanel", "collection_mysterybox_layout", Scaling::ToParent) {}

    void onVisible() { refreshStore(); }
    bool confirmationShowing() const;
    void showHud();  // call when the player leaves the section

private:
    void bind(rt::Binder&) override;
    void build() override;
    void listen();
    void refreshStore();
    void refreshSoon();
    void showMeter();
    void confirm(const BoxStoreItemVO&);

    rt::ScrollContainer* _storeList = nullptr;
    BoxStoreConfirmation* _confirmation = nullptr;
    rt::DisplayObject *_confirmationBounds = nullptr, *_duplicates = nullptr, *_duplicateMeterBar = nullptr;
    rt::TextField *_meterTF = nullptr, *_meterCaption = nullptr, *_allFound = nullptr;
    rt::Image* _duplicateReward = nullptr;
    float _barWidth = 0;
    rt::Scope _refreshing{*this};
};

}  // namespace game
