// The way through an event's own map
//
// When the map opens, its event becomes the current flow (SessionFlagsVO::minimapCurrentFlow). From then on,
// levels count for this event, use its popups, and lead back to the map instead of home. A tap on a node
// calls `playLevel`; after a win, `progressFlow` opens the map again and shows the prizes. The flow ends when
// the player closes the map, or goes home in any other way.
//
// As soon as a level is won, `completeGoals` saves the goals reached and their prizes. The player's position
// on the map changes later (`countWin`): when the map is next shown and can animate the step, or else at the
// next start of the game or at the event's end.
//
// This object stays until the program ends. It looks up its event by id each time, since the server may
// change the event.
#pragma once
#include "features/events/EventDef.h"
#include "runtime/core/Object.h"
#include "services/bus/StartGameDef.h"

namespace game {

class BaseUIBuilderPopup;

class MinimapEventLevelFlowManager : public rt::Object {
public:
    using Progress = UserEventProgressVO;

    explicit MinimapEventLevelFlowManager(const EventDef& event) : _eventId(event.id) {}

    virtual void showMapPopup();  // clouds hide the map while it opens
    bool offerNextLap() const;    // true if a team's trail is complete, and can be walked again
    virtual void startFlow();
    virtual void playLevel(int levelInd = -1, bool replayFlow = false);  // -1: the current node
    virtual void completeGoals(const EventDef&, Progress&) const;  // the goals reached by the level just won
    virtual void countWin();                                       // moves the player to the next node
    virtual void progressFlow();                                   // counts the win, and shows the map
    virtual void exitFlow();

    static void remember(Progress&, int levelId);  // keeps the level from being chosen again soon

    const EventGoalDef* getCurrentGoalDef() const;
    void addMiniMapEventListener();  // ends the flow after the prizes have been shown
    bool replayFlow() const { return _replayFlow; }

    virtual rt::Ref<BaseUIBuilderPopup> makeMapPopup(const EventDef&) const;

protected:
    void build() override;

    virtual bool checkReward();  // true if it shows prizes
    void backToMap();

    const EventDef* mapEvent() const;  // null if it is gone, or has no map
    void markAsCurrent() const;
    static void requestLevel(int levelId, RequestStartGameDef, std::string_view source = {});
    static void completeGoal(const EventDef&, Progress&, const EventGoalDef&);

    // For flows that choose their levels from `levelBank`.
    static std::optional<int> drawLevel(const EventDef&, int difficulty);
    void setLevelPLayed(int levelId) const;

    const std::string _eventId;
    bool _replayFlow = false;  // true for the retry of a lost level: if the player cancels it, the flow ends

private:
    void showNextView(const EventDef&) const;
    void queueNotices(const EventDef&) const;
    void checkRerun();
    static void clearMarks();

    rt::Handle _endAfterRewards;
};

}  // namespace game
