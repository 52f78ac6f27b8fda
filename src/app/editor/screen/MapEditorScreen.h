// The level editor
//
// It edits the game's own level dictionary in place. "Save (s)", above the board, writes no file: it puts the
// board into the open level, and the game plays that version for the rest of the run. Files are written by
// "Save" and "Save As", beside the list of levels, and by the exports. The screen is built anew for every
// visit, also after each test play; what must last longer is in the dictionary, in the session flags and in
// EditorSession.
//
// Unsaved edits are never dropped silently: an action that would drop them is refused until they are saved or
// discarded. The only exceptions are deleting the level and closing the window, and both ask first.
//
// This class is spread over four files: MapEditorScreen.cpp (the frame and the open level),
// EditorControls.cpp (layout, menus and keys), EditorLevels.cpp (the list of levels and their files) and
// EditorTestRuns.cpp.
#pragma once

#include "app/editor/screen/MapEditorController.h"
#include "runtime/navigation/Screen.h"

namespace rt {
class Group;
class Label;
class ScrollContainer;
class TextInput;
}  // namespace rt

namespace game {

class BasePopupDev;
class BrushPanel;
class LevelGenerator;
class LevelList;
class MenuBar;
class PromptPanel;
struct LevelGeneratorDef;
namespace editor {
class LevelLoader;
}

class MapEditorScreen : public rt::Screen {
public:
    static MapEditorScreen* instance();  // null unless the editor is open and has loaded

    EditorBoard& board() const { return _controller->board(); }
    MapEditorController& controller() const { return *_controller; }
    void openLevel(std::optional<int> levelId);  // empty: only closes the open level

    bool isDirty() const;
    bool askToSave() const;  // true if there are unsaved edits; then it also tells the designer
    bool checkValidation();  // true if it found mistakes

    void StartFullTest();

protected:
    ~MapEditorScreen() override;

private:
    using Command = void (MapEditorScreen::*)();
    using GenerationMethod = const rt::Value& (LevelGenerator::*)(const LevelGeneratorDef*);
    enum class AIStyle { Smart, Random };
    enum class Player { Designer, AIOnce, AIMany };

    void initialize() override;
    void onAssetsLoaded();
    void onLeaving();
    void setLevelInfo();
    void showDirtyMark();
    bool checkDirty() const;  // true if there are no unsaved edits; else it tells the designer

    // ---- the open level ----
    void saveBoard();
    void discard();
    void editData();
    void editSpawners();
    void editTransMachine();
    void editGenerator();
    void generateLevel();
    void rerollObstacles();
    void performLevelGenerationMethod(GenerationMethod);
    void openPIDEditor();
    void undo() { board().undo(); }
    void redo() { board().redo(); }
    void clearBoard() { board().clearLayers(); }
    void fill() { _controller->fillBoard(EditorBoard::Pattern::EveryCell); }
    void checkerboard() { _controller->fillBoard(EditorBoard::Pattern::Checkerboard); }

    // ---- EditorControls.cpp ----
    void addControls();
    void addFileColumn();
    void addToolColumn();
    void addBoardArea();
    void addLayerBoxes();
    void addMenus();
    void addKeys();
    void addButtons(rt::Container&, std::initializer_list<std::pair<std::string_view, Command>>);
    std::function<void()> unlessCovered(std::function<void()>);
    std::function<void()> unlessCovered(Command);
    void layout(rt::Size) override;
    void layOutFileColumn(const rt::Rect&);
    void layOutToolColumn(const rt::Rect&);
    void layOutBoardArea(const rt::Rect&);

    // ---- EditorLevels.cpp ----
    void listenToListAndFiles();
    void listLevel();
    void onSearch();
    void openFirstLevel();
    void handleListReorder();
    void addLevel();
    void createLevel(const rt::Value& numbers);
    void cloneLevel();
    void renameLevel();
    void deleteLevel();
    void importFile();
    void appendFile();
    void hooverFiles();
    void saveFile();
    void saveFileAs();
    void exportLevel();
    void exportCSV();
    void exportRange();
    void onExportRangeExport();
    void onValidation();

    // ---- EditorTestRuns.cpp ----
    void onTest();
    void onAITest();
    void onAISmart() { openAIPanel(AIStyle::Smart); }
    void onAIRandom() { openAIPanel(AIStyle::Random); }
    void openAIPanel(AIStyle);
    void onAIManyPlay();
    void ExecuteFullTest();
    void startRun(int levelId, Player);

    rt::Ref<MapEditorController> _controller;
    rt::Ref<editor::LevelLoader> _loader;
    std::shared_ptr<LevelGeneratorDef> _lgData;
    std::string _validationErrors;

    rt::DisplayObject *_fileGround = nullptr, *_toolGround = nullptr;
    rt::Label* _fileLabel = nullptr;
    rt::TextInput *_fileName = nullptr, *_search = nullptr, *_notes = nullptr;
    std::vector<rt::Group*> _fileButtonRows;
    LevelList* _list = nullptr;
    rt::ScrollContainer* _tools = nullptr;
    BrushPanel* _brushPanel = nullptr;
    rt::Label *_currentLevel = nullptr, *_validationLabel = nullptr, *_facts = nullptr;
    MenuBar* _menuBar = nullptr;
    rt::Group *_boardButtons = nullptr, *_layerBoxes = nullptr;
    rt::Container* _boardContainer = nullptr;
    PromptPanel *_exportPanel = nullptr, *_aiPanel = nullptr;
    rt::TextInput *_exportRanges = nullptr, *_aiCount = nullptr, *_aiRanges = nullptr;
};

}  // namespace game
