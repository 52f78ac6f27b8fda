#include "app/developer/TabScreen.h"

#include "app/developer/DevMapScreen.h"
#include "app/developer/ExploreScreens.h"
#include "app/developer/settings/SettingScreen.h"
#include "app/editor/objects/ConfigsScreen.h"
#include "app/editor/screen/MapEditorScreen.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "runtime/display/Quad.h"
#include "runtime/gl/WideWindow.h"
#include "services/BuildConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"

namespace game {
namespace {

constexpr rt::Color BACKDROP_COLOR = 0x2a1a78;
const std::vector<std::string> TABS{"Settings", "Editor", "Levels", "Objects", "Exit"};
constexpr std::string_view PAGES_OF_TABS[]{ScreenID::SETTING_SCREEN, ScreenID::MAP_EDITOR_SCREEN,
                                           ScreenID::MAP_MAIN_SCREEN, ScreenID::CONFIGS_SCREEN};
constexpr int NO_TAB = -1, EXIT_TAB = std::size(PAGES_OF_TABS);

// Returns whether a level was being tried out from the tools, and ends that test.
bool endTestRun() {
    SessionFlagsVO& flags = Singleton::sessionFlags();
    if (!flags.levelFastTest && !flags.aiMode) return false;
    flags.levelFastTest = flags.aiManyMode = flags.aiMode = false;
    Singleton::buildConfig().TUTORIAL_ENABLED = true;
    return true;
}

void leaveTools() {
    rt::WideWindow::current().restore();
    bus().send(NotificationType::EXIT_GAME);
    bus().send(NotificationType::MAP_ACTIVATED);
}

}  // namespace

void TabScreen::forceToEditor() {
    RootScreen* root = Singleton::uiManager().rootScreen();
    if (auto* tabs = root ? dynamic_cast<TabScreen*>(root->navigator().activeScreen()) : nullptr)
        tabs->showPage(ScreenID::MAP_EDITOR_SCREEN);
}

void TabScreen::initialize() {
    _backdrop = &add<rt::Quad>(1, 1, BACKDROP_COLOR);
    _navigator = &add<rt::ScreenNavigator>();
    _tabBar = &add<rt::TabBar>(TABS);
    _tabBar->setName("tabBar");
    addPages();
    showPage(endTestRun() ? ScreenID::MAP_EDITOR_SCREEN : ScreenID::SETTING_SCREEN);
    on(*_tabBar, rt::CHANGE, [this] { onTabChange(); });
}

void TabScreen::addPages() {
    _navigator->addScreen(ScreenID::SETTING_SCREEN, [] { return rt::make<SettingScreen>(); });
    _navigator->addScreen(ScreenID::MAP_MAIN_SCREEN, [] { return rt::make<DevMapScreen>(); });
    _navigator->addScreen(ScreenID::MAP_EDITOR_SCREEN, [] { return rt::make<MapEditorScreen>(); });
    _navigator->addScreen(ScreenID::CONFIGS_SCREEN, [] { return rt::make<ConfigsScreen>(); });
    _navigator->addScreen(ScreenID::EXPLORE_MAIN_SCREEN, [] { return rt::make<ExploreMainScreen>(); },
                          {{rt::COMPLETE.name, std::string(ScreenID::EXPLORE_SUB_SCREEN)}});
    _navigator->addScreen(ScreenID::EXPLORE_SUB_SCREEN, [] { return rt::make<ExploreSubScreen>(); },
                          {{rt::COMPLETE.name, std::string(ScreenID::EXPLORE_MAIN_SCREEN)}});

    on(*_navigator, rt::TRANSITION_COMPLETE, [this] { _tabBar->setSelectedIndex(tabOfPage()); });
}

int TabScreen::tabOfPage() const {
    const auto found = std::ranges::find(PAGES_OF_TABS, _navigator->activeScreenID());
    return found == std::end(PAGES_OF_TABS) ? NO_TAB : int(found - PAGES_OF_TABS);
}

void TabScreen::showPage(std::string_view screenID) {
    _navigator->showScreen(screenID);
}

void TabScreen::layout(rt::Size box) {
    _backdrop->setSize(box.width, box.height);
    _tabBar->setWidth(box.width);
    _tabBar->setY(box.height - _tabBar->height());
    _navigator->setSize(box.width, _tabBar->y());
}

void TabScreen::onTabChange() {
    const int tab = _tabBar->selectedIndex();
    if (tab == tabOfPage()) return;
    if (const MapEditorScreen* editor = MapEditorScreen::instance(); editor && editor->askToSave())
        return _tabBar->setSelectedIndex(tabOfPage());
    endTestRun();  // the session flags are still set if a test was cancelled before its level began
    tab == EXIT_TAB ? leaveTools() : showPage(PAGES_OF_TABS[tab]);
}

rt::Ref<rt::DisplayObject> RootScreen::makeTabScreen() {
    return rt::make<TabScreen>();
}

}  // namespace game
