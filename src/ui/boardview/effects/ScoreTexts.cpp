#include "ui/boardview/effects/ScoreTexts.h"

#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"
#include "services/Singleton.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/effects/GameEffectManager.h"

namespace game {
namespace {

constexpr float NEAR = 2.6f * CELL;
constexpr double TOGETHER_SECONDS = 0.3, AFTER_THE_POP = 0.12, RAINBOW_AT_WORK = 0.7, GATHERING = 0.15;
constexpr int FEWEST_POINTS = 50;
constexpr std::size_t MOST_NUMBERS = 4;
constexpr rt::Size BOX{2 * CELL, CELL};

// How much longer than plain fruit it takes to burst.
double lingeringOf(const GameObject& piece) {
    if (GameObjectUtil::takesWholeColor(piece)) return RAINBOW_AT_WORK;
    return piece.explodeCreatedPowerup ? GATHERING : 0;
}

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
    const float clearance =
        piece.explodeCreatedPowerup ? 0.7f * CELL : 0;  // for the special that is born there
    const rt::Point at = _view.centreOf(piece.cell()) - rt::Point{0, clearance};

    Group& group = groupFor(at, piece.animationOffset() + lingeringOf(piece), piece.color());
    group.centre = rt::lerp(group.centre, at, 1 / float(++group.pieces));
    group.points += points;
    if (!isMatchColor(group.color)) group.color = piece.color();
}

ScoreTexts::Group& ScoreTexts::groupFor(rt::Point at, double time, Color color) {
    const auto found = std::ranges::find_if(_groups, [&](const Group& group) {
        return (group.centre - at).length() < NEAR && std::abs(group.time - time) < TOGETHER_SECONDS;
    });
    return found != _groups.end() ? *found : _groups.emplace_back(Group{at, time, color});
}

// A crowd of little numbers says less than a few large ones.
void ScoreTexts::foldSmallGroups() {
    std::ranges::stable_sort(_groups, std::greater(), &Group::points);
    while (_groups.size() > 1 && (_groups.back().points < FEWEST_POINTS || _groups.size() > MOST_NUMBERS)) {
        const Group small = _groups.back();
        _groups.pop_back();
        const auto distance = [&](const Group& group) { return (group.centre - small.centre).length(); };
        std::ranges::min_element(_groups, {}, distance)->points += small.points;
    }
}

void ScoreTexts::foldOverlappingGroups() {
    const auto overlap = [](const Group& a, const Group& b) {
        const rt::Point apart = a.centre - b.centre;
        return std::abs(apart.x) < 1.5f * CELL && std::abs(apart.y) < CELL &&
               std::abs(a.time - b.time) < SECONDS;
    };
    for (auto larger = _groups.begin(); larger != _groups.end(); ++larger)
        for (auto smaller = larger + 1; smaller != _groups.end(); ++smaller)
            if (larger->points > 0 && overlap(*larger, *smaller))
                larger->points += std::exchange(smaller->points, 0);
}

void ScoreTexts::showEarned() {
    foldSmallGroups();
    foldOverlappingGroups();
    const float width = areaOf(_view.board()).width;
    for (const Group& group : _groups) {
        if (group.points == 0) continue;
        const float x = std::max(std::min(group.centre.x, width - 0.7f * CELL), 0.7f * CELL);
        Singleton::gameEffectManager().showFloatUpText(
            _view.textsContainer(),
            {.text = std::to_string(group.points),
             .position = {x - BOX.width / 2, group.centre.y - BOX.height / 2},
             .color = juiceColorOf(group.color),
             .fontSize = group.points >= 200 ? 40 : 32,
             .box = BOX,
             .seconds = SECONDS},
            group.time + AFTER_THE_POP);
    }
    _groups.clear();
    _counted = _view.board().score();
}

}  // namespace game
