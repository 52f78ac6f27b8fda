// The popups that the server describes, and their files.
#include "data/formats/Json.h"
#include "runtime/display/FrameClip.h"
#include "runtime/files/Folder.h"
#include "runtime/net/Http.h"
#include "runtime/touch/Input.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/core/APIError.h"
#include "services/gs/popup/PopupFactory.h"
#include "support/Ground.h"

#include <gmock/gmock.h>

using namespace game;
using gs::PopupEvent;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

namespace {

// The route handler cuts off exactly this many characters, so the final slash belongs here; what
// remains is the bare file name.
const std::string HOST = "https://pictures.example/";

std::string fileNamed(const std::string& name) {
    return rt::Folder("tests/services/assets", rt::Folder::Access::ReadOnly).read(name).value();
}

// Fixture that is itself the Ground, so tests call wait, tap and stage directly. It plays the
// server from the files map and records three things: the names asked for, the addresses that
// failed to load, and the messages of the popups.
struct CampaignPopups : testing::Test, test::Ground {
    CampaignPopups() { start(); }

    // Kept apart from the constructor because a test calls it again after restartRuntime, when the
    // service, the factory and the route all have to be set up anew. The members below are already
    // initialised when the constructor's body runs it.
    void start() {
        Singleton::gs().init(
            parseJson(
                R"({"version": 2, "gameId": "test", "appVersion": "1", "osVersion": "13", "locale": "en",
            "deviceIdentifier": "a", "store": "android",
            "config0": {"__gs": {"cache": {"enabled": true, "maxUsage": 1000000}}}})"),
            [](bool) {});
        auto& services = Singleton::gs().services();
        factory =
            gs::PopupFactory::create(services.get<gs::SystemServices>(), services.get<gs::CacheManager>());
        runtime().get<rt::Http>().route(HOST, [this](const rt::HttpRequest& request) {
            asked.push_back(request.url.substr(HOST.size()));
            // The request is noted at once, but the answer is made when this function runs. The
            // name is copied because a test may clear the list meanwhile, and the file is looked
            // up late, so a test can add files between two fetches.
            return [this, name = asked.back()]() -> std::optional<rt::HttpResponse> {
                // No response at all, unlike the 404 for unknown names: the request stays open
                // until somebody gives up on it.
                if (name == "silent.png") return std::nullopt;
                const auto found = files.find(name);
                return found == files.end() ? rt::HttpResponse{.status = 404}
                                            : rt::HttpResponse{.status = 200, .body = found->second};
            };
        });
        probe->on(*factory, PopupEvent::ASSET_LOAD_FAILED,
                  [this](const PopupEvent& event) { failed.push_back(event.data["asset"].toString()); });
        wait(0.1);
    }

    // In `popup`, "$" is replaced by the host.
    static Value campaign(std::string popup) {
        // The loop ends because the inserted host contains no "$" itself.
        for (std::size_t at; (at = popup.find('$')) != popup.npos;) popup.replace(at, 1, HOST);
        return Value::object({{"popup", parseJson(popup)}});
    }
    // Takes the assets as JSON objects separated by commas, without the brackets, and puts them
    // into a panel of 300 by 200.
    static Value panel(const std::string& assets) {
        return campaign(R"({"width": 300, "height": 200, "assets": [)" + assets + "]}");
    }
    // Asks for what the campaign needs and gives the downloads time to end, whether they succeed
    // or fail.
    void fetch(const Value& campaign) {
        factory->updateFileCache(factory->getFilesForEvent(campaign));
        wait(0.1);
    }
    rt::Ref<gs::Popup> show(const Value& campaign) {
        fetch(campaign);
        auto popup = factory->buildPopup(campaign);
        // Listeners go on before any more time passes, so the message about loading or failing
        // cannot be missed.
        listenTo(*popup);
        stage().addChild(popup->displayObject());
        return popup;
    }
    void listenTo(gs::Popup& popup) {
        for (const auto& message : {PopupEvent::BUTTON_CLICK, PopupEvent::TRANSITION_BUTTON_CLICK,
                                    PopupEvent::POPUP_LOADED, PopupEvent::POPUP_LOAD_FAILED})
            probe->on(popup, message, [this, message](const PopupEvent& event) {
                // Drops the first seven characters of the message's name and adds the event's id.
                // An event without an id leaves a trailing space, hence "POPUP_LOADED " in the
                // expectations.
                heard.push_back(std::string(message.name.text()).substr(7) + " " + event.id());
            });
    }
    // Empties the list as it returns it, so each check sees just what came since the one before.
    std::vector<std::string> newlyHeard() { return std::exchange(heard, {}); }
    // Collects the objects on the stage that are a T or derive from it, in the order of the walk.
    template <class T> std::vector<T*> all() {
        std::vector<T*> found;
        test::walk(stage(), [&](rt::DisplayObject& object, int) {
            if (auto* one = dynamic_cast<T*>(&object)) found.push_back(one);
        });
        return found;
    }

    // Must stay above files, whose initialisers copy it: members are initialised in the order of
    // their declaration.
    const std::string square = rt::Bitmap(100, 100, {255, 0, 0, 255}).toPng();
    // Two files are bad on purpose. broken.png is the first 60 bytes of a good PNG, so it
    // downloads well but cannot be shown, and still.moviq holds a still picture under the name of
    // a clip.
    std::map<std::string, std::string> files{{"flag.png", square},
                                             {"flag2.png", square},
                                             {"broken.png", square.substr(0, 60)},
                                             {"still.moviq", fileNamed("pictures/flag.webp")},
                                             {"colors.moviq", fileNamed("clips/colors.moviq")}};
    std::vector<std::string> asked, failed, heard;
    rt::Ref<gs::PopupFactory> factory;
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
};

// ---- their files ----

TEST_F(CampaignPopups, name_the_files_that_they_need) {
    // Each asset gives its url, hitUrl and overUrl in that order, whatever the order in the JSON.
    // Text gives none, and duplicates are kept. An interactive popup names its own url and that of
    // its deactivateBtn, but neither that button's hitUrl nor any assets.
    const std::pair<Value, std::vector<std::string>> cases[] = {
        {Value::object(), {}},
        {panel(
             R"({"type": "btn", "overUrl": "c", "hitUrl": "b", "url": "a"}, {"type": "text"}, {"url": "a"})"),
         {"a", "b", "c", "a"}},
        {campaign(R"({"type": "interactive", "url": "a", "deactivateBtn": {"url": "b", "hitUrl": "c"},
                      "assets": [{"url": "d"}]})"),
         {"a", "b"}},
    };
    for (const auto& [campaign, wanted] : cases) EXPECT_EQ(factory->getFilesForEvent(campaign), wanted);
}

TEST_F(CampaignPopups, fetch_each_file_once_and_a_failed_one_with_the_next_answer) {
    // flag.png is listed twice and still asked for once.
    const std::vector<std::string> wanted{HOST + "flag.png", HOST + "late.png", HOST + "flag.png"};
    factory->updateFileCache(wanted);
    EXPECT_TRUE(factory->filesValid(wanted));  // no download has failed yet
    wait(0.1);
    EXPECT_FALSE(factory->filesValid(wanted));
    EXPECT_THAT(failed, ElementsAre(HOST + "late.png"));

    // The server has the file now, but the failure still stands, so buildPopup returns null. Only
    // the next updateFileCache asks again, and then for the failed file alone.
    files["late.png"] = files["flag.png"];
    EXPECT_FALSE(factory->buildPopup(panel(R"({"type": "img", "url": "$late.png"})")));
    factory->updateFileCache(wanted);
    wait(0.1);
    EXPECT_TRUE(factory->filesLoaded(wanted));
    EXPECT_THAT(asked, ElementsAre("flag.png", "late.png", "late.png"));
}

TEST_F(CampaignPopups, come_from_the_device_in_a_later_run) {
    const Value both = panel(R"({"type": "img", "url": "$flag.png"}, {"type": "img", "url": "$broken.png"})");
    fetch(both);
    wait(240);  // until the copies have been written
    // Lets go of the factory before the runtime that it was made in is replaced.
    factory = nullptr;
    restartRuntime();
    start();
    asked.clear();
    const Value good = panel(R"({"type": "img", "url": "$flag.png"})");
    fetch(both);
    // The copies are known, so nothing is downloaded, but they have not been read yet. Building a
    // popup is what loads them.
    EXPECT_FALSE(factory->filesLoaded(factory->getFilesForEvent(good)));
    const auto popup = factory->buildPopup(both);
    listenTo(*popup);
    wait(0.1);
    EXPECT_TRUE(factory->filesLoaded(factory->getFilesForEvent(good)));
    // The damaged copy makes the popup fail, while the good file beside it is loaded and remains
    // usable.
    EXPECT_THAT(newlyHeard(), ElementsAre("POPUP_LOAD_FAILED "));
    EXPECT_THAT(asked, IsEmpty());
    fetch(both);  // the damaged copy has been deleted
    EXPECT_THAT(asked, ElementsAre("broken.png"));
}

TEST_F(CampaignPopups, fetch_again_what_the_device_has_lost_and_give_up_what_is_huge) {
    const Value flag = panel(R"({"type": "img", "url": "$flag.png"})");
    fetch(flag);
    wait(240);
    factory = nullptr;
    restartRuntime();
    start();
    asked.clear();
    fetch(flag);
    // The copies vanish after the new run has already taken note of them. The popup finds its file
    // missing and has it downloaded once more.
    for (const std::string& file : runtime().storage().list("assets"))
        runtime().storage().remove("assets/" + file);
    listenTo(*factory->buildPopup(flag));
    wait(0.1);
    EXPECT_THAT(asked, ElementsAre("flag.png"));
    EXPECT_TRUE(factory->filesLoaded(factory->getFilesForEvent(flag)));

    // 9 << 20 is 9'437'184 bytes, more than nine times the cache's maxUsage of 1'000'000.
    files["huge.png"] = std::string(9 << 20, ' ');
    fetch(panel(R"({"type": "img", "url": "$huge.png"})"));
    EXPECT_THAT(failed, ElementsAre(HOST + "huge.png"));
}

TEST_F(CampaignPopups, give_up_on_a_picture_that_never_comes) {
    const Value silent = panel(R"({"type": "img", "url": "$silent.png"})");
    const auto popup = show(silent);
    // The panel has its size from the description, before any picture has come.
    EXPECT_EQ(popup->displayObject().width(), 300);
    // With the 0.1 seconds in fetch, 29.1 seconds have passed without a verdict; by 31.1 the popup
    // must have failed. After that the file counts as failed, and a new popup is refused with
    // null.
    wait(29);
    EXPECT_THAT(newlyHeard(), IsEmpty());
    wait(2);
    EXPECT_THAT(newlyHeard(), ElementsAre("POPUP_LOAD_FAILED "));
    EXPECT_FALSE(factory->buildPopup(silent));
}

// ---- panels ----

TEST_F(CampaignPopups, fill_themselves_when_the_last_file_has_come_or_say_that_they_cannot) {
    // A panel is filled completely or not at all, so failure leaves no children. In the first case
    // the button counts as one child, although it has two pictures.
    const std::tuple<const char*, const char*, int> cases[] = {
        {R"({"type": "img", "url": "$flag.png"}, {"type": "btn", "url": "$flag2.png", "overUrl": "$flag.png"})",
         "POPUP_LOADED ", 2},
        {R"({"type": "img", "url": "$colors.moviq"}, {"type": "sound", "url": "$flag.png"})",
         "POPUP_LOAD_FAILED ", 0},
        {R"({"type": "img", "url": "$still.moviq"})", "POPUP_LOAD_FAILED ", 0},
    };
    for (const auto& [assets, outcome, pictures] : cases) {
        const Value campaign = panel(assets);
        // Does not use show(), which would wait for the files first: here the popup is built while
        // downloads are still under way.
        factory->updateFileCache(factory->getFilesForEvent(campaign));
        const auto popup = factory->buildPopup(campaign);
        listenTo(*popup);
        EXPECT_FALSE(popup->isLoaded());
        wait(0.1);
        EXPECT_THAT(newlyHeard(), ElementsAre(outcome)) << assets;
        EXPECT_EQ(popup->displayObject().numChildren(), pictures) << assets;
    }
    EXPECT_TRUE(factory->filesValid({HOST + "flag.png"}));  // an invalid popup does not affect valid files
    // A campaign without a popup is an error and throws, whereas a file that failed to load gives
    // null.
    EXPECT_THROW(factory->buildPopup(Value::object()), APIError);
}

TEST_F(CampaignPopups, pass_on_one_plain_click_and_every_one_of_a_swappable_button) {
    const auto popup = show(panel(R"(
        {"type": "btn", "id": "ok", "url": "$flag.png"},
        {"type": "btn", "id": "more", "url": "$flag.png", "x": 130, "swappable": true},
        {"type": "text", "width": 300, "height": 200, "text": "lies above them"})"));
    // The first button covers x from 0 to 100, the second from 130 to 230. The text above both
    // must let the taps through. In two rounds the plain button reports once and the swappable one
    // twice.
    for (int i = 0; i < 2; ++i) {
        tap({20, 20});
        tap({150, 20});
    }
    EXPECT_THAT(newlyHeard(), ElementsAre("BUTTON_CLICK ok", "TRANSITION_BUTTON_CLICK more",
                                          "TRANSITION_BUTTON_CLICK more"));
    // Allows the plain button to report one more click.
    popup->rearm();
    tap({20, 20});
    EXPECT_THAT(newlyHeard(), ElementsAre("BUTTON_CLICK ok"));
}

TEST_F(CampaignPopups, swap_their_assets) {
    const auto popup = show(panel(R"(
        {"type": "img", "id": "back", "url": "$flag.png"},
        {"type": "btn", "id": "ok", "url": "$flag.png"},
        {"type": "text", "id": "code", "input": true, "text": "your code", "width": 300, "height": 40, "y": 140},
        {"type": "btn", "id": "again", "swapId": "ok", "defaultAsset": false, "url": "$flag.png", "x": 130},
        {"type": "text", "id": "bad", "swapId": "message", "defaultAsset": false, "text": "No!"})"));
    const rt::Container& panel = popup->displayObject();
    // Two of the five assets have defaultAsset set to false and stay out until they are swapped
    // in.
    EXPECT_EQ(panel.numChildren(), 3);
    EXPECT_EQ(popup->getText("code"), "your code");
    // An asset that is not a text gives no value, which differs from an empty text.
    EXPECT_EQ(popup->getText("back"), std::nullopt);
    // The input field lies between y 140 and 180, so this tap puts the cursor into it. What is
    // typed then replaces the initial text.
    tap({20, 160});
    runtime().input().type("juice");
    EXPECT_EQ(popup->getText("code"), "juice");

    // The place of "ok" outlives its removal, so "again" can still move into it; an unknown id is
    // ignored. Nothing holds the place "message" yet, so "bad" is added at the end: 3 - 1 + 1 + 1
    // = 4.
    popup->removeAsset("ok");
    popup->removeAsset("nobody");
    popup->swapAsset("again");
    popup->swapAsset("bad");
    ASSERT_EQ(panel.numChildren(), 4);
    EXPECT_EQ(panel.childAt(1).x(), 130);  // the new asset takes the place of the old one
    // Once swapped in, an asset goes by its swapId. The click below is likewise reported as "ok",
    // not "again".
    EXPECT_EQ(popup->getText("message"), "No!");
    tap({150, 20});
    EXPECT_THAT(newlyHeard(), ElementsAre("TRANSITION_BUTTON_CLICK ok"));

    // Off the stage the panel no longer gives its texts, and a late swap or dispose must do no
    // harm.
    popup->displayObject().removeFromParent();
    EXPECT_EQ(popup->getText("message"), std::nullopt);
    popup->swapAsset("again");
    popup->dispose();
}

// ---- clips of four frames, at ten a second ----

TEST_F(CampaignPopups, play_a_clip_once_at_its_own_rate_or_at_theirs) {
    struct Case {
        const char* settings;
        std::vector<int> frames;  // the frames shown after 0.05, 0.25, 0.45 ... seconds
    };
    // At ten frames a second the clip is at frame 2 after 0.25 seconds and then rests on frame 3.
    // A delay of 200 ms moves everything back by one sample. At five a second the clip lasts 0.8
    // seconds; with "int" 400 and "prob" 1 it starts again at 1.2, so the sample at 1.25 shows
    // frame 0.
    const Case cases[] = {
        {"null", {0, 2, 3, 3, 3}},
        {R"({"delay": 200})", {0, 0, 2, 3, 3}},
        {R"({"frameRate": 5})", {0, 1, 2, 3, 3}},
        {R"({"frameRate": 5, "int": 400, "prob": 1})", {0, 1, 2, 3, 3, 3, 0, 1}},
    };
    for (const auto& [settings, frames] : cases) {
        const auto popup =
            show(panel(std::string(R"({"type": "img", "url": "$colors.moviq", "moviq": )") + settings + "}"));
        // Shifts the samples to the middle of a frame, away from the moments when it changes.
        wait(0.05);
        std::vector<int> seen;
        for (std::size_t i = 0; i < frames.size(); ++i, wait(0.2))
            seen.push_back(all<rt::FrameClip>().at(0)->currentFrame());
        EXPECT_EQ(seen, frames) << settings;
        // Otherwise the next case would find this clip first.
        popup->displayObject().removeFromParent();
    }
}

TEST_F(CampaignPopups, wait_for_the_last_scene_of_a_clip_before_they_pass_a_click_on) {
    // Bounds count from 1 and include both ends, so [1, 2] are the frames 0 and 1. The second clip
    // ends its outro after 1/60 of a second, much sooner than the first, and the click has to wait
    // for the slower one.
    const auto popup = show(panel(R"({"type": "btn", "id": "ok", "url": "$flag.png", "x": 100},
        {"type": "img", "url": "$colors.moviq", "moviq": {"phases": {
            "intro": {"frameRate": 10, "bounds": [1, 2]},
            "idle": [{"frameRate": 10, "bounds": [3, 3], "weight": 3}],
            "outro": {"frameRate": 10, "bounds": [4, 4], "startDelay": 300}}}},
        {"type": "img", "url": "$colors.moviq", "moviq": {"phases": {
            "idle": [{"frameRate": 60, "bounds": [1, 1]}], "outro": {"frameRate": 60, "bounds": [2, 2]}}}})"));
    rt::FrameClip& clip = *all<rt::FrameClip>().at(0);
    // The intro shows frames 0 and 1 for a tenth of a second each; then idle holds frame 2 until
    // somebody clicks.
    for (const int frame : {0, 1, 2, 2, 2}) {
        EXPECT_EQ(clip.currentFrame(), frame);
        wait(0.11);
    }
    // The outro takes its delay of 300 ms and one frame of 100 ms, 0.4 seconds in all. The click
    // is therefore still held back after 0.2 seconds and has come after 0.7. The second round
    // shows that rearm() restores the whole sequence.
    for (int i = 0; i < 2; ++i) {
        tap({120, 20});
        wait(0.2);
        EXPECT_THAT(newlyHeard(), IsEmpty());
        wait(0.5);
        EXPECT_EQ(clip.currentFrame(), 3);
        EXPECT_THAT(newlyHeard(), ElementsAre("BUTTON_CLICK ok"));
        popup->rearm();
    }
}

TEST_F(CampaignPopups, refuse_clips_without_scenes_to_play) {
    // An outro alone is not enough, bounds need exactly two numbers, and each scene needs a frame
    // rate. Idle scenes are numbered in the complaint, as in "idle-0".
    const std::pair<const char*, const char*> cases[] = {
        {R"({"outro": {"frameRate": 10, "bounds": [1, 4]}})", "Missing intro and idle phases for "},
        {R"({"intro": {"frameRate": 10, "bounds": [1, 2, 3]}})",
         "Missing/Invalid Moviq phase bounds in phase intro"},
        {R"({"idle": [{"bounds": [1, 2]}]})", "Missing Moviq framerate in phase idle-0"},
    };
    for (const auto& [phases, complaint] : cases) {
        const Value campaign = panel(
            std::string(R"({"type": "img", "url": "$colors.moviq", "moviq": {"phases": )") + phases + "}}");
        fetch(campaign);
        // Caught by hand because the message is checked too. The exception has to come from
        // buildPopup itself, not later as a failed load.
        try {
            factory->buildPopup(campaign);
            ADD_FAILURE() << phases;
        } catch (const APIError& error) {
            EXPECT_THAT(error.what(), HasSubstr(complaint));
        }
    }
}

TEST_F(CampaignPopups, wake_an_interactive_clip_once) {
    const auto popup = show(campaign(R"({"type": "interactive", "url": "$colors.moviq", "id": "fish",
        "activeHeight": 100, "inactiveWidth": 80, "inactiveHeight": 40, "activateType": "click",
        "deactivateTime": 5000})"));
    rt::FrameClip& clip = *all<rt::FrameClip>().at(0);
    tap({4, 4});  // no effect: until the clip is active, only its lower left corner reacts
    EXPECT_FALSE(clip.playing());
    // Asleep, the clip reacts in an area 80 wide and 40 high at the bottom of its 100, so y runs
    // from 60 to 100. The tap that wakes it is not passed on; once awake, it also reacts at {4,
    // 4}.
    tap({70, 70});
    EXPECT_TRUE(clip.playing());
    EXPECT_THAT(newlyHeard(), IsEmpty());
    tap({4, 4});
    EXPECT_THAT(newlyHeard(), ElementsAre("BUTTON_CLICK fish"));
    // The deactivateTime of 5000 ms is over: the clip stops, and a tap neither wakes it again nor
    // is reported.
    wait(5);
    EXPECT_FALSE(clip.playing());
    tap({70, 70});
    EXPECT_FALSE(clip.playing());
    EXPECT_THAT(newlyHeard(), IsEmpty());
    // An interactive popup has no assets to exchange and says so with an exception.
    EXPECT_THROW(popup->swapAsset("fish"), APIError);
    popup->dispose();

    const auto awake = show(campaign(R"({"type": "interactive", "url": "$colors.moviq", "id": "frog",
        "activeHeight": 100, "inactiveWidth": 80, "inactiveHeight": 40,
        "deactivateBtn": {"url": "$flag.png", "id": "off", "x": 200}})"));
    tap({4, 4});
    // Hits the deactivateBtn, which begins at x 200, and stops the clip. Of the three taps two are
    // reported, both under the clip's id; "off" never appears.
    tap({250, 4});
    EXPECT_FALSE(all<rt::FrameClip>().at(0)->playing());
    tap({70, 70});
    EXPECT_THAT(newlyHeard(), ElementsAre("BUTTON_CLICK frog", "BUTTON_CLICK frog"));
    awake->dispose();
}

}  // namespace
