#pragma once
#include "runtime/display/Container.h"
#include "ui/screens/Layout.h"

namespace game {

// The base of elements whose children are placed by a screen layout.
class BaseUiElement : public rt::Container {
public:
    const std::string& layoutName() const { return _layoutName; }

    void invalidate();  // removes its listeners and the children that the layout names, for a rebuild
    std::string toString() const;

protected:
    void useLayout(std::string_view layoutName);
    void sortDisplayListFromLayout();  // children that the layout does not name go to the back

    Layout _layout;
    rt::Scope _listeners{*this};

private:
    std::string _layoutName;
};

}  // namespace game
