#pragma once
#include "features/collections/CollectibleDefs.h"
#include "runtime/controls/Control.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class VirtualList;
}

namespace game {

// Loads the pictures of some collectibles. Meanwhile, a spinner covers `area` of the parent and blocks taps.
class SetLoadingScreen : public rt::Container {
public:
    explicit SetLoadingScreen(rt::Rect area) : _area(area) {}
    void load(std::span<const CollectionEntry>, rt::Action done);  // `done` runs after this screen has gone

private:
    void build() override;
    rt::Rect _area;
    std::size_t _missing = 0;
    rt::Action _done;
};

// One row of the list. The player can turn it over; `setData` shows the front again.
class CollectionItemToDoRenderer : public rt::Control {
public:
    void setData(std::string_view collectibleId);

private:
    void flip();
    std::function<void()> onFlip();

    std::string _collectibleId;
    rt::Weak<rt::Container> _face;
    bool _frontVisible = true;
};

// The list of one category. Collectibles that are ready to be made come first. The caller has loaded the
// pictures of the first rows; the panel loads the others as the player scrolls towards them.
class CollectionsPanel : public UIBuilderUIElement {
public:
    explicit CollectionsPanel(CollectionCategoryDef category)
        : UIBuilderUIElement("CollectionsPanel", "collection_panel", Scaling::ToParent),
          _category(std::move(category)) {}

    void release();  // frees the pictures and removes the panel

private:
    void bind(rt::Binder&) override;
    void build() override;
    void buildList();
    void refresh();
    void refreshWithPictures();
    void toggleFilter();
    void loadMoreIfDue();

    CollectionCategoryDef _category;
    CollectionList _orderedList;
    std::size_t _loadedTimes = 0;  // how many entries, from the top, have had their pictures loaded
    bool _canLoadMore = true;
    rt::VirtualList* _list = nullptr;
    rt::DisplayObject *_scrollerBounds = nullptr, *_filterCheckIcon = nullptr;
    rt::Container* _filterButton = nullptr;
    rt::Image* _banner = nullptr;
};

}  // namespace game
