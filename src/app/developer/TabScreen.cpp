#include "app/developer/TabScreen.h"

#include "app/developer/DevMapScreen.h"
#include "app/developer/ExploreScreens.h"
#include "app/developer/FellowMainScreen.h"
#include "app/developer/SettingScreen.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "runtime/display/Quad.h"
#include "services/BuildConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"

namespace game {
namespace {

constexpr rt::Color BACKDROP_COLOR = 0x2a1a78;
enum Tab { NO_TAB = -1, SETTINGS_TAB, EXIT_TAB };

// Whether a level was being tried out from the tools; it is over now.
bool endTestRun() {
    SessionFlagsVO& flags = Singleton::sessionFlags();
    if (!flags.levelFastTest && !flags.aiMode) return false;
    flags.levelFastTest = flags.aiManyMode = flags.aiMode = false;
    Singleton::buildConfig().TUTORIAL_ENABLED = true;
    return true;
}

void leaveTools() {
    rt::EventDispatcher& bus = Singleton::notificationDispatcher();
    bus.send(NotificationType::EXIT_GAME);
    if (!Singleton::sessionFlags().levelFastTest) bus.send(NotificationType::MAP_ACTIVATED);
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
    _tabBar = &add<rt::TabBar>(std::vector<std::string>{"Settings", "Exit"});
    _tabBar->setName("tabBar");
    addPages();
    showPage(endTestRun() ? ScreenID::MAP_EDITOR_SCREEN : ScreenID::SETTING_SCREEN);
    on(*_tabBar, rt::CHANGE, [this] { onTabChange(); });
}

void TabScreen::addPages() {
    const auto levelList = [] { return rt::make<DevMapScreen>(); };
    _navigator->addScreen(ScreenID::SETTING_SCREEN, [] { return rt::make<SettingScreen>(); },
                          {{SettingScreen::SHOW_LEVELS.name, std::string(ScreenID::MAP_MAIN_SCREEN)}});
    _navigator->addScreen(ScreenID::MAP_MAIN_SCREEN, levelList);
    _navigator->addScreen(ScreenID::MAP_EDITOR_SCREEN, levelList);
    _navigator->addScreen(ScreenID::CONFIGS_SCREEN, [] { return rt::make<FellowMainScreen>("Configs"); });
    _navigator->addScreen(ScreenID::EXPLORE_MAIN_SCREEN, [] { return rt::make<ExploreMainScreen>(); },
                          {{rt::COMPLETE.name, std::string(ScreenID::EXPLORE_SUB_SCREEN)}});
    _navigator->addScreen(ScreenID::EXPLORE_SUB_SCREEN, [] { return rt::make<ExploreSubScreen>(); },
                          {{rt::COMPLETE.name, std::string(ScreenID::EXPLORE_MAIN_SCREEN)}});

    // Only the settings have a tab; on any other page none is lit, so that "Settings" leads back.
    on(*_navigator, rt::TRANSITION_COMPLETE, [this] {
        _tabBar->setSelectedIndex(_navigator->activeScreenID() == ScreenID::SETTING_SCREEN ? SETTINGS_TAB
                                                                                           : NO_TAB);
    });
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
    if (_tabBar->selectedIndex() == SETTINGS_TAB) showPage(ScreenID::SETTING_SCREEN);
    if (_tabBar->selectedIndex() == EXIT_TAB) leaveTools();
}

rt::Ref<rt::DisplayObject> RootScreen::makeTabScreen() {
    return rt::make<TabScreen>();
}

}  // namespace game
