#include "features/tutorial/cards/CardPopup.h"

#include "features/tutorial/cards/MiniBoard.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/ThemeManager.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr rt::Color PLAIN_BACKGROUND = 0x1388B3;

}  // namespace

const CardKind* CardPopup::kindNamed(std::string_view name) {
    const CardKind* found = std::ranges::find(CARD_KINDS, name, &CardKind::name);
    return found == std::end(CARD_KINDS) ? nullptr : found;
}

CardPopup::CardPopup(const CardKind& card, Cell boardSize, Mode mode)
    : UIBuilderPopup(rt::Name::of(card.name), "FTUE_popup", BackKey::Closes), _card(card),
      _boardSize(boardSize), _mode(mode) {}

void CardPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("header_bg", _headerBackground);
    b.need("title", _title);
    b.need("text", _text);
    b.need("continue", _continue);
    b.need("button_close", _closeButton);
    b.need("boardBackground", _boardBackground);
}

void CardPopup::init() {
    UIBuilderPopup::init();
    _title->setText(localized(_card.title));
    _text->setText(localized(_card.body));
    _closeButton->setVisible(_mode == Mode::Help);
    tap(_continue, [this] { onTriggered(); });
    tap(_closeButton, [this] { onExit(); });
    setBackground();
    addMiniBoard();
    _scene = CardScenes::of(_card.name)(*_board);
    _scene.start();
}

// Puts the board in the place of the layout's background: in the same size, and behind the title.
void CardPopup::addMiniBoard() {
    rt::Container& parent = *_boardBackground->parent();
    const rt::Rect place = _boardBackground->bounds();
    _boardBackground->setAlpha(0);
    _board = &parent.addChildAt(rt::make<MiniBoard>(_boardSize), parent.indexOf(*_boardBackground));
    _board->setPosition(place.origin());
    if (const rt::Rect cells = _board->area(); !cells.empty())
        _board->setScale(place.width / cells.width, place.height / cells.height);
}

void CardPopup::setBackground() {
    if (!_backgrounds.quadSprite || !_backgrounds.orderFulfillmentMode) return;
    const bool themed = ThemeConfigVO::get()->themes["popups_icons"].has("normal");
    _backgrounds.orderFulfillmentMode->setVisible(true);
    _backgrounds.orderFulfillmentMode->setTint(themed ? ThemeManager::getColorOf("popups_icons", "normal")
                                                      : PLAIN_BACKGROUND);
}

void CardPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    UIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
    _board->send(MiniBoard::ARRIVED);
}

void CardPopup::onTriggered() {
    if (!_card.secondPage.empty() && _board->page++ == 0) return _text->setText(localized(_card.secondPage));
    bus().send(FTUE_POPUP_BUTTON_TRIGGERED);
    closePopUp();
}

void CardPopup::onExit() {
    if (isClosing()) return;
    bus().send(FTUE_POPUP_EXIT_TRIGGERED);
    closePopUp();
}

void CardPopup::onExitCallback() {
    if (_mode == Mode::FirstTime) bus().send(START_GAME_SLIDER_END_CALLBACK);
    UIBuilderPopup::onExitCallback();
}

}  // namespace game
