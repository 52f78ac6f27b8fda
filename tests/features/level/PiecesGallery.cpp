#include "board/pieces/classes/ColorPieObject.h"
#include "board/session/Board.h"
#include "features/level/screen/GameMainScreen.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "support/Gallery.h"
#include "support/PieceLevels.h"
#include "support/Story.h"
#include "ui/boardview/GameView.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

void play(Player& game, rt::Value level) {
    game.toHub(6);
    test::bus().send(NotificationType::START_GAME, {readLevel(level.set("numericId", 6))});
    game.waitForTheBoard();
}

Exhibit piece(std::string name) {
    return {"piece_" + name, [name](Player& game) { play(game, test::pieceLevels().at(name)); }};
}

const Exhibit PIECES[]{
    piece("modifiers"),   piece("snails"),       piece("belts"),         piece("vines_and_walls"),
    piece("spinners"),    piece("floors"),       piece("trans_machine"), piece("spinach_cannon"),
    piece("cherry_bomb"), piece("surprise_box"), piece("splasher"),      piece("color_pie"),
    piece("blocks"),      piece("buried"),       piece("fountains"),     piece("orchard"),
    piece("portals"),
};

const Exhibit BUSIEST{"piece_all_at_once", [](Player& game) { play(game, test::busiestLevel()); }};

void fillThePie(Player& game) {
    play(game, test::pieceLevels().at("color_pie"));
    GameObject& pie = *game.board().getObjectByType(GameObjectType::COLOR_PIE_5);
    for (const Color color : ColorConfig::MATCH_COLORS) ColorPieObject::explodeWithColor(pie, color);
    game.board().resettle();
}
const Exhibit BURSTING_PIE{"piece_color_pie_bursts", fillThePie, {.settleSeconds = 0.3}};

const Exhibit TOKENS{"piece_tokens", [](Player& game) {
                         play(game, test::plainLevel());
                         test::openSeasonalStory();
                         for (GameObject* fruit : game.board().objects())
                             fruit->hasToken = fruit->key() % 3 == 0;
                         GameMainScreen::instance()->boardView()->init();
                     }};

}  // namespace
