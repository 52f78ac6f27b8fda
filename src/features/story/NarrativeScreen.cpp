#include "features/story/NarrativeScreen.h"

#include "features/pages/HomePages.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/pages/bars/MainMapBottomElement.h"
#include "features/pages/bars/MainMapTopElement.h"
#include "features/story/Narrative.h"
#include "features/story/StoryAssets.h"
#include "features/story/page/MainMapNarrativeButton.h"
#include "features/story/page/NarrativeSeasonCoverElement.h"
#include "features/story/page/NarrativeSeasonScreen.h"
#include "features/story/player/NarrativeVignettes.h"
#include "features/story/player/NarrativeVignettesTVPopup.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"
#include "runtime/display/Stage.h"
#include "services/bus/StoryNotifications.h"
#include "services/device/PlatformUtil.h"

namespace game {

using namespace NotificationType;

static void append(Scenes& scenes, const SeasonRef& season) {
    if (season) std::ranges::copy(season->getAssetsToLoad(), std::back_inserter(scenes));
}

std::string_view NarrativeScreen::getScreenId() const {
    return MainMapScreenTypes::NARRATIVE_SCREEN;
}

std::vector<std::string> NarrativeScreen::assetsToLoad() {
    const SeasonalNarrativeManager& specials = Singleton::seasonalNarrativeManager();
    if (!specials.isCurrentSeasonalSeasonActive()) return {};
    Scenes scenes;
    append(scenes, Singleton::narrativeManager().currentSeason());
    scenes.push_back(StoryAssets::THEATRE);
    for (const SeasonalRef& season : specials.getAvailableSeasonalNarratives())
        scenes.push_back(StoryAssets::sceneOfSkin(season->skin));
    scenes.push_back(StoryAssets::SEASONAL_COVERS);
    return scenes;
}

void NarrativeScreen::bind(rt::Binder& b) {
    IMainMapScreen::bind(b);
    b.need("popupPosition", _popupPosition);
    b.need("overlay", _overlay);
    b.need("overlay2", _overlay2);
}

void NarrativeScreen::init() {
    IMainMapScreen::init();
    Singleton::narrativeManager().load();
    _popupPosition->setVisible(false);
    for (rt::DisplayObject* overlay : {_overlay, _overlay2}) {
        overlay->setAlpha(0);
        overlay->setTouchable(false);
    }
    on(bus(), END_SCROLLING_SCREEN,
       [this](const std::string& page) { _screenActive = page == getScreenId(); });
    on(bus(), CLOSE_NARRATIVE_TV_POPUP, [this] { showSeasons(true); });
    on(bus(), BACK, [this] {
        if (_shown && !_cover) _player.with([](NarrativeVignettesTVPopup& player) { player.onExit(); });
    });
}

rt::Ref<rt::DisplayObject> NarrativeScreen::getBackground(float width, float height) {
    const auto background = rt::make<rt::Container>();
    background->add<rt::ThreeSlice>(texture("narrativeBG_9slice")).setSize(width, height);
    auto& pattern = background->add<rt::Tiled>(texture("narrativeBG_default"));
    pattern.setScale(0.8f);
    pattern.setSize(width, height);
    pattern.setAlpha(0.1f);
    if (!Singleton::narrativeManager().enabled())
        background->add<rt::Quad>(width, height, rt::Color(0)).setAlpha(0.75f);  // the theatre is closed
    return background;
}

void NarrativeScreen::postInit(MainMapTopElement& topHud, MainMapBottomElement& bottomHud) {
    _topHud = &topHud;
    _bottomHud = &bottomHud;
    windowResized();
    rt::Container& layers = *_overlay->parent();
    _seasonScreen = &layers.addChildAt(rt::make<NarrativeSeasonScreen>(*this), layers.indexOf(*_overlay));
    _seasonScreen->init();
    if (!PlatformUtil::isAndroid() || !Singleton::narrativeManager().enabled()) return;
    checkLoadedAssets() ? initSeason() : loadNarrativeAssets([this] { initSeason(); });
}

void NarrativeScreen::windowResized() {
    _parentSize = rt::runtime().stage().size();
    for (rt::DisplayObject* overlay : {_overlay, _overlay2}) {
        overlay->setPosition(-x() / scale(), -y() / scale());
        overlay->setSize(_parentSize.width / scale(), _parentSize.height / scale());
    }
    fitPlayer();
}

void NarrativeScreen::enabled(bool isThePageShown) {
    _shown = isThePageShown;
    if (!_shown || !PlatformUtil::isAndroid() || !Singleton::narrativeManager().enabled()) return;
    if (checkLoadedAssets()) return bus().send(NARRATIVE_ASSETS_LOADED);
    loadNarrativeAssets([] { bus().send(NARRATIVE_ASSETS_LOADED); });
    if (!hasSubScreenOpen() && !_coverIsComing) initSeason();
}

float NarrativeScreen::getTopBoundPosition() const {
    return std::floor(_topHud->height());
}

float NarrativeScreen::getBottomBoundPosition() const {
    return std::floor(_bottomHud->y());
}

// ---- pictures ----

Scenes NarrativeScreen::picturesOfTheStory() const {
    Scenes scenes;
    append(scenes, Singleton::narrativeManager().currentSeason());
    if (const auto& specials = Singleton::seasonalNarrativeManager();
        specials.isCurrentSeasonalSeasonActive())
        append(scenes, specials.currentSeason());
    return scenes;
}

bool NarrativeScreen::checkLoadedAssets() const {
    const auto exists = [](const std::string& scene) { return Singleton::assetLoader().sceneExists(scene); };
    return exists(StoryAssets::THEATRE) && std::ranges::all_of(picturesOfTheStory(), exists);
}

void NarrativeScreen::loadNarrativeAssets(rt::Action onLoadComplete) {
    Singleton::assetLoader().enqueueVignetteScenes(picturesOfTheStory());
    Singleton::assetLoader().loadScenes(AssetLoaderCallersId::NARRATIVE_SCREEN_ASSET_LOADER,
                                        guarded(std::move(onLoadComplete)), LoadDelay::None);
}

// ---- covers ----

void NarrativeScreen::initSeason() {
    const SeasonRef season = Singleton::narrativeManager().currentSeason();
    if (season && NarrativeManager::getNarrativeSeasonState(*season) == NarrativeManager::STATE_IN_PROGRESS)
        _seasonScreen->openRegularSeason(season->id);
}

void NarrativeScreen::openCover(SeasonRef season, Entrance entrance) {
    _pendingCover.end();
    const bool isPlaying = _player && !_player.get()->isLeaving() && _viewing->season() == season;
    _coverIsComing = !isPlaying;
    if (isPlaying) return;
    Singleton::assetLoader().enqueueVignetteScenes({season->imageKey()});
    Singleton::assetLoader().loadScenes(
        AssetLoaderCallersId::NARRATIVE_SEASON_COVER_ASSET_LOADER,
        _pendingCover.guarded([this, season, entrance] {
            _coverIsComing = false;
            const auto cover = rt::make<NarrativeSeasonCoverElement>(season, *this);
            entrance == Entrance::Sliding ? animateCover(*cover) : addCover(*cover);
        }),
        LoadDelay::None);
}

void NarrativeScreen::addCover(NarrativeSeasonCoverElement& cover) {
    _cover.with([](NarrativeSeasonCoverElement& old) { old.exitComplete(); });
    _cover = cover;
    cover.init(*_overlay);
    rt::Container& layers = *_overlay2->parent();
    layers.addChildAt(cover, layers.indexOf(*_overlay2));
    cover.setPosition(_popupPosition->position());
    cover.scaleToWidth(_popupPosition->width());

    const NarrativeManager& manager = Singleton::narrativeManager();
    const SeasonRef season = manager.currentSeason();
    if (manager.resumeNarrative && season && season->isStarted()) bus().send(RESUME_NARRATIVE);
}

void NarrativeScreen::animateCover(NarrativeSeasonCoverElement& cover) {
    addCover(cover);
    cover.enterAnimation();
}

// ---- the story player ----

void NarrativeScreen::play(SeasonRef season) {
    _viewing = rt::make<NarrativeVignettes>(std::move(season), this);
    _viewing->showPopup();
}

void NarrativeScreen::addPlayer(NarrativeVignettesTVPopup& player) {
    _player = player;
    parent()->addChildAt(player, parent()->indexOf(*this) + 1);
    fitPlayer();
    showSeasons(false);
}

void NarrativeScreen::fitPlayer() {
    _player.with([this](NarrativeVignettesTVPopup& player) {
        const rt::Size natural = player.sprite()->bounds().size();
        const float fit =
            std::min({1.f, _parentSize.width / natural.width, _parentSize.height / natural.height});
        player.setScale(fit);
        player.setPosition((_parentSize.width - natural.width * fit) / 2,
                           (_parentSize.height - natural.height * fit) / 2);
    });
}

void NarrativeScreen::showSeasons(bool shown) {
    _seasonScreen->setVisible(shown);
    if (shown) tween(*_seasonScreen, 0.2).from(rt::Property::Alpha, 0).alpha(1);
}

static const HomePages::Entry PAGE{
    MainMapScreenTypes::NARRATIVE_SCREEN,
    {[](const HomePage::Dioramas&) -> rt::Ref<IMainMapScreen> { return rt::make<NarrativeScreen>(); },
     [](std::string_view id, const HomePage::Dioramas&) -> rt::Ref<MainMapBottomButton> {
         return rt::make<MainMapNarrativeButton>(id);
     }}};

}  // namespace game
