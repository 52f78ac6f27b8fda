// How a tutorial runs
//
// Tutorials are data. At fixed moments (a level is requested, the popup that starts a level has opened, home
// is ready, the album opens) the game asks for a tutorial of a type, and the first that fits is *chosen*:
// from then on `started` holds back popups and offers. When its start trigger comes, the tutorial is
// *running*, and `active` keeps the board to the swaps that the tutorial shows. A step is a list of text
// commands, which the layers and TutorialCommandManager carry out, and lasts until its next trigger.
//
// Commands may do anything, even end the tutorial, start another or fire the trigger of their own step. So we
// listen for the next trigger before they run, and the code after them first checks that its step is still
// the current one.
#pragma once
#include "features/tutorial/TutorialDef.h"
#include "runtime/core/EventDispatcher.h"

#include <set>

namespace game {

// It sends "tutorialStart", "tutorialStepComplete" and "tutorialNextStep" itself, not through bus().
class TutorialManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "TutorialManager";
    using Text = std::string_view;

    static constexpr Text LEVEL = "level", PREGAME = "pregame", MAP = "map", TRIGGER = "trigger",
                          QUEST = "quest", EVENT = "event", URANIUM = "uranium";
    static constexpr Text FTUE_COLLECTIONS = "FTUE_COLLECTIONS", FTUE_AVATARS = "FTUE_AVATARS",
                          FTUE_NARRATIVE = "FTUE_NARRATIVE", FTUE_QUEST = "FTUE_QUEST",
                          FTUE_ALBUM = "FTUE_ALBUM", FTUE_ALBUM_PART_2 = "FTUE_ALBUM_PART_2",
                          FTUE_STORE = "FTUE_STORE", FTUE_EXPANDED_STORE = "FTUE_EXPANDED_STORE";

    void init();  // reads "TutorialConfig"
    bool hasTutorial(Text key) const { return _entries[key].toBool(); }
    rt::Value getFTUETutorial(int level) const;  // the configured record; absent if there is none

    // ---- starting; `continueWithFlow` always runs once, before the tutorial begins ----
    bool isAvailable(Text type) const { return findAvailable(type) != nullptr; }
    void checkAvailableTutorial(Text type = LEVEL, rt::Action continueWithFlow = nullptr);
    void onMapReady(rt::Action continueWithFlow);
    void forceOnStartLevel();
    void startTutorialWithId(Text id);

    // ---- ending ----
    void complete(Text typeFilter = {});
    void reset();  // does not send "tutorialComplete"
    void deactivate() { reset(); }
    void abandon();  // ends a stuck tutorial, which is not offered again until the game is restarted

    bool started() const { return _state != State::Idle; }
    bool active() const { return _state == State::Running; }
    const TutorialDef* tutorial() const { return _tutorial.get(); }
    const TutorialStepDef* tutorialStep() const;
    Text currentType() const { return _tutorial ? Text(_tutorial->type) : Text(); }
    int getNumericId() const { return _tutorial ? _tutorial->numericId : 0; }
    int getTrackingId() const { return getNumericId() * 100 + _stepIndex; }

    void payLevelRewards(int level) const;  // the "rewards" of "TutorialConfig" for a first win

private:
    enum class State { Idle, Chosen, Running };
    using Tutorial = std::shared_ptr<const TutorialDef>;

    void build() override;
    void listenForInterruptions();
    void listenForConnections();  // see social/FacebookManager.cpp
    void read(Text key, const rt::Value& entry);
    void deactivateIf(Text type);
    Tutorial findAvailable(Text type) const;

    void start(Tutorial, rt::Action continueWithFlow = nullptr);
    void startByTypeAndLevel(const rt::Value& wish);
    rt::EventDispatcher* dispatcherOf(const TutorialTrigger&);
    void await(const TutorialTrigger&, rt::Action);
    void awaitStart();
    void activate();
    void runStep();
    void advance();
    void skip();
    void finishWithItsLevel();

    rt::Value _entries;
    std::vector<Tutorial> _tutorials;  // tutorials that can start, in the document's order
    std::set<Tutorial> _abandoned;
    std::set<std::pair<std::string, std::string>> _reportedGroups;

    State _state = State::Idle;
    Tutorial _tutorial;
    int _stepIndex = 0;
    int _turn = 0;  // changes with every step and tutorial; shows whether a step is still the current one
    rt::Scope _waiting{*this};
    rt::Ref<rt::Object> _services;
};

}  // namespace game
