#include "features/collections/rows/CollectionsPanel.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/collections/rows/CollectibleRowActive.h"
#include "features/collections/rows/CollectibleRowFlipped.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/VirtualList.h"
#include "runtime/display/Image.h"
#include "runtime/display/Quad.h"
#include "services/assets/AssetManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/TutorialNotifications.h"

namespace game {
namespace {

constexpr float ROW_HEIGHT = 170;

CollectibleManager& collections() {
    return Singleton::collectibleManager();
}

std::size_t batchSize() {
    return std::size_t(collections().tuning().COLLECTIBLE_LOAD_AMOUNT);
}

std::span<const CollectionEntry> batchOf(const CollectionList& list, std::size_t first) {
    return std::span(list).subspan(first, std::min(batchSize(), list.size() - first));
}

}  // namespace

// ---- waiting for pictures ----

void SetLoadingScreen::build() {
    Container::build();
    auto& dim = add<rt::Quad>(_area.width, _area.height, rt::Color(0));
    dim.setPosition(_area.x, _area.y);
    auto& spinner = add<rt::Image>(Singleton::assetManager().getTexture("spinning_wheel_icon_hard"));
    spinner.alignPivot();
    spinner.setPosition(_area.center());
    tween(spinner, 1).from(rt::Property::Rotation, -rt::PI).rotation(rt::PI).ease(rt::ease::Linear).endless();
    dim.setAlpha(0.6f);
    tween(0.2).from(rt::Property::Alpha, 0).delay(0.2);  // so a quick load shows no spinner
}

void SetLoadingScreen::load(std::span<const CollectionEntry> entries, rt::Action done) {
    _done = std::move(done);
    _missing = entries.size() + 1;
    auto count = guarded([this] {
        if (--_missing > 0) return;
        dispose();
        _done();
    });
    for (const CollectionEntry& entry : entries)
        Singleton::mysteryBoxLoaderController().loadSetId(entry.collectible_id, count);
    count();
}

// ---- a row ----

std::function<void()> CollectionItemToDoRenderer::onFlip() {
    return guarded([this] { flip(); });
}

void CollectionItemToDoRenderer::setData(std::string_view collectibleId) {
    _collectibleId = collectibleId;
    setName(collectibleId);
    _frontVisible = true;
    auto front = _face.lock().as<CollectibleRowActive>();
    if (!front) {
        _face.with([](rt::Container& back) { back.dispose(); });
        _face = front = rt::make<CollectibleRowActive>(onFlip());
        addChild(front);
    }
    front->init(collectibleId);
}

void CollectionItemToDoRenderer::flip() {
    if (_frontVisible) {
        _frontVisible = false;
        _face.with([](rt::Container& front) { front.dispose(); });
        auto& back = add<CollectibleRowFlipped>(onFlip());
        back.init(_collectibleId);
        _face = back;
    } else {
        setData(std::string(_collectibleId));
    }
    _face.with([this](rt::Container& face) {
        face.movePivot({0, ROW_HEIGHT / 2});
        tween(face, 0.3).from(rt::Property::ScaleY, 0).scaleY(1).ease(rt::ease::BackOut);
    });
    bus().send(NotificationType::TAP);
}

// ---- the panel ----

void CollectionsPanel::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("scrollerBounds", _scrollerBounds);
    b.need("filterButton", _filterButton);
    b.need("filterCheckIcon", _filterCheckIcon);
    b.need("banner", _banner);
}

void CollectionsPanel::build() {
    UIBuilderUIElement::build();
    _banner->setTexture(texture(_category.asset), rt::Image::Fit::KeepSize);
    _loadedTimes = batchSize();
    buildList();
    refresh();
    tap(_filterButton, [this] { toggleFilter(); });
    on(bus(), NotificationType::REFRESH_COLLECTIONS, [this] { refreshWithPictures(); });
    on(bus(), NotificationType::TUTORIAL_SKIP, [this] { after(0, [this] { refresh(); }); });
    on(bus(), NotificationType::TUTORIAL_COMPLETE, [this] { after(0, [this] { refresh(); }); });
}

void CollectionsPanel::buildList() {
    const rt::Rect area = _scrollerBounds->bounds();
    _scrollerBounds->setVisible(false);
    _list = &_sprite->add<rt::VirtualList>(
        ROW_HEIGHT, [] { return rt::make<CollectionItemToDoRenderer>(); },
        [this](rt::Control& row, int index) {
            static_cast<CollectionItemToDoRenderer&>(row).setData(
                _orderedList[std::size_t(index)].collectible_id);
        });
    _list->setPosition(area.x, area.y);
    _list->setSize(area.width, area.height);
    on(*_list, rt::SCROLL, [this] { loadMoreIfDue(); });
}

void CollectionsPanel::refresh() {
    using enum CollectibleManager::Completed;
    const CollectionList entries = collections().listOf(_category.name);
    const std::size_t toMake = collections().sortCustomData(entries, Filtered).size();
    const bool isMixed = toMake > 0 && toMake < collections().sortCustomData(entries).size();
    _filterButton->setVisible(isMixed);
    if (!isMixed) _filterCheckIcon->setVisible(true);

    _orderedList = collections().sortCustomData(entries, _filterCheckIcon->visible() ? Listed : Filtered);
    _list->setOptions(
        {.horizontal = false, .vertical = !Singleton::tutorialManager().started(), .scrollBar = false});
    _list->setCount(int(_orderedList.size()));
    _list->refresh();
}

// Sorting again may move entries to the top whose pictures are not loaded.
void CollectionsPanel::refreshWithPictures() {
    refresh();
    for (const CollectionEntry& entry : batchOf(_orderedList, 0))
        if (!Singleton::assetManager().hasTexture(entry.collectible_id))
            Singleton::mysteryBoxLoaderController().loadSetId(entry.collectible_id,
                                                              guarded([this] { _list->refresh(); }));
}

void CollectionsPanel::toggleFilter() {
    _filterCheckIcon->setVisible(!_filterCheckIcon->visible());
    refreshWithPictures();
}

void CollectionsPanel::loadMoreIfDue() {
    const float threshold = std::min(ROW_HEIGHT * float(_loadedTimes / 2), _list->maxScrollPosition().y);
    if (!_canLoadMore || _loadedTimes >= _orderedList.size() || _list->scrollPosition().y < threshold) return;
    _canLoadMore = false;
    const CollectionList entries = _orderedList;
    _sprite->add<SetLoadingScreen>(_list->bounds()).load(batchOf(entries, _loadedTimes), guarded([this] {
                                                             _loadedTimes += batchSize();
                                                             _list->refresh();
                                                             _canLoadMore = true;
                                                         }));
}

void CollectionsPanel::release() {
    Singleton::mysteryBoxLoaderController().unloadAllSets();
    dispose();
}

}  // namespace game
