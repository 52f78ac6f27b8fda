// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

struct TutorialStep {
    int ftueNum = 0;
    std::string where;
    std::string what;
};

// The analytics. Events go to the log, and to whoever listens for RECORDED.
class TrackingManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "TrackingManager";
    static constexpr rt::Message<rt::Value> RECORDED{"recorded"};  // {event, ...its parameters}

    void init() {}
    void initListeners() {}
    void startSession() {}
    void libEndSession() {}
    void flush() {}

    void sessionStarted() { record("START_SESSION"); }
    void endSession() { record("END_SESSION"); }
    void sessionData(std::string_view backendId, std::string_view token, std::string_view deviceId,
                     std::string_view judi);
    void appInitStart() { record("APP_INIT_START"); }
    void appInitEnd() { record("APP_INIT_END"); }
    void appItemLoadStart(std::string_view item) { record("APP_ITEMLOAD_START", {{"item_id", item}}); }
    void appItemLoadEnd(std::string_view item) { record("APP_ITEMLOAD_END", {{"item_id", item}}); }
    void appAdNetwork(const rt::Value& event) { record(event["id"].text()); }
    void loadingTimesTracking(std::string_view item, std::int64_t milliseconds) {
        record("APP_TIMESPAN", {{"item_id", item}, {"timespan", milliseconds}});
    }
    void gameBalance() { record("GAME_BALANCE"); }
    void gameTutorialstep(int stepNum, const TutorialStep& step) {
        record("GAME_TUTORIALSTEP", {{"step_num", stepNum}, {"ftue_num", step.ftueNum}, {"what", step.what}});
    }
    void appPopupShowed(std::string_view popup) {
        record("APP_POPUP_SHOWED", {{"popup_cd", popupCode(popup)}});
    }
    void appPopupClicked(std::string_view popup, std::string_view click, std::string_view /*product*/ = {},
                         const rt::Value& /*extraParameters*/ = {}) {
        record("APP_POPUP_CLICKED", {{"popup_cd", popupCode(popup)}, {"click_cd", click}});
    }
    void trackButtonClick(std::string_view screen, std::string_view button) {
        record("APP_POPUP_CLICKED", {{"popup_cd", screen}, {"click_cd", button}});
    }
    void dlcCharacterMissing(std::string_view name) {
        record("DLC_CHARACTER_MISSING", {{"character", name}});
    }
    void dlcCharacterFound(std::string_view name) { record("DLC_CHARACTER_FOUND", {{"character", name}}); }
    void levelUp(int level) { record("LEVEL_UP", {{"level", level}}); }
    void firstLoginBonus(int coins) {
        record("GAME_TRANSACTION", {{"reason", "first_login"}, {"amount", coins}});
    }
    void fbLoginBonus(int coins) { record("GAME_TRANSACTION", {{"reason", "fb_login"}, {"amount", coins}}); }
    void roundStart(std::string_view levelHash, int levelId) {
        record("ROUND_START", {{"room_id", levelId}, {"room_ver", levelHash}});
    }
    void roundEnd(std::string_view levelHash, int levelId, bool levelComplete, const rt::Value& board) {
        record("ROUND_END",
               {{"room_id", levelId}, {"room_ver", levelHash}, {"won", levelComplete}, {"board", board}});
    }
    void gamePowerup(std::string_view type, std::string_view item) {
        record("GAME_POWERUP", {{"type_cd", type}, {"item_id", item}, {"quantity", 1}});
    }
    void lowMemory(int count) { record("LOW_MEMORY", {{"event_count", count}}); }
    void abtestGroup(std::string_view test, std::string_view group) {
        record("ABTEST_GROUP", {{"test_id", test}, {"group_id", group}});
    }

    void record(std::string_view event, std::initializer_list<rt::Value::Member> parameters = {});

private:
    static std::string popupCode(std::string_view popup) { return "Zadoza" + std::string(popup); }
};

// The stopwatch of the loading times.
class LoadingTimeTracker : public rt::Object {
public:
    static constexpr rt::Name NAME = "LoadingTimeTracker";

    void timeStart();
    void timeStop() {}
    std::int64_t msSinceStart() const;

private:
    std::int64_t _start = 0;
};

}  // namespace game
