#pragma once
#include "runtime/controls/Button.h"
#include "runtime/controls/Group.h"

#include <map>

namespace rt {
struct Touch;
}

namespace game {

// A row of menus for the developers' screens. An entry is named after its text. An open menu is a child of
// the bar's parent, on top of everything else there, and closes at any touch.
class MenuBar : public rt::Group {
public:
    struct Entry {
        std::string text;
        std::function<void()> action;  // without one, a top-level entry opens and closes its menu
        std::string shortcuts;         // such as "^f,^F"
        bool visible = true;           // false: invisible, but still takes space
        float height = 0;
    };

    MenuBar() : Group({rt::Arrangement::Horizontal}) {}

    rt::Button& addTopLevelChild(Entry);
    rt::Button& addChildTo(int topLevelIndex, Entry);

private:
    class Submenu;

    void build() override;
    void ending() override;
    rt::Ref<rt::Button> makeEntry(const Entry&);
    void addShortcuts(std::string_view keys, rt::Button&);
    void toggle(const rt::DisplayObject& topLevelEntry);
    void closeMenus();
    void onStageTouch(const rt::Touch&);

    std::map<const rt::DisplayObject*, rt::Ref<Submenu>> _submenus;  // by their top-level entry
    rt::Scope _whileOnStage{*this};
};

}  // namespace game
