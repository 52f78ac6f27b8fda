/*
 * Checks how popups queue, open, cover each other and close, in a whole game that stands in the
 * hub. The fixture holds that game and a recorder, whose one list takes both the notifications it
 * listens for and the lines that callbacks leave, so that a test can compare their order. Time
 * passes only through the game's waits, and many of these are chosen to fall just before or after
 * a step of an animation. Most of the queue tests end by pressing OK through whatever is left and
 * comparing the headers.
 */
#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/promotions/FakeClaimPopup.h"
#include "features/social/ConnectingPopup.h"
#include "features/social/FacebookManager.h"
#include "runtime/display/Quad.h"
#include "runtime/navigation/PopupLayer.h"
#include "runtime/sound/SoundSystem.h"
#include "runtime/touch/Input.h"
#include "services/ServicesManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/LocalPersist.h"
#include "support/Campaign.h"
#include "support/Game.h"
#include "ui/popups/BaseUIBuilderSlider.h"
#include "ui/popups/CalloutText.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NamedPopups.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace {

using namespace game;
using rt::make;
using test::bus;
using Lines = std::vector<std::string>;

// A popup that its header identifies in the results. The kind is set in the constructor, so it is
// known before the popup is shown or queued.
struct Note : GenericPopup {
    explicit Note(std::string_view title, Kind kind = Kind::Plain) : GenericPopup(title, "") { _kind = kind; }
};

// Uses the layout that the fixture stores as "banner", so it can be built only after the fixture's
// constructor has run.
struct Banner : BaseUIBuilderSlider {
    Banner() : BaseUIBuilderSlider("Banner", "banner") {}
};

class Popups : public testing::Test {
protected:
    Popups() {
        game.toHub();
        game.wait(1);
        storeLayout("banner", R"({"layout": {"cls": "Quad", "size": [700, 300]}})");
    }

    static void storeLayout(std::string_view name, std::string_view json) {
        Singleton::bootstrapConfig().storeLayout(name, rt::parseJson(json));
    }
    static std::size_t onScreen() { return FLPopUpManager::getAllPopUps().size(); }
    rt::Action noting(std::string line) {
        // The line is copied into the action, but the recorder is reached through the fixture, so
        // the action must not run after the test has ended.
        return [this, line] { ear.heard.push_back(line); };
    }

    // Presses OK in each popup, and returns the headers in the order in which they appear.
    std::string pressThrough() {
        std::string headers;
        // Each wait has to cover the closing of one popup and the opening of the next. The limit
        // of 20 characters ends the loop if a popup with a header refuses to close, so that the
        // test fails and does not hang.
        for (game.wait(0.5); onScreen() > 0 && headers.size() < 20; game.wait(0.6)) {
            EXPECT_EQ(onScreen(), 1u);
            headers += game.textOf("header");
            game.tap("okButton");
        }
        return headers;
    }

    test::Game game;
    // Declared after the game, so it is destroyed before it.
    test::Recorder ear;
};

TEST_F(Popups, three_queued_popups_come_one_by_one) {
    ear.record(NotificationType::POPUP_QUEUE_EMPTY);
    for (const char* title : {"A", "B", "C"}) make<Note>(title)->pushToQueue();
    EXPECT_TRUE(FLPopUpManager::hasPopupInQueue(GenericPopup::NAME));
    EXPECT_EQ(pressThrough(), "ABC");
    // One notification for the whole queue, not one for each popup.
    EXPECT_EQ(ear.heard, Lines{"popupQueueEmpty"});
}

TEST_F(Popups, the_screen_stays_dark_between_two_popups) {
    for (const char* title : {"A", "B"}) make<Note>(title)->pushToQueue();
    game.wait(0.5);
    game.tap("okButton");
    float brightest = 1;
    for (int frame = 0; frame < 40; ++frame, game.wait(rt::Runtime::FRAME_SECONDS)) {
        // The overlays of both popups are added up, because one may fade out while the other fades
        // in. The lowest sum of the 40 frames is the brightest moment.
        float darkness = 0;
        test::walk(rt::PopupLayer::current(), [&](rt::DisplayObject& part, int) {
            if (part.name() == BaseUIBuilderPopup::OVERLAY_NAME) darkness += part.alpha();
        });
        brightest = std::min(brightest, darkness);
    }
    EXPECT_GT(brightest, 0.3f);
}

TEST_F(Popups, a_finger_reaches_the_screen_as_soon_as_the_popup_has_gone) {
    make<Note>("A")->displayPopUp();
    game.wait(1);
    game.tap("okButton");
    ASSERT_TRUE(game.waitUntil([] { return onScreen() == 0; }));
    // A timeout of 0 means that the button has to be within reach at once, not after some more
    // frames.
    EXPECT_TRUE(game.waitFor("settingsButton", 0));
}

TEST_F(Popups, two_fingers_open_only_one) {
    const auto probe = make<test::Probe>();
    probe->on(game.stage().add<rt::Quad>(100.f, 100.f), rt::TAPPED, [] { make<Note>("A")->displayPopUp(); });
    // Both fingers are down before either is lifted, so the two touches overlap.
    for (const int finger : {0, 1}) game.runtime().input().press({50, 50}, finger);
    for (const int finger : {0, 1}) game.runtime().input().release({50, 50}, finger);
    EXPECT_EQ(onScreen(), 1u);
}

TEST_F(Popups, the_front_of_the_queue_is_behind_rewards_unless_it_is_forced) {
    make<Note>("A")->pushToQueue();
    make<Note>("R", BaseUIBuilderPopup::Kind::Reward)->pushToQueue();
    make<Note>("B")->pushToQueue();
    make<Note>("P")->insertFirstInQueue();
    make<Note>("F")->forceInsertFirstInQueue();
    // A is already open and keeps its place. P goes behind the reward, which makes A, R, P, B; F
    // is forced in front of it, which makes A, F, R, P, B.
    EXPECT_EQ(pressThrough(), "AFRPB");
}

TEST_F(Popups, a_head_that_was_passed_over_closes_without_advancing_the_queue) {
    const auto head = make<Note>("A");
    head->pushToQueue();
    for (const char* title : {"B", "C"}) make<Note>(title)->pushToQueue();
    // Opens B while the head of the queue, A, is still on the screen.
    FLPopUpManager::forceDisplayNextPopup();
    game.wait(0.5);
    EXPECT_EQ(onScreen(), 2u);
    head->closePopUp();
    game.wait(0.5);
    // Had the closing of A advanced the queue, C would now be open beside B, and pressThrough()
    // expects one popup at a time.
    EXPECT_EQ(pressThrough(), "BC");
}

TEST_F(Popups, one_that_others_cover_is_not_opened_again) {
    const PopupClasses::Entry named{GenericPopup::NAME.text(),
                                    [](const PopupContext&) { return make<Note>("A"); }};
    make<Note>("A")->displayPopUp();
    make<NetworkUnavailablePopup>()->displayPopUp();
    // The popup of that name is open below another one, so looking at the topmost alone would not
    // find it.
    EXPECT_FALSE(NamedPopups::queueOnce(GenericPopup::NAME.text()));
    FLPopUpManager::closeAllPopUps();
    EXPECT_TRUE(NamedPopups::queueOnce(GenericPopup::NAME.text()));
}

TEST_F(Popups, the_queue_is_empty_only_when_its_elements_are_out_too) {
    ear.record(NotificationType::POPUP_QUEUE_EMPTY);
    const auto element = make<rt::Container>();
    // An element takes part in the queue without being a popup, so it holds back the notification
    // even after A has closed.
    FLPopUpManager::pushElementToQueue(*element);
    make<Note>("A")->pushToQueue();
    EXPECT_EQ(pressThrough(), "A");
    EXPECT_EQ(ear.heard, Lines{});
    FLPopUpManager::popElementFromQueue(*element);
    EXPECT_EQ(ear.heard, Lines{"popupQueueEmpty"});
}

TEST_F(Popups, a_campaign_holds_the_queue_back_until_it_closes) {
    test::showCampaign();
    make<Note>("A")->pushToQueue();
    make<Note>("P")->insertFirstInQueue();
    EXPECT_EQ(onScreen(), 0u);

    Singleton::crmManager().forceClose();
    // No popup has opened yet, so P can still go in front of A. In the test with rewards A was on
    // the screen and stayed first.
    EXPECT_EQ(pressThrough(), "PA");
}

TEST_F(Popups, a_close_runs_in_order_and_once) {
    const auto first = make<Note>("A");
    first->pushToQueue(noting("arrived"));
    make<Note>("B")->pushToQueue();
    first->setExitCallback(noting("exit"));
    // The popup arrives between 0.2 and 0.3 seconds after it is queued.
    game.wait(0.2);
    EXPECT_EQ(ear.heard, Lines{});
    game.wait(0.1);

    // Recording starts only now, so the notifications from the opening of A are not in the list.
    ear.record(NotificationType::CHECK_CRM_POPUPS);
    ear.record(NotificationType::DISPLAY_POPUP);
    ear.record(NotificationType::CLOSE_POPUP);
    first->closeThen(noting("closed"));
    // The popup is closing already, so this action is dropped, and so is the one given after it
    // has closed.
    first->closeThen(noting("again"));
    // The close has to finish even if its animation is taken away.
    rt::stopAllTweens();
    game.wait(0.3);
    first->closePopUp(noting("and again"));
    // The next popup is announced before the callbacks of the closed one run, and the notification
    // of the close comes last.
    EXPECT_EQ(ear.heard,
              (Lines{"arrived", "checkCRMPopups", "displayPopup", "closed", "exit", "closePopup"}));
}

TEST_F(Popups, a_picture_popup_outlasts_a_mass_close_but_not_a_forced_one) {
    make<GenericImagePopup>("coin", "A", "", "", noting("callback"))->pushToQueue();
    make<Note>("never")->pushToQueue();
    make<Note>("beside")->displayPopUp();
    // Closes the popup beside the queue and clears the one waiting behind the picture, but the
    // picture stays. The callback has not run by then; it is heard once, after the forced close.
    FLPopUpManager::closeAllPopUps();
    game.wait(1);
    EXPECT_EQ(game.textOf("header"), "A");

    bus().send(NotificationType::FORCE_CLOSE_POPUPS);
    game.wait(1);
    EXPECT_EQ(onScreen(), 0u);
    EXPECT_EQ(ear.heard, Lines{"callback"});
}

TEST_F(Popups, escape_closes_the_topmost_popup_that_takes_it) {
    make<ConnectingPopup>()->displayPopUp();
    make<GenericPopup>("", "", GenericPopup::HIDDEN, noting("message"))->displayPopUp();
    make<GenericImagePopup>("coin", "", "", "", noting("picture"))->displayPopUp();
    make<NetworkUnavailablePopup>(noting("network"))->displayPopUp();
    for (int press = 0; press < 4; ++press) {
        game.press(rt::Key::Back);
        game.wait(0.5);
    }
    // The network popup goes first. The picture does not take the key, so the next press reaches
    // the message below it. The connecting popup does not take it either, and the remaining
    // presses change nothing.
    EXPECT_EQ(ear.heard, (Lines{"network", "message"}));
    EXPECT_TRUE(game.shows("ConnectingPopup"));
}

TEST_F(Popups, a_button_sounds_when_it_is_pressed) {
    make<Note>("A")->displayPopUp();
    game.wait(1);
    // Listening starts once the popup has settled, so a sound from its opening would not be
    // recorded. The sound of the button is expected at once, without a wait.
    ear.probe->on(game.runtime().get<rt::SoundSystem>(), rt::SoundSystem::STARTED,
                  [this](const rt::StartedSound& sound) { ear.heard.emplace_back(sound.id); });
    game.tap("okButton");
    EXPECT_EQ(ear.heard, Lines{"hm_sfx_ui_button_press"});
}

TEST_F(Popups, a_resized_window_centres_and_scales_an_open_popup) {
    make<Note>("A")->displayPopUp();
    game.wait(0.1);
    // The window changes 0.1 seconds after the popup is shown, and the second that follows gives
    // the layout time to settle.
    game.resize(1600, 900);
    game.wait(1);
    const rt::Rect layout = FLPopUpManager::getCurrentPopUp()->sprite()->globalBounds();
    EXPECT_NEAR(layout.center().x, game.stage().stageWidth() / 2, 1);
    // The layout spans the full height of the new stage, give or take 2 units.
    EXPECT_NEAR(layout.y, 0, 2);
    EXPECT_NEAR(layout.bottom(), game.stage().stageHeight(), 2);
}

TEST_F(Popups, a_layout_that_lacks_a_child_says_which_and_the_popup_still_works) {
    // Replaces the popup's layout by one with a header only.
    storeLayout("generic_popup", R"({"layout": {"children": [{"style": "title", "name": "_header"}]}})");
    make<GenericPopup>("A", "Words", "", noting("callback"))->pushToQueue();
    // The complaint is there as soon as the popup is queued. The popup must still show its header,
    // take OK and run its callback.
    EXPECT_TRUE(game.complainedOf("Layout \"generic_popup\": it has no \"_body\""));
    EXPECT_EQ(pressThrough(), "A");
    EXPECT_EQ(ear.heard, Lines{"callback"});
}

TEST_F(Popups, one_that_cannot_be_built_leaves_and_lets_the_next_one_in) {
    struct Broken : UIBuilderPopup {
        Broken() : UIBuilderPopup("Broken", "banner") {}
        void init() override {
            UIBuilderPopup::init();
            // The banner layout is a bare Quad, so there is no button of this name to attach to.
            buttonEvent("missingButton", [] {});
        }
    };
    make<Note>("A")->pushToQueue();
    const auto broken = make<Broken>();
    broken->setExitCallback(noting("exit"));
    broken->pushToQueue();
    make<Note>("B")->pushToQueue();
    EXPECT_EQ(pressThrough(), "AB");
    // The popup is never shown, but its exit callback still runs, so code that waits for its end
    // is not left waiting.
    EXPECT_EQ(ear.heard, Lines{"exit"});
    EXPECT_TRUE(game.complainedOf("missingButton"));
}

TEST_F(Popups, a_vignette_stays_in_front_of_a_later_popup) {
    make<Note>("V", BaseUIBuilderPopup::Kind::Vignette)->displayPopUp();
    make<Note>("A")->displayPopUp();
    game.wait(0.5);
    // The tap reaches the button of V, although A was opened later. If it had reached A, the
    // header left for pressThrough() would be "V".
    game.tap("okButton");
    EXPECT_EQ(pressThrough(), "A");
}

TEST_F(Popups, a_slider_leaves_to_the_right_after_two_seconds_or_at_a_touch) {
    const auto slider = make<Banner>();
    slider->displayPopUp();
    // The two seconds count from the arrival, so after 2.2 the slider still rests, and after 2.4
    // it is on its way to the right.
    game.wait(2.2);
    const float restingX = slider->x();
    EXPECT_EQ(slider->state(), BaseUIBuilderPopup::State::Open);
    game.wait(0.2);
    EXPECT_GT(slider->x(), restingX);
    game.wait(0.2);

    // A touch on the banner and one beside it, at a corner of the stage, both send it away within
    // 0.3 seconds, long before its time is up.
    for (const bool beside : {false, true}) {
        make<Banner>()->displayPopUp();
        game.wait(0.3);
        beside ? game.tap(rt::Point{20, 20}) : game.tap("Banner");
        game.wait(0.3);
        EXPECT_EQ(onScreen(), 0u);
    }
}

TEST_F(Popups, a_callout_shows_beside_the_queue_and_leaves_by_itself) {
    make<Note>("A")->pushToQueue();
    make<CalloutText>(rt::Texture())->showAfter(0.5);
    game.wait(1.5);
    // The callout counts as a popup on the screen, but the current popup is still the one from the
    // queue.
    EXPECT_EQ(onScreen(), 2u);
    EXPECT_EQ(FLPopUpManager::getCurrentPopUp()->getPopupName(), GenericPopup::NAME);
    // The callout was due at 0.5 seconds and is gone by 1.7, without a touch.
    game.wait(0.2);
    EXPECT_EQ(onScreen(), 1u);
}

TEST_F(Popups, a_failed_connection_is_followed_by_the_network_message) {
    make<ConnectingPopup>()->displayPopUp();
    FacebookManager::instance().send(SocialEventType::LOGIN_FAILED);
    // The connecting popup has to be gone by the first look, because pressThrough() accepts only
    // one popup on the screen.
    EXPECT_EQ(pressThrough(), "No connection");
}

TEST_F(Popups, a_connection_that_succeeds_leaves_nothing_open) {
    make<ConnectingPopup>()->displayPopUp();
    FacebookManager::instance().send(SocialEventType::READY);
    game.wait(1);
    EXPECT_EQ(onScreen(), 0u);
}

TEST_F(Popups, pending_rewards_are_shown_and_forgotten) {
    LocalData data = Singleton::localPersist().localData();
    data.pendingRewards = {rt::parseJson(R"({"name": "coins", "amount": 7})")};
    // `data` is a copy, so the rewards reach the game only through this call. For the same reason
    // the last check reads the stored data again.
    Singleton::localPersist().setLocalData(data);
    make<FakeClaimPopup>(data.pendingRewards, "success_title")->pushToQueue();
    game.wait(0.5);
    game.tap("okButton");
    game.wait(0.6);
    EXPECT_EQ(game.textOf("RewardPopup/amount"), "x7");
    EXPECT_TRUE(Singleton::localPersist().localData().pendingRewards.empty());
}

TEST_F(Popups, events_and_hard_levels_choose_other_layouts) {
    BootstrapConfig& config = Singleton::bootstrapConfig();
    config.store("HardLevelConfig", rt::parseJson(R"({"definitions": {"9": {"treatment": "Super Hard"}}})"));
    config.store("PopupModifierConfig", rt::parseJson(R"({"hard_level_nodes": {"prelevel": "banner"}})"));
    const auto choice = [](const char* popup, int level) {
        // "own" stands for no replacement, which leaves a popup with its own layout.
        return UIBuilderPopup::checkModifiedLayout(popup, level).value_or("own");
    };
    // Level 9 is defined as hard, but that has no effect on the layout while this feature is off.
    config.store("FeaturesConfig", rt::parseJson(R"({"hard_level_spinner_enabled": false})"));
    EXPECT_EQ(choice("prelevel", 9), "own");
    config.store("FeaturesConfig", rt::parseJson(R"({"hard_level_spinner_enabled": true})"));
    EXPECT_EQ(choice("prelevel", 9), "banner");
    EXPECT_EQ(choice("prelevel", 8), "own");
    // Only the popup before the level is listed among the hard layouts above, so "complete" is not
    // replaced even on the hard level.
    EXPECT_EQ(choice("complete", 9), "own");

    const rt::Value popups =
        rt::parseJson(R"({"failed": {"nonevent_layout": "banner", "layout": "generic_popup"},
                                               "complete": {"nonevent_layout": "gone", "hard_layout": "banner"}})");
    // Both events bring the same layouts, but only the second has progress.
    Singleton::eventManager().activate(EventDef{.id = "unplayed", .popups = popups});
    Singleton::eventManager().activate(EventDef{.id = "played", .popups = popups});
    UserEventProgressVO::edit("played", [](auto& progress) { progress.count = 3; });
    // Active events alone change nothing on level 8. On the hard level their hard_layout replaces
    // "complete".
    EXPECT_EQ(choice("failed", 8), "own");
    EXPECT_EQ(choice("complete", 8), "own");
    EXPECT_EQ(choice("complete", 9), "banner");
    // Once the current flow names an event, its `layout` is chosen for "failed".
    Singleton::sessionFlags().minimapCurrentFlow = "played";
    EXPECT_EQ(choice("failed", 8), "generic_popup");
}

}  // namespace
