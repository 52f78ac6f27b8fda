// STAND-IN
#pragma once
#include "board/definitions/LevelDef.h"
#include "runtime/display/Container.h"

namespace game {

// A level as its file describes it: tiles, and every layer's pieces. Those that get their colour at the start
// are drawn pale, in one of the level's colours.
class LevelPicture : public rt::Container {
public:
    explicit LevelPicture(const LevelDef&);

    void fitInto(const rt::Rect&);

private:
    void addObject(const LevelDef&, const LevelCell&);
    rt::DisplayObject& addPicture(std::string_view texture, const LevelCell&);

    int _rows;
};

}  // namespace game
