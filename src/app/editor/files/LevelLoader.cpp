#include "app/editor/files/LevelLoader.h"

#include "app/editor/files/LevelFile.h"
#include "app/editor/model/EditorSession.h"
#include "board/definitions/LevelConverter.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "runtime/files/UserFiles.h"
#include "services/GameConfig.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/developer/InfoPopup.h"

namespace game::editor {
namespace {

using rt::Value;
using Paths = FileDialog::Paths;

// Reads a level file, or an export of our other game. The level dictionary later converts such an export.
Value readLevels(const std::string& path) {
    const Value document = FileLoader::readJson(path);
    const Value& foreign = document["data"]["level"];
    const auto converts = [](const Value& level) { return LevelConverter::QZConvert(level, 1).has_value(); };
    return std::ranges::any_of(foreign.elements(), converts) ? document : LevelFile::checked(document, path);
}

Value hooverFromList(const Paths& paths) {
    Value levels = Value::object();
    int id = 1;
    for (const std::string& path : paths) {
        const Value document = FileLoader::readJson(path);
        Value ofFile = Value::object();
        for (const auto& [key, record] : document.members()) {
            id = record["numericId"].toInt(id);
            ofFile.set(std::to_string(id), record);
            id += id < INT32_MAX;
        }
        const Value checked = LevelFile::checked(ofFile, path);
        for (const auto& [key, record] : checked.members()) levels.set(key, record);
    }
    return levels;
}

Value buildDataForSave(const LevelLoader::Levels& levels) {
    Value records = Value::object();
    for (const LevelDef& level : levels) records.set(std::to_string(level.numericId), level.toJSONObject());
    return records;
}

Value buildDataForSave() {
    Value records = Value::object();
    for (const auto& [id, level] : BootstrapConfig::getLevelDictionary().levels()) {
        Value record = level.toJSONObject();
        record.set("name", level.name()).set("topColors", rt::writeRecord(level.topColors()));
        records.set(std::to_string(id), record.set("bottomColors", rt::writeRecord(level.bottomColors())));
    }
    return records;
}

bool writeLevels(const std::string& path, const Value& levels) {
    if (!FileLoader::write(path, LevelFile::textOf(levels, rt::readTextFile(path)))) return false;
    EditorSession::get().noteInAFile(levels);
    return true;
}

// The name that the level's file has in content/levels.
std::string fileNameOf(const LevelDef& level) {
    const std::string number = std::to_string(level.numericId);
    return std::string(3 - std::min<std::size_t>(3, number.size()), '0').append(number).append(".json");
}

// The game offers a world only when all its levels exist.
void tellWhenItWillBePlayed(const LevelDef& level) {
    const int last = Singleton::gameConfig().maxEpisodes() * LEVELS_PER_EPISODE;
    if (level.numericId <= last) return;
    InfoPopup::show(rt::StringUtil::replace(
        "The map ends at level %v0.\nUntil its world is full,\nlevel %v1 is only here.", last,
        level.numericId));
}

}  // namespace

bool LevelLoader::takeIn(const rt::Function<Value()>& read, Keep keep) {
    Value levels;
    try {
        levels = read();
    } catch (const rt::LoadError& error) {
        refuse(error);
        return false;
    }
    send(REPLACING);
    using enum LevelDictionary::Import;
    LevelDictionary& dictionary = BootstrapConfig::getLevelDictionary();
    dictionary.markEdited();
    if (const auto message =
            dictionary.setLevelDictionary(rt::toJson(levels), keep == Keep::Nothing ? Replace : Add))
        InfoPopup::show(*message);
    EditorSession::get().noteInAFile(levels);
    return true;
}

void LevelLoader::load() {
    ask({}, [this](const Paths& paths) {
        if (!takeIn([&] { return readLevels(paths.front()); }, Keep::Nothing)) return;
        announce(EditorSession::get().FILE = paths.front());
        send(rt::COMPLETE);
    });
}

void LevelLoader::loadAndAppend() {
    ask({}, [this](const Paths& paths) {
        if (takeIn([&] { return readLevels(paths.front()); }, Keep::OtherLevels)) send(rt::COMPLETE);
    });
}

void LevelLoader::hoover() {
    ask({FileDialog::Kind::OpenSeveral, "Select JSON", rt::documentsFolder()}, [this](const Paths& paths) {
        if (takeIn([&] { return hooverFromList(paths); }, Keep::Nothing)) send(rt::COMPLETE);
    });
}

void LevelLoader::save() {
    const std::string& file = EditorSession::get().FILE;
    if (file.empty()) return saveAs();
    writeLevels(file, buildDataForSave());
}

void LevelLoader::saveAs() {
    ask(toSaveJson("Save As"), [this](const Paths& paths) {
        if (writeLevels(paths.front(), buildDataForSave()))
            announce(EditorSession::get().FILE = paths.front());
    });
}

void LevelLoader::exportLevels(Levels levels) {
    FileDialog::Request request = toSaveJson("Export");
    if (levels.size() == 1) request.suggestedName = fileNameOf(levels.front());
    FileDialog::show(std::move(request), [levels = std::move(levels)](const Paths& paths) {
        if (paths.empty() || !writeLevels(paths.front(), buildDataForSave(levels))) return;
        if (levels.size() == 1 && rt::fileNameOf(paths.front()) == fileNameOf(levels.front()))
            tellWhenItWillBePlayed(levels.front());
    });
}

void LevelLoader::exportAuto(std::map<int, Levels> groups) {
    FileDialog::show(toSaveJson("ExportAuto"), [groups = std::move(groups)](const Paths& paths) {
        if (paths.empty()) return;
        const std::string base = paths.front().substr(0, paths.front().rfind(".json"));
        for (const auto& [position, levels] : groups)
            if (!writeLevels(base + "_" + std::to_string(position) + ".json", buildDataForSave(levels)))
                return;
    });
}

void LevelLoader::saveCSV(const LevelDef& level) {
    const std::string name = std::string("Level_").append(std::to_string(level.numericId)).append(".csv");
    FileDialog::show({.kind = FileDialog::Kind::Save, .suggestedName = name},
                     [csv = level.toCSV()](const Paths& paths) {
                         if (!paths.empty()) write(paths.front(), csv);
                     });
}

}  // namespace game::editor
