// The board's place in the app
//
// The rules know nothing of the player, the device's clock or the rest of the game. A level screen creates
// one BoardLink and loads its levels through it. The link connects the board with the rest of the app: the
// BoardAnnouncer repeats events on the app's bus, the RoundLedger saves what the player wins or loses, and
// the RoundMetrics collect numbers for the analytics.
//
//     _link = make<BoardLink>();
//     on(*_link, BoardLink::END_SLIDER, [this](const EndSlider& slider) { ... });
//     _link->loadLevel(level);
//     _link->start();
//
// After "playFanfare" the board waits for "endGameAnimationComplete", and after "beforeFailGame" for
// "keepPlaying" or "failGame".
#pragma once
#include "board/ai/AIPlayer.h"
#include "board/definitions/LevelDef.h"
#include "board/session/RoundOptions.h"
#include "board/stage/BoardListener.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

class BoardAnnouncer;
class PregameSupplier;
class RoundLedger;
class RoundMetrics;

struct EndSlider {
    std::string type;  // "win" or "shuffleFail"
    int levelId = 0;
};

class BoardLink : public rt::EventDispatcher, private BoardListener {
public:
    static constexpr rt::Message<> WIN_CALLOUT{"winCallout"};  // when the player sees that the goals are met
    static constexpr rt::Message<EndSlider> END_SLIDER{"endSlider"};

    BoardLink();

    void loadLevel(const LevelDef&);  // throws a LoadError for a level that cannot be played
    void loadLevel(const LevelDef&, const RoundOptions&);
    void start();

    void setAutoplay(bool);  // lets the AI player make a move each second, as AI mode does
    GameController& controller() const { return _game; }
    const LevelDef& level() const { return _level; }

protected:
    ~BoardLink() override;
    void build() override;

private:
    void onRoundStart() override;
    void onFinalizeMove() override { restartAITimer(); }
    void onWinCallout() override;
    void onEndLevel() override;
    void onLevelCompleted() override;
    void onDirectFail() override;
    void onFault(const char* text) override;

    void measureFrame();
    void restartAITimer();

    GameController& _game;
    LevelDef _level;
    std::string _levelHash;
    rt::Ref<BoardAnnouncer> _announcer;
    rt::Ref<PregameSupplier> _supplier;
    rt::Ref<RoundLedger> _ledger;
    std::unique_ptr<RoundMetrics> _metrics;
    std::optional<AIPlayer> _player;
    rt::Scope _aiTimer{*this};
    std::int64_t _lastFrameMs = 0;
    bool _autoplay = false;
};

}  // namespace game
