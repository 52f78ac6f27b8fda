// Starts levels from the editor. The session flags decide who plays. After the run they also make the game
// return to the editor and open the level that was tested.
#include "app/editor/fulltest/LevelTest.h"
#include "app/editor/model/EditorText.h"
#include "app/editor/screen/MapEditorScreen.h"
#include "app/editor/screen/PromptPanel.h"
#include "data/Log.h"
#include "features/level/round/BoardService.h"
#include "services/BuildConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/developer/InfoPopup.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Editor");
constexpr int USUAL_GAMES = 100;

// Returns why the level cannot be played, or an empty text.
std::string faultOf(int levelId) {
    try {
        BoardService::instance().planOf(*BootstrapConfig::getLevelDictionary().find(levelId));
        return "";
    } catch (const rt::LoadError& error) {
        return error.what();
    }
}

// Shows the reason if the level cannot be played.
bool isPlayable(int levelId) {
    const std::string fault = faultOf(levelId);
    if (!fault.empty()) InfoPopup::show(fault);
    return fault.empty();
}

}  // namespace

void MapEditorScreen::onTest() {
    if (askToSave()) return;
    if (!board().level())
        InfoPopup::show("Select a level", {"Ok"});
    else if (isPlayable(board().level()->numericId))
        startRun(board().level()->numericId, Player::Designer);
}

void MapEditorScreen::onAITest() {
    if (askToSave() || !board().level() || !isPlayable(board().level()->numericId)) return;
    Singleton::sessionFlags().aiRandomBatch = false;
    startRun(board().level()->numericId, Player::AIOnce);
}

void MapEditorScreen::openAIPanel(AIStyle style) {
    if (askToSave()) return;
    Singleton::sessionFlags().aiRandomBatch = style == AIStyle::Random;
    _exportPanel->close();
    _aiRanges->setText(board().level() ? std::to_string(board().level()->numericId) : "");
    _aiPanel->open();
}

void MapEditorScreen::onAIManyPlay() {
    if (_aiCount->text().empty() || askToSave()) return;
    const int games = EditorText::wholeNumber(_aiCount->text());
    const std::vector<int> ids =
        EditorText::levelsIn(_aiRanges->text(), BootstrapConfig::getLevelDictionary().levels());
    _aiPanel->close();
    if (ids.empty() || !std::ranges::all_of(ids, isPlayable)) return;
    Singleton::sessionFlags().aiManyRange.assign(ids.begin() + 1, ids.end());
    Singleton::sessionFlags().aiManyAmount = games > 0 ? games : USUAL_GAMES;
    startRun(ids.front(), Player::AIMany);
}

void MapEditorScreen::StartFullTest() {
    LevelTest::get().startNewTest();
    ExecuteFullTest();
}

// Skips levels that cannot be played, because each would lead straight back here, for ever.
void MapEditorScreen::ExecuteFullTest() {
    for (LevelTest& test = LevelTest::get(); test.fullTesting; test.advance()) {
        if (!BootstrapConfig::getLevelDictionary().find(test.curTestLevel)) return;
        const std::string fault = faultOf(test.curTestLevel);
        if (fault.empty()) {
            openLevel(test.curTestLevel);
            return startRun(test.curTestLevel, Player::AIOnce);
        }
        LOG.error("The full test passes over %s", fault.c_str());
    }
}

void MapEditorScreen::startRun(int levelId, Player player) {
    SessionFlagsVO& flags = Singleton::sessionFlags();
    flags.testLevel = levelId;
    flags.levelFastTest = true;
    flags.aiMode = player != Player::Designer;
    flags.aiManyMode = player == Player::AIMany;
    flags.aiManyBatch = flags.aiManyMode && !flags.aiManyRange.empty();
    if (player != Player::AIMany) Singleton::buildConfig().TUTORIAL_ENABLED = false;
    UserUtil::standBefore(levelId);
    bus().send(NotificationType::REQUEST_START_GAME);
}

}  // namespace game
