// The way through an event's own map
//
// An open map sets its event as the current flow (SessionFlagsVO::minimapCurrentFlow). While it is set,
// levels count for that event, use its popups, and lead back to the map instead of home: node, `playLevel`,
// the level, its popup, `progressFlow`, and the map again with the prizes. The flow ends when the map is
// closed, or when the player goes home in any other way.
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
    virtual void startFlow();
    virtual void playLevel(int levelInd = -1, bool replayFlow = false);  // -1: the current node
    virtual void completeGoals(const EventDef&, Progress&) const;  // the goals reached by the level just won
    virtual void countWin();                                       // moves the map's position, in one save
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
    bool _replayFlow = false;  // a retry without the map: the flow ends if the player cancels it

private:
    void showNextView(const EventDef&) const;
    void queueNotices(const EventDef&) const;
    void checkRerun();
    static void clearMarks();

    rt::Handle _endAfterRewards;
};

}  // namespace game
