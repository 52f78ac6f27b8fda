#pragma once

#include "board/definitions/LevelDef.h"
#include "ui/developer/BaseLoader.h"

namespace game::editor {

// Between level files and the game's level dictionary. It sends COMPLETE when files have been taken in; one
// that is not a level file changes nothing.
class LevelLoader : public FileLoader {
public:
    static constexpr rt::Message<> REPLACING{"replacing"};  // drop all references to levels now
    using Levels = std::vector<LevelDef>;

    void load();           // replaces all levels; the file becomes the current one
    void loadAndAppend();  // adds them to the other levels
    void hoover();         // several files, in place of all levels

    void save();  // all levels; it asks for a file unless there is a current one
    void saveAs();
    void exportLevels(Levels);
    void exportAuto(std::map<int, Levels> groups);  // a file for each: name_1.json, name_2.json
    void saveCSV(const LevelDef&);

private:
    enum class Keep { Nothing, OtherLevels };

    bool takeIn(const rt::Function<rt::Value()>& read, Keep);
};

}  // namespace game::editor
