#include "app/editor/model/EditorSession.h"

#include "app/editor/screen/MapEditorScreen.h"
#include "data/StringUtil.h"
#include "runtime/display/Stage.h"
#include "runtime/gl/CloseRequest.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/developer/InfoPopup.h"

namespace game {

void EditorSession::build() {
    Object::build();
    on(rt::runtime().stage(), rt::CLOSING, [this](rt::Event& event) { onClosing(event); });
}

void EditorSession::meetLevels() {
    for (const auto& [id, level] : BootstrapConfig::getLevelDictionary().levels())
        _inFiles.try_emplace(id, level);
}

void EditorSession::noteNewLevel(int levelId) {
    _inFiles.try_emplace(levelId);
}

void EditorSession::noteInAFile(const rt::Value& records) {
    for (const auto& [id, record] : records.members())
        if (const LevelDef* level = BootstrapConfig::getLevelDictionary().find(rt::Value(id).toInt()))
            _inFiles[level->numericId] = *level;
}

std::vector<int> EditorSession::unsavedLevels() const {
    const MapEditorScreen* editor = screen.get();
    const LevelDef* edited = editor && editor->isDirty() ? editor->board().level() : nullptr;
    std::vector<int> ids;
    for (const auto& [id, level] : BootstrapConfig::getLevelDictionary().levels()) {
        const auto filed = _inFiles.find(id);
        const bool differs = filed != _inFiles.end() &&
                             (!filed->second || filed->second->toJSONObject() != level.toJSONObject());
        if (differs || &level == edited) ids.push_back(id);
    }
    return ids;
}

// If the designer closes the window again while the question is open, that counts as a yes.
void EditorSession::onClosing(rt::Event& event) {
    if (_question && _question.get()->stage()) return;
    const std::vector<int> ids = unsavedLevels();
    if (ids.empty()) return;
    event.stop();
    ask(ids, "Quit", [] { rt::runtime().quit(); });
}

void EditorSession::beforeLevelsGo(rt::Action go) {
    const std::vector<int> ids = unsavedLevels();
    ids.empty() ? go() : ask(ids, "Drop them", std::move(go));
}

void EditorSession::ask(const std::vector<int>& unsaved, const char* leaving, rt::Action leave) {
    const auto question =
        InfoPopup::show(rt::StringUtil::replace(
                            unsaved.size() == 1 ? "Level %v0 has changes\nthat no file holds."
                                                : "Level %v0 and %v1 more\nhave changes that\nno file holds.",
                            unsaved.front(), unsaved.size() - 1),
                        {"Stay", leaving});
    _question = question;
    on(*question, InfoPopup::COMPLETE, [leave = std::move(leave)](int button) {
        if (button == 1) leave();
    });
}

}  // namespace game
