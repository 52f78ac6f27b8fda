#include "features/promotions/CRMManager.h"

#include "features/promotions/PopupFlowManager.h"
#include "features/promotions/campaigns/CampaignActions.h"
#include "features/rewards/Rewards.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/BuildConfig.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/Logging.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "services/gs/crm/CustomerRelationshipManager.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

using namespace NotificationType;
using CampaignActions::Taken;
using rt::Value;
using Text = std::string_view;
using WeakEvent = rt::Weak<gs::CustomerRelationshipEvent>;

namespace {

constexpr Text MAP_BADGE = "map_badge", SALE = "sale", MORE_SALES = "more_sales", DEEP_LINK = "deep_link",
               MORE_GAMES = "more_games", PROMO_CODE = "promo_code";
constexpr Text KNOWN_TYPES[] = {SALE, MORE_SALES, DEEP_LINK, MORE_GAMES, MAP_BADGE};
constexpr Text GAME_LAUNCH = "game_launch", TUTORIAL_COMPLETED = "tutorial_completed",
               END_OF_CONTENT = "end_of_content", MAP_SALE = "map_sale", MAP_READY_TRIGGER = "map_ready",
               PLAY_SCREEN = "play_screen", OUT_OF_LIVES = "out_of_lives", POPUP_CLOSED = "crm_popup_closed",
               BADGE_CLICK = "map_badge_click_";
constexpr Text ONCE_ONLY[] = {GAME_LAUNCH, TUTORIAL_COMPLETED, END_OF_CONTENT};

bool isSale(Text type) {
    return type == SALE || type == MORE_SALES;
}

bool isOnTheHub() {
    return ScreenID::active() == ScreenID::MAIN_MAP_SCREEN;
}

bool isBeforeAnyScreen() {
    return ScreenID::active().empty();
}

Taken takenFrom(gs::CustomerRelationshipEvent& event) {
    return {event.eventId(), event.isOnceOnly(), event.data()};
}

// A popup that sells several things has the buttons "buy_1" to "buy_9".
bool buys(const std::string& button, Text type) {
    constexpr Text WORDS[] = {"purchase", "ok", "buy", "sale"};
    const auto isIn = [&](Text word) { return button.find(word) != button.npos; };
    const bool hasItsNumber = !button.empty() && button.back() >= '1' && button.back() <= '9';
    return std::ranges::any_of(WORDS, isIn) && (type == SALE || hasItsNumber);
}

std::optional<rt::Point> pointIn(const Value& written) {
    if (!written.isObject()) return std::nullopt;
    return rt::Point{written["x"].toFloat(), written["y"].toFloat()};
}

}  // namespace

CRMManager& Singleton::crmManager() {
    return service<CRMManager>();
}

void CRMManager::init() {
    giveWhatIsOwed();
    const auto enter = [this](State state) {
        return [this, state] {
            _state = state;
            close();
        };
    };
    on(bus(), MAP_LOADING, enter(State::MapLoading));
    on(bus(), LEVEL_LOADING, enter(State::LevelLoading));
    on(bus(), LEVEL_LOADED, [this] { _state = State::LevelLoaded; });
    on(bus(), CRM_MAP_LOADED, [this](const Value& promoPlace) { onMapLoaded(promoPlace); });
    on(bus(), CRM_SET_POPUP_POINT,
       [this](const Value& place) { _place.centre = pointIn(place["xPopupPoint"]).value_or(_place.centre); });

    // An open campaign closes when the game opens a popup of its own.
    const auto makeRoom = [this] {
        if (_makesRoom) close();
    };
    for (const auto& message : {DISPLAY_SLIDEOUT, DISPLAY_POPUP, CLOSE_POPUPS}) on(bus(), message, makeRoom);
    on(bus(), SHOW_OLD_MAP_SCREEN, makeRoom);

    on(bus(), CHECK_CRM_POPUPS, [this] { processQueue(); });
    const auto goOn = [this] {
        processQueue();
        mapSale();
    };
    on(bus(), CLOSE_POPUP, goOn);
    on(bus(), SLIDEOUT_CLOSED, goOn);
    on(bus(), BACK_TO_MAP, [this] {
        if (!outOfLives()) _eventQueue.emplace_back("back_to_map");
    });
    on(bus(), CRM_DISPATCHER, [this](const std::string& trigger) {
        if (!trigger.empty()) _eventQueue.push_back(trigger);
    });
    on(bus(), PLAY_BUTTON_ADDED, [this] {
        if (!hasPopup()) afterMs(100, [this] { checkTrigger(PLAY_SCREEN); });
    });
    on(bus(), CURRENCY_PURCHASE_COMPLETED, [this] {  // the starter pack is only for the first purchase
        if (!_timedSale || !_timedSale->data["starterPack"].toBool()) return;
        _timedSale.reset();
        bus().send(REFRESH_CRM_SALE_BADGE);
    });
}

// Grants gifts whose popup closed, in an earlier run, before the player accepted them. Home shows them later.
void CRMManager::giveWhatIsOwed() {
    for (const auto& [gift, receipt] : CampaignActions::owedGifts()) {
        const Rewards given =
            CampaignActions::carryOut(gift, [&receipt](bool) { Singleton::gs().crm().complete(receipt); });
        UnseenPrizes::add({"campaign/" + gift.campaignId, "campaign_thanks_title", "", given});
    }
}

// ---- the moments ----

// The player has not asked for this campaign, so it waits until the popups that are open or queued at home
// have closed.
bool CRMManager::gameLaunch() {
    if (FLPopUpManager::getAllPopUps().empty() && FLPopUpManager::queueLength() == 0)
        return genericEvent(GAME_LAUNCH, Ask::Anyway);
    GS& client = Singleton::gs();
    if (!canShowPopup(Ask::Anyway) || !client.isInitialized() || !client.crm().isEventAvailable(GAME_LAUNCH))
        return false;
    _eventQueue.emplace_front(GAME_LAUNCH);
    return true;
}

bool CRMManager::launchWaits() const {
    return std::ranges::count(_eventQueue, GAME_LAUNCH) > 0 || (_current && _current->trigger == GAME_LAUNCH);
}

bool CRMManager::outOfCurrency(rt::Action afterItsCampaign) {
    if (Singleton::user().getCurrencyBalance("coins") >= OOC_THRESHOLD) return false;
    if (!checkTrigger("out_of_currency")) return false;
    _nextCloseCallback = std::move(afterItsCampaign);
    if (!_current) runNextCloseCallback();
    return true;
}

bool CRMManager::outOfLives() {
    if (Singleton::lifeManager().numLife() > 0) return false;
    if (_state == State::MapLoaded && isOnTheHub())
        genericEvent(OUT_OF_LIVES, Ask::Anyway);
    else
        _eventQueue.emplace_back(OUT_OF_LIVES);
    return true;
}

void CRMManager::coinsStoreClosed() {
    if (isOnTheHub() && Singleton::user().getCurrencyBalance("coins") < OOC_THRESHOLD)
        genericEvent("coins_store_closed");
}

void CRMManager::afterRequestLives() {
    fireAtHome("after_request_lives");
}

void CRMManager::clientUpdate() {
    fireAtHome("client_update");
}

void CRMManager::endOfContent() {
    if (FLPopUpManager::getAllPopUps().empty() && FLPopUpManager::queueLength() == 0)
        genericEvent(END_OF_CONTENT, Ask::Anyway);
    else
        _eventQueue.emplace_back(END_OF_CONTENT);
}

void CRMManager::tutorialCompleted() {
    genericEvent(TUTORIAL_COMPLETED, Ask::Anyway);
}

// The player has pressed a button, so something must open in any case.
void CRMManager::promoCode() {
    if (!checkTrigger(PROMO_CODE)) rt::make<NetworkUnavailablePopup>()->displayPopUp();
}

void CRMManager::mapReady() {
    if (isOnTheHub()) genericEvent(MAP_READY_TRIGGER);
    if (isBeforeAnyScreen()) genericEvent(PLAY_SCREEN);
}

void CRMManager::mapSale() {
    if (isBeforeAnyScreen()) return void(genericEvent(PLAY_SCREEN));
    if (!PopupFlowManager::isAtHome() || !Singleton::popupFlowManager().crmGameLaunchShowed()) return;
    if (!genericEvent(MAP_SALE)) genericEvent(MAP_READY_TRIGGER);
}

// ---- the gate and the queue ----

bool CRMManager::canShowPopup(Ask ask) const {
    if (!Singleton::buildConfig().CRM_MANAGER_ENABLED || !Singleton::networkAvailable()) return false;
    if (ask == Ask::Anyway) return true;
    return !_current && !Singleton::tutorialManager().started() && FLPopUpManager::getAllPopUps().empty() &&
           ((_state == State::MapLoaded && isOnTheHub()) || isBeforeAnyScreen());
}

bool CRMManager::genericEvent(Text trigger, Ask ask) {
    return canShowPopup(ask) && (!_current || isBadge()) && checkTrigger(trigger);
}

bool CRMManager::checkTrigger(Text trigger) {
    GS& client = Singleton::gs();
    if (!client.isInitialized()) return false;
    const Event event = client.crm().checkForEvent(trigger);
    return event && checkNextEvent(event, trigger);
}

void CRMManager::fireAtHome(Text trigger) {
    if (_state == State::MapLoading)
        _eventQueue.emplace_back(trigger);
    else
        genericEvent(trigger);
}

// Handles the waiting triggers until a campaign shows or the gate closes. Drops those without a campaign.
void CRMManager::processQueue() {
    if (!PopupFlowManager::isAtHome() && !isBeforeAnyScreen()) return;
    while (!_eventQueue.empty() && canShowPopup(Ask::AtTheGate)) {
        const std::string trigger = std::move(_eventQueue.front());
        _eventQueue.pop_front();
        if (trigger == MAP_SALE)
            mapSale();
        else if (trigger != OUT_OF_LIVES || Singleton::lifeManager().numLife() == 0)
            checkTrigger(trigger);
    }
}

void CRMManager::onMapLoaded(const Value& promoPlace) {
    _state = State::MapLoaded;
    if (_timedSale) _timedSale->hasItsBadge = isSaleBadgeAvailable();
    if (const float width = promoPlace["xPromoScale"].toFloat(); width != 0) {
        _place.badge = pointIn(promoPlace["xPromoPoint"]);
        _place.badgeWidth = width;
    }
    if (std::exchange(Singleton::sessionFlags().tutorialCompleted, false)) return tutorialCompleted();
    _eventQueue.emplace_back(MAP_SALE);
    processQueue();
}

// ---- the item on the screen ----

bool CRMManager::checkNextEvent(const Event& event, Text trigger) {
    if (!event->hasNext()) return false;
    const std::string type = event->type();
    if (!CampaignActions::isValid(type, takenFrom(*event))) return false;
    if (type == MAP_BADGE && _timedSale && _timedSale->hasItsBadge && isSaleBadgeAvailable() &&
        event->data()["type"] == _timedSale->type)
        return false;  // the sale's badge is already there
    if (std::ranges::count(KNOWN_TYPES, type))
        addPopup(event, trigger);
    else
        Logging::logToKibana({"Unknown CRM event type: " + type});
    return true;
}

void CRMManager::addPopup(const Event& event, Text trigger) {
    if (_current) close();
    std::erase(_eventQueue, trigger);

    const std::string type = event->type();
    const rt::Ref<gs::Popup> popup = event->popup();
    _clicks.on(*popup, gs::PopupEvent::BUTTON_CLICK,
               [this](const gs::PopupEvent& click, rt::Event& delivery) {
                   delivery.stop();
                   onButton(click.id());
               });
    _clicks.on(*popup, gs::PopupEvent::TIMER_EXPIRED, [this] { close(); });
    if (type == DEEP_LINK && event->data()["type"] == PROMO_CODE)
        event->onRedeemed([this](const Value& promo) { return redeem(promo); });
    if (isSale(type)) rememberTimedSale(event);
    if (type == DEEP_LINK && CampaignActions::isAGift(event->data()) && popup->hasDisplayObject())
        once(popup->displayObject(), rt::ADDED_TO_STAGE,
             [gift = takenFrom(*event), receipt = event->receipt()] { CampaignActions::owe(gift, receipt); });

    _current = {event, type, std::string(trigger)};
    _current->view = rt::make<CampaignView>(
        popup, type == MAP_BADGE ? CampaignView::Kind::Badge : CampaignView::Kind::Popup, _place,
        guarded([this] { closeForNext(); }));
}

// ---- the campaign's buttons ----

void CRMManager::onButton(const std::string& button) {
    if (_current) isSale(_current->type) ? onSaleButton(button) : onActionButton(button);
}

void CRMManager::onSaleButton(const std::string& button) {
    if (button == "cancel" || button == "close") return closeForNext();
    if (!Singleton::networkAvailable()) return showOfflinePopup();
    const Event event = _current->event;
    if (!buys(button, _current->type)) return close();

    Value sale = event->data().set("bundleId", event->eventId());
    if (_current->type == MORE_SALES) {
        const Value chosen = sale[button].isObject() ? sale[button] : sale;
        sale = Value::object({{"bundleId", event->eventId()}});
        for (const char* name : {"package", "coins", "price", "type", "items"})
            sale.set(name, CampaignActions::search(name, chosen));
    }
    _unfinished.push_back(event);
    close();
    CampaignActions::sell(
        sale, event->receipt(),
        guarded([this, event = WeakEvent(event)](PaymentOutcome outcome, const Rewards& goods) {
            const bool isPaid = outcome == PaymentOutcome::Paid;
            if (isPaid) showAfterTheThanks(goods);
            finish(event.lock(), isPaid);
        }));
}

void CRMManager::onActionButton(const std::string& button) {
    if (button != "ok" && button != "click") return closeForNext();
    const Event event = _current->event;
    const std::string type = _current->type;
    Taken taken = takenFrom(*event);
    if (type == MORE_GAMES) {
        const Value chosen = taken.data[button].isObject() ? taken.data[button] : taken.data;
        taken.data = Value::object({{"type", "web_url"}, {"link", CampaignActions::search("link", chosen)}});
    }
    _unfinished.push_back(event);
    leave([this, event = WeakEvent(event), type, taken] {
        const Event accepted = event.lock();
        if (type == MAP_BADGE) {
            finish(accepted, true);
            if (genericEvent(std::string(BADGE_CLICK) + taken.data["type"].toString(), Ask::Anyway)) return;
        } else {
            std::ranges::move(CampaignActions::carryOut(
                                  taken, guarded([this, event](bool done) { finish(event.lock(), done); })),
                              std::back_inserter(_given));
        }
        takeNext(accepted);
    });
}

// `done`: the player has received what was promised.
void CRMManager::finish(const Event& event, bool done) {
    std::erase(_unfinished, event);
    const bool isASale = isSale(event->type());
    if (done) event->complete();
    if (done && isASale) endTimedSale(event->eventId());
    if (!done && isASale) checkNextEvent(event);
    afterMs(1, [this] { runNextCloseCallback(); });
}

void CRMManager::onPaidLater(const Value& receipt) {
    Singleton::gs().crm().complete(receipt);
    endTimedSale(receipt["id"].text());
}

void CRMManager::endTimedSale(Text campaignId) {
    if (_timedSale && _timedSale->campaignId == campaignId) _timedSale.reset();
    bus().send(REFRESH_CRM_SALE_BADGE);
}

bool CRMManager::redeem(const Value& promo) {
    const std::optional<Rewards> given = CampaignActions::redeem(promo);
    if (!given) return false;
    std::ranges::copy(*given, std::back_inserter(_given));
    if (!_current) showGiven();
    return true;
}

void CRMManager::showOfflinePopup() {
    _current->view->setVisible(false);
    const auto popup = rt::make<NetworkUnavailablePopup>();
    popup->setExitCallback(guarded([this, campaign = WeakEvent(_current->event)] {
        if (!_current || _current->event != campaign.lock()) return;
        _current->view->setVisible(true);
        _current->event->popup()->rearm();
    }));
    _makesRoom = false;
    popup->displayPopUp();
    _makesRoom = true;
}

// ---- leaving ----

void CRMManager::leave(rt::Action next) {
    _clicks.end();
    _current.reset();
    bus().send(CLOSE_CRM_SALE_POPUP);
    if (next) next();
    showGiven();
    bus().send(CLOSE_CRM_POPUP);
    if (_nextCloseCallback) afterMs(1, [this] { runNextCloseCallback(); });
}

void CRMManager::close() {
    const bool isUnseen = _current && !_current->view->isInView();
    if (isUnseen && std::ranges::count(ONCE_ONLY, _current->trigger))
        _eventQueue.push_front(_current->trigger);
    leave(nullptr);
}

void CRMManager::closeForNext() {
    const Event event = _current->event;
    leave([this, next = WeakEvent(event)] { takeNext(next.lock()); });
}

// Opens the next campaign for the same trigger, or else the first in the queue. If the player has just been
// given rewards, the queue waits until their popup has closed.
void CRMManager::takeNext(const Event& event) {
    if (checkNextEvent(event, POPUP_CLOSED) || !_given.empty()) return;
    processQueue();
    if (!_current) PopupFlowManager::isAtHome() ? mapSale() : mapReady();
}

// Waits, as every payment opens a thank-you popup first.
void CRMManager::showAfterTheThanks(const Rewards& goods) {
    once(bus(), PURCHASE_SUCCESS_POPUP_CLOSE,
         [goods] { Singleton::rewardGeneralSystem().showPopup(goods, {.mode = RewardShow::First}); });
}

// A purchase that was waiting for coins continues after this popup, so that the player sees the coins before
// they are spent.
void CRMManager::showGiven() {
    if (_given.empty()) return;
    const auto mode = FLPopUpManager::getCurrentPopUp() ? RewardShow::AtOnce : RewardShow::First;
    Singleton::rewardGeneralSystem().showPopup(
        std::exchange(_given, {}), {.mode = mode, .onClose = std::exchange(_nextCloseCallback, nullptr)});
}

// Continues the purchase that was waiting for a campaign's coins, once no campaign is open or being paid for.
void CRMManager::runNextCloseCallback() {
    if (_current || !_unfinished.empty()) return;
    if (const rt::Action callback = std::exchange(_nextCloseCallback, nullptr)) callback();
}

void CRMManager::forceClose() {
    close();
    mapSale();
}

void CRMManager::pressBackKey() {
    const bool isAGift =
        _current && _current->type == DEEP_LINK && CampaignActions::isAGift(_current->event->data());
    isAGift ? onButton("ok") : forceClose();
}

bool CRMManager::isThereAnActiveSale() const {
    return _current && (isSale(_current->type) || _current->type == "sale_bundle");
}

void CRMManager::hideCRM() {
    if (isBadge())
        _current->view->setVisible(false);
    else if (_current && !isShown())
        close();
}

void CRMManager::showCRM() {
    if (isBadge() && PopupFlowManager::isAtHome() && FLPopUpManager::queueLength() == 0 &&
        !FLPopUpManager::getCurrentPopUp())
        _current->view->setVisible(true);
}

// ---- the timed sale ----

void CRMManager::rememberTimedSale(const Event& event) {
    if ((!isOnTheHub() && !isBeforeAnyScreen()) || !(event->expireAt() > 0)) return;
    const bool isNew = !_timedSale;
    _timedSale = {event->type(), event->eventId(), event->data(), event->expireAt(),
                  _timedSale && _timedSale->hasItsBadge};
    if (isNew) bus().send(REFRESH_CRM_SALE_BADGE);  // the store adds a row for the sale
}

double CRMManager::expireAt() const {
    return _timedSale ? _timedSale->expireAt : 0;
}

int CRMManager::saleBadgeTimeLeft() const {
    return _timedSale ? int((expireAt() - double(rt::now())) / 1000) : 0;
}

std::optional<CurrencyStoreObject> CRMManager::timedSale() const {
    return isSaleBadgeAvailable() ? CampaignActions::itemOf(_timedSale->data) : std::nullopt;
}

int CRMManager::currentTimedSaleCoins() const {
    return _timedSale ? _timedSale->data["coins"].toInt() : 0;
}

void CRMManager::onSaleBadgeClick() {
    if (!_timedSale) return;
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    const std::string trigger = std::string(BADGE_CLICK) + _timedSale->type;
    close();
    genericEvent(trigger, Ask::Anyway);
}

}  // namespace game
