#include "features/diorama/timed/DioramaScreen.h"

#include "features/diorama/timed/DioramaBackground.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/timed/DioramaStickerPackBarElement.h"
#include "features/diorama/timed/StickerPackClaimPopup.h"
#include "features/diorama/timed/StickersPack.h"
#include "features/pages/MainMapConfigVO.h"
#include "services/assets/AssetLoaderCallersId.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/StoreNotifications.h"
#include "ui/popups/NamedPopups.h"

#include <algorithm>

namespace game {
namespace {

using namespace NotificationType;

constexpr FlowReport REPORT = DIORAMA_ANIMATION_COMPLETE;

DioramaManager& manager() {
    return Singleton::dioramaManager();
}

void loadPictures(const Scenes& scenes, rt::Action then) {
    Singleton::assetLoader().enqueueTemporaryScenes(scenes, Sweep::Nothing);
    Singleton::assetLoader().loadScenes(AssetLoaderCallersId::MAP_SCREEN_LOAD_ASSETS, std::move(then),
                                        LoadDelay::None);
}

bool isNearItsEnd(const DioramaDef& def) {
    if (!def.isTimed()) return manager().getUnclaimedStickers(def).size() <= 1;
    return double(def.state->timeLeft()) <=
           MainMapConfigVO::get()->hurryUpTimePercent * double(def.activeTime);
}

}  // namespace

class DioramaScreen::StickerStep : public IDioramaFlowState {
public:
    explicit StickerStep(DioramaScreen& page)
        : IDioramaFlowState(DioramaAnimationOrder::STICKER_ANIMATION, REPORT), _page(page) {}
    bool locksInput() const override { return true; }

    void execute() override {
        if (DioramaRecord::pendingRewards().empty()) manager().getStickersPack().claimRewards();
        if (DioramaRecord::pendingRewards().empty()) return continueWithFlow();

        Scenes atlases;  // a pack may hold stickers of any diorama
        const Config<StickersConfigVO> config = StickersConfigVO::get();
        for (const RewardDef& reward : DioramaRecord::pendingRewards())
            if (config->stickers.contains(reward.name)) atlases.push_back(config->stickers.at(reward.name));
        loadPictures(atlases, _waiting.guarded([this] { openPack(); }));
    }

private:
    void openPack() {
        std::vector<std::string> stickers;
        Rewards others;
        for (const RewardDef& reward : DioramaRecord::pendingRewards()) {
            if (reward.type == Rewarder::REWARD_STICKER)
                stickers.insert(stickers.begin(), reward.name);
            else
                others.push_back(reward);
        }
        if (std::ranges::count(others, Rewarder::REWARD_COLLECTION_STICKER, &RewardDef::type) &&
            NamedPopups::queue("StickerPackClaimV2Popup",
                               {.subject = std::string(Rewarder::REWARD_STICKER_PACK_EXTRA_PACK)}))
            return afterPopups([this, stickers] { placeUnshown(stickers); });
        using Pack = StickerPackClaimPopup::Pack;
        rt::make<StickerPackClaimPopup>(stickers, others,
                                        manager().isMysteryPack() ? Pack::Extra : Pack::Star)
            ->pushToQueue();
        afterPopups([this] { continueUnlessPlacing(); });
    }

    // StickerPackClaimV2Popup has shown only the stickers for the album. Those for the diorama are placed
    // without being announced.
    void placeUnshown(const std::vector<std::string>& stickers) {
        DioramaRecord::setPendingRewards({});
        for (const std::string& id : stickers) bus().send(DIORAMA_UNLOCK_STICKER_ANIMATION_START, id);
        continueUnlessPlacing();
    }

    // A sticker that is being placed ends this step when it lands. If the pack had none for this diorama, the
    // step ends at once.
    void continueUnlessPlacing() {
        if (!_page._scene || !_page._scene.get()->isPlacing()) continueWithFlow();
    }

    DioramaScreen& _page;
};

class DioramaScreen::SwapStep : public IDioramaFlowState {
public:
    explicit SwapStep(DioramaScreen& page)
        : IDioramaFlowState(DioramaAnimationOrder::SWAP_ANIMATION, REPORT), _page(page) {}
    bool locksInput() const override { return true; }

    void execute() override {
        afterPopups([this] {
            if (!_page.makeDioramaSwapAnimation()) continueWithFlow();
        });
    }

private:
    DioramaScreen& _page;
};

std::vector<std::string> DioramaScreen::assetsToLoad() {
    const DioramaDef* current = manager().currentDiorama();
    if (!current) return {};
    Scenes scenes = current->assets();
    if (const DioramaDef* next =
            isNearItsEnd(*current) ? manager().nextDiorama(DioramaManager::Among::All) : nullptr)
        std::ranges::copy(next->assets(), std::back_inserter(scenes));
    return scenes;
}

std::vector<rt::Name> DioramaScreen::skeletonsToLoad() const {
    const DioramaDef* current = manager().currentDiorama();
    return current ? DioramaScene::castOf(current->dioramaLayout()) : std::vector<rt::Name>();
}

void DioramaScreen::postInit(MainMapTopElement& topBar, MainMapBottomElement& bottomBar) {
    using rt::make;
    addControls(topBar, bottomBar, {make<DioramaStickerPackBarElement>()}, REPORT);
    if (const DioramaDef* current = manager().currentDiorama()) showScene(*current);
    if (BadgesState::badgesLoaded()) bus().send(CRM_MAP_LOADED, promoPlace());
    on(bus(), SHOW_CRM_POPUP, [this] { bus().send(CRM_MAP_LOADED, promoPlace()); });
    on(bus(), DIORAMA_TIME_UP, [this](int id) {
        _swapPending |= id == manager().currentDioramaId();
        swapIfTimeIsUp();
    });
    on(bus(), DIORAMA_SCREEN_FLOW_ENDED, [this] { swapIfTimeIsUp(); });

    const DioramaScreenFlow::States all{_levelWinState,
                                        make<StickerStep>(*this),
                                        make<SwapStep>(*this),
                                        _badgesState,
                                        make<DeepLinkState>(REPORT),
                                        make<CascadeSalesState>(REPORT),
                                        make<RaceEventState>(REPORT),
                                        make<PendingPurchasesState>(REPORT),
                                        make<PopupFlowState>(REPORT),
                                        make<TutorialManagerStep>(REPORT)};
    DioramaScreenFlow::States inOrder;
    const Config<MainMapConfigVO> config = MainMapConfigVO::get();
    for (const std::string& name : config->dioramaAnimationOrder)
        std::ranges::copy_if(all, std::back_inserter(inOrder),
                             [&name](const auto& state) { return state->name() == name; });
    _flow = make<DioramaScreenFlow>(inOrder, REPORT);
}

void DioramaScreen::showScene(const DioramaDef& def) {
    const auto scene = rt::make<DioramaBackground>(def);
    addSceneBehind(scene);
    _scene = scene;
}

void DioramaScreen::enabled(bool shown) {
    _shown = shown;
    DioramaPage::enabled(shown);
}

void DioramaScreen::onShown() {
    _swapPending ? swapIfTimeIsUp() : DioramaPage::onShown();
}

// While the flow runs, SwapStep may do the swap. When the flow ends, this is called again.
void DioramaScreen::swapIfTimeIsUp() {
    if (_swapPending && _shown && _flow->currentState().empty()) makeDioramaSwapAnimation();
}

bool DioramaScreen::makeDioramaSwapAnimation() {
    if (_swapping) return true;
    _swapPending = false;
    DioramaDef* next = manager().nextDiorama();
    if (!_scene || !manager().isDioramaComplete(_scene.get()->def()) || !next || !checkNetworkStatus())
        return false;

    _swapping = true;
    loadPictures(next->assets(),
                 guarded([this, id = next->id] { createDioramaComplete(*manager().getDioramaById(id)); }));
    return true;
}

// Adds the next scene behind the finished one. The finished one slides away, and its pictures are freed.
void DioramaScreen::createDioramaComplete(DioramaDef& next) {
    if (next.isTimed()) next.startTimer();
    const rt::Ref<DioramaBackground> oldScene = _scene.lock();
    Scenes unused = oldScene->def().assets();
    for (const std::string& kept : next.assets()) std::erase(unused, kept);
    showScene(next);
    once(bus(), DIORAMA_PRE_ANIMATION_COMPLETE, [this, unused] {
        _swapping = false;
        Singleton::assetLoader().unloadScenes(unused);
    });
    oldScene->swapAnimation(next.id);
}

}  // namespace game
