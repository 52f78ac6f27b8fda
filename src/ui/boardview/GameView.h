// How the board gets on screen
//
//     auto& view = add<GameView>(controller);      // before or after the level is loaded
//     view.setPosition(320, 745);                  // the board's middle
//
// The view is the board's stage and its clock: it advances the rules once a frame, and passes them the
// player's moves. The rules compute a whole pass at once and deliver it as a list of happenings. PassPlayer
// turns each into an Animation, the AnimationManager starts them when they are due, and when the last one is
// over the board is told that the player has seen the pass. GameEffectManager shows everything that the board
// does not wait for (juice, beams, sparks), which may continue during the next pass.
//
// While a pass is shown, the model is already in the state after it, so sprites are drawn from the PieceLooks
// in the happenings. Between two passes the picture and the model agree. If they ever do not, the picture is
// corrected and the mismatch is logged.
#pragma once
#include "board/stage/BoardListener.h"
#include "board/stage/BoardStage.h"
#include "runtime/touch/Touch.h"
#include "ui/boardview/AbstractGameView.h"

namespace game {

class GameController;
class GestureManager;
class ParticleField;
class PassPlayer;
class PieceSelector;
struct GestureEvent;

class GameView : public AbstractGameView, public BoardStage, private BoardListener {
public:
    explicit GameView(GameController&);

    GameController& controller() const { return _controller; }
    void clear() override;

    // ---- effects: above the pieces, in the board's own space ----
    rt::Container& effectsContainer() const { return *_loose; }
    template <class T> T& addEffect(rt::Ref<T> effect) { return _loose->addChild(std::move(effect)); }
    rt::Container& underglow() const { return *_underglow; }  // for light that should not hide the juice
    void liftEffectsTo(rt::Container& layer);  // moves them to another layer, still over the board
    static ParticleField& particleField();
    void jolt(float pixels);
    void shockwave(rt::Point centre, float blastCells);  // briefly pushes pieces away from a blast

    void setMovesCounter(rt::DisplayObject& counter) { _movesCounter = counter; }
    rt::Point movesCounterPosition() const;  // where the stars of a won level start

    // ---- the stage ----
    void showBoard(const Board&) override;
    void show(std::span<const Happening>, PassShown) override;
    void highlight(ObjectId, Highlight) override;
    void showHint(ObjectId, ObjectId) override;
    void showSelection(std::optional<Cell>) override;

private:
    void build() override;
    void ending() override;
    void onPlayFanfare() override;
    void buildEffects();
    void listenToTheFinger();
    void onTouch(const rt::Touch&);
    void onSwipe(const GestureEvent&);
    void releasePressed();
    void advance(double seconds);
    void gatherPace(double seconds);
    void finishPass();
    void agreeWithTheModel();
    void keepEffectsOverTheBoard();

    GameController& _controller;
    rt::Ref<rt::Container> _effects;
    rt::Container* _underglow = nullptr;  // below the particles
    rt::Container* _loose = nullptr;
    rt::Ref<GestureManager> _gestures;
    rt::Ref<PassPlayer> _player;
    PieceSelector *_selector = nullptr, *_hint = nullptr;
    rt::Weak<GameSprite> _pressed;
    rt::Weak<rt::DisplayObject> _movesCounter;
    std::optional<PassShown> _shown;
    int _chainedPasses = 0;  // passes so far in a chain of special pieces that go off one by one
    bool _celebrating = false;
};

}  // namespace game
