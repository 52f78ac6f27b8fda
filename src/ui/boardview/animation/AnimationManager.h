#pragma once
#include "board/stage/Happening.h"
#include "runtime/core/EventDispatcher.h"

#include <array>
#include <vector>

namespace game {

struct Animation {
    std::array<ObjectId, 2> pieces;  // it waits for their earlier animations
    double offset = 0;               // seconds from now, at the earliest
    rt::Function<double()> play;     // starts it, and answers how many seconds the board waits for it
};

// Starts the animations of pieces when their time has come, one after the other for each piece, and says when
// all are over. It goes by the seconds that each one named, never by its tweens: whatever becomes of a
// sprite, the end comes.
class AnimationManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "AnimationManager";
    // Sent in this order, here and on the bus.
    static constexpr rt::Message<> PRE_COMPLETE{"preComplete"}, COMPLETE{"animMgr_Complete"};

    void queueAnimation(Animation);
    bool isComplete() const { return _entries.empty(); }
    void reset();  // nothing more is started or reported

    void advance(double seconds);
    void hurry(double seconds);  // the frame clock has got this far ahead, and with it all that is playing

    static double speed();  // a factor on durations: below 1 during the bonus of a won level

    // The speed-up divides both. The rules keep their own times; all offsets are shown in proportion.
    double EXPLODE_DELAY_DURATION = game::EXPLODE_DELAY_DURATION;  // between the hits of a wave
    float MOVE_FAIL_THRESHOLD = 0.85f;  // how far a piece goes towards a swap that fails

private:
    struct Entry {
        Animation animation;
        double due;  // its start while it waits, then its end
        bool started = false;
    };

    bool isOver(const Entry&) const;
    bool mustWait(std::size_t index) const;
    void startWhatIsDue();

    std::vector<Entry> _entries;
    double _now = 0;
};

}  // namespace game
