#include "features/hub/bottom/BottomHUDPopupSection.h"

#include "features/collections/CollectionsPickCategory.h"
#include "features/collections/MysteryBoxPanel.h"
#include "features/quests/panel/QuestsPanel.h"
#include "features/tutorial/TutorialManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/CollectionNotifications.h"

namespace game {
namespace {

using namespace BottomHUDConstants;
using namespace NotificationType;
using rt::Value;

}  // namespace

// ---- a tab ----

void BottomHUDPopupButton::build() {
    Object::build();
    tap(&_button, [this] { onButtonClicked(); });
    on(bus(), BOTTOM_HUD_TURN_OFF_BUTTONS, [this] { lookOff(true); });
    on(bus(), BOTTOM_HUD_TOUCHABLE, [this] { _button.setTouchable(true); });
    on(bus(), BOTTOM_HUD_UNTOUCHABLE, [this] { _button.setTouchable(false); });
}

void BottomHUDPopupButton::onButtonClicked() {
    _show();
    bus().send(BOTTOM_HUD_TURN_OFF_BUTTONS);
    lookOff(false);
}

void BottomHUDPopupButton::lookOff(bool off) {
    if (rt::DisplayObject* look = _button.find("off")) look->setVisible(off);
    if (rt::DisplayObject* look = _button.find("on")) look->setVisible(!off);
}

// ---- any section ----

void BottomHUDPopupSection::build() {
    Object::build();
    on(bus(), BOTTOM_HUD_POPUP_HIDE_PANELS, [this] { hidePanel(); });
}

void BottomHUDPopupSection::initButton(std::string_view buttonName) {
    if (auto* tab = _sprite.find<ContainerButton>(buttonName))
        _button = rt::make<BottomHUDPopupButton>(*tab, guarded([this] { showPanel(); }));
}

void BottomHUDPopupSection::open() {
    _button ? _button->onButtonClicked() : showPanel();
}

void BottomHUDPopupSection::hidePanel() {
    if (_panel) _panel->setVisible(false);
}

void BottomHUDPopupSection::takeTheFrame(std::string_view sectionId, std::string_view titleKey,
                                         std::string_view clickId) {
    bus().send(BOTTOM_HUD_POPUP_HIDE_PANELS);
    if (_panel) _panel->setVisible(true);
    _frame.sectionSelected = sectionId;
    _frame.hideCollectionItems();
    _frame.showCloseButton();
    _frame.setTitle(titleKey);
    bus().send(BOTTOM_HUD_POPUP_TRACK_BUTTON, Value::object({{"button", clickId}}));
}

// Places the panel at the holder's position, behind the frame's texts and tabs.
void BottomHUDPopupSection::setPanel(rt::DisplayObject& panel) {
    if (_panel) _panel->removeFromParent();
    _panel = &panel;
    panel.setPosition(_frame.holder->bounds().origin());
    rt::Container& parent = *_frame.holder->parent();
    parent.addChildAt(panel, parent.indexOf(*_frame.holder));
}

// ---- collections ----

void BottomHUDPopupCollectionsSection::showPanel() {
    takeTheFrame(COLLECTIONS, "collections_title", "collections");
    place(rt::make<CollectionsPickCategory>(*_frame.collectionsBackButton, *_frame.collectionTitle,
                                            *_frame.collectionPieces, *_frame.popupTitle));
    if (Singleton::tutorialManager().started()) bus().send(TAP);
    _frame.setCloseButtonUpState();
}

// ---- quests ----

void BottomHUDPopupQuestsSection::showPanel() {
    takeTheFrame(QUESTS, "quests_title", "quests");
    if (!_quests) _quests = &place(rt::make<QuestsPanel>());
    _quests->onVisible();
}

// ---- boxes ----

void BottomHUDPopupMysteryBoxesSection::build() {
    BottomHUDPopupSection::build();
    on(bus(), BOTTOM_HUD_POPUP_CLOSE_REQUEST, [this] { onCloseRequest(); });
    on(bus(), NotificationType::STORE_BACK_BUTTON, [this] {
        _frame.closeButton->setVisible(false);
        _frame.returnButton->setVisible(true);
    });
    on(bus(), ON_URANIUM_BOX_BOUGHT, [this] { onReturn(); });
    tap(_frame.returnButton, [this] { onReturn(); });
}

void BottomHUDPopupMysteryBoxesSection::showPanel() {
    takeTheFrame(MYSTERY_BOX, "ig_store_name", "mysteryBox");
    if (_boxes)
        _boxes->onVisible();
    else
        _boxes = &place(rt::make<MysteryBoxPanel>());
    if (Singleton::tutorialManager().started()) bus().send(TAP);
    _frame.setCloseButtonUpState();
}

void BottomHUDPopupMysteryBoxesSection::hidePanel() {
    BottomHUDPopupSection::hidePanel();
    if (_boxes) _boxes->showHud();
}

void BottomHUDPopupMysteryBoxesSection::onCloseRequest() {
    if (!_panel || !Singleton::tutorialManager().started()) bus().send(TAP);
    bus().send(BOTTOM_HUD_POPUP_CLOSE, Value::object({{"dontDoValidation", true}}));
}

void BottomHUDPopupMysteryBoxesSection::onReturn() {
    if (_frame.sectionSelected == MYSTERY_BOX && !Singleton::tutorialManager().started()) open();
}

}  // namespace game
