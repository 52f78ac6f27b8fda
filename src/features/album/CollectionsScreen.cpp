#include "features/album/CollectionsScreen.h"

#include "data/StringUtil.h"
#include "features/album/StickerManager.h"
#include "features/album/book/StickersSubScreen.h"
#include "features/album/snapshots/DioramaAlbumSubScreen.h"
#include "features/diorama/DioramaTypes.h"
#include "features/loading/LoadingOverlay.h"
#include "features/loading/SceneLease.h"
#include "features/pages/ToasterMessageElement.h"
#include "features/pages/bars/MainMapBottomElement.h"
#include "features/pages/bars/MainMapTopElement.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/text/TextField.h"
#include "services/bus/NotificationType.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr std::string_view TILE_NAMES[] = {"stickers", "dioramas", "costumes", "upgrades"};

void lockHub(bool locked) {
    bus().send(MAIN_SCREEN_TOUCHABLE, !locked);
    bus().send(locked ? SCREEN_BLOCK : SCREEN_UNBLOCK);
}

}  // namespace

void CollectionsScreen::bind(rt::Binder& b) {
    IMainMapScreen::bind(b);
    b.need("layoutGroup", _layoutGroup);
    b.need("mainButtonsContainer", _mainButtonsContainer);
    b.need("comingSoonContainer", _comingSoonContainer);
    b.need("comingSoonMessage", _comingSoonMessage);
    for (std::size_t kind = 0; kind < KINDS; ++kind) {
        const std::string name(TILE_NAMES[kind]);
        b.need(name + "Button", _tiles[kind].button);
        b.need("unlocked_" + name, _tiles[kind].unlocked);
        b.need("blocked_" + name, _tiles[kind].blocked);
        b.need("toaster" + rt::StringUtil::firstLetterToUpperCase(name) + "Position",
               _tiles[kind].toasterPosition);
    }
}

void CollectionsScreen::init() {
    IMainMapScreen::init();
    const int minLevel = AlbumSettings::get().minLevel;
    _isUnlocked = minLevel <= Singleton::user().unlockedLevelId();
    _comingSoonContainer->setVisible(!_isUnlocked);
    _mainButtonsContainer->setVisible(_isUnlocked);
    _comingSoonMessage->setText(rt::StringUtil::replace(_comingSoonMessage->text(), minLevel));
    if (_isUnlocked) _background = rt::make<AlbumBackgroundElement>();
}

rt::Ref<rt::DisplayObject> CollectionsScreen::getBackground(float width, float height) {
    const auto behind = rt::make<rt::Container>();
    if (_background) {
        _background->resize({width, height});
        behind->addChild(_background);
    } else {
        behind->add<AlbumBackgroundElement>().resize({width, height});
        behind->add<rt::Quad>(width, height, rt::Color(0x140636)).setAlpha(0.35f);
    }
    return behind;
}

void CollectionsScreen::postInit(MainMapTopElement& topBar, MainMapBottomElement& bottomBar) {
    if (!_isUnlocked) return;
    _topBar = &topBar;
    _bottomBar = &bottomBar;
    _dioramaSubScreen = rt::make<DioramaAlbumSubScreen>(_dioramas);
    _stickerSubScreen = rt::make<StickersSubScreen>();
    _loadingOverlay = &add<LoadingOverlay>();
    windowResized();

    for (const Kind kind : {StickerAlbum, DioramaAlbum, Costumes, Upgrades}) {
        Tile& tile = _tiles[kind];
        tile.toast = &tile.toasterPosition->add<ToasterMessageElement>(
            kind < Costumes ? "album_dlc_toaster" : "coming_soon_title",
            ToasterMessageElement::Options{0, false, true});
        tile.toast->sprite()->setScale(0.7f);
        tap(tile.button, [this, kind] { onTile(kind); });
    }
    refreshTiles();
    on(bus(), BACK, [this] {
        if (!_actualSubScreen || !_actualSubScreen->stepBack()) dismiss();
    });
    on(bus(), CHANGE_CURRENT_SCREEN, [this] {
        for (const Tile& tile : _tiles) tile.button->setState(rt::ButtonState::Up);
    });
}

// The content area is as wide as the window, and reaches halfway under both bars.
void CollectionsScreen::windowResized() {
    if (!_isUnlocked || !parent()) return;
    const rt::Size window = rt::runtime().stage().size();
    const float top = _topBar->height() / 2, bottom = window.height - _bottomBar->height() / 2;
    const rt::Rect area =
        _layoutGroup->matrixTo(*parent()).inverted().apply({0, top, window.width, bottom - top});
    _layoutGroup->setClipRect(area);
    _loadingOverlay->setLoadingWheel(scale(), *_layoutGroup);
    _loadingOverlay->setX(area.x);
}

void CollectionsScreen::enabled(bool isThePageShown) {
    _isShown = isThePageShown;
    if (!_isUnlocked) return;
    isThePageShown ? refreshTiles() : dismiss();
}

// ---- the tiles ----

bool CollectionsScreen::isAvailable(Kind kind) const {
    if (kind == StickerAlbum) return Singleton::stickerManager().stickerAssetsDownloaded();
    return kind == DioramaAlbum && std::ranges::all_of(_dioramas->getDioramasIds(), [this](int id) {
               const IDioramaDef* diorama = _dioramas->getDioramaDef(id);
               return !diorama || diorama->isDownloaded();
           });
}

void CollectionsScreen::refreshTiles() {
    for (const Kind kind : {StickerAlbum, DioramaAlbum, Costumes, Upgrades}) {
        _tiles[kind].unlocked->setVisible(isAvailable(kind));
        _tiles[kind].blocked->setVisible(!_tiles[kind].unlocked->visible());
    }
    showMark(StickerAlbum, _stickerSubScreen->hasNewNotifications());
    showMark(DioramaAlbum, _dioramaSubScreen->hasNewNotifications());
}

void CollectionsScreen::showMark(Kind kind, bool shown) {
    rt::DisplayObject& mark = part(*_tiles[kind].button, "notificationContainer");
    if (mark.visible() == shown) return;
    mark.setVisible(shown);
    rt::stopTweens(mark);
    mark.setScale(1);
    if (shown) tween(mark, 1).scale(1.15f).ease(rt::ease::SineInOut).endless().yoyo();
}

void CollectionsScreen::onTile(Kind kind) {
    if (!_isShown || _actualSubScreen) return;
    const bool isEnabled = AlbumSettings::get().enabledCollections.get(TILE_NAMES[kind]);
    if (isEnabled && isAvailable(kind)) return open(kind);
    if (!isEnabled || kind < Costumes) _tiles[kind].toast->runFloatUpAnimation();
}

// ---- the albums ----

void CollectionsScreen::open(Kind kind) {
    _actualSubScreen = kind == StickerAlbum ? _stickerSubScreen.get() : _dioramaSubScreen.get();
    kind == StickerAlbum ? _background->useLastStickerBackground() : _background->useDioramaBackground();
    if (kind == StickerAlbum) lockHub(true);
    _loadingOverlay->showLoadingWheel();
    tween(*_loadingOverlay, 0.2)
        .from(rt::Property::Alpha, 0)
        .alpha(1)
        .delay(0.3);  // so a quick load shows no overlay

    _loading = rt::make<SceneLease>(_actualSubScreen->getAssetsToLoad());
    _loading->whenLoaded(guarded([this, kind] {
        const rt::Ref<SceneLease> untilItHoldsItsOwn = std::exchange(_loading, nullptr);
        _loadingOverlay->hideLoadingWheel();
        _mainButtonsContainer->setVisible(false);
        if (kind == StickerAlbum) lockHub(false);
        _actualSubScreen->openScreen(*_layoutGroup);
    }));
}

void CollectionsScreen::dismiss() {
    AlbumBaseSubScreen* album = std::exchange(_actualSubScreen, nullptr);
    if (!album) return;
    if (!std::exchange(_loading, nullptr))
        album->closeScreen();
    else if (album == _stickerSubScreen.get())
        lockHub(false);
    _loadingOverlay->hideLoadingWheel();
    _mainButtonsContainer->setVisible(true);
    playLayoutTweens("tiles");
    refreshTiles();
    _background->useMainBackground();
}

}  // namespace game
