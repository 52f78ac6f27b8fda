#pragma once
#include "board/stage/Happening.h"
#include "runtime/core/EventDispatcher.h"

#include <array>
#include <vector>

namespace game {

struct Animation {
    std::array<ObjectId, 2> pieces;  // starts only after the earlier animations of these pieces
    double offset = 0;               // earliest start, in seconds from now
    rt::Function<double()> play;     // starts it; returns the seconds that the board must wait
};

// Starts the animations of pieces when they are due, one after the other for each piece, and reports when all
// are over. It relies on the seconds that `play` returned, never on tweens: the end comes even if a sprite is
// gone.
class AnimationManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "AnimationManager";
    // Sent in this order, here and on the bus.
    static constexpr rt::Message<> PRE_COMPLETE{"preComplete"}, COMPLETE{"animMgr_Complete"};

    void queueAnimation(Animation);
    bool isComplete() const { return _entries.empty(); }
    void reset();  // nothing more is started or reported

    void advance(double seconds);
    void hurry(double seconds);  // skips ahead; call it after advancing the frame clock by as much

    static double speed();  // a factor on durations: below 1 during the bonus of a won level

    // SpeedKingElement lowers both values to speed up the celebration of a won level. A lower
    // EXPLODE_DELAY_DURATION also shortens the `offset` of every animation, in proportion.
    double EXPLODE_DELAY_DURATION = game::EXPLODE_DELAY_DURATION;  // seconds between the hits of a wave
    float MOVE_FAIL_THRESHOLD = 0.85f;  // share of the way that a piece goes in a failed swap

private:
    struct Entry {
        Animation animation;
        double due;  // the start of a waiting animation, or the end of a running one
        bool started = false;
    };

    bool isOver(const Entry&) const;
    bool mustWait(std::size_t index) const;
    void startWhatIsDue();

    std::vector<Entry> _entries;
    double _now = 0;
};

}  // namespace game
