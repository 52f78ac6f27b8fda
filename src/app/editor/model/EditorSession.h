#pragma once

#include "app/editor/model/LevelGenerator.h"
#include "board/definitions/LevelDef.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"

namespace game {

class InfoPopup;
class MapEditorScreen;

// Keeps what must outlast a visit to the editor, except the levels themselves. As long as there is unsaved
// work, it asks before the window closes, even after the designer has left the editor.
class EditorSession : public rt::Object {
public:
    static constexpr rt::Name NAME = "EditorSession";
    static EditorSession& get() { return Singleton::service<EditorSession>(); }

    void meetLevels();                           // marks newly loaded levels as saved
    void noteNewLevel(int levelId);              // marks it as unsaved
    void noteInAFile(const rt::Value& records);  // level id -> record; marks these levels as saved
    std::vector<int> unsavedLevels() const;
    void beforeLevelsGo(rt::Action);  // runs at once if all is saved, else after the designer agrees

    std::string FILE;  // the level file that "Save" writes; empty until one is chosen
    LevelGenerator generator{rt::runtime().random()};
    rt::Weak<MapEditorScreen> screen;

private:
    void build() override;
    void onClosing(rt::Event&);
    void ask(const std::vector<int>& unsaved, const char* leaving, rt::Action);

    std::map<int, std::optional<LevelDef>> _inFiles;
    rt::Weak<InfoPopup> _question;
};

}  // namespace game
