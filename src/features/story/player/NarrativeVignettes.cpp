#include "features/story/player/NarrativeVignettes.h"

#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/story/Narrative.h"
#include "features/story/NarrativeScreen.h"
#include "features/story/player/NarrativeVignettesTVPopup.h"
#include "features/story/popups/NarrativeNotices.h"
#include "runtime/clock/TimeSource.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/StoryNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/gs/GS.h"
#include "services/player/User.h"

namespace game {

using namespace NotificationType;
using rt::Value;

NarrativeVignettes::NarrativeVignettes(SeasonRef season, NarrativeScreen* page) : _page(page) {
    updateNarrativeData(std::move(season));
}

void NarrativeVignettes::build() {
    Object::build();
    bus().send(NARRATIVE_CHANGE_STATE, _season->isSeasonal());
}

void NarrativeVignettes::updateNarrativeData(SeasonRef season) {
    if (!season) return;
    _season = std::move(season);
    if (!_season->isStarted()) _season->startedAt = rt::now();
}

NarrativeManager& NarrativeVignettes::manager() const {
    return _season->isSeasonal() ? Singleton::seasonalNarrativeManager() : Singleton::narrativeManager();
}

// ---- turning pages ----

bool NarrativeVignettes::nextPart() {
    if (_season->isComplete()) return false;
    _season->rewardsClaimed = false;
    const auto [episode, scene, part] = _season->position();
    if (!narrativeEpisode().isComplete()) {
        _season->moveTo(narrativeScene().isComplete() ? StoryPosition{episode, scene + 1}
                                                      : StoryPosition{episode, scene, part + 1});
        return true;
    }
    _season->moveTo({episode + 1});
    if (narrativeEpisode().enabled) return true;
    rt::make<NarrativeEpisodeLockedPopup>()->insertFirstInQueue();
    return false;
}

const NarrativeScene& NarrativeVignettes::sceneToCome() const {
    const NarrativeEpisode& episode = *_season->episodeToCome();
    const NarrativeScene& scene = *episode.currentScene();
    const bool goesOn = &scene == &narrativeScene() && scene.isComplete() && !episode.isComplete();
    return goesOn ? episode.scenes[std::size_t(episode.currentSceneId()) + 1] : scene;
}

bool NarrativeVignettes::isNextPartCTA() const {
    const NarrativeScene& scene = sceneToCome();
    const NarrativePart* next = &scene == &narrativeScene() ? scene.nextPart() : &scene.parts.front();
    return next && next->is_cta;
}

// ---- paying ----

NarrativeVignettes::Currency NarrativeVignettes::currency() const {
    const auto* seasonal = dynamic_cast<const SeasonalNarrative*>(_season.get());
    if (!seasonal) return {std::string(NarrativeManager::PEARLS)};
    return {seasonal->tokenNameId(), std::string(SeasonalNarrative::TOKEN_VARIANT)};
}

int NarrativeVignettes::balance() const {
    const auto [type, variant] = currency();
    return Singleton::user().getCurrencyBalance(type, User::Shown::Truly, variant);
}

bool NarrativeVignettes::purchaseCTA(int cost) {
    if (const int missing = cost - balance(); missing > 0) {
        bus().send(_season->isSeasonal() ? NOT_ENOUGH_SEASONAL_TOKENS : NOT_ENOUGH_PEARLS, missing);
        return false;
    }
    // This purchase only reports the sale. `spendCurrency` takes the price.
    const auto [type, variant] = currency();
    AbstractStoreObject booking = Singleton::storeManager()
                                      .getStoreItem(StoreManager::NARRATIVE, "story_beat")
                                      .value_or(AbstractStoreObject());
    booking.sku.clear();
    booking.price_per_unit = cost;
    booking.currency_type = type;
    booking.typeVariant = variant;
    booking.variations = _season->mention().set("nextPart", _season->tracked().getNextNarrativeId());

    Singleton::gs().saveSoon();
    bus().send(NARRATIVE_UPDATE, Value::object({{"ctaCost", cost},
                                                {"totTime", _player ? _player.get()->totTimer() : 0},
                                                {"season", _season->mention()}}));
    Singleton::purchaseFlowManager().buy(booking);
    return Singleton::user().spendCurrency(cost, type, variant);
}

// ---- showing ----

void NarrativeVignettes::showPopup() {
    if (_season->isPlayable()) loadCharactersAssetsOnDemand();
}

void NarrativeVignettes::loadCharactersAssetsOnDemand() {
    BaseAssetLoader& loader = Singleton::assetLoader();
    const bool anyIsMissing = loader.enqueueVignetteScenes(_season->getAssetsToLoad());
    // Android needs no loading popup here, because the story page has already requested the pictures.
    if (anyIsMissing && !PlatformUtil::isAndroid() && _page && _page.get()->isScreenActive())
        bus().send(SHOW_NARRATIVE_LOADING_POPUP);
    loader.loadScenes(
        AssetLoaderCallersId::ASSET_LOADER_CONTROLLER_LOAD_SCENES_ON_DEMAND,
        [viewing = rt::Weak(this)] {
            bus().send(HIDE_LOADING_POPUP);
            viewing.with([](NarrativeVignettes& alive) { alive.vignetteAssetsLoaded(); });
        },
        LoadDelay::None);
}

void NarrativeVignettes::vignetteAssetsLoaded() {
    const rt::Ref<NarrativeScreen> page = _page.lock();
    if (!page) return;
    const auto player = rt::make<NarrativeVignettesTVPopup>(rt::Ref(this), *page);
    _player = player;
    page->addPlayer(*player);
    player->init();
    player->enterAnimation();
}

}  // namespace game
