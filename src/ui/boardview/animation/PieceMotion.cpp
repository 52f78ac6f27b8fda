// All pieces that fall in a pass have the same speed at any moment, whatever their path. So a column falls as
// one, and no piece overtakes another. If a spawn point drops several new pieces, they wait out of sight, and
// each sets out when the one before it has fallen by one cell.
#include "ui/boardview/animation/PieceMotion.h"

#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/DispatcherUtil.h"
#include "services/bus/NotificationType.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/animation/AnimationDropUtil.h"
#include "ui/boardview/animation/AnimationManager.h"
#include "ui/boardview/sprites/GameSprite.h"

namespace game::PieceMotion {
namespace {

using AnimationDropUtil::getTimeByEase;

constexpr double FIXED_TIME = 0.75;
constexpr rt::Ease PULLED = rt::ease::back(rt::ease::In, 0.8f);

// A new piece starts in the lowest cell in which it is still out of sight, to shorten its fall.
Cell lastCellOutOfSight(const happened::Moved& moved, const Board& board) {
    const PathPoint& corner = moved.path.front();
    Cell cell = moved.from;
    if (corner.x != cell.x || corner.fromPortalOutlet) return cell;
    while (cell.y - 1 > corner.y && !isPlayable(cell.towards(Direction::S), board)) --cell.y;
    return cell;
}

// A path of straight legs, measured in cells.
class Route {
public:
    Route(const happened::Moved& moved, const GameSprite& sprite) {
        std::optional<Cell> hiddenIn = sprite.hiddenIn();
        const bool dropsIn = hiddenIn && moved.motion == Motion::Fall;
        Cell at = dropsIn ? lastCellOutOfSight(moved, sprite.board()) : moved.from;
        for (const PathPoint& point : moved.path) {
            if (point.fromPortalOutlet) {  // down into the inlet, then down from above the outlet
                add(at, at.towards(Direction::S), at.towards(Direction::S));
                hiddenIn = at = point.cell().towards(Direction::N);
            }
            add(at, point.cell(), std::exchange(hiddenIn, std::nullopt));
            at = point.cell();
        }
    }

    double length() const { return _length; }

    void place(GameSprite& sprite, double distance) const {
        const Leg* leg = _legs.data();
        for (; leg != &_legs.back() && distance > leg->length; ++leg) distance -= leg->length;
        const float share = leg->length > 0 ? float(std::clamp(distance / leg->length, 0.0, 1.0)) : 1;
        sprite.setPosition(
            rt::lerp(centreOf(leg->from, sprite.board()), centreOf(leg->to, sprite.board()), share));
        sprite.showThroughCells(leg->hiddenIn);
    }

private:
    struct Leg {
        Cell from, to;
        double length;
        std::optional<Cell> hiddenIn;
    };

    void add(Cell from, Cell to, std::optional<Cell> hiddenIn) {
        _legs.push_back({from, to, from.distanceTo(to), hiddenIn});
        _length += _legs.back().length;
    }

    std::vector<Leg> _legs;
    double _length = 0;
};

void tellTheBus(const rt::Message<>& message) {
    DispatcherUtil::dispatchOnceWithin(bus(), message.name);
}

double fall(GameSprite& sprite, const happened::Moved& moved) {
    Route route(moved, sprite);
    const double whole = route.length() + moved.distance;
    const double natural = getTimeByEase(whole, DropEase::DROP_ACC);
    const double seconds = natural * AnimationManager::speed();
    tellTheBus(NotificationType::BLOCKS_FALL);
    sprite.standStill();
    sprite.travel(seconds)
        .ease(rt::ease::Linear)
        .count(0, natural,
               [&sprite, route = std::move(route), whole, natural, behind = moved.distance](double time) {
                   route.place(sprite, whole * AnimationDropUtil::dropAccEase(time, natural) - behind);
               })
        .then([&sprite] {
            sprite.arrive();
            sprite.land();
            tellTheBus(NotificationType::BLOCKS_LAND);
        });
    return seconds;
}

double slide(GameSprite& sprite, const happened::Moved& moved, DropEase pace) {
    Route route(moved, sprite);
    const double length = route.length();
    const double seconds = getTimeByEase(length, pace) * AnimationManager::speed();
    sprite.travel(seconds)
        .ease(pace == DropEase::DEFAULT ? rt::ease::SineInOut : rt::ease::QuadOut)
        .count(0, length,
               [&sprite, route = std::move(route)](double distance) { route.place(sprite, distance); })
        .then([&sprite] { sprite.arrive(); });
    return seconds;
}

double slideIn(GameSprite& sprite, const happened::Moved& moved) {
    const Cell before = moved.path[1].cell();
    sprite.setPosition(centreOf(before, sprite.board()));
    sprite.showThroughCells(before);
    return slide(sprite, {moved.piece, before, {moved.path.back()}, moved.motion},
                 DropEase::DROP_SLOWER_SPEED);
}

double pull(GameSprite& sprite, rt::Point to) {
    const double seconds = FIXED_TIME * AnimationManager::speed();
    sprite.travel(seconds).position(to).ease(PULLED);
    return seconds;
}

// The sprite shrinks to nothing during half a turn, and grows again at the other place during the other half.
double spin(GameSprite& sprite, rt::Point to) {
    constexpr double SECONDS = 0.5;
    sprite.travel(SECONDS)
        .ease(rt::ease::Linear)
        .count(-1, 1,
               [&sprite, to](double phase) {
                   sprite.setRotation(float(phase + 1) * rt::PI);
                   sprite.setScale(float(std::abs(phase)));
                   if (phase >= 0) sprite.setPosition(to);
               })
        .then([&sprite] {
            sprite.setRotation(0);
            sprite.arrive();
        });
    return SECONDS;
}

}  // namespace

double resist(GameSprite& sprite, const happened::Moved& moved) {
    const double seconds = FIXED_TIME * AnimationManager::speed();
    sprite.travel(seconds / 2)
        .position(centreOf(moved.path.back().cell(), sprite.board()))
        .ease(PULLED)
        .repeat(1)
        .yoyo()
        .then([&sprite] { sprite.arrive(); });
    return seconds;
}

double start(GameSprite& sprite, const happened::Moved& moved) {
    const rt::Point end = centreOf(moved.path.back().cell(), sprite.board());
    switch (moved.motion) {
    case Motion::Swap: return slide(sprite, moved, DropEase::DEFAULT);
    case Motion::Carried: return slide(sprite, moved, DropEase::DROP_SLOWER_SPEED);
    case Motion::Wrapped: return slideIn(sprite, moved);
    case Motion::Fall: return fall(sprite, moved);
    case Motion::Pulled: return pull(sprite, end);
    case Motion::Spun: return spin(sprite, end);
    case Motion::Thrown:
    case Motion::Shuffled:
    case Motion::Jump: break;
    }
    sprite.arrive();
    return 0;
}

}  // namespace game::PieceMotion
