// The store's three lists
//
// A panel fills a scroll container that its creator owns. It decides which rows there are and in which order;
// the rows handle their own taps. `setElements` makes the rows, and `enabled(true)` shows them.
#pragma once
#include "features/store/page/StoreVariantDataBuilder.h"
#include "features/store/rows/StoreUIBuilderUIElement.h"
#include "runtime/controls/ScrollContainer.h"

namespace game {

// What is sold for real money, grouped by kind.
class StorePanel : public rt::Object {
public:
    static constexpr int TOP = -1;  // as minValue: the top of the list
    static constexpr float GAP = 10;
    enum class Target { AnyItem, Uranium };

    explicit StorePanel(rt::ScrollContainer& list) : _list(list) {}  // the list must outlive the panel

    void setElements(int minValue = 0);  // leaves out packs with fewer coins than minValue
    void enabled(bool on, int minValue = TOP);
    void reloadPanel();
    void removeAllElements();

    static constexpr double SCROLL_SECONDS = 1.25;
    // Scrolls to the first item with an amount of at least `minValue`.
    void scrollTo(int minValue, Target = Target::AnyItem, double seconds = SCROLL_SECONDS);
    float getHeaderElementPosition(std::string_view headerName) const;
    virtual std::string getLayoutSuffix() const { return {}; }

protected:
    using Row = rt::Ref<StoreUIBuilderUIElement>;

    void build() override;
    virtual void makeRows(int minValue);
    virtual void onTutorialBegins() {}

    void append(Row, std::optional<AbstractStoreObject> = {});  // ignores a null row
    Row rowFor(const AbstractStoreObject&) const;
    Row pairStickerPack(const rt::Value& entry);  // one row for two entries; returns null for the first
    void scrollToObject(const rt::Value& request);

    Row _pendingHeader;  // shown only if a row follows it

private:
    struct Shelf {
        Row row;
        std::optional<AbstractStoreObject> item;
    };

    static std::vector<AbstractStoreObject> candidatesOf(std::string_view kind);
    float positionOfFirst(const std::function<bool(const Shelf&)>&) const;
    void onTutorial(const rt::Value& state);
    void applyTutorialRule(StoreUIBuilderUIElement&) const;
    void onScroll();

    rt::ScrollContainer& _list;
    std::vector<Shelf> _shelves;
    rt::Value _pendingPack;
    bool _ftueActive = false;
    rt::Value _ftueObjects;  // names of the rows that can be tapped during the tutorial
    rt::Handle _comingToRest, _tutorialScroll;
};

// The tab for gems: a video to watch for gems, sticker packs, boxes, packs of gems, and the free box.
class UraniumPanel : public StorePanel {
public:
    using StorePanel::StorePanel;

private:
    void build() override;
    void makeRows(int minValue) override;
};

// Everything, in the order of "StoreVariantConfig".
class StoreExpandedPanel : public StorePanel {
public:
    explicit StoreExpandedPanel(rt::ScrollContainer& list, StorePlace place = StorePlace::Popup)
        : StorePanel(list), _place(place) {}

    std::string getLayoutSuffix() const override { return "_expanded"; }

private:
    void makeRows(int minValue) override;
    void onTutorialBegins() override { reloadPanel(); }

    StorePlace _place;
};

}  // namespace game
