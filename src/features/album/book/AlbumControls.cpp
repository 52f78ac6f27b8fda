#include "features/album/book/AlbumControls.h"

#include "features/album/StickerFilteringController.h"
#include "features/album/StickerManager.h"
#include "features/rewards/UnseenPrizes.h"
#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/bus/AlbumNotifications.h"

namespace game {

using namespace NotificationType;
using Filters = StickerFilteringController;

// ---- the filters ----

void FilterBarElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("ownedButton", _ownedButton);
    b.need("newButton", _newButton);
    b.need("favoritesButton", _favoritesButton);
    b.need("holoButton", _holoButton);
    b.need("bg", _bg);
    b.need("newNotification", _newNotification);
}

void FilterBarElement::build() {
    UIBuilderUIElement::build();
    for (const ContainerButton* button : filterButtons()) _expandedX.push_back(button->x());
    tap(_ownedButton, [this] { onFilter(&Filters::onOwnedFilter); });
    tap(_newButton, [this] { onFilter(&Filters::onNewFilter); });
    tap(_favoritesButton, [this] { _contracted ? expandFilterBar() : onFilter(&Filters::onFavoriteFilter); });
    tap(_holoButton, [this] { onHolo(); });
    for (const auto& change : {STICKER_PLACED, STICKER_UNLOCKED})
        on(bus(), change, [this] { _newNotification->setVisible(_filters.hasUnplacedStickers()); });
    on(bus(), EXPAND_STICKER_FILTER_BAR, [this] {
        if (_contracted) expandFilterBar();
    });
}

void FilterBarElement::init() {
    _expanding.end();
    _contracted = true;
    spread(0);
    for (ContainerButton* button : filterButtons()) button->setEnabled(true);
    showStates();
    _newNotification->setVisible(_filters.hasUnplacedStickers());
    if (_filters.hasUnplacedStickers()) expandFilterBar();
}

void FilterBarElement::expandFilterBar() {
    _contracted = false;
    for (ContainerButton* button : filterButtons()) button->setEnabled(false);
    _expanding.tween(0.5)
        .count(0, 1, [this](double share) { spread(float(share)); })
        .ease(rt::ease::QuartInOut)
        .then([this] {
            for (ContainerButton* button : filterButtons()) button->setEnabled(true);
        });
}

void FilterBarElement::spread(float share) {
    _bg->setWidth(std::lerp(CONTRACTED_WIDTH, EXPANDED_WIDTH, share));
    _bg->alignPivot();
    const auto buttons = filterButtons();
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        const float stacked = CONTRACTED_OWNED_POSITION + CONTRACTED_ICON_DISTANCE * float(i);
        buttons[i]->setX(std::lerp(stacked, _expandedX[i], share));
        rt::DisplayObject& label = part(*buttons[i], "label");
        label.setAlpha(2 * share - 1);
        label.setVisible(label.alpha() > 0);
    }
}

void FilterBarElement::onFilter(void (Filters::*toggle)()) {
    if (_contracted) return;
    (_filters.*toggle)();
    showStates();
    _onFiltered();
}

void FilterBarElement::onHolo() {
    forceSwap();
    if (_filters.hasFiltersEnabled()) _onFiltered();  // the other side has other results
}

void FilterBarElement::forceSwap() {
    _filters.onHoloFilter();
    showStates();
    // The stickers in view turn over; the pages are not rebuilt.
    bus().send(STICKER_PAGE_SWAP, _filters.isHoloPageOn());
}

void FilterBarElement::turnOffAllFilters() {
    _filters.turnOffAllFilters();
    showStates();
}

void FilterBarElement::showStates() {
    const std::pair<ContainerButton*, bool> states[] = {{_ownedButton, _filters.ownedFilterActive()},
                                                        {_newButton, _filters.newFilterActive()},
                                                        {_favoritesButton, _filters.favoriteFilterActive()},
                                                        {_holoButton, _filters.isHoloPageOn()}};
    for (const auto& [button, isActive] : states) {
        part(*button, "icon").setTint(isActive ? ACTIVE_COLOR : DISABLED_COLOR);
        part(*button, "chosen").setVisible(isActive);
        button->setScale(isActive ? 1 : 0.9f);
    }
}

// ---- the chest ----

void AlbumChestElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("background", _background);
    b.need("chestContainer", _chestContainer);
    b.need("chestButton", _chestButton);
    b.need("chestGlow", _chestGlow);
    b.need("words", _words);
    b.need("rewardTitle", _rewardTitle);
    b.need("firstCounter", _firstCounter);
    b.need("secondCounter", _secondCounter);
    b.need("claimText", _claimText);
}

void AlbumChestElement::build() {
    UIBuilderUIElement::build();
    _openWidth = _background->width();
    _closedX = _chestContainer->x();
    tap(_chestButton, [this] { onChestButton(); });
}

bool AlbumChestElement::isReady() const {
    return Singleton::stickerManager().milestoneProgress() >= AlbumSettings::get().milestoneRewardAmount;
}

void AlbumChestElement::refreshVisual() {
    const bool ready = isReady();
    _rewardTitle->setText(localized(ready ? "album_chest_readyto" : "album_chest_nextreward"));
    _firstCounter->setText(std::to_string(Singleton::stickerManager().milestoneProgress()));
    _secondCounter->setText(
        std::string("/").append(std::to_string(AlbumSettings::get().milestoneRewardAmount)));
    _firstCounter->setVisible(!ready);
    _secondCounter->setVisible(!ready);
    _claimText->setVisible(ready);
    _chestGlow->setVisible(ready);
    ready ? playLayoutTweens("ready") : _sprite->stopTweens();
    changeState(ready ? Panel::Open : _panel);
}

// The panel grows to the left, and pushes the chest along.
void AlbumChestElement::changeState(Panel panel, double seconds) {
    _panel = panel;
    const auto show = [this](double share) {
        _share = float(share);
        _background->setVisible(share > 0);
        _background->setWidth(std::max(1.f, _openWidth * _share));
        _background->alignPivot(1, 0.5f);
        _chestContainer->setX(_closedX - _share * (_openWidth + _closedX));
        _words->setVisible(share == 1);
    };
    const double end = panel == Panel::Open ? 1 : 0;
    _sliding.end();
    if (seconds > 0)
        _sliding.tween(seconds).count(_share, end, show);
    else
        show(end);
}

void AlbumChestElement::onChestButton() {
    if (!isReady()) return changeState(_panel == Panel::Open ? Panel::Closed : Panel::Open);
    for (int number = 1; const Rewards& chest : Singleton::stickerManager().claimMilestoneChests()) {
        const std::string prize = "album/chest" + std::to_string(number++);
        UnseenPrizes::add({prize, "album_help_title", "", chest});
        UnseenPrizes::show(prize, {.inOnePopup = true, .useAvatarPopUp = false});
    }
    forceClose();
    refreshVisual();
}

// ---- the aids to scrolling ----

void AlbumAutoScrollIcon::build() {
    TextureButton::build();
    on(bus(), STICKER_UNLOCKED, [this] { active = true; });
}

void AlbumAutoScrollIcon::setInitialXValue(float x) {
    rt::stopTweens(*this);
    _initialX = x;
    setX(x + 0.75f * width());
    setAlpha(0);
    setTouchable(false);
}

// The icon also fades in and out, because in a wide window it does not slide out of view.
void AlbumAutoScrollIcon::playEnterAnimation() {
    if (!active) return;
    setTouchable(true);
    tween(0.9).x(_initialX - 0.75f * width()).alpha(1).ease(rt::ease::BackInOut);
}

void AlbumAutoScrollIcon::playExitAnimation() {
    if (!active) return;
    setTouchable(false);
    tween(0.9).x(_initialX + 0.75f * width()).alpha(0).ease(rt::ease::BackInOut);
}

void AlbumArrowScrollIndicator::setInitialYValue(float y) {
    _initialY = y;
    setY(y);
}

void AlbumArrowScrollIndicator::fadeIn() {
    _bobbing.end();
    setY(_initialY.value_or(y()));
    tween(0.3).alpha(1);
    rt::Timeline& bob = _bobbing.timeline().wait(1);
    bob.append(*this, 0.7).by(rt::Property::Y, height() / 2).ease(rt::ease::BackOut).repeat(1).yoyo();
    bob.endless();
}

void AlbumArrowScrollIndicator::fadeOut() {
    if (!_initialY) return;
    _bobbing.end();
    tween(0.3).alpha(0).y(*_initialY);
}

}  // namespace game
