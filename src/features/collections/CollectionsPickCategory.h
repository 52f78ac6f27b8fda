#pragma once
#include "features/collections/CollectibleDefs.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class TextField;
class VirtualList;
}  // namespace rt

namespace game {

class CollectionsPanel;

// The tile of one category: its picture, its name, and how many of its collectibles are made.
class CollectionCategory : public UIBuilderUIElement {
public:
    static constexpr rt::Color COMPLETE_COLOR = 0x75e012;
    CollectionCategory()
        : UIBuilderUIElement("CollectionCategory", "collection_category", Scaling::ToParent) {}

    void init(const CollectionCategoryDef&);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showCount();

    CollectionCategoryDef _category;
    rt::Color _countColor = 0;
    rt::Image* _characterImage = nullptr;
    rt::TextField *_characterName = nullptr, *_categoryPieces = nullptr;
    rt::Container *_categoryButton = nullptr, *_readyBadge = nullptr;
};

// The collections' section of the bottom popup: the tiles of the categories, or the panel of one of them.
class CollectionsPickCategory : public UIBuilderUIElement {
public:
    // The parameters are parts of the popup's frame, which outlives this section.
    CollectionsPickCategory(rt::DisplayObject& backButton, rt::TextField& collectionTitle,
                            rt::TextField& collectionPieces, rt::TextField& popupTitle)
        : UIBuilderUIElement("CollectionsPickCategory", "collection_pick_category_panel", Scaling::ToParent),
          _backButton(backButton), _collectionTitle(collectionTitle), _collectionPieces(collectionPieces),
          _popupTitle(popupTitle) {}

    void onBackButton();  // closes the panel, if one is open

private:
    void bind(rt::Binder&) override;
    void build() override;
    void allowScrolling();
    void loadCategory(std::string_view name);
    void openPanel(const CollectionCategoryDef&);
    void showFrameForPanel(bool);

    rt::DisplayObject& _backButton;
    rt::TextField &_collectionTitle, &_collectionPieces, &_popupTitle;
    std::vector<CollectionCategoryDef> _categories;
    rt::DisplayObject* _scrollerBounds = nullptr;
    rt::VirtualList* _list = nullptr;
    CollectionsPanel* _panel = nullptr;
    rt::Scope _whileInACategory{*this};
};

}  // namespace game
