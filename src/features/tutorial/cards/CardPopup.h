#pragma once
#include "board/model/Cell.h"
#include "features/tutorial/cards/CardKind.h"
#include "runtime/clock/Script.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class MiniBoard;

// A card: a title, two lines of text, and a small board on which a scene plays in a loop. When a card
// closes before a level, the level's board slides in. A card from the help has a close button.
class CardPopup : public UIBuilderPopup {
public:
    enum class Mode { FirstTime, Help };
    static const CardKind* kindNamed(std::string_view);

    CardPopup(const CardKind&, Cell boardSize, Mode);

    void onExit() override;
    void closePopUpFromBackButton() override { onExit(); }

private:
    void bind(rt::Binder&) override;
    void init() override;
    void addMiniBoard();
    void setBackground();
    void onTriggered();
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void onExitCallback() override;

    const CardKind& _card;
    Cell _boardSize;
    Mode _mode;
    rt::TextField *_title = nullptr, *_text = nullptr;
    rt::DisplayObject *_headerBackground = nullptr, *_boardBackground = nullptr;
    ContainerButton *_continue = nullptr, *_closeButton = nullptr;
    MiniBoard* _board = nullptr;
    rt::Script _scene;
};

// Explains the wave that LastResortPopup sells.
class CaptainTidalFTUE : public CardPopup {
public:
    CaptainTidalFTUE() : CardPopup(KIND, {6, 4}, Mode::Help) {}

private:
    static constexpr CardKind KIND{"CaptainTidalFTUE", 6, 4, "last_resort_title", "last_resort_body"};
};

}  // namespace game
