#include "features/level/popups/classic/BasePlayLevelPopup.h"

#include "features/events/EventManager.h"
#include "features/level/boosters/BoostPreGameElement.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/boosters/PreLevelBoosters.h"
#include "features/level/popups/before/Pregame.h"
#include "features/quests/GenericQuestManager.h"
#include "features/tutorial/TutorialManager.h"
#include "services/ServicesManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {

namespace {

constexpr int LEVEL_WITH_A_HAND = 2;

bool isPurchaseBeingConfirmed() {
    return std::ranges::any_of(FLPopUpManager::getAllPopUps(), [](const rt::Ref<rt::DisplayObject>& shown) {
        const auto popup = shown.as<BaseUIBuilderPopup>();
        return popup && popup->getPopupName() == rt::Name("PurchaseItemPopUp");
    });
}

}  // namespace

BasePlayLevelPopup::BasePlayLevelPopup(rt::Name popupName, std::string_view layoutName, LevelDef level,
                                       RequestStartGameDef request)
    : ClassicLevelPopup(popupName, layoutName, std::move(level)), _request(std::move(request)) {
    if (layoutName.empty()) _layoutName = checkModifiedLayout("prelevel").value_or("generic_pregame_popup");
}

void BasePlayLevelPopup::bind(rt::Binder& b) {
    ClassicLevelPopup::bind(b);
    b.need("text_header", _text_header);
    b.need("boosterElement", _boosterElement);
    b.need("button_next", _button_next);
    b.maybe("button_close", _button_close);
    b.maybe("button_facebook_share", _button_facebook_share);
    b.maybe("ad_button", _ad_button);
    b.maybe("playButtonImage", _playButtonImage);
    b.maybe("boostCollectionContainer", _boostCollectionContainer);
    b.maybe("boostAdCollectionContainer", _boostAdCollectionContainer);
    b.maybe("pieceContainer", _pieceContainer);
    _pieces.bind(b);
}

void BasePlayLevelPopup::init() {
    ClassicLevelPopup::init();
    const User& user = Singleton::user();
    if (_levelDef.numericId == 0)
        throw rt::LoadError("The levelDef for " + std::to_string(user.currentLevelId()) + " was null");
    tap(_button_close, [this] { onExit(); });
    tap(_button_next, [this] { onLeftBtnClick(); });
    waitAfterAPurchase(*_button_next);
    if (_button_close) _button_close->setVisible(_request.canBeClosed);
    _text_header->setText(titleOf(user.currentMapLevel()));
    showModePicture(Moment::Pregame);
    addBoosterPicker();
    if (user.unlockedLevelId() == LEVEL_WITH_A_HAND && user.currentMapLevel() == LEVEL_WITH_A_HAND) addHand();
    testInstance = this;
    addQuestBoostBadge(_boostCollectionContainer);
}

void BasePlayLevelPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    ClassicLevelPopup::onDisplayPopUpTweenComplete(std::move(shown));
    Singleton::tutorialManager().checkAvailableTutorial(TutorialManager::PREGAME);
}

const EventDef* BasePlayLevelPopup::event() const {
    return _request.eventId.empty() ? nullptr : Singleton::eventManager().getEvent(_request.eventId);
}

// Signing in may bring another saved game, whose current level is not this one.
void BasePlayLevelPopup::onUserDataChange() const {
    Singleton::user().setCurrentLevelId(_levelDef.numericId);
}

void BasePlayLevelPopup::addBoosterPicker() {
    constexpr float ROW_WIDTH = 582;  // of PreLevelBoosters, before it is scaled
    const rt::Rect place = _boosterElement->bounds();
    rt::Container& holder = *_boosterElement->parent();
    prelevelBoosters = &holder.addChildAt(rt::make<PreLevelBoosters>(_levelDef, place.width),
                                          holder.indexOf(*_boosterElement));
    prelevelBoosters->setScale(place.width / ROW_WIDTH);
    prelevelBoosters->setPosition(place.x, place.center().y);
    _boosterElement->setVisible(false);
}

void BasePlayLevelPopup::addHand() {
    const rt::Rect button = _button_next->bounds();
    auto& hand = _button_next->parent()->add<rt::Image>(texture("ftue_hand"));
    hand.setName("hand");
    hand.setTouchable(false);
    hand.setPosition(button.x + 0.6f * button.width, button.y + 0.6f * button.height);
    tween(hand, 0.7).by(rt::Property::X, 10).by(rt::Property::Y, 10).endless().yoyo();
}

void BasePlayLevelPopup::addQuestBoostBadge(rt::Container* holder) {
    if (holder && std::ranges::any_of(Singleton::questManager().getEventQuests(), &Quest::hasBonus))
        holder->add<BoostPreGameElement>().alignPivot();
}

void BasePlayLevelPopup::setCollectionPieces() {
    _pieces.show(GoalPieces::goalsOf(_levelDef), _pieceContainer);
}

void BasePlayLevelPopup::setBackground() {
    if (!ClassicLevelPopup::setBackground()) return;
    dressGoals(_pieceContainer);
    if (!_isHard) return;
    for (rt::DisplayObject* part :
         std::initializer_list<rt::DisplayObject*>{_button_next, _button_facebook_share, _ad_button,
                                                   prelevelBoosters, _sprite->find("boostersTitle")}) {
        if (part) part->setY(part->y() + HARD_LEVEL_SHIFT);
    }
}

// ---- leaving ----

void BasePlayLevelPopup::onLeftBtnClick() {
    if (isPurchaseBeingConfirmed() || !beginLeaving()) return;
    _forceExit = false;
    closeThen(onPlayCallback({_levelDef, _request.replay}));
}

rt::Action BasePlayLevelPopup::onPlayCallback(StartGameDef start) const {
    return [playCallback = _request.playCallback, start] {
        if (playCallback) playCallback();
        Pregame::onPlayCallback(start);
    };
}

bool BasePlayLevelPopup::closeQuietly() {
    if (!beginLeaving()) return false;
    _forceExit = false;
    Singleton::service<ChosenBoosters>().clear();
    if (_request.cancelCallback) _request.cancelCallback();
    closePopUp();
    return true;
}

void BasePlayLevelPopup::onExit() {
    if (!beginLeaving()) return;
    _forceExit = false;
    if (_request.cancelCallback) _request.cancelCallback();
    closeThen(exitCallback);
}

void BasePlayLevelPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (std::exchange(_forceExit, false)) exitCallback();
    ClassicLevelPopup::closePopUp(std::move(closed), std::move(motion));
}

void BasePlayLevelPopup::exitCallback() {
    Singleton::service<ChosenBoosters>().clear();
    Pregame::announceCancel();
}

}  // namespace game
