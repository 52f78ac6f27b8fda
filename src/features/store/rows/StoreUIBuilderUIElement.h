#pragma once
#include "data/ClassRegistry.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// A row of the store. Its layout has a frame 608 wide, which the list scales. Its tweens run only while the
// row is visible and not scrolling.
class StoreUIBuilderUIElement : public UIBuilderUIElement {
public:
    void stopAllTweens();    // when the list begins to scroll
    void resumeAllTweens();  // when the list stops, if this row is visible

    virtual void setButtonsEnabled(bool) {}  // the store's tutorial leaves only one row to tap

protected:
    StoreUIBuilderUIElement(rt::Name name, std::string_view layoutName)
        : UIBuilderUIElement(name, layoutName, Scaling::ToParent) {}

    void build() override;
    virtual void startAnimations() { playLayoutTweens("idle"); }  // an override calls its base first
    virtual void stopAnimations() { _sprite->stopTweens(); }

private:
    bool _outOfSight = false;
};

// The data from which another feature creates a row: entries of the list `store` in "LootConfig".
struct StoreShelf {
    static constexpr std::string_view STICKER_PACKS = "StickerPackBundleElement", BOX = "BoxStoreElement";

    rt::Value entry;          // the box, or the offer of a single pack
    rt::Value multipleEntry;  // the offer of several packs
    std::string layoutSuffix;
};

// Factories of rows that other features create, registered in the feature's own .cpp. If there is nothing to
// sell now, they return null.
//
//     static const GuestRows::Entry ENTRY{StoreShelf::BOX, [](const StoreShelf& shelf) { return ...; }};
using GuestRows = rt::ClassRegistry<rt::Ref<StoreUIBuilderUIElement>(const StoreShelf&)>;

struct BoxPlace {
    bool onlyWaits = false;  // shows only a countdown to its next free box
    int position = 0;
};
// No value if the box is not for sale now. See collections/boxes/BoxStoreElement.cpp.
std::optional<BoxPlace> placeOfBox(const rt::Value& entry);

}  // namespace game
