#pragma once
#include "board/objectives/boss/BossBattleManager.h"
#include "ui/cast/boss/BossCallout.h"
#include "ui/cast/customers/ObjectiveView.h"

namespace game {

class BossBattleUIElement;
class GameView;

// The rival of a boss battle, with his meter and the callouts of the fight. He tells the rules when his blow
// lands and when the board is ready for the next round.
class BossView : public ObjectiveView, public IBossView {
public:
    static constexpr rt::Name SCREEN_SHAKE_EVENT = "screen-shake";
    static constexpr rt::Message<> ROUND_START{"boss_roundStart"};

    // Without a `boardView`, nothing slides between the rounds.
    BossView(rt::Name armatureName, BossBattleManager& manager, rt::Weak<GameView> boardView)
        : ObjectiveView("BossView", armatureName), _manager(&manager), _boardView(std::move(boardView)) {}

    void addUI(rt::Container& layer);  // `layer` must share the coordinates of the view's parent
    void triggerMessage(rt::Name) override;
    void showCallout(BossCallout::Content, double delay = 0);
    rt::Point getObjectiveGlobalPoint(const GameObjectDef*) const override;
    std::optional<rt::Point> getWayPoint(rt::Point end) const override { return end + rt::Point{0, 150}; }
    void leave() override;

    // For the state machine
    bool isTelegraphing() const { return _manager && _manager->attackNextTurn(); }
    bool isBeaten() const { return !_manager || _manager->isBeaten(); }
    bool hasReturnAnimation() const;
    void takeCue() { _cue = {}; }
    void animateBoardReset();
    void onViewCleared();

    bool suppressCallout = false;

private:
    void build() override;
    void ending() override;

    void showTiles(int playerCount) override;
    void showOpening() override;
    void showAttack() override;
    void showPlayersTurn() override { showGo(0); }
    void dismiss() override;

    void catchUp();
    void addTemper();
    void showTemper(bool shown);
    void handleFrameEvent(rt::Name label);
    void showParticles();
    void slideBoard(float from, float to);
    void showAwardedMoves();
    double addExtraMovesEffect(double delay);
    void announceRound();
    void showGo(double delay);

    BossBattleManager* _manager;
    rt::Weak<GameView> _boardView;
    rt::Ref<BossBattleUIElement> _meter;
    rt::Weak<rt::DisplayObject> _hiddenParticles;
    rt::DisplayObject* _temper = nullptr;
    rt::Name _cue;  // an attack or a knockout that the state machine has not accepted yet
    float _boardHomeX = 0;
};

class BossViewFSMBuilder {
public:
    static std::unique_ptr<StateMachine> buildFSM(BossView&, std::string_view name);
};

}  // namespace game
