#include "app/developer/popups/BreakdownCompositeDEVPopup.h"
#include "features/diorama/timed/DioramaMenuDEVPopup.h"
#include "features/events/EventManager.h"
#include "features/level/popups/after/RetryRevampPopup.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "runtime/touch/Input.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/LocalPersist.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Gallery.h"
#include "ui/developer/GenericTextViewPopup.h"
#include "ui/developer/InfoPopup.h"
#include "ui/developer/MenuBar.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/developer/Shortcuts.h"
#include "ui/lists/ScrollContainerList.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

const Exhibit INFO{"message_box", [](Player& game) {
                       game.toHub();
                       InfoPopup::show("Delete current level?", {"OK", "Cancel"});
                   }};

const Exhibit CONFIG{"config_view", [](Player& game) {
                         game.toHub();
                         BootstrapConfig::getConfig("SoundsConfig");
                         rt::make<ConfigViewPopup>("SoundsConfig")->addPopUp();
                     }};

const Exhibit MENUS{"menus_and_console",
                    [](Player& game) {
                        game.toHub();
                        auto& list = game.stage().add<ScrollContainerList>();
                        list.setSize(300, 300);
                        list.setPosition(320, 500);
                        for (int i = 1; i < 20; ++i)
                            PlumageUIUtil::labelWithText("Row " + std::to_string(i), &list);
                        auto& bar = game.stage().add<MenuBar>();
                        bar.setY(200);
                        for (const char* menu : {"File (f)", "Edit (e)"}) bar.addTopLevelChild({menu});
                        for (const char* entry : {"Undo", "Redo", "Clear the board"})
                            bar.addChildTo(1, {entry});
                        game.press("Edit (e)");
                        game.press(rt::Key::F1);
                    },
                    {.developer = true}};

const Exhibit PANEL{"shortcut_panel",
                    [](Player& game) {
                        game.toHub();
                        const auto owner = rt::make<test::Probe>();
                        Shortcuts::add(owner->scope(), {.label = "Show the grid"});
                        Shortcuts::add(owner->scope(), {.label = "Speed", .options = {1, 2, 4}});
                        game.runtime().input().keyDown({.key = rt::Key::Space, .control = true});
                    },
                    {.developer = true}};

// ---- the settings, and the popups that they open ----

const std::map<std::string, std::string> TIMED_DIORAMAS{
    {"FeaturesConfig", R"({"dioramaProgression": {"enabled": false}})"}};

void openSettings(Player& game) {
    game.toHub(60);
    Singleton::localPersist().edit([](LocalData& data) { data.dioramaTools = true; });
    game.tap("devTool");
    game.wait(0.5);
}

// The page is several screens long, so `share` decides how far to scroll.
Exhibit settingsAt(const char* name, float share) {
    return {name,
            [share](Player& game) {
                openSettings(game);
                auto& page = game.the<rt::ScrollContainer>("settings");
                page.scrollTo(page.maxScrollPosition() * share);
            },
            {.documents = TIMED_DIORAMAS, .developer = true}};
}

Exhibit openedBy(const char* name, const char* button) {
    return {name,
            [button](Player& game) {
                openSettings(game);
                game.find(button)->send(rt::TRIGGERED);
            },
            {.documents = TIMED_DIORAMAS, .developer = true}};
}

const Exhibit SETTINGS[] = {settingsAt("settings_1", 0),
                            settingsAt("settings_2", 0.25f),
                            settingsAt("settings_3", 0.5f),
                            settingsAt("settings_4", 0.75f),
                            settingsAt("settings_5", 1),
                            openedBy("deltas", "View Deltas"),
                            openedBy("info", "View General Info"),
                            openedBy("downloads", "DLC Info"),
                            openedBy("advert_rules", "Test Ad Validation"),
                            openedBy("helicopter", "Zivuzodedu Offer"),
                            openedBy("avatars", "Avatars Tools"),
                            openedBy("memory", "Memory Allocation Tool"),
                            openedBy("diorama_time", "Diorama Time"),
                            openedBy("diorama_stickers", "Stickers")};

const Exhibit COMPOSITE{"composite",
                        [](Player& game) {
                            game.toHub();
                            EventManager& events = Singleton::eventManager();
                            events.activate(EventDef{.id = "first", .forComposite = true});
                            EventDef whole{.id = "whole"};
                            whole.composite.emplace().eventsIds = {"first", "missing"};
                            rt::make<BreakdownCompositeDEVPopup>(events.activate(whole))->addPopUp();
                        },
                        {.developer = true}};

const Exhibit DIORAMA_MENU{"diorama_menu",
                           [](Player& game) {
                               game.toHub();
                               rt::make<DioramaMenuDEVPopup>()->addPopUp();
                           },
                           {.documents = TIMED_DIORAMAS, .developer = true}};

const Exhibit INTERSTITIAL{"interstitial_rules",
                           [](Player& game) {
                               game.toHub(7);
                               Singleton::adVideoManager().setDevToolEnabled(true);
                               game.open<RetryRevampPopup>(*BootstrapConfig::getLevelDictionary().find(6));
                               game.press("interstitialDevTool");
                           },
                           {.developer = true}};

const Exhibit PARTICLES{"particles",
                        [](Player& game) {
                            game.toLevel(7);
                            game.press("Dev Tool");
                            game.press("Particles");
                            game.press("boosterRing");
                        },
                        {.developer = true, .settleSeconds = 0.1}};

}  // namespace
