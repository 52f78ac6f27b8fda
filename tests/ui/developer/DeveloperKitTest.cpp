/*
 * Drives the developer shortcuts, menu bar, popups and small controls with simulated keys, taps
 * and waits, then checks what they did. Most callbacks append a word to one string in the fixture,
 * so a single comparison shows which ran, how often and in what order. Shortcuts hang on the scope
 * of an owner object that a test can drop to end them. Effects that need time are reached by
 * letting the game run for a fraction of a second.
 */
#include "data/formats/Json.h"
#include "runtime/touch/Input.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
#include "support/Services.h"
#include "ui/developer/GenericTextViewPopup.h"
#include "ui/developer/InfoPopup.h"
#include "ui/developer/MenuBar.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/developer/Shortcuts.h"

namespace {

using namespace game;
using rt::make;
using testing::ElementsAre;

struct DeveloperKit : testing::Test {
    // The case of the letter stands for the shift key: 'Z' sends the key code of z with shift set,
    // which matches "^Z" and not "^z". The short wait lets the game handle the key before the next
    // check.
    void key(char letter, bool control = true) {
        game.runtime().input().keyDown(
            {.key = rt::Key(std::tolower(letter)), .shift = bool(std::isupper(letter)), .control = control});
        game.wait(0.05);
    }
    // The closure keeps a copy of the word but a pointer to the fixture, so it must not outlive
    // the test.
    std::function<void()> noting(std::string word) {
        return [this, word] { done += word; };
    }

    test::Services game;
    rt::Ref<test::Probe> owner = make<test::Probe>();
    std::string done;
};

TEST_F(DeveloperKit, a_shortcut_needs_the_registry_its_exact_key_and_a_living_owner) {
    // Added before init has made the registry, so this entry is lost and pressing ^a later does
    // nothing.
    Shortcuts::add(owner->scope(), "^a", noting("too early "));
    Shortcuts::init();
    Shortcuts::add(owner->scope(), "^z", noting("replaced "));
    Shortcuts::add(owner->scope(), "^Z", noting("redo "));
    // Same key as the first ^z entry, which it replaces; "redo" stays because its key differs by
    // shift.
    Shortcuts::add(owner->scope(), "^z", noting("undo "));
    Shortcuts::add(owner->scope(), "g", noting("grid "));
    for (const char letter : {'a', 'z', 'Z'}) key(letter);
    // Without control, z matches nothing and g matches its plain entry, so this round adds just
    // "grid ".
    for (const char letter : {'z', 'g'}) key(letter, false);
    EXPECT_EQ(done, "undo redo grid ");

    // A focused text input keeps the key from the shortcuts. It is removed before the next press,
    // so that press tests the dropped owner alone.
    game.stage().add<rt::TextInput>().setFocus();
    key('z');
    game.stage().removeChildren();
    owner = nullptr;
    key('z');
    EXPECT_EQ(done, "undo redo grid ");
    EXPECT_TRUE(Shortcuts::instance()->shortcuts().empty());
}

TEST_F(DeveloperKit, a_shortcut_cycles_through_its_options_or_keeps_its_answer) {
    Shortcuts& registry = Shortcuts::init();
    // With no callback the entry switches between On and Off, and listeners get true, then false.
    // With a callback, as in Count, the returned value is kept and passed to the next run: 0 + 1 =
    // 1, then 1 + 1 = 2.
    Shortcuts::add(owner->scope(), {.id = "GRID", .label = "Grid"});
    Shortcuts::add(owner->scope(),
                   {.label = "Count", .callback = [](const rt::Value& last) { return last.toInt() + 1; }});
    Shortcuts::addChangeListener(owner->scope(), "GRID",
                                 [this](const rt::Value& option) { done += option.toString(); });
    for (const char* label : {"On", "Off"}) {
        registry.getShortcut("Grid")->execute();
        registry.getShortcut("Count")->execute();
        EXPECT_EQ(registry.getShortcut("GRID")->optionLabel(), label);
    }
    EXPECT_EQ(done, "truefalse");
    EXPECT_EQ(Shortcuts::getValue("Count"), 2);
    registry.removeShortcut({.label = "Count"});
    EXPECT_TRUE(Shortcuts::getValue("Count").isNull());
}

TEST_F(DeveloperKit, one_menu_is_open_at_a_time_and_an_entry_acts_once) {
    auto& bar = game.stage().add<MenuBar>();
    bar.addTopLevelChild({.text = "File", .shortcuts = "^f,^F"});
    bar.addTopLevelChild({.text = "Edit"});
    bar.addChildTo(0, {.text = "Save", .action = noting("save "), .shortcuts = "^s"});
    // The hidden entry still takes its 30 units of height, which is why Undo is expected at 74 +
    // 30 = 104.
    bar.addChildTo(1, {.visible = false, .height = 30});
    bar.addChildTo(1, {.text = "Undo", .action = noting("undo ")});

    key('F');
    EXPECT_TRUE(game.shows("Save"));
    game.tap("Edit");
    EXPECT_FALSE(game.shows("Save"));
    EXPECT_EQ(game.find("Undo")->localToGlobal(), (rt::Point{game.find("Edit")->x(), 74 + 30}));
    game.tap("Undo");
    // The File menu is closed here, so the shortcut of an entry works without its menu being open.
    key('s');
    EXPECT_EQ(done, "undo save ");
    EXPECT_FALSE(game.shows("Undo"));

    // An open menu closes on a tap elsewhere and on a second tap on its own title. Both points are
    // worked out before the first tap.
    for (const rt::Point closing : {rt::Point{500, 900}, game.find("File")->globalBounds().center()}) {
        game.tap("File");
        EXPECT_TRUE(game.shows("Save"));
        game.tap(closing);
        EXPECT_FALSE(game.shows("Save"));
    }
    game.tap("File");
    bar.removeFromParent();
    EXPECT_FALSE(game.shows("Save"));
}

TEST_F(DeveloperKit, a_popup_slides_in_once_and_out_again) {
    test::Recorder ear(NotificationType::PAUSE_GAME, NotificationType::RESUME_GAME);
    const auto popup = make<GenericTextViewPopup>("Hello", rt::Size{700, 500});
    popup->displayPopUp(noting("shown "));
    // The popup is already displayed, so this call neither runs its callback nor pauses the game a
    // second time.
    popup->displayPopUp(noting("again "));
    // No time has passed yet, so this is where the slide starts.
    EXPECT_EQ(popup->x(), 640);
    game.wait(0.3);
    EXPECT_EQ(popup->position(), (rt::Point{30, 318}));
    popup->closePopUp(noting("closed"));
    game.wait(0.3);
    EXPECT_FALSE(popup->parent());
    EXPECT_EQ(done, "shown closed");
    EXPECT_THAT(ear.heard, ElementsAre("pauseGame", "resumeGame"));
}

TEST_F(DeveloperKit, a_message_box_tells_which_of_its_present_buttons_was_pressed) {
    const auto box = InfoPopup::show("Delete current level?");
    box->setButtons({"Yes", "Cancel"});
    // The index counts from 0 in the list given to setButtons, not in the one the box was shown
    // with, so Cancel is 1.
    owner->on(*box, InfoPopup::COMPLETE, [this](int index) { done += std::to_string(index); });
    EXPECT_FALSE(game.shows("OK"));
    game.press("Cancel");
    EXPECT_EQ(done, "1");
    EXPECT_FALSE(game.shows("InfoPopup"));
}

TEST_F(DeveloperKit, the_viewer_of_a_document_copies_it) {
    const rt::Value document = BootstrapConfig::getConfig("GameConfig");
    make<ConfigViewPopup>("GameConfig")->addPopUp();
    game.press("Close");
    // Comparing parsed values keeps the check independent of spacing in the copied text.
    EXPECT_EQ(rt::parseJson(game.runtime().clipboard()), document);
    EXPECT_FALSE(game.shows("Close"));
}

TEST_F(DeveloperKit, controls_report_changes_but_not_their_first_setting) {
    auto& list = game.stage().addChild(PlumageUIUtil::scrollContainerWithVerticalLayout());
    // The starting values, true and 5, must not reach the callbacks. One press then gives "off "
    // and one step gives 5 + 1 = 6.
    PlumageUIUtil::checkWithLabelAndCallback(
        owner->scope(), "Hints", [this](bool on) { done += on ? "on " : "off "; }, true, &list);
    const auto stepper = PlumageUIUtil::createAndAddNumericStepper(
        owner->scope(), {0, 9999, 1}, 5, list, [this](double value) { done += rt::numberToText(value); });
    game.press("Hints");
    stepper->setValue(stepper->value() + 1);
    EXPECT_EQ(done, "off 6");
}

}  // namespace
