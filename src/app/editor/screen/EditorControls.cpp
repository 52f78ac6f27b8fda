// The layout of the editor's screen. In a wide window the levels and files are to the left of the board and
// the brush is to its right; in an upright window both are below it.
#include "app/editor/fulltest/LevelTest.h"
#include "app/editor/model/EditorSession.h"
#include "app/editor/screen/BrushPanel.h"
#include "app/editor/screen/LevelList.h"
#include "app/editor/screen/MapEditorScreen.h"
#include "app/editor/screen/PromptPanel.h"
#include "runtime/controls/Theme.h"
#include "runtime/display/Stage.h"
#include "runtime/files/UserFiles.h"
#include "runtime/navigation/PopupLayer.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/developer/FormPopup.h"
#include "ui/developer/MenuBar.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/developer/Shortcuts.h"

namespace game {
namespace {

constexpr float SPACE = 10, LINE = 72, STEP = LINE + SPACE, PANEL_BORDER = 38;
constexpr float BOARD_SCALE = 1.3f;
constexpr rt::Size BOARD_AREA{940, 1200};
constexpr float WIDEST_COLUMN = 680, FILE_LABEL_WIDTH = 64, NOTES_HEIGHT = 220, FACTS_FONT_SIZE = 22;
constexpr float LAYER_BOX_SCALE = 0.62f, LAYER_BOX_WIDTH = 132, LAYER_BOXES_HEIGHT = 100;
constexpr rt::Color WARNING_COLOR = 0xff625a;

// "Clone (c)" means Ctrl+C, with Shift or without. Only for Z does Shift matter: "Undo (z)" means Ctrl+Z, and
// "Redo (Z)" means Ctrl+Shift+Z.
std::string keysOf(std::string_view label) {
    if (!label.ends_with(')')) return "";
    const char key = label[label.size() - 2];
    if (key == 'z' || key == 'Z' || std::isdigit(key)) return {'^', key};
    return {'^', key, ',', '^', char(std::toupper(key))};
}

void shareWidth(rt::Group& row, float width) {
    const float count = float(row.numChildren());
    for (const auto& button : row.children())
        button->setWidth((width - row.arrangement().gap * (count - 1)) / count);
}

}  // namespace

void MapEditorScreen::addControls() {
    _boardContainer = &add<rt::Container>();
    _controller = rt::make<MapEditorController>(*_boardContainer);
    addFileColumn();
    addToolColumn();
    addBoardArea();
    addMenus();
    addKeys();
}

// A popup keeps clicks from the screen below it, but not keys. So the returned function runs the action only
// while no popup is open.
std::function<void()> MapEditorScreen::unlessCovered(std::function<void()> action) {
    return [action = std::move(action)] {
        if (rt::PopupLayer::current().popups().empty()) action();
    };
}

std::function<void()> MapEditorScreen::unlessCovered(Command command) {
    return unlessCovered([this, command] { (this->*command)(); });
}

void MapEditorScreen::addButtons(rt::Container& row,
                                 std::initializer_list<std::pair<std::string_view, Command>> buttons) {
    for (const auto& [label, command] : buttons)
        row.addChild(PlumageUIUtil::buttonWithLabelAndCallback(scope(), label, unlessCovered(command)));
}

void MapEditorScreen::addFileColumn() {
    _fileGround = &addChild(rt::Theme::current().makeSkin(rt::Skin::Header));
    _fileLabel = &addChild(makeCaption("File:"));
    _fileName = &add<rt::TextInput>();
    _fileName->setName("fileName");
    _fileName->setEditable(false);
    const std::string& file = EditorSession::get().FILE;
    _fileName->setText(file.empty() ? "No File Selected" : rt::fileNameOf(file));

    const auto newRow = [this]() -> rt::Group& {
        return *_fileButtonRows.emplace_back(
            &add<rt::Group>(rt::Arrangement{rt::Arrangement::Horizontal, SPACE / 2}));
    };
    addButtons(newRow(), {{"Import", &MapEditorScreen::importFile},
                          {"Save", &MapEditorScreen::saveFile},
                          {"Save As", &MapEditorScreen::saveFileAs}});
    addButtons(newRow(), {{"Hoover", &MapEditorScreen::hooverFiles},
                          {"Append", &MapEditorScreen::appendFile},
                          {"Add", &MapEditorScreen::addLevel}});
    addButtons(newRow(), {{"Export Range", &MapEditorScreen::exportRange},
                          {"Validation", &MapEditorScreen::onValidation}});

    _search = &add<rt::TextInput>();
    _search->setName("search");
    _search->setPrompt("Search...");
    _list = &add<LevelList>();
    _list->setName("levelList");
}

void MapEditorScreen::addToolColumn() {
    _toolGround = &addChild(rt::Theme::current().makeSkin(rt::Skin::Header));
    _tools = &add<rt::ScrollContainer>(rt::Arrangement{rt::Arrangement::Vertical, SPACE});
    _tools->setOptions({.horizontal = false});
    rt::Group& column = _tools->content();
    _brushPanel = &column.add<BrushPanel>(*_controller);
    column.addChild(makeCaption("Notes:"));
    _notes = &column.add<rt::TextArea>();
    _notes->setName("notes");
    _notes->setHeight(NOTES_HEIGHT);

    _facts = &column.add<rt::Label>();
    _facts->setName("levelFacts");
    rt::TextFormat format = rt::Theme::current().label;
    format.size = FACTS_FONT_SIZE;
    format.hAlign = rt::HAlign::Left;
    format.lineHeight = 1.35f;
    _facts->setFormat(format);
}

void MapEditorScreen::addBoardArea() {
    _currentLevel = &add<rt::Label>();
    _currentLevel->setName("currentLevel");
    _currentLevel->setFormat(rt::Theme::current().title);
    _validationLabel = &add<rt::Label>("Validation Issues Found");
    _validationLabel->setName("validationLabel");
    _validationLabel->setTint(WARNING_COLOR);
    _validationLabel->setVisible(false);

    _boardButtons = &add<rt::Group>(
        rt::Arrangement{.kind = rt::Arrangement::Horizontal, .gap = SPACE, .hAlign = rt::HAlign::Center});
    addButtons(*_boardButtons, {{"Save (s)", &MapEditorScreen::saveBoard},
                                {"Edit Data (g)", &MapEditorScreen::editData},
                                {"Play (p)", &MapEditorScreen::onTest},
                                {"Edit Trans Machine (t)", &MapEditorScreen::editTransMachine}});
    _boardButtons->childByName<rt::Button>("Play (p)")->setSelected(true);
    addLayerBoxes();

    _exportPanel = &add<PromptPanel>("Export");
    _exportPanel->setName("exportPanel");
    _exportRanges = &_exportPanel->addInput(
        "exportRanges", "Enter levels and ranges like\n1, 4-6, 12, 16-21\nor leave blank to play all");
    on(*_exportPanel, rt::COMPLETE, [this] { onExportRangeExport(); });
    _aiPanel = &add<PromptPanel>("Play");
    _aiPanel->setName("aiPanel");
    _aiCount = &_aiPanel->addInput("aiCount", "Enter number of plays for the AI");
    _aiRanges = &_aiPanel->addInput("aiRanges", "Enter levels and ranges like: 1, 4-6, 12, 16-21");
    on(*_aiPanel, rt::COMPLETE, [this] { onAIManyPlay(); });
}

void MapEditorScreen::addLayerBoxes() {
    _layerBoxes = &add<rt::Group>(rt::Arrangement{
        .kind = rt::Arrangement::Grid, .gap = SPACE / 2, .hAlign = rt::HAlign::Center, .columns = 10});
    for (int layer = 1; layer <= GameObjectType::NUM_OF_LAYER; ++layer) {
        rt::Check& box = _layerBoxes->addChild(PlumageUIUtil::checkWithLabelAndCallback(
            scope(), std::to_string(layer),
            [this, layer](bool shown) { _controller->view().onLayerVisibleChange(layer, shown); }));
        box.setWidth(LAYER_BOX_WIDTH);
        box.setScale(LAYER_BOX_SCALE);
    }
}

void MapEditorScreen::addMenus() {
    struct Menu {
        const char* title;
        std::vector<std::pair<const char*, Command>> entries;
    };
    const Menu menus[]{
        {"File (f)",
         {{"Discard (i)", &MapEditorScreen::discard},
          {"Delete (d)", &MapEditorScreen::deleteLevel},
          {"Clone (c)", &MapEditorScreen::cloneLevel},
          {"Export Level", &MapEditorScreen::exportLevel},
          {"Export CSV", &MapEditorScreen::exportCSV}}},
        {"Edit (e)",
         {{"Rename", &MapEditorScreen::renameLevel},
          {"Undo (z)", &MapEditorScreen::undo},
          {"Redo (Z)", &MapEditorScreen::redo}}},
        {"Test (t)",
         {{"AI One (1)", &MapEditorScreen::onAITest},
          {"AI Smart (2)", &MapEditorScreen::onAISmart},
          {"AI Random (3)", &MapEditorScreen::onAIRandom}}},
        {"Tools (o)",
         {{"Fill", &MapEditorScreen::fill},
          {"Checkerboard", &MapEditorScreen::checkerboard},
          {"Clear", &MapEditorScreen::clearBoard},
          {"Edit Generator", &MapEditorScreen::editGenerator},
          {"Generate Level", &MapEditorScreen::generateLevel},
          {"Reroll Obstacles", &MapEditorScreen::rerollObstacles},
          {"PID Editor", &MapEditorScreen::openPIDEditor}}},
    };
    _menuBar = &add<MenuBar>();
    for (const Menu& menu : menus) {
        _menuBar->addTopLevelChild({menu.title, nullptr, keysOf(menu.title)});
        for (const auto& [label, command] : menu.entries)
            _menuBar->addChildTo(_menuBar->numChildren() - 1, {label, unlessCovered(command), keysOf(label)});
    }
}

// Both the menu "Test (t)" and the button "Edit Trans Machine (t)" ask for Ctrl+T. The button gets the key:
// addKeys runs after addMenus, and Shortcuts::add replaces what the key did before.
void MapEditorScreen::addKeys() {
    constexpr std::pair<char, Command> BUTTON_KEYS[]{{'s', &MapEditorScreen::saveBoard},
                                                     {'g', &MapEditorScreen::editData},
                                                     {'p', &MapEditorScreen::onTest},
                                                     {'t', &MapEditorScreen::editTransMachine}};
    constexpr std::pair<const char*, const char*> TYPE_KEYS[]{
        {"^y", "empty"}, {"^r", "match_object"}, {"^l", "popsicle"}, {"^k", "cracker"}};
    for (const auto& [key, command] : BUTTON_KEYS)
        for (const char letter : {key, char(std::toupper(key))})
            Shortcuts::add(scope(), std::string{'^', letter}, unlessCovered(command));
    for (const auto& [key, type] : TYPE_KEYS)
        Shortcuts::add(scope(), key, unlessCovered([this, type = type] { _brushPanel->chooseType(type); }));
    LevelTest::get().addKeys();
    on(rt::runtime().stage(), rt::KEY_DOWN,
       [this](const rt::KeyPress& press) { unlessCovered([&] { _brushPanel->onKeyDown(press); })(); });
}

// ---- layout ----

void MapEditorScreen::layout(rt::Size box) {
    if (!_controller) return;
    const rt::Rect all = rt::Rect::of(box).inflated(-SPACE);
    if (box.width > box.height) {
        const float column = std::min((all.width - BOARD_AREA.width) / 2, WIDEST_COLUMN);
        layOutFileColumn({all.x, all.y, column, all.height});
        layOutToolColumn({all.right() - column, all.y, column, all.height});
        layOutBoardArea(rt::Rect::between(all.x + column, all.y, all.right() - column, all.bottom()));
    } else {
        const float middle = all.y + std::min(BOARD_AREA.height, all.height * 0.56f);
        layOutBoardArea(rt::Rect::between(all.x, all.y, all.right(), middle));
        layOutFileColumn(rt::Rect::between(all.x, middle, all.center().x, all.bottom()));
        layOutToolColumn(rt::Rect::between(all.center().x, middle, all.right(), all.bottom()));
    }
}

void MapEditorScreen::layOutFileColumn(const rt::Rect& area) {
    stretch(*_fileGround, area);
    const rt::Rect inside = area.inflated(-PANEL_BORDER);
    float y = inside.y;
    stretch(*_fileLabel, {inside.x, y, FILE_LABEL_WIDTH, LINE});
    stretch(*_fileName, {inside.x + FILE_LABEL_WIDTH, y, inside.width - FILE_LABEL_WIDTH, LINE});
    for (rt::Group* row : _fileButtonRows) {
        shareWidth(*row, inside.width);
        row->setPosition(inside.x, y += STEP - SPACE / 2);
    }
    stretch(*_search, {inside.x, y += STEP, inside.width, LINE});
    stretch(*_list, rt::Rect::between(inside.x, y + STEP, inside.right(), inside.bottom()));
}

void MapEditorScreen::layOutToolColumn(const rt::Rect& area) {
    stretch(*_toolGround, area);
    const rt::Rect inside = area.inflated(-PANEL_BORDER);
    stretch(*_tools, inside);
    for (const auto& part : _tools->content().children()) part->setWidth(inside.width);
}

void MapEditorScreen::layOutBoardArea(const rt::Rect& area) {
    const rt::Rect inside = rt::Rect::between(area.x + SPACE, area.y, area.right() - SPACE, area.bottom());
    _menuBar->setPosition(inside.origin());
    stretch(*_currentLevel,
            rt::Rect::between(_menuBar->bounds().right() + SPACE, inside.y, inside.right(), inside.y + LINE));
    stretch(*_boardButtons, {inside.x, inside.y + STEP, inside.width, LINE});
    stretch(*_layerBoxes, {inside.x, inside.bottom() - LAYER_BOXES_HEIGHT, inside.width, LAYER_BOXES_HEIGHT});
    stretch(*_validationLabel, {inside.x, inside.y + 2 * STEP - SPACE / 2, inside.width, LINE / 2});

    // The numbers beside the board need the room of one more column and one more row.
    const rt::Rect table =
        rt::Rect::between(inside.x, inside.y + 2 * STEP + LINE / 2 + SPACE, inside.right(), _layerBoxes->y());
    const float scale = std::min(
        {BOARD_SCALE, table.width / (CELL * (MAX_COLUMNS + 1)), table.height / (CELL * (MAX_ROWS + 1))});
    _boardContainer->setScale(scale);
    _boardContainer->setPosition(table.center() + rt::Point{HALF_CELL * 0.7f, -HALF_CELL * 0.7f} * scale);
    stretch(*_exportPanel, table);
    stretch(*_aiPanel, table);
}

}  // namespace game
