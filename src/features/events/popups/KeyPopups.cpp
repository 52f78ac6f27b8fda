#include "features/events/popups/KeyPopups.h"

#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/popups/before/Pregame.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/store/StoreGoods.h"
#include "features/store/StoreManager.h"
#include "runtime/text/TextField.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/LevelLoaderHelper.h"
#include "services/worlds/UserUtil.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

using namespace NotificationType;

const PopupClasses::Entry BUY{BuyKeysPopup::NAME, EventPopup::named<BuyKeysPopup>};
const PopupClasses::Entry ENOUGH{EnoughKeysPopup::NAME, EventPopup::named<EnoughKeysPopup>};

void sell(const AbstractStoreObject& keys) {
    Singleton::user().changeKeyTotalAmount(Singleton::eventManager().runningKeyEvent()->id, keys.amount);
}

bool canBeSold(const AbstractStoreObject&) {
    return Singleton::eventManager().runningKeyEvent() != nullptr;
}

const StoreGoods::Entry FOR_SALE{StoreManager::KEYS, {sell, canBeSold}};

// Leads to a level with stars that the player has not earned yet. It exists longer than the popup, as it may
// have to wait until home has loaded.
class WayToMoreKeys : public rt::Object {
public:
    static constexpr rt::Name NAME = "WayToMoreKeys";

    static int lastLevelWithStarsLeft() {
        const User& user = Singleton::user();
        int level = user.unlockedLevelId();
        while (level > 0 && user.getLevelStars(level) >= 3) --level;
        return level;
    }

    void leadTo(int level) {
        const auto files =
            BootstrapConfig::getLevelDictionary().getLevelFiles(UserUtil::getEpisodeNum(level));
        LevelLoaderHelper::getInstance().enqueueLevels(files);
        bus().send(SHOW_LOADING_POPUP);
        UserUtil::standBefore(level);
        Singleton::assetLoader().loadScenes(
            BuyKeysPopup::NAME, guarded([this, files, level] {
                BootstrapConfig::getLevelDictionary().loadLevelFilesToLevelDict(files);
                onLoaded(level);
            }),
            LoadDelay::None);
    }

private:
    void onLoaded(int level) {
        const auto start = [level] {
            UserUtil::standBefore(level);
            bus().send(HIDE_LOADING_POPUP);
            bus().send(REQUEST_START_GAME);
        };
        if (Pregame::isOnLevelScreen()) return void(once(bus(), MAP_READY, start));
        bus().send(FORCE_CLOSE_POPUPS);
        start();
    }
};

std::string keysOf(const EventDef& event) {
    return std::to_string(Singleton::user().getKeyTotalAmount(event.id));
}

}  // namespace

// ---- more keys ----

BuyKeysPopup::BuyKeysPopup(const EventDef& event, rt::Weak<rt::TextField> keyCount,
                           rt::Weak<BaseUIBuilderPopup> mapPopup)
    : EventPopup(NAME, event.layoutOf("buyKeys", "bnb_event_morekeys_popup"), event, BackKey::Closes),
      _keyCount(std::move(keyCount)), _mapPopup(std::move(mapPopup)) {}

void BuyKeysPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("keyAmount", _keyAmount);
    b.need("keyCost", _keyCost);
    b.need("button_buy", _button_buy);
    b.need("button_play", _button_play);
    b.need("button_close", _button_close);
}

void BuyKeysPopup::init() {
    EventPopup::init();
    if (_event.minimap) _pack = rt::readRecord<AbstractStoreObject>(_event.minimap->keysStoreObject);
    _keyAmount->setText(std::to_string(_pack.amount));
    _keyCost->setText(std::to_string(_pack.price()));
    tap(_button_buy, [this] { buy(); });
    tap(_button_play, [this] { goAndPlay(); });
    tap(_button_close, [this] { closePopUp(); });
    exitWhenItExpires();
}

void BuyKeysPopup::postInit() {
    EventPopup::postInit();
    _counters.show(*this, "heist");
}

void BuyKeysPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    _counters.remove();
    EventPopup::closePopUp(std::move(closed), std::move(motion));
}

void BuyKeysPopup::buy() {
    const int shortfall = _pack.price() - Singleton::user().getCurrencyBalance(_pack.currency_type);
    if (shortfall > 0) return bus().send(STORE_POPUP_OPEN, {.minValue = shortfall});
    if (_pack.buy() && _keyCount) _keyCount.get()->setText(keysOf(_event));
    closePopUp();
}

void BuyKeysPopup::goAndPlay() {
    closePopUp();
    _mapPopup.with([](BaseUIBuilderPopup& map) { map.closePopUp(); });
    EventManager& events = Singleton::eventManager();
    events.minimapEventLevelFlowManager(_event).exitFlow();

    if (const EventDef* beyond = events.eventBeyondTheMap())
        return Singleton::popupFlowManager().eventPlayPopup(*beyond);
    if (const int level = WayToMoreKeys::lastLevelWithStarsLeft())
        Singleton::service<WayToMoreKeys>().leadTo(level);
}

// ---- enough keys ----

void EnoughKeysPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("keyAmount", _keyAmount);
    b.need("button_yes", _button_yes);
    b.need("button_no", _button_no);
}

void EnoughKeysPopup::init() {
    EventPopup::init();
    _keyAmount->setText(keysOf(_event));
    tap(_button_no, [this] { closePopUp(); });
    tap(_button_yes, [this] {
        bus().send(DIORAMA_ANIMATION_COMPLETE, "popups");
        bus().send(DIORAMA_SCREEN_FLOW_UPDATE, "popups");
        bus().send(FORCE_CLOSE_POPUPS);
        afterVignette(_event.startVignette, [id = _event.id] { openMap(id); });
    });
    exitWhenItExpires();
}

}  // namespace game
