#include "app/editor/fulltest/LevelTest.h"

#include "app/developer/TabScreen.h"
#include "app/editor/fulltest/MapTestFlow.h"
#include "app/editor/screen/MapEditorScreen.h"
#include "data/Log.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "data/formats/StableJson.h"
#include "features/level/round/FullTest.h"
#include "features/loading/LoadingGameScreen.h"
#include "runtime/Runtime.h"
#include "runtime/files/UserFiles.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationType.h"
#include "services/worlds/EpisodeDef.h"
#include "ui/developer/Shortcuts.h"
#include "ui/popups/FLPopUpManager.h"

#include <ctime>

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("LevelTest");
enum Mode { EDITOR_FLOW, MAIN_MAP_FLOW, MINIMAP_FLOW };

std::string pathOf(std::string_view file) {
    return rt::documentsFolder().append("/autoTest/").append(file).append(".json");
}

void write(std::string_view file, const Value& document) {
    if (const std::error_code error = rt::writeTextFile(pathOf(file), rt::toStableJson(document)))
        LOG.info("%s cannot be written: %s", pathOf(file).c_str(), error.message().c_str());
}

// Fills the pattern with the local year, month, day, hour, minute and second.
std::string stamp(std::string_view pattern) {
    const rt::TimeSource& time = rt::runtime().time();
    const std::time_t local = (time.now() + time.utcOffsetMinutes() * 60'000) / 1000;
    std::tm date{};
    gmtime_r(&local, &date);
    return rt::StringUtil::replace(pattern, date.tm_year + 1900, date.tm_mon + 1, date.tm_mday, date.tm_hour,
                                   date.tm_min, date.tm_sec);
}

}  // namespace

bool FullTest::isRunning() {
    return LevelTest::get().fullTesting;
}

void FullTest::onResultShown(bool won) {
    LevelTest& test = LevelTest::get();
    test.updateOutput();
    if (won || test.currentAttempts() >= LevelTest::MAX_ATTEMPTS) test.advance();
}

LevelTest::~LevelTest() = default;

LevelTest& LevelTest::get() {
    return Singleton::service<LevelTest>();
}

// ---- the start ----

void LevelTest::checkTesting() {
    if (std::exchange(_startDone, true) || !loadTestSuccessful()) return;
    curTestLevel = _controller["currentLevel"].toInt(1);
    START_LEVEL = 0;
    const int mode = _controller["mode"].toInt(-1);
    if (mode == EDITOR_FLOW) enterEditor();
    if (mode == MAIN_MAP_FLOW) enterMap();
    if (mode == MINIMAP_FLOW) enterMiniMap();
}

bool LevelTest::loadTestSuccessful() {
    const std::optional<Value> controller =
        rt::tryParseJson(rt::readTextFile(pathOf("controller")).value_or(""));
    if (!controller || !controller->isObject()) return false;
    _controller = *controller;
    return true;
}

void LevelTest::addKeys() {
    Shortcuts::init();
    for (const char* key : {"^x", "^X"}) Shortcuts::add(scope(), key, [this] { endTest(); });
}

void LevelTest::leaveTitle() {
    addKeys();
    _steps.after(0, [] {
        if (LoadingGameScreen* title = LoadingGameScreen::instance()) title->send(rt::COMPLETE);
    });
}

void LevelTest::enterEditor() {
    leaveTitle();
    _steps.after(8, [] { bus().send(NotificationType::SHOW_OLD_MAP_SCREEN); });
    _steps.after(12, &FLPopUpManager::closeAllPopUps);
    _steps.after(15, &TabScreen::forceToEditor);
    _steps.after(20, [] {
        if (MapEditorScreen* editor = MapEditorScreen::instance()) editor->StartFullTest();
    });
}

void LevelTest::enterMap() {
    leaveTitle();
    startNewTest();
    _mapFlow = rt::make<MapTestFlow>(*this);
}

// ---- the results ----

void LevelTest::startNewTest() {
    _results = Value::object({{"Start", stamp("%v0-%v1-%v2_%v3-%v4-%v5")}, {"numPlayed", 1}});
    writeResults();
    fullTesting = true;
    if (START_LEVEL > 0) curTestLevel = START_LEVEL;
}

void LevelTest::writeResults() const {
    write(std::string("fullTest_").append(_results["Start"].text()), _results);
}

void LevelTest::updateOutput() {
    const std::string level = std::to_string(curTestLevel);
    _results.set({level, "attempts"}, currentAttempts() + 1);
    _results.set({level, "latest"}, stamp("%v0/%v1/%v2 %v3:%v4:%v5"));
    _results.set("numPlayed", _results["numPlayed"].toInt() + 1);
    writeResults();

    if (!loadTestSuccessful()) return;
    _controller.set("currentLevel", curTestLevel).set("attempts", _controller["attempts"].toInt64() + 1);
    write("controller", _controller);
}

// Ends the test after the last level of the main map. On an event's map, MapTestFlow notices the end.
void LevelTest::advance() {
    const int last =
        curTestLevel >= EVENT_LEVEL ? END_LEVEL : Singleton::gameConfig().maxEpisodes() * LEVELS_PER_EPISODE;
    if (curTestLevel >= last) return endTest();
    ++curTestLevel;
}

void LevelTest::endTest() {
    fullTesting = false;
    _steps.end();
    if (_mapFlow) std::exchange(_mapFlow, nullptr)->stop();
}

}  // namespace game
