#pragma once

#include "board/definitions/LevelDef.h"
#include "ui/developer/BaseLoader.h"

namespace game::editor {

// Moves levels between files and the game's level dictionary. It sends COMPLETE after it has read files; a
// file that holds no levels changes nothing.
class LevelLoader : public FileLoader {
public:
    static constexpr rt::Message<> REPLACING{"replacing"};  // drop all references to the old levels
    using Levels = std::vector<LevelDef>;

    void load();           // replaces all levels; the file becomes the current one
    void loadAndAppend();  // adds them to the other levels
    void hoover();         // replaces all levels with those of several files

    void save();  // all levels; it asks for a file unless one has been chosen
    void saveAs();
    void exportLevels(Levels);
    void exportAuto(std::map<int, Levels> groups);  // a file for each group: name_1.json, name_2.json
    void saveCSV(const LevelDef&);

private:
    enum class Keep { Nothing, OtherLevels };

    bool takeIn(const rt::Function<rt::Value()>& read, Keep);
};

}  // namespace game::editor
