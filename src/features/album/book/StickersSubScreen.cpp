#include "features/album/book/StickersSubScreen.h"

#include "features/album/StickerAlbumFTUEChecker.h"
#include "features/album/StickerManager.h"
#include "features/album/book/AlbumControls.h"
#include "features/album/book/AlbumHelpPopups.h"
#include "features/album/book/StickerElement.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/controls/PageContainer.h"
#include "runtime/text/TextField.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr int SLOTS = int(StickerPageElement::SLOTS);
constexpr double SECONDS_TO_PART_TWO = 0.6;  // pause before the tutorial's second part

constexpr std::pair<rt::Message<>, const char*> TUTORIAL_STEPS[] = {{ALBUM_FTUE_STEP1, "Presentation reward"},
                                                                    {ALBUM_FTUE_STEP2, "Give reward"},
                                                                    {ALBUM_FTUE_STEP3, "Dialog placement"},
                                                                    {ALBUM_FTUE_STEP4, "Place Sticker"}};

StickerManager& album() {
    return Singleton::stickerManager();
}

void trackTutorialStep(int index, const char* what) {
    Singleton::trackingManager().gameTutorialstep(index + 1, TutorialStep{index, "Album FTUE", what});
}

void askForTutorial() {
    Singleton::tutorialManager().checkAvailableTutorial(TutorialManager::TRIGGER);
}

}  // namespace

StickersSubScreen::StickersSubScreen() : AlbumBaseSubScreen("StickersSubScreen"), _filters(album()) {}

void StickersSubScreen::build() {
    AlbumBaseSubScreen::build();
    addControls();
    tap(_helpButton, [] { rt::make<AlbumStickerFTUEPopup>()->displayPopUp(); });
    tap(_autoScrollIcon, [this] { autoScroll(); });
    tap(_devTool, [this] { claimPage(); });
    _devTool->setVisible(Singleton::user().devMenusEnabled());
}

void StickersSubScreen::addControls() {
    const auto place = [this](std::string_view name) -> rt::Container& {
        return part<rt::Container>(*_sprite, name);
    };
    _filterBar =
        &place("filterBarPlace").add<FilterBarElement>(_filters, guarded([this] { refreshStickers(); }));
    _chest = &place("chestPlace").add<AlbumChestElement>();
    _pageNumber = &place("pageNumber");
    _autoScrollIcon = &place("autoScrollPlace")
                           .add<AlbumAutoScrollIcon>(TextureButton::Faces{texture("autoscroll_album_icon")});
    _autoScrollIcon->setName("autoScrollIcon");
    _autoScrollIcon->alignPivot();
    _arrow = &place("arrowPlace").add<AlbumArrowScrollIndicator>(texture("arrow_album_screen"));
    _arrow->alignPivot();
    _arrow->setInitialYValue(0);
}

void StickersSubScreen::openScreen(rt::Container& parent) {
    AlbumBaseSubScreen::openScreen(parent);
    _assets = rt::make<SceneLease>(getAssetsToLoad());
    listen();
    _filterBar->init();
    _autoScrollIcon->active = _filters.hasUnplacedStickers();
    _autoScrollIcon->setInitialXValue(0);
    refreshStickers();
    _chest->refreshVisual();
    if (!_chest->isReady()) _chest->forceClose();
    if (pageCount() > 1) _arrow->fadeIn();
    if (album().stickerAlbumFTUEShow()) autoScroll();
    startTutorial();
    checkPageRewards();
}

void StickersSubScreen::listen() {
    _whileOpen.on(bus(), STICKER_PLACED, [this] { onStickerPlaced(); });
    _whileOpen.on(bus(), STICKER_UNLOCKED, [this] { checkPageRewards(); });
    _whileOpen.on(bus(), STICKER_HOLO_CONVERTED, [this] {
        if (!_filters.isHoloPageOn()) _filterBar->forceSwap();
    });
    _whileOpen.on(bus(), ALBUM_FTUE_5_FORCED, askForTutorial);
}

void StickersSubScreen::closeScreen() {
    _whileOpen.end();
    _filterBar->turnOffAllFilters();
    if (_filters.isHoloPageOn()) _filterBar->forceSwap();
    _pages.clear();
    AlbumBaseSubScreen::closeScreen();
}

// ---- pages ----

int StickersSubScreen::pageCount() const {
    if (!_filters.hasFiltersEnabled()) return int(AlbumConfigVO::get()->pages.size());
    return std::max(1, (int(_filtered.size()) + SLOTS - 1) / SLOTS);
}

Stickers StickersSubScreen::stickersOfPage(int index) const {
    Stickers stickers;
    if (index < 0 || index >= pageCount()) return stickers;
    if (_filters.hasFiltersEnabled())
        return {_filtered.begin() + index * SLOTS,
                _filtered.begin() + std::min((index + 1) * SLOTS, int(_filtered.size()))};

    const AlbumPageVO page = AlbumConfigVO::get()->pages.get(std::to_string(index + 1));
    for (const std::string& id : page.stickers)
        if (StickerDef* sticker = album().getStickerDef(id); sticker && std::ssize(stickers) < SLOTS)
            stickers.push_back(sticker);
    return stickers;
}

Scenes StickersSubScreen::getAssetsToLoad() const {
    Scenes atlases;
    for (const int step : {0, -1, 1})
        for (const StickerDef* sticker : stickersOfPage(_scroller->pageIndex() + step))
            atlases.push_back(sticker->atlas());
    return atlases;
}

void StickersSubScreen::refreshStickers() {
    _pages.clear();
    _scroller->removePages();
    _filtered.assign(_filters.stickers().rbegin(), _filters.stickers().rend());
    onScrollComplete();
    if (!_filters.hasFiltersEnabled()) return;
    _autoScrollIcon->playExitAnimation();
    unloadAndLoadAssets();
}

void StickersSubScreen::buildPagesUpTo(int last) {
    for (int index = int(_pages.size()); index <= last && index < pageCount(); ++index) {
        const Stickers stickers = stickersOfPage(index);
        const bool isFiltered = _filters.hasFiltersEnabled();
        for (StickerDef* sticker : stickers)
            if (!isFiltered) sticker->setPageNumber(index + 1);
        _pages.push_back(&_scroller->addPage().add<StickerPageElement>(
            stickers, isFiltered ? "" : std::to_string(index + 1), _filters));
    }
}

void StickersSubScreen::onScrollStart() {
    AlbumBaseSubScreen::onScrollStart();
    _autoScrollIcon->playExitAnimation();
    _arrow->fadeOut();
}

void StickersSubScreen::onScrollComplete() {
    if (!_filters.hasFiltersEnabled()) _autoScrollIcon->playEnterAnimation();
    _arrow->fadeOut();
    buildPagesUpTo(_scroller->pageIndex() + 1);
    AlbumBaseSubScreen::onScrollComplete();
    showPageNumber();
    onLoadComplete();
}

// Also shows both neighbours, which come into view while the player swipes.
void StickersSubScreen::onLoadComplete() {
    for (int index = 0; index < std::ssize(_pages); ++index) {
        StickerPageElement& page = *_pages[std::size_t(index)];
        std::abs(index - _scroller->pageIndex()) <= 1 ? page.showScreen() : page.hidePage();
    }
}

void StickersSubScreen::showPageNumber() {
    _pageNumber->setVisible(!_filters.hasFiltersEnabled());
    part<rt::TextField>(*_pageNumber, "number").setText(std::to_string(_scroller->pageIndex() + 1));
}

// Scrolls to the first page with a sticker to place, plain stickers before holo ones.
void StickersSubScreen::autoScroll() {
    std::optional<std::pair<bool, int>> first;
    for (const StickerDef* sticker : _filters.getUnplacedStickers()) {
        const auto page = album().stickerPages().find(sticker->atlas());
        if (page == album().stickerPages().end()) continue;
        const std::pair place(sticker->isHolo(), page->second - 1);
        first = std::min(first.value_or(place), place);
    }
    if (!first || _filters.hasFiltersEnabled()) return;
    const auto [isHolo, index] = *first;
    if (isHolo != _filters.isHoloPageOn()) _filterBar->forceSwap();
    if (index == _scroller->pageIndex()) return;
    buildPagesUpTo(index + 1);
    _scroller->scrollToPage(index, 1);
    unloadAndLoadAssets();
}

// ---- rewards for pages ----

// Does nothing during a tutorial, which would cover the reward popup.
void StickersSubScreen::checkPageRewards() {
    if (Singleton::tutorialManager().started()) return;
    const auto book = AlbumConfigVO::get();
    for (const auto& [number, page] : book->pages)
        if (const Rewards granted = album().awardPageRewards(number); !granted.empty()) {
            const std::string prize = "album/page" + number;  // home shows it later if the game is closed now
            UnseenPrizes::add({prize, "album_help_title", "", granted});
            UnseenPrizes::show(prize, {.messageKey = "reward_full_page"});
        }
}

void StickersSubScreen::onStickerPlaced() {
    _chest->refreshVisual();
    if (_filters.hasUnplacedStickers()) return;
    _autoScrollIcon->playExitAnimation();
    _autoScrollIcon->active = false;
}

void StickersSubScreen::claimPage() {
    for (StickerDef* sticker : stickersOfPage(_scroller->pageIndex())) {
        if (_filters.isHoloPageOn()) sticker = album().getStickerDef(StickerDef::holoIdOf(sticker->id()));
        if (sticker->isOwned()) continue;
        sticker->awardSticker();
        if (sticker->isOwned()) sticker->place();
    }
    onLoadComplete();
}

// ---- the tutorial ----

void StickersSubScreen::startTutorial() {
    // The tutorial's pack popup blocks the hub. Unblock it, however the tutorial ends.
    const auto goOn = [this] {
        bus().send(SCREEN_UNBLOCK);
        _whileOpen.after(SECONDS_TO_PART_TWO + 0.1, [this] { checkPageRewards(); });
    };
    _whileOpen.on(bus(), TUTORIAL_SKIP, goOn);
    _whileOpen.on(bus(), TUTORIAL_COMPLETE, goOn);
    _whileOpen.once(bus(), ALBUM_FTUE_STEP6, [] {
        trackTutorialStep(4, "Show Filter Bar");
        album().localFTUEChecker().setHasShownFTUEPart2(true);
    });
    if (album().stickerAlbumFTUEShow()) return checkTutorialPartTwo();

    for (int index = 0; index < std::ssize(TUTORIAL_STEPS); ++index)
        _whileOpen.once(bus(), TUTORIAL_STEPS[index].first,
                        [index] { trackTutorialStep(index, TUTORIAL_STEPS[index].second); });
    _whileOpen.once(bus(), TUTORIAL_COMPLETE, [this] {
        _whileOpen.after(SECONDS_TO_PART_TWO, [this] {
            if (album().stickerAlbumFTUEShow()) checkTutorialPartTwo();
        });
    });
    askForTutorial();
}

void StickersSubScreen::checkTutorialPartTwo() {
    if (!album().stickerAlbumPart2FTUEShow()) askForTutorial();
}

}  // namespace game
