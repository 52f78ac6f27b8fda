#include "features/collections/CollectionsPickCategory.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/collections/rows/CollectionsPanel.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/VirtualList.h"
#include "runtime/display/Image.h"
#include "runtime/display/Stage.h"
#include "runtime/text/TextField.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"

namespace game {
namespace {

using namespace NotificationType;
using rt::Value;

constexpr float TILE_HEIGHT = 240;

CollectionList orderedListOf(std::string_view category) {
    const CollectibleManager& collections = Singleton::collectibleManager();
    return collections.sortCustomData(collections.listOf(category));
}

// Also corrects the player's saved count, which a changed configuration may have made wrong.
std::pair<int, int> madeAndTotal(std::string_view category) {
    User& user = Singleton::user();
    const int total = int(orderedListOf(category).size());
    const int made = std::min(total, Singleton::collectibleManager().calculatePiecesByCategory(category));
    if (Value pieces = user.collectionPieces(); pieces[category] != made)
        user.setCollectionPieces(pieces.set(category, made));
    return {made, total};
}

std::string countText(std::string_view category) {
    const auto [made, total] = madeAndTotal(category);
    return std::to_string(made) + "/" + std::to_string(total);
}

class CollectionItemPickCategoryRenderer : public rt::Control {
public:
    CollectionCategory& tile = add<CollectionCategory>();
};

}  // namespace

// ---- a tile ----

void CollectionCategory::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("characterImage", _characterImage);
    b.need("characterName", _characterName);
    b.need("categoryPieces", _categoryPieces);
    b.need("categoryButton", _categoryButton);
    b.need("readyBadge", _readyBadge);
}

void CollectionCategory::build() {
    UIBuilderUIElement::build();
    _countColor = _categoryPieces->format().color;
    on(bus(), REFRESH_COLLECTIONS, [this] { showCount(); });
    tap(_categoryButton, [this] {
        bus().send(SHOW_HIDE_COLLECTIONS_CATEGORY_LIST, Value::object({{"visible", false}}));
        bus().send(ADD_COLLECTION_LIST, Value::object({{"categoryName", _characterName->text()},
                                                       {"internalCategoryName", _category.name}}));
        bus().send(TAP);
    });
}

void CollectionCategory::init(const CollectionCategoryDef& category) {
    _category = category;
    setName(category.key);
    _characterImage->setTexture(texture(category.asset), rt::Image::Fit::KeepSize);
    _characterName->setText(localized(category.key));
    showCount();
}

void CollectionCategory::showCount() {
    if (_category.name.empty()) return;
    const auto [made, total] = madeAndTotal(_category.name);
    _categoryPieces->setText(countText(_category.name));
    _categoryPieces->setColor(made == total ? COMPLETE_COLOR : _countColor);
    _readyBadge->setVisible(std::ranges::count(orderedListOf(_category.name), CollectibleManager::RANK_READY,
                                               &CollectionEntry::unlockedComponents) > 0);
}

// ---- the picker ----

void CollectionsPickCategory::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("scrollerBounds", _scrollerBounds);
}

void CollectionsPickCategory::build() {
    UIBuilderUIElement::build();
    _categories = CollectibleCategoriesConfigVO::get()->definitionsArray();
    std::ranges::stable_sort(_categories, {}, &CollectionCategoryDef::sort);

    const rt::Rect area = _scrollerBounds->bounds();
    _list = &_sprite->add<rt::VirtualList>(
        TILE_HEIGHT, [] { return rt::make<CollectionItemPickCategoryRenderer>(); },
        [this](rt::Control& row, int index) {
            static_cast<CollectionItemPickCategoryRenderer&>(row).tile.init(_categories[std::size_t(index)]);
        });
    _list->setPosition(area.x, area.y);
    _list->setSize(area.width, area.height);
    _list->setCount(int(_categories.size()));
    allowScrolling();

    on(bus(), TUTORIAL_SKIP, [this] { after(0, [this] { allowScrolling(); }); });
    on(bus(), TUTORIAL_COMPLETE, [this] { after(0, [this] { allowScrolling(); }); });
    on(bus(), SHOW_HIDE_COLLECTIONS_CATEGORY_LIST,
       [this](const Value& wish) { _list->setVisible(wish["visible"].toBool() || !_list->visible()); });
    on(bus(), ADD_COLLECTION_LIST,
       [this](const Value& category) { loadCategory(category["internalCategoryName"].text()); });
    on(bus(), BOTTOM_HUD_POPUP_HIDE_PANELS, [this] { onBackButton(); });
}

void CollectionsPickCategory::allowScrolling() {
    _list->setOptions(
        {.horizontal = false, .vertical = !Singleton::tutorialManager().started(), .scrollBar = false});
}

void CollectionsPickCategory::loadCategory(std::string_view name) {
    const auto category = std::ranges::find(_categories, name, &CollectionCategoryDef::name);
    if (_panel || category == _categories.end()) return;
    CollectionList first = orderedListOf(name);
    first.resize(std::min(first.size(),
                          std::size_t(Singleton::collectibleManager().tuning().COLLECTIBLE_LOAD_AMOUNT)));

    const rt::Rect window = globalMatrix().inverted().apply(rt::Rect::of(rt::runtime().stage().size()));
    rt::Handle lock = _whileInACategory.lockInput();
    add<SetLoadingScreen>(window).load(
        first, _whileInACategory.guarded([this, lock, category = *category]() mutable {
            lock.cancel();
            openPanel(category);
        }));
}

void CollectionsPickCategory::openPanel(const CollectionCategoryDef& category) {
    _panel = &_sprite->add<CollectionsPanel>(category);
    tween(*_panel, 0.2).from(rt::Property::Alpha, 0).from(rt::Property::X, 60);
    showFrameForPanel(true);
    _collectionTitle.setText(localized(category.key));
    const auto showCount = [this, name = category.name] { _collectionPieces.setText(countText(name)); };
    showCount();
    _whileInACategory.on(bus(), REFRESH_COLLECTIONS, showCount);
    _whileInACategory.on(bus(), BOTTOM_HUD_SHOW,  // sent when the whole popup closes
                         [] { Singleton::mysteryBoxLoaderController().unloadAllSets(); });
    _whileInACategory.tap(&_backButton, [this] { onBackButton(); });
}

void CollectionsPickCategory::onBackButton() {
    _whileInACategory.end();
    _list->setVisible(true);
    if (!_panel) return;
    std::exchange(_panel, nullptr)->release();
    showFrameForPanel(false);
}

void CollectionsPickCategory::showFrameForPanel(bool forPanel) {
    _popupTitle.setVisible(!forPanel);
    _backButton.setVisible(forPanel);
    _collectionTitle.setVisible(forPanel);
    _collectionPieces.setVisible(forPanel);
}

}  // namespace game
