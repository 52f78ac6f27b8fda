#include "runtime/touch/Input.h"
#include "services/config/BootstrapConfig.h"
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

}  // namespace
