#pragma once
#include "runtime/clock/Path.h"
#include "ui/boardview/sprites/GameSprite.h"

namespace game {

class GameView;
struct Arrival;

// Throws a piece onto the board from another piece. The sprite is hidden while a copy of it flies to its
// place, even if that place changes. The effect removes itself.
class LaunchTween : public rt::Container {
public:
    static constexpr double SECONDS = 1;
    static double launch(GameView&, GameSprite&, const Arrival&);  // returns its duration in seconds

    LaunchTween(GameSprite& sprite, rt::Point source, double seconds = SECONDS);

    void play();
    void playCustom(PieceData info);  // reads the keys core, coreScale, trail, start, placeholder, end

private:
    rt::DisplayObject& addCore(PieceData info);
    void fly(rt::DisplayObject&, rt::Point control, std::vector<rt::Name> endPresets);

    rt::Weak<GameSprite> _sprite;
    rt::Rect _boardArea;
    rt::Point _source, _destination;
    double _seconds;
};

}  // namespace game
