// The way through an event's own map
//
// A map that opens marks its event as the current flow (SessionFlagsVO::minimapCurrentFlow). While the mark
// stands, levels count for that event, their popups are the event's, and they lead back to the map instead of
// home: node, `playLevel`, the level, its popup, `progressFlow`, the map again with the prizes. Closing the
// map leaves the flow, and so does any other way home.
//
// The win itself completes its goals and notes their prizes (`completeGoals`). The map itself advances
// (`countWin`) only when it is next shown, as it animates that, or when the event is settled.
//
// A flow lives for the run and looks its event up by id each time, since the server may change it.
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

    virtual void showMapPopup();  // through the clouds, unless it is up already
    virtual void startFlow();
    virtual void playLevel(int levelInd = -1, bool replayFlow = false);  // -1: the current node
    virtual void completeGoals(const EventDef&, Progress&) const;  // the goals reached by the level just won
    virtual void countWin();                                       // moves the map on, in one save
    virtual void progressFlow();                                   // also shows it, with the win's prizes
    virtual void exitFlow();

    static void remember(Progress&, int levelId);  // so that it is not drawn again soon

    const EventGoalDef* getCurrentGoalDef() const;
    void addMiniMapEventListener();  // exits the flow once the prizes have been shown
    bool replayFlow() const { return _replayFlow; }

    virtual rt::Ref<BaseUIBuilderPopup> makeMapPopup(const EventDef&) const;

protected:
    void build() override;

    virtual bool checkReward();  // true if prizes are shown
    void backToMap();

    const EventDef* mapEvent() const;  // none if it is gone, or has no map
    void markAsCurrent() const;
    static void requestLevel(int levelId, RequestStartGameDef, std::string_view source = {});
    static void completeGoal(const EventDef&, Progress&, const EventGoalDef&);

    // For the flows that draw their levels from the bank.
    static std::optional<int> drawLevel(const EventDef&, int difficulty);
    void setLevelPLayed(int levelId) const;

    const std::string _eventId;
    bool _replayFlow = false;  // the level is tried again, over the one that was lost

private:
    void showNextView(const EventDef&) const;
    void queueNotices(const EventDef&) const;
    void checkRerun();
    static void clearMarks();

    rt::Handle _endAfterRewards;
};

}  // namespace game
