#include "features/hub/bottom/BottomHUDPopup.h"

#include "features/collections/CollectionsConfigVO.h"
#include "features/collections/boxes/BoxStoreConfirmation.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/Tween.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "ui/DisplayUtils.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

using namespace BottomHUDConstants;
using namespace NotificationType;
using rt::Value;

constexpr float BOUNCE_SCALE = 0.9f;

const PopupClasses::Entry ENTRY{BottomHUDPopup::NAME, [](const PopupContext& context) {
                                    return rt::make<BottomHUDPopup>(context.subject);
                                }};

}  // namespace

// ---- the hint ----

void BottomHUDUraniumTutorial::build() {
    Object::build();
    on(bus(), TUTORIAL_SHOW_URANIUM, [this] { showTutorialUranium(); });
    on(bus(), TUTORIAL_STOP_URANIUM, [this] { stopTutorialUranium(); });
}

void BottomHUDUraniumTutorial::ending() {
    stopTutorialUranium();
    Object::ending();
}

void BottomHUDUraniumTutorial::showTutorialUranium() {
    const rt::Ref<rt::DisplayObject> lifted = display.lock();
    if (!Singleton::tutorialManager().started() || !lifted || !lifted->parent() || _formerParent) return;
    _formerParent = lifted->parent();
    _former = {lifted->position(), lifted->pivot(), lifted->scaleX()};
    DisplayUtils::addToStage(*lifted);
    const rt::Point middle = lifted->bounds().center();
    lifted->alignPivot();
    lifted->setPosition(middle);
    _bounce.tween(*lifted, 1)
        .scale(lifted->scaleX() * BOUNCE_SCALE)
        .ease(rt::ease::SineInOut)
        .endless()
        .yoyo();
}

void BottomHUDUraniumTutorial::stopTutorialUranium() {
    const rt::Ref<rt::Container> home = std::exchange(_formerParent, nullptr).lock();
    const rt::Ref<rt::DisplayObject> lifted = display.lock();
    _bounce.end();
    if (!home || !lifted) return;
    home->addChild(*lifted);
    lifted->setPivot(_former.pivot);
    lifted->setPosition(_former.position);
    lifted->setScale(_former.scale);
}

// ---- the popup ----

void BottomHUDPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("title", _frame.popupTitle);
    b.need("holder", _frame.holder);
    b.need("collectionTitle", _frame.collectionTitle);
    b.need("collectionPieces", _frame.collectionPieces);
    b.need("collectionsBackButton", _frame.collectionsBackButton);
    b.need("helpBtn", _frame.helpButton);
    b.need("buttonClose", _frame.closeButton);
    b.need("buttonReturn", _frame.returnButton);
    b.need("debugQuest", _frame.debugQuest);
    b.need("debugStore", _frame.debugStore);
}

template <class Section> void BottomHUDPopup::addSection(std::string_view id, std::string_view buttonName) {
    _sections[id] = rt::make<Section>(*_sprite, _frame);
    _sections[id]->initButton(buttonName);
}

void BottomHUDPopup::init() {
    UIBuilderPopup::init();
    _frame.setUp();
    tap(_frame.closeButton, [] { bus().send(BOTTOM_HUD_POPUP_CLOSE_REQUEST); });
    on(bus(), BOTTOM_HUD_POPUP_CLOSE, [this](const Value& wish) { onClose(wish); });
    on(bus(), BoxStoreConfirmation::BOX_EVENT_CLICKED, [this] { closePopUp(); });
    on(bus(), BOTTOM_HUD_POPUP_TRACK_BUTTON,
       [this](const Value& click) { onButtonClick(click["button"].text(), "Zadoza"); });

    addSection<BottomHUDPopupCollectionsSection>(COLLECTIONS, COLLECTIONS_BUTTON_ID);
    addSection<BottomHUDPopupQuestsSection>(QUESTS, QUESTS_BUTTON_ID);
    addSection<BottomHUDPopupMysteryBoxesSection>(MYSTERY_BOX, MYSTERY_BOXES_BUTTON_ID);
    for (const auto tab : {COLLECTIONS_BUTTON_ID, MYSTERY_BOXES_BUTTON_ID})
        if (rt::DisplayObject* button = _sprite->find(tab))
            button->setVisible(CollectionsConfigVO::areUnlocked());
    if (const auto first = _sections.get(_source); first && (first->button() || _source == QUESTS))
        first->open();
}

void BottomHUDPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    UIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (Singleton::tutorialManager().getNumericId() > 0) bus().send(TAP);
}

// During a tutorial, closes the popup only if `wish` is empty or sets "dontDoValidation".
void BottomHUDPopup::onClose(const Value& wish) {
    if (wish.isNothing() || wish["dontDoValidation"].toBool()) return closePopUp();
    if (Singleton::tutorialManager().started()) return;
    closePopUp();
    bus().send(TAP);
}

void BottomHUDPopup::closePopUp(rt::Action, TweenMotion motion) {
    if (isClosing()) return;
    _uraniumHint->stopTutorialUranium();
    bus().send(BOTTOM_HUD_SHOW);
    UIBuilderPopup::closePopUp(std::move(_onClose), std::move(motion));
}

void BottomHUDPopup::closePopUpFromBackButton() {
    if (!Singleton::tutorialManager().started()) onExit();
}

}  // namespace game
