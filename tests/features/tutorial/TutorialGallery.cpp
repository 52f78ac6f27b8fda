#include "features/tutorial/awards/AwardBoosterFanfare.h"
#include "features/tutorial/awards/SolomirAwardPopup.h"
#include "features/tutorial/cards/CardPopup.h"
#include "support/Gallery.h"
#include "support/Tutorials.h"

#include <deque>

namespace test {
namespace {

using namespace game;

void enterLevel(Player& game) {
    game.toLevel(6);
    game.waitForTheBoard();
}

const std::deque<Exhibit> CARDS = [] {
    std::deque<Exhibit> exhibits;
    for (const CardKind& card : CARD_KINDS) {
        const Cell size = card.height > 4 ? Cell{7, 5} : Cell{6, 4};
        const auto show = [kind = &card, size](Player& game) {
            enterLevel(game);
            rt::make<CardPopup>(*kind, size, CardPopup::Mode::Help)->displayPopUp();
        };
        exhibits.emplace_back(std::string(card.name), show, ExhibitOptions{.settleSeconds = 0.45},
                              std::source_location::current());
    }
    return exhibits;
}();

const Exhibit BALLOON{
    "balloon", [](Player& game) {
        enterLevel(game);
        beginTutorial(
            {R"(showOverlay -type board -objects ["3_3","4_3"] -ftuehand ["3_3"] -use_glow 1 -highlight_items 1)",
             "addBalloon -text lesson_crates -asset ftue_bibbo -text_asset crate_1 -position topCenter",
             "addArrow -position 2_3 -offsetX -50 -offsetY -30",
             "showNarration -position topCenter -offsetY 150"});
    }};

const Exhibit FANFARE{"award_fanfare",
                      [](Player& game) {
                          enterLevel(game);
                          game.stage().add<AwardBoosterFanfare>("row_breaker", nullptr, 4);
                      },
                      {.settleSeconds = 2.4}};

const Exhibit AWARD{"award_popup",
                    [](Player& game) {
                        enterLevel(game);
                        rt::make<SolomirAwardPopup>("column_breaker", 3)->displayPopUp();
                    },
                    {.settleSeconds = 2.4, .leave = [](Player& game) { game.wait(4); }}};

}  // namespace
}  // namespace test
