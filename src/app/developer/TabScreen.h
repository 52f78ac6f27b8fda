#pragma once
#include "runtime/navigation/ScreenNavigator.h"
#include "runtime/navigation/TabBar.h"

namespace game {

// The developers' tools: one page at a time, above a bar of tabs.
class TabScreen : public rt::Screen {
public:
    static void forceToEditor();  // does nothing unless the tab screen is open
    void showPage(std::string_view screenID);

private:
    void initialize() override;
    void layout(rt::Size) override;
    void addPages();
    void onTabChange();
    int tabOfPage() const;

    rt::DisplayObject* _backdrop = nullptr;
    rt::ScreenNavigator* _navigator = nullptr;
    rt::TabBar* _tabBar = nullptr;
};

}  // namespace game
