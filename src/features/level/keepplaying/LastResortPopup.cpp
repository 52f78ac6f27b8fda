#include "features/level/keepplaying/LastResortPopup.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/GameController.h"
#include "features/level/round/BoardService.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/tutorial/cards/CardPopup.h"
#include "runtime/display/FrameClip.h"
#include "services/assets/AssetManager.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/sound/Sounds.h"
#include "services/texts/TextManager.h"
#include "ui/boardview/GameView.h"
#include "ui/screens/LayoutUtils.h"

namespace game {
namespace {

using namespace UserData;

constexpr double FLIGHT_SECONDS = 2, FUSE_SECONDS = 0.4;
constexpr float BLAST_FRAMES_A_SECOND = 10, BLAST_SCALE = 6;

const SavedMembers LESSONS{"features.LastResort", {{DM_LAST_RESORT_FTUE_COMPLETED, Take::Further}}};

// The wave is drawn among the board's effects. It keeps the board busy, so that the round cannot end
// meanwhile.
class TidalWave : public rt::Container {
public:
    TidalWave(GameView& view, rt::Action blownUp) : _view(view), _blownUp(std::move(blownUp)) {}

    void start() {
        setTouchable(false);
        board().startMove();
        SoundNotification::play(SoundIds::SOUND_LAST_RESORT_ACCEPT);
        after(1, [] { SoundNotification::play(SoundIds::SOUND_LAST_RESORT_FLY); });

        auto* captain = &add<rt::Image>(Singleton::assetManager().getTexture("captain_tidal_fly"));
        captain->setPosition(globalToLocal({LayoutUtils::stageWidth(), 0}).x,
                             _view.centreOf(middle()).y - captain->height() / 2);
        tween(*captain, FLIGHT_SECONDS).x(globalToLocal({}).x - captain->width()).then([this, captain] {
            captain->dispose();
            after(FUSE_SECONDS, [this] { blowUp(); });
        });
    }

private:
    Board& board() const { return _view.controller().board(); }
    Cell middle() const { return {board().width() / 2, board().height() / 2}; }

    void blowUp() {
        SoundNotification::play(SoundIds::SOUND_LAST_RESORT_POWER);
        after(0.5, [] { SoundNotification::play(SoundIds::SOUND_LAST_RESORT_EXPLOSION); });
        auto& blast = add<rt::FrameClip>(Singleton::assetManager().getTextures("lastResortExplode_0"),
                                         BLAST_FRAMES_A_SECOND);
        blast.alignPivot();
        blast.setScale(BLAST_SCALE);
        blast.setPosition(_view.centreOf(middle()));
        blast.setLoop(false);
        blast.play();
        after(blast.seconds() + 0.05, [this] { dispose(); });

        // The board may have no cell in the middle, so the wave starts at the nearest piece.
        const ObjectList pieces = board().objectsByColumn();
        const auto origin = std::ranges::min_element(
            pieces, {}, [this](const GameObject* piece) { return piece->cell().distanceTo(middle()); });
        if (origin != pieces.end()) ObjectBreakerUtil::breakAllWithTime(**origin);
        board().resettle();
        board().reduceActiveMoves();
        if (_blownUp) _blownUp();
    }

    GameView& _view;
    rt::Action _blownUp;
};

void countForTheAvatar() {
    if (!Singleton::avatarsManager().enabled()) return;
    rt::Value bought = Singleton::user().getFeatureData(F_AVATARS, DM_PURCHASED);
    bought.set(DM_CAPTAIN_TIDAL_PURCHASE, bought[DM_CAPTAIN_TIDAL_PURCHASE].toInt() + 1);
    Singleton::user().setFeatureData(F_AVATARS, DM_PURCHASED, bought);
}

void showCard() {
    rt::make<CaptainTidalFTUE>()->displayPopUp();
}

}  // namespace

bool LastResortPopup::offer(GameView& view, Offer offer) {
    const std::string name = offer.extraData["storeObjectId"].toString();
    const std::optional<AbstractStoreObject> item = Singleton::storeManager().getStoreItem(name, name);
    if (!item) return false;
    BoardService::instance().lastResortShown = true;
    rt::make<LastResortPopup>(view, std::move(offer), *item)->displayPopUp();
    return true;
}

LastResortPopup::LastResortPopup(GameView& view, Offer offer, AbstractStoreObject item)
    : UIBuilderPopup(NAME, "last_resort_offer_popup"), _view(view), _offer(std::move(offer)),
      _item(std::move(item)) {}

void LastResortPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("purchaseText", _purchaseText);
    b.need("buyButton", _buyButton);
    b.need("closeButton", _closeButton);
    b.need("helpButton", _helpButton);
}

void LastResortPopup::init() {
    UIBuilderPopup::init();
    _purchaseText->setText(Singleton::textManager().getText("purchase_for_v0", _item.price()));
    tap(_buyButton, [this] { onBuy(); });
    tap(_closeButton, [this] { onExit(); });
    tap(_helpButton, [] { showCard(); });
}

void LastResortPopup::postInit() {
    UIBuilderPopup::postInit();
    _topBar.show(*this, "events");
    if (!_offer.isFirstTime) return;
    Singleton::user().setFeatureData(F_LAST_RESORT, DM_LAST_RESORT_FTUE_COMPLETED, true);
    after(0, [] { showCard(); });
}

void LastResortPopup::onBuy() {
    if (_item.amount == 0) return closeThen(std::move(_offer.declined));
    Singleton::purchaseFlowManager().buy(
        _item, guarded([this](bool bought) {
            if (!bought) return;
            countForTheAvatar();
            if (const auto view = _view.lock())
                view->addEffect(rt::make<TidalWave>(*view, std::move(_offer.blownUp))).start();
            closePopUp();
        }));
}

void LastResortPopup::onExit() {
    if (isClosing()) return;
    closePopUp();
    if (_offer.declined) _offer.declined();
}

void LastResortPopup::onExitCallback() {
    _topBar.remove();
    UIBuilderPopup::onExitCallback();
}

}  // namespace game
