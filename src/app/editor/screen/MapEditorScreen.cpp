#include "app/editor/screen/MapEditorScreen.h"

#include "app/developer/DeveloperPages.h"
#include "app/editor/files/LevelLoader.h"
#include "app/editor/forms/EditLevelGeneratorPopup.h"
#include "app/editor/forms/EditLevelPopup.h"
#include "app/editor/forms/EditSpawnerPopup.h"
#include "app/editor/forms/EditTransMachinePopup.h"
#include "app/editor/fulltest/LevelTest.h"
#include "app/editor/model/EditorSession.h"
#include "app/editor/screen/BrushPanel.h"
#include "app/editor/screen/LevelList.h"
#include "data/formats/Json.h"
#include "features/level/tuning/PIDConfigDEVPopup.h"
#include "runtime/display/Stage.h"
#include "runtime/gl/WideWindow.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/developer/InfoPopup.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"

namespace game {
namespace {

constexpr float STAGE_SCALE = 2;
constexpr std::string_view PLEASE_SAVE = "Please Save\nyour changes.";

// The art of all modes, because a designer may paint every piece into any level.
const Scenes SCENES{"gameObjTransMachine", "game",      "mode_boss_battle", "mode_clear_tiles",
                    "mode_collect_target", "mode_krzd", "mode_path"};

// Adds blanks, so that a label can break the text into lines.
std::string asWords(const std::vector<rt::Value>& records) {
    std::string text;
    for (const char letter : rt::toJson(rt::writeRecord(records)))
        (text += letter).append(letter == ',' ? " " : "");
    return text;
}

}  // namespace

MapEditorScreen::~MapEditorScreen() = default;

MapEditorScreen* MapEditorScreen::instance() {
    return EditorSession::get().screen.get();
}

void MapEditorScreen::initialize() {
    setName("MapEditorScreen");
    rt::WideWindow::current().widen();
    scaleStage(STAGE_SCALE);
    on(rt::runtime().stage(), rt::WINDOW_RESIZE, [] { scaleStage(STAGE_SCALE); });
    on(*this, rt::REMOVED_FROM_STAGE, [this] { onLeaving(); });

    Singleton::skeletonAnimationManager().unloadAllArmatures();
    Singleton::assetLoader().enqueueTemporaryScenes(SCENES);
    loadAllLevels(AssetLoaderCallersId::MAP_EDITOR_SCREEN_LOAD_ASSETS, guarded([this] { onAssetsLoaded(); }));
}

void MapEditorScreen::onAssetsLoaded() {
    _lgData = std::make_shared<LevelGeneratorDef>();
    _loader = rt::make<editor::LevelLoader>();
    addControls();
    listenToListAndFiles();
    EditorSession::get().screen = this;
    EditorSession::get().meetLevels();
    on(bus(), EditorBoardEventType::DIRTY, [this] { setLevelInfo(); });
    on(bus(), EditorBoardEventType::CLEAN, [this] { setLevelInfo(); });
    on(*_notes, rt::CHANGE, [this] { showDirtyMark(); });
    on(*_brushPanel, BrushPanel::EDIT_SPAWNERS, [this] { editSpawners(); });

    // The list can scroll to a level only once it has its size.
    after(0, [this] {
        invalidate();
        validate();
        listLevel();
        const int tested = std::exchange(Singleton::sessionFlags().testLevel, 0);
        BootstrapConfig::getLevelDictionary().find(tested) ? openLevel(tested) : openFirstLevel();
        if (LevelTest::get().fullTesting) ExecuteFullTest();
    });
}

void MapEditorScreen::onLeaving() {
    if (_controller) board().reset();
    EditorSession::get().screen = nullptr;
    scaleStage(1);
}

// ---- which level is open, and whether it is saved ----

void MapEditorScreen::openLevel(std::optional<int> levelId) {
    LevelDef* level = levelId ? BootstrapConfig::getLevelDictionary().find(*levelId) : nullptr;
    level ? board().loadLevel(*level) : board().reset();
    _notes->setText(level ? level->notes : "");
    _notes->setEnabled(level);
    _list->select(levelId);
    _brushPanel->followLevel();
}

void MapEditorScreen::setLevelInfo() {
    const LevelDef* level = board().level();
    std::string facts;
    facts.append("Width: ").append(level ? std::to_string(level->width) : "");
    facts.append("     Height: ").append(level ? std::to_string(level->height) : "");
    facts.append("\nTitle: ").append(level ? level->title : "");
    facts.append("\nLimit: ").append(level ? asWords(level->limit) : "");
    facts.append("\nGoals: ").append(level ? asWords(level->goals) : "");
    _facts->setText(facts);
    showDirtyMark();
}

void MapEditorScreen::showDirtyMark() {
    std::string text = "Current Level: ";
    if (board().level()) text += std::to_string(board().level()->numericId);
    _currentLevel->setText(isDirty() ? text + '*' : text);
}

bool MapEditorScreen::isDirty() const {
    const LevelDef* level = board().level();
    return level && (board().isDirty() || board().isGeneratorDirty() || _notes->text() != level->notes);
}

bool MapEditorScreen::askToSave() const {
    if (isDirty()) InfoPopup::show(PLEASE_SAVE);
    return isDirty();
}

bool MapEditorScreen::checkDirty() const {
    if (isDirty()) InfoPopup::show("Level Changed.\nSave or Discard First.");
    return !isDirty();
}

void MapEditorScreen::saveBoard() {
    if (!board().level()) return;
    BootstrapConfig::getLevelDictionary().markEdited();
    board().level()->notes = _notes->text();
    board().saveToLevel();
}

void MapEditorScreen::discard() {
    if (!board().level()) return;
    _notes->setText(board().level()->notes);
    board().restart();
}

// ---- its popups and tools ----

void MapEditorScreen::editData() {
    if (!board().level()) return;
    BootstrapConfig::getLevelDictionary().markEdited();
    const auto popup = rt::make<EditLevelPopup>(board());
    on(*popup, rt::COMPLETE, [this] {
        setLevelInfo();
        _list->refresh();
        _controller->view().redraw();
    });
    popup->addPopUp();
}

void MapEditorScreen::editSpawners() {
    if (!board().level()) return;
    BootstrapConfig::getLevelDictionary().markEdited();
    const auto popup = rt::make<EditSpawnerPopup>(board());
    on(*popup, rt::COMPLETE, [this] {
        if (!board().level()) return;
        board().updateSpawners();
        _brushPanel->chooseType("spawner");
        _brushPanel->followLevel();
    });
    popup->addPopUp();
}

void MapEditorScreen::editTransMachine() {
    const rt::Value& machine = board().getObjectByType(GameObjectType::TRANS_MACHINE);
    if (!machine.isAbsent()) rt::make<EditTransMachinePopup>(machine["data"])->addPopUp();
}

void MapEditorScreen::editGenerator() {
    rt::make<EditLevelGeneratorPopup>(_lgData)->addPopUp();
}

// Puts a generated layout on the board. The designer must first save what was painted by hand, but need not
// save an earlier generated layout.
void MapEditorScreen::performLevelGenerationMethod(GenerationMethod method) {
    if (board().level() && !board().isDirty())
        board().setObjects((EditorSession::get().generator.*method)(_lgData.get()));
    else
        InfoPopup::show(PLEASE_SAVE);
}

void MapEditorScreen::generateLevel() {
    performLevelGenerationMethod(&LevelGenerator::createNewLayout);
}

void MapEditorScreen::rerollObstacles() {
    performLevelGenerationMethod(&LevelGenerator::rerollObstacles);
}

void MapEditorScreen::openPIDEditor() {
    if (!board().level()) return;
    rt::make<PIDConfigDEVPopup>(*PIDConfigVO::get(), board().level()->numericId)->addPopUp();
}

}  // namespace game
