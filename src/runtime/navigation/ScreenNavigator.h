#pragma once
#include "runtime/navigation/Screen.h"

#include <map>

namespace rt {

inline constexpr Message<> TRANSITION_COMPLETE{"transitionComplete"};  // the new screen is shown

// Shows one of its screens at a time, as its first child. A screen is built when it is shown and disposed of
// when it is left. The navigator is as large as the stage unless it is given a size.
class ScreenNavigator : public Control {
public:
    using Factory = Function<Ref<DisplayObject>()>;
    using EventMap = std::vector<std::pair<Name, std::string>>;  // an event of the screen -> the id to show

    void addScreen(std::string_view id, Factory, EventMap = {});

    void showScreen(std::string_view id);  // does nothing if that screen is showing
    void clearScreen();

    const std::string& activeScreenID() const { return _activeID; }  // empty: none
    DisplayObject* activeScreen() const { return _active.get(); }

protected:
    void build() override;
    Size measure() override;
    void arrange(Size) override;

private:
    struct Item {
        Factory create;
        EventMap events;
    };

    std::map<std::string, Item, std::less<>> _screens;
    std::string _activeID;
    Weak<DisplayObject> _active;
    Scope _showing{*this};
};

}  // namespace rt
