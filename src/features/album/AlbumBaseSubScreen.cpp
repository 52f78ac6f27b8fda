#include "features/album/AlbumBaseSubScreen.h"

#include "features/album/AlbumConfig.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/PageContainer.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/NotificationType.h"

namespace game {

// ---- the book ----

void AlbumBaseSubScreen::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("book", _book);
    b.need("helpButton", _helpButton);
    b.need("backButton", _backButton);
    b.need("devTool", _devTool);
}

void AlbumBaseSubScreen::build() {
    UIBuilderUIElement::build();
    _devTool->setVisible(false);
    _scroller = &_book->add<rt::PageContainer>(rt::PageContainer::Direction::Vertical);
    _scroller->setName("scroller");
    _scroller->setPageSize(PAGE);
    on(*_scroller, rt::SCROLL_START, [this] { onScrollStart(); });
    on(*_scroller, rt::SCROLL_COMPLETE, [this] {
        if (_scroller->pageIndex() != _currentPageIndex) playSound("hm_sfx_album_page");
        if (parent()) onScrollComplete();
    });
    tap(_backButton, [this] { onBack(); });
}

void AlbumBaseSubScreen::openScreen(rt::Container& parent) {
    bus().send(NotificationType::TOASTER_HIDE);
    parent.addChild(*this);
    playLayoutTweens("onOpen");
}

void AlbumBaseSubScreen::closeScreen() {
    removeFromParent();
    _pendingUpdate.end();
    _scroller->removePages();
    _currentPageIndex = NO_PAGE;
    _assets = nullptr;
}

// Loads the page's pictures even if the page is the same as before: the start of the scroll may have
// cancelled their loading.
void AlbumBaseSubScreen::onScrollComplete() {
    _currentPageIndex = _scroller->pageIndex();
    _pendingUpdate.end();
    _pendingUpdate.after(AlbumSettings::get().timeToLoad, [this] { unloadAndLoadAssets(); });
}

void AlbumBaseSubScreen::unloadAndLoadAssets() {
    _assets = rt::make<SceneLease>(getAssetsToLoad());
    _assets->whenLoaded(guarded([this] { onLoadComplete(); }));
}

void AlbumBaseSubScreen::onBack() {
    bus().send(NotificationType::BACK);
}

// ---- the backdrop ----

void AlbumBackgroundElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("container", _container);
    b.need("tiledImage", _tiledImage);
    b.need("main", _main);
    b.need("diorama", _diorama);
    b.need("stickers", _stickers);
    b.need("normal", _normal);
    b.need("holo", _holo);
    b.need("holoSwapAnim", _holoSwapAnim);
}

void AlbumBackgroundElement::build() {
    UIBuilderUIElement::build();
    _shown = _main;
    on(bus(), NotificationType::STICKER_PAGE_SWAP, [this](bool toHolo) {
        if (_shown == _stickers) swapSides(toHolo);
    });
}

void AlbumBackgroundElement::resize(rt::Size size) {
    for (rt::DisplayObject* sheet : {_tiledImage, _main, _diorama, _normal, _holo})
        sheet->setSize(size.width, size.height);
    _container->setClipRect(rt::Rect::of(size));
    _holoSwapAnim->setPosition(rt::Rect::of(size).center());
    _coveringScale = 1.05f * std::hypot(size.width, size.height) / _holoSwapAnim->localBounds().width;
    rt::stopTweens(*_holoSwapAnim);
    _holoSwapAnim->setScale(0);
    _holo->setAlpha(_lastSideWasHolo ? 1 : 0);
}

void AlbumBackgroundElement::useLastStickerBackground() {
    _holo->setAlpha(_lastSideWasHolo ? 1 : 0);
    show(*_stickers);
}

// `_main` lies behind the other pictures and always stays visible; only the others fade out.
void AlbumBackgroundElement::show(rt::DisplayObject& picture) {
    if (_shown != _main) tween(*_shown, FADE_SECONDS).alpha(0).ease(rt::ease::CubicIn);
    _shown = &picture;
    tween(picture, FADE_SECONDS).alpha(1).ease(rt::ease::CubicIn);
}

// The holo backdrop is a disc that grows until it covers the plain one, or shrinks away.
void AlbumBackgroundElement::swapSides(bool toHolo) {
    _lastSideWasHolo = toHolo;
    _holo->setAlpha(0);
    _holoSwapAnim->setScale(toHolo ? 0 : _coveringScale);
    rt::stopTweens(*_holoSwapAnim);
    _holoSwapAnim->setAlpha(1);
    if (!toHolo) {
        tween(*_holoSwapAnim, 0.65).scale(0).ease(rt::ease::QuadIn);
        return;
    }
    tween(*_holoSwapAnim, 0.8).scale(_coveringScale).then([this] {
        _holo->setAlpha(1);
        tween(*_holoSwapAnim, FADE_SECONDS).alpha(0);
    });
}

}  // namespace game
