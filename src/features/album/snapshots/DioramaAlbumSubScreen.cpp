#include "features/album/snapshots/DioramaAlbumSubScreen.h"

#include "features/album/book/AlbumHelpPopups.h"
#include "features/diorama/DioramaTypes.h"
#include "features/rewards/RewardElement.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/PageContainer.h"
#include "runtime/display/Stage.h"
#include "runtime/text/TextField.h"
#include "services/assets/AssetManager.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/NotificationType.h"
#include "ui/ContainerButton.h"
#include "ui/screens/LayoutUtils.h"

#include <ctime>

namespace game {

using namespace NotificationType;
using rt::Value;

// ---- the snapshot ----

DioramaSnapshotElement::DioramaSnapshotElement(const IDioramaDef& diorama,
                                               std::vector<std::string> unlockedStickers)
    : UIBuilderUIElement("DioramaSnapshotElement", diorama.dioramaLayout(), Scaling::ToParent),
      _unlocked(std::move(unlockedStickers)) {}

void DioramaSnapshotElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("container", _container);
    b.need("maskLayout", _maskLayout);
}

// Keeps the scenery, whose parts have no names, and the stickers that the player has unlocked. Removes
// everything else, such as the characters.
void DioramaSnapshotElement::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    _maskLayout->setClipRect({});
    for (const auto& child : std::vector(_container->children()))
        if (!child->name().empty() && !std::ranges::count(_unlocked, child->name())) child->dispose();
}

// ---- a page ----

void DioramaAlbumElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("dioramaName", _dioramaName);
    b.need("dioramaMask", _dioramaMask);
    b.need("dioramaPlaceholder", _dioramaPlaceholder);
    b.need("completedTime", _completedTime);
    b.need("newLabel", _newLabel);
    b.need("loadingImage", _loadingImage);
    b.need("actionBtn", _actionBtn);
    b.need("overlay", _overlay);
    b.need("rewards", _rewards);
    b.need("rewardsLayoutGroup", _rewardsLayoutGroup);
}

void DioramaAlbumElement::build() {
    UIBuilderUIElement::build();
    setName(std::string("snapshot_").append(std::to_string(_dioramaId)));
    _maskHome = _dioramaMask->position();
    _dioramaName->setText(localized("snapshots_name_" + std::to_string(_dioramaId)));
    _completed ? showCompletionDate() : showRewards();
    showNewLabel();
    tap(_actionBtn, [this] { onTap(); });
    on(bus(), END_SCROLLING_SCREEN, [this](const std::string& screenId) {
        if (screenId != "collections") zoomOut();
    });
    on(bus(), SNAPSHOT_SCROLL_LOCK,
       [this](const Value& zoomedId) { setVisible(zoomedId.toInt(_dioramaId) == _dioramaId); });
    on(bus(), SNAPSHOT_SCROLL_UNLOCK, [this] { setVisible(true); });
}

void DioramaAlbumElement::showCompletionDate() {
    const std::time_t seconds = _dioramas.getDioramaCompletedDate(_dioramaId) / 1000;
    std::tm date{};
    localtime_r(&seconds, &date);
    _completedTime->setText(std::to_string(date.tm_mon + 1) + "/" + std::to_string(date.tm_mday) + "/" +
                            std::to_string(date.tm_year + 1900));
    _completedTime->setVisible(true);
    part(*_sprite, "unfinished").setVisible(false);
}

void DioramaAlbumElement::showRewards() {
    const auto elements = rt::make<rt::Container>();
    for (const RewardDef& reward : _dioramas.getDioramaRewards(_dioramaId))
        elements->add<RewardElement>(reward, "narrative_reward_element");
    LayoutUtils::stairLayoutRewards(*_rewardsLayoutGroup, *elements, 0.7f);
}

void DioramaAlbumElement::showNewLabel() {
    _newLabel->setVisible(_completed && !_dioramas.wasDioramaSeen(_dioramaId));
    bus().send(NEW_NOTIFICATION_SNAPSHOT_ELEMENT);
}

Scenes DioramaAlbumElement::getDioramaAssets() const {
    const IDioramaDef* diorama = _dioramas.getDioramaDef(_dioramaId);
    return diorama ? diorama->assets() : Scenes();
}

void DioramaAlbumElement::activate() {
    const IDioramaDef* diorama = _dioramas.getDioramaDef(_dioramaId);
    if (_snapshot || !diorama || !Singleton::assetManager().hasTexture(diorama->dioramaBackgroundAsset()))
        return;
    _snapshot = &_dioramaMask->addChildAt(
        rt::make<DioramaSnapshotElement>(*diorama, _dioramas.getUnlockedStickers(_dioramaId)), 1);
    const rt::Rect opening = _dioramaPlaceholder->bounds();
    _snapshot->alignPivot();
    _snapshot->setScale(opening.height / _snapshot->height());
    _snapshot->setPosition(opening.center());
    _loadingImage->setVisible(false);
    tween(*_overlay, 0.5).alpha(_completed ? 0 : INCOMPLETE_ALPHA);
}

void DioramaAlbumElement::deactivate() {
    if (_snapshot) std::exchange(_snapshot, nullptr)->dispose();
    rt::stopTweens(*_overlay);
    _overlay->setAlpha(1);
    _rewards->setAlpha(0);
    _zoomed = false;
}

void DioramaAlbumElement::onTap() {
    if (!_snapshot) return;
    if (!_completed) {
        _zoomed = !_zoomed;
        tween(*_overlay, 0.1).alpha(_zoomed ? 1 : INCOMPLETE_ALPHA);
        tween(*_rewards, 0.1).alpha(_zoomed ? 1 : 0);
        return;
    }
    _dioramas.markDioramaAsSeen(_dioramaId);
    showNewLabel();
    if (!zoomOut()) zoomIn();
}

void DioramaAlbumElement::zoomIn() {
    _zoomed = true;
    _actionBtn->setEnabled(false);
    _actionBtn->setScale(3);
    const rt::Rect window =
        _sprite->globalMatrix().inverted().apply(rt::Rect::of(rt::runtime().stage().size()));
    tween(*_dioramaMask, ZOOM_DURATION)
        .scale(window.height / _dioramaPlaceholder->height() * ZOOM_EXTRA_SCALE)
        .y(window.center().y)
        .ease(rt::ease::CubicInOut)
        .then([this] { _actionBtn->setEnabled(true); });
    bus().send(SNAPSHOT_SCROLL_LOCK, _dioramaId);
    bus().send(SNAPSHOT_UI_SHOW, Value::object({{"enable", false}}));
}

bool DioramaAlbumElement::zoomOut() {
    if (!_completed || !std::exchange(_zoomed, false)) return false;
    _actionBtn->setEnabled(false);
    _actionBtn->setScale(1);
    after(UNZOOM_DURATION, [] { bus().send(SNAPSHOT_UI_SHOW, Value::object({{"enable", true}})); });
    tween(*_dioramaMask, 2 * UNZOOM_DURATION).scale(1).y(_maskHome.y).then([this] {
        _actionBtn->setEnabled(true);
        bus().send(SNAPSHOT_SCROLL_UNLOCK);
    });
    return true;
}

// ---- the album ----

void DioramaAlbumSubScreen::build() {
    AlbumBaseSubScreen::build();
    _bookClip = _book->parent()->clipRect();
    tap(_helpButton, [] { rt::make<AlbumSnapshotFTUEPopup>()->displayPopUp(); });
    on(bus(), SNAPSHOT_SCROLL_LOCK, [this] { lockScrolling(true); });
    on(bus(), SNAPSHOT_SCROLL_UNLOCK, [this] { lockScrolling(false); });
    on(bus(), SNAPSHOT_UI_SHOW, [this](const Value& wish) {
        if (wish.has("enable")) showButtons(wish["enable"].toBool());
    });
}

void DioramaAlbumSubScreen::openScreen(rt::Container& parent) {
    AlbumBaseSubScreen::openScreen(parent);
    lockScrolling(false);
    showButtons(true);
    for (const int id : _dioramas->getDioramasIds())
        _pages.push_back(&_scroller->addPage().add<DioramaAlbumElement>(id, *_dioramas));
    onScrollComplete();
}

void DioramaAlbumSubScreen::closeScreen() {
    _pages.clear();
    AlbumBaseSubScreen::closeScreen();
}

bool DioramaAlbumSubScreen::stepBack() {
    return pageInView() && pageInView()->zoomOut();
}

void DioramaAlbumSubScreen::lockScrolling(bool locked) {
    _scroller->setSwipeEnabled(!locked);
    _book->parent()->setClipRect(locked ? std::nullopt : _bookClip);
}

void DioramaAlbumSubScreen::showButtons(bool shown) {
    _helpButton->setVisible(shown);
    _backButton->setVisible(shown);
    part(*_sprite, "snapshotsTitle").setVisible(shown);
}

DioramaAlbumElement* DioramaAlbumSubScreen::pageInView() const {
    return _pages.empty() ? nullptr : _pages[std::size_t(_scroller->pageIndex())];
}

Scenes DioramaAlbumSubScreen::getAssetsToLoad() const {
    return pageInView() ? pageInView()->getDioramaAssets() : Scenes();
}

void DioramaAlbumSubScreen::onScrollStart() {
    AlbumBaseSubScreen::onScrollStart();
    for (DioramaAlbumElement* page : _pages) page->setTouchable(false);
}

void DioramaAlbumSubScreen::onScrollComplete() {
    const bool hasTurned = _scroller->pageIndex() != _currentPageIndex;
    for (DioramaAlbumElement* page : _pages) {
        page->setTouchable(true);
        if (hasTurned) page->deactivate();
    }
    if (hasTurned && pageInView()) pageInView()->loadAssetsAnimation();
    AlbumBaseSubScreen::onScrollComplete();
}

void DioramaAlbumSubScreen::onLoadComplete() {
    if (pageInView()) pageInView()->activate();
}

}  // namespace game
