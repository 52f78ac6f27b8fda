#include "boardview/effects/ScoreTexts.h"

#include "app/Singleton.h"
#include "board/session/Board.h"
#include "boardview/BoardGeometry.h"
#include "boardview/EffectTools.h"
#include "boardview/GameView.h"
#include "boardview/effects/GameEffectManager.h"

namespace game {
namespace {

constexpr float NEAR = 2.6f * CELL;
constexpr double TOGETHER_SECONDS = 0.3, AFTER_THE_POP = 0.12;
constexpr rt::Size BOX{2 * CELL, CELL};

}  // namespace

ScoreTexts::ScoreTexts(GameView& view) : _view(view) {
    listenTo(view.board().bus());
}

void ScoreTexts::reset() {
    _groups.clear();
    _counted = 0;
}

// A piece gets all the points since the one before it: its own, and those of a match that it begins.
void ScoreTexts::onExplode(const GameObject& piece) {
    const int score = _view.board().score();
    const int points = score - std::exchange(_counted, score);
    if (points < 0) return;
    const rt::Point at = _view.centreOf(piece.cell());
    Group& group = groupFor(at, piece.animationOffset(), piece.color());
    group.centre = rt::lerp(group.centre, at, 1 / float(++group.pieces));
    group.points += points;
}

ScoreTexts::Group& ScoreTexts::groupFor(rt::Point at, double time, Color color) {
    const auto found = std::ranges::find_if(_groups, [&](const Group& group) {
        return (group.centre - at).length() < NEAR && std::abs(group.time - time) < TOGETHER_SECONDS;
    });
    return found != _groups.end() ? *found : _groups.emplace_back(Group{at, time, color});
}

void ScoreTexts::showEarned() {
    const float width = areaOf(_view.board()).width;
    for (const Group& group : _groups) {
        if (group.points == 0) continue;
        const float x = std::max(std::min(group.centre.x, width - 0.7f * CELL), 0.7f * CELL);
        Singleton::gameEffectManager().showFloatUpText(
            _view.effectsContainer(),
            {.text = std::to_string(group.points),
             .position = {x - BOX.width / 2, group.centre.y - BOX.height / 2},
             .color = juiceColorOf(group.color),
             .fontSize = group.pieces > 4 ? 38 : 30,
             .box = BOX},
            group.time + AFTER_THE_POP);
    }
    _groups.clear();
    _counted = _view.board().score();
}

}  // namespace game
