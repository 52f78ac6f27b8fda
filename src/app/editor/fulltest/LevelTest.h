// The game plays itself, level after level, through the screens and popups that a player uses
//
// With --dev, the game starts this test by itself if the documents folder holds autoTest/controller.json:
//
//     {"mode": 0, "currentLevel": 1, "attempts": 0}
//
// Mode 0 goes through the editor: the AI plays each level until it wins, at most three times. Modes 1 and 2
// follow a script that also buys, loses and replays (see MapTestFlow), on the main map or, if `currentLevel`
// is at least 99999, on an event's map. After every game the controller file stores how far the test has
// come, so a run that was killed continues from there, and autoTest/fullTest_<start>.json counts the games of
// each level. Ctrl+X ends the test.
#pragma once

#include "runtime/core/Object.h"

namespace game {

class MapTestFlow;

class LevelTest : public rt::Object {
public:
    static constexpr rt::Name NAME = "LevelTest";
    static constexpr int EVENT_LEVEL = 99999;  // test levels from here on are played from an event's map
    static constexpr int END_LEVEL = 2147483647;
    static constexpr int MAX_ATTEMPTS = 3;
    static LevelTest& get();

    void checkTesting();  // starts the test if there is a controller file; only the first call does
    bool loadTestSuccessful();
    void enterEditor();
    void enterMap();
    void enterMiniMap() { enterMap(); }

    void startNewTest();
    void updateOutput();  // call it after each game
    int currentAttempts() const { return _results[std::to_string(curTestLevel)]["attempts"].toInt(); }
    void advance();
    void endTest();
    void addKeys();

    bool fullTesting = false;
    int curTestLevel = 1;
    int START_LEVEL = 1;  // where a new test begins; 0: at curTestLevel, which the controller file has set

protected:
    ~LevelTest() override;

private:
    void leaveTitle();
    void writeResults() const;

    bool _startDone = false;
    rt::Value _results, _controller;
    rt::Ref<MapTestFlow> _mapFlow;
    rt::Scope _steps{*this};
};

}  // namespace game
