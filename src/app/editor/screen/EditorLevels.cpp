// The editor's list of levels, and their files.
#include "app/editor/files/LevelLoader.h"
#include "app/editor/forms/SmallPopups.h"
#include "app/editor/model/EditorSession.h"
#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelValidation.h"
#include "app/editor/model/LevelsTemplate.h"
#include "app/editor/screen/LevelList.h"
#include "app/editor/screen/MapEditorScreen.h"
#include "app/editor/screen/PromptPanel.h"
#include "data/StringUtil.h"
#include "runtime/files/UserFiles.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/developer/InfoPopup.h"

namespace game {
namespace {

using rt::Value;
using Levels = editor::LevelLoader::Levels;

LevelDictionary& dictionary() {
    return BootstrapConfig::getLevelDictionary();
}

void putNew(LevelDef level) {
    EditorSession::get().noteNewLevel(level.numericId);
    dictionary().put(std::move(level));
}

int nextNumber() {
    return std::min(dictionary().levels().rbegin()->first, INT32_MAX - 1) + 1;
}

// Shows a message if the number is not free.
bool isFreeNumber(int number) {
    if (number < 1)
        InfoPopup::show("A level's number\nis 1 or more.");
    else if (dictionary().find(number))
        InfoPopup::show(rt::StringUtil::replace("There is a level %v0\nalready.", number));
    return number >= 1 && !dictionary().find(number);
}

std::map<int, Levels> levelsByWorld() {
    std::map<int, Levels> worlds;
    const Config<EpisodesConfigVO> config = BootstrapConfig::getEpisodeConfig();
    for (const auto& [id, world] : config->episodes) {
        Levels& levels = worlds[id];
        for (const auto& [place, levelId] : world.levelMap)
            if (const LevelDef* level = dictionary().find(levelId)) levels.push_back(level->clone());
    }
    return worlds;
}

}  // namespace

void MapEditorScreen::listenToListAndFiles() {
    on(*_search, rt::CHANGE, [this] {
        onSearch();
        _list->scrollTo({});
    });
    on(*_list, EditorBoardEventType::REORDER, [this] { handleListReorder(); });
    on(*_list, LevelList::ROW_TAPPED, [this](int index) {
        const int id = _list->shown()[std::size_t(index)];
        if ((board().level() && board().level()->numericId == id) || !checkDirty()) return;
        _exportPanel->close();
        openLevel(id);
    });

    on(*_loader, editor::LevelLoader::REPLACING, [this] { openLevel({}); });
    on(*_loader, editor::LevelLoader::CHANGE,
       [this](const Value& file) { _fileName->setText(rt::fileNameOf(file["url"].text())); });
    on(*_loader, rt::COMPLETE, [this] {
        listLevel();
        openFirstLevel();
    });
}

// ---- the list ----

void MapEditorScreen::listLevel() {
    onSearch();
    openLevel({});
}

void MapEditorScreen::onSearch() {
    _list->showLevels(_search->text());
}

void MapEditorScreen::openFirstLevel() {
    if (!_list->shown().empty()) openLevel(_list->shown().front());
}

// The listed levels exchange their numbers; levels that a search hides keep theirs.
void MapEditorScreen::handleListReorder() {
    if (askToSave()) return onSearch();
    openLevel({});
    std::vector<int> numbers = _list->shown();
    Levels levels;
    for (const int id : numbers) levels.push_back(std::move(*dictionary().find(id)));
    std::ranges::sort(numbers);
    for (std::size_t place = 0; place < levels.size(); ++place) {
        levels[place].numericId = numbers[place];
        dictionary().put(std::move(levels[place]));
    }
    listLevel();
}

// ---- levels come and go ----

void MapEditorScreen::addLevel() {
    if (askToSave()) return;
    Value proposal = LevelsTemplate::get("default_level");
    if (!dictionary().levels().empty()) {
        const LevelDef& highest = dictionary().levels().rbegin()->second;
        proposal.set("numericId", nextNumber()).set("width", highest.width).set("height", highest.height);
    }
    const auto popup = rt::make<NewLevelPopup>();
    popup->initData(proposal);
    on(*popup, RECORD_EDITED, [this](const Value& numbers) { createLevel(numbers); });
    popup->addPopUp();
}

void MapEditorScreen::createLevel(const Value& numbers) {
    const int id = numbers["numericId"].toInt(), width = numbers["width"].toInt(),
              height = numbers["height"].toInt();
    if (!isFreeNumber(id)) return;
    if (width < 1 || width > MAX_COLUMNS || height < 1 || height > MAX_ROWS) {
        InfoPopup::show(
            rt::StringUtil::replace("A board is 1 to %v0 wide\nand 1 to %v1 high.", MAX_COLUMNS, MAX_ROWS));
        return;
    }
    putNew(LevelsTemplate::createLevel(id, width, height));
    listLevel();
    _list->scrollIntoView(int(std::ranges::lower_bound(_list->shown(), id) - _list->shown().begin()));
}

void MapEditorScreen::cloneLevel() {
    if (!checkDirty() || !board().level()) return;
    LevelDef copy = board().level()->clone();
    copy.numericId = nextNumber();
    putNew(std::move(copy));
    listLevel();
    if (!_list->shown().empty()) openLevel(_list->shown().back());
}

void MapEditorScreen::renameLevel() {
    if (!checkDirty() || !board().level()) return;
    const int oldId = board().level()->numericId;
    const auto popup = rt::make<RenameLevelPopup>();
    popup->initData(Value::object({{"numericId", oldId}}));
    on(*popup, RECORD_EDITED, [this, oldId](const Value& numbers) {
        LevelDef level = *board().level();
        level.numericId = numbers["numericId"].toInt();
        if (level.numericId == oldId || !isFreeNumber(level.numericId)) return;
        openLevel({});
        dictionary().erase(oldId);
        putNew(std::move(level));
        listLevel();
        openFirstLevel();
    });
    popup->addPopUp();
}

void MapEditorScreen::deleteLevel() {
    on(*InfoPopup::show("Delete current level?", {"OK", "Cancel"}), InfoPopup::COMPLETE, [this](int button) {
        if (button != 0 || !board().level()) return;
        const int id = board().level()->numericId;
        openLevel({});
        dictionary().erase(id);
        listLevel();
    });
}

// ---- files ----

void MapEditorScreen::importFile() {
    if (!askToSave()) EditorSession::get().beforeLevelsGo(guarded([this] { _loader->load(); }));
}

void MapEditorScreen::appendFile() {
    if (!askToSave()) _loader->loadAndAppend();
}

void MapEditorScreen::hooverFiles() {
    if (!askToSave()) EditorSession::get().beforeLevelsGo(guarded([this] { _loader->hoover(); }));
}

void MapEditorScreen::saveFile() {
    if (checkDirty()) _loader->save();
    _validationLabel->setVisible(checkValidation());
}

void MapEditorScreen::saveFileAs() {
    if (checkDirty()) _loader->saveAs();
    _validationLabel->setVisible(checkValidation());
}

void MapEditorScreen::exportLevel() {
    if (!checkDirty() || !board().level()) return;
    _loader->exportLevels({board().level()->clone()});
    _validationLabel->setVisible(checkValidation());
}

void MapEditorScreen::exportCSV() {
    if (checkDirty() && board().level()) _loader->saveCSV(*board().level());
}

void MapEditorScreen::exportRange() {
    if (askToSave()) return;
    openLevel({});
    _aiPanel->close();
    _exportPanel->open();
}

void MapEditorScreen::onExportRangeExport() {
    const std::string_view ranges = rt::StringUtil::trim(_exportRanges->text());
    _exportRanges->clearFocus();
    if (ranges == "*") return _loader->exportAuto(levelsByWorld());
    Levels levels;
    for (const int id : EditorText::levelsIn(ranges.empty() ? "0-2147483647" : ranges, dictionary().levels()))
        levels.push_back(dictionary().find(id)->clone());
    _loader->exportLevels(std::move(levels));
}

bool MapEditorScreen::checkValidation() {
    _validationErrors.clear();
    for (const auto& [id, level] : dictionary().levels())
        _validationErrors += validateLevel(&level == board().level() ? board().edited() : level);
    return !_validationErrors.empty();
}

void MapEditorScreen::onValidation() {
    _validationLabel->setVisible(checkValidation());
    rt::make<ValidationPopup>(_validationErrors)->addPopUp();
}

}  // namespace game
