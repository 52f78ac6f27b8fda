#include "data/formats/Json.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/core/Injector.h"
#include "services/gs/core/PlatformUtils.h"
#include "services/gs/crm/CampaignEvents.h"
#include "services/gs/crm/CustomerRelationshipManager.h"
#include "support/Services.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::HasSubstr, testing::StartsWith;

namespace {

struct Campaigns : testing::Test, test::Services {
    using Offer = rt::Ref<gs::CustomerRelationshipEvent>;

    static gs::CustomerRelationshipManager& crm() {
        return Singleton::gs().services().get<gs::CustomerRelationshipManager>();
    }

    // Sets the server's campaigns, and fetches them. Triggers are written as {name: trigger}.
    void offer(const Value& campaigns, const Value& triggers) {
        Value document = Value::object({{"campaigns", campaigns}, {"triggers", triggers}});
        for (const auto& [id, campaign] : campaigns.members())
            if (!campaign.has("popup")) document.set({"campaigns", id, "popup"}, "box");
        server().content("campaigns", rt::toJson(document));
        server().content("popups",
                         R"({"box": {"width": 10, "height": 10}, "panel": {"type": "sale_panel"}})");
        fetch();
    }
    void fetch() {
        wait(0.2);
        crm().onDeeplink("hollowmere://CRM/RESET/now");
        wait(0.2);
    }
    void offerOne(const char* campaign) {
        offer(Value::object({{"a", parseJson(campaign)}}),
              parseJson(R"({"t": {"type": "seq", "events": ["a"]}})"));
    }
    static std::string next(const char* trigger = "t") {
        const Offer event = crm().checkForEvent(trigger);
        return event ? event->eventId() : "";
    }
    std::vector<test::TestServer::Heard> heard(std::string_view operation) {
        auto all = server().requests();
        std::erase_if(all, [&](const auto& request) {
            return !request.name.starts_with("crm/") || !request.name.ends_with(operation);
        });
        return all;
    }
    void show(const Offer& event) { stage().addChild(event->popup()->displayObject()); }
    static void click(const Offer& event, const char* button) {
        event->popup()->send(gs::PopupEvent::BUTTON_CLICK, {Value::object({{"id", button}})});
    }
};

TEST_F(Campaigns, are_asked_for_once_a_minute_and_at_once_when_language_or_player_change) {
    wait(1);
    const auto asked = [this](double seconds, auto change) {
        const std::size_t before = heard("check").size();
        wait(seconds);
        change();
        wait(0.5);
        return heard("check").size() - before;
    };
    const auto comeBack = [this] { stage().send(rt::ACTIVATE); };
    EXPECT_EQ(heard("check").size(), 1u);
    EXPECT_EQ(asked(30, comeBack), 0u);
    EXPECT_EQ(asked(31, comeBack), 1u);
    EXPECT_EQ(asked(1, [] { Singleton::gs().setGameLocale("de-DE"); }), 1u);
    EXPECT_EQ(asked(1, [] { crm().onDeeplink("x://CRM/RESET/day%3D3%26a%20b%3D%C3%A4/more"); }), 1u);
    EXPECT_EQ(heard("check").back().request.query["l"], "de-DE");
    EXPECT_EQ(heard("check").back().request.query["day"], "3");
    EXPECT_EQ(heard("check").back().request.query["a%20b"], "%C3%A4");

    const auto reconnect = [] {
        Singleton::setNetworkAvailable(false);
        Singleton::setNetworkAvailable(true);
    };
    EXPECT_EQ(asked(1, reconnect), 0u);
    server().down();
    EXPECT_EQ(asked(61, comeBack), 1u);
    server().up();
    EXPECT_EQ(asked(1, reconnect), 1u);

    const std::string check = heard("check").back().name;
    server().trouble(check, test::Late{1000});
    offerOne("{}");  // this response comes after the response to the next request
    offer(Value::object({{"b", Value::object()}}), parseJson(R"({"t": {"type": "seq", "events": ["b"]}})"));
    wait(2);
    EXPECT_EQ(next(), "b");
    server().trouble(check, test::Silent{});
    Singleton::gs().setGameLocale("fr-FR");
    EXPECT_EQ(next(), "");  // the old campaign is in another language

    server().content("popups", R"({"box": {"width": 9, "height": 9, "assets": [
        {"type": "img", "url": "https://hollowmere.example/files/nowhere.png"}]}})");
    const auto nothing = [] {};
    EXPECT_EQ(asked(95, nothing), 1u);  // the response is missing
    EXPECT_EQ(asked(95, nothing), 0u);
    EXPECT_EQ(next(), "");
    EXPECT_EQ(asked(61, nothing), 1u);  // a picture is missing
}

TEST_F(Campaigns, are_offered_only_while_all_that_they_ask_for_holds) {
    const std::string time = std::to_string(rt::now()), later = std::to_string(rt::now() + 60'000);
    const std::pair<std::string, bool> cases[] = {
        {R"({})", true},
        {R"({"startTime": )" + time + "}", true},
        {R"({"startTime": )" + later + "}", false},
        {R"({"endTime": )" + later + "}", true},
        {R"({"endTime": )" + time + "}", false},
        {R"({"ts": )" + time + "}", false},
        {R"({"completes": 0, "limits": {"total": 0}})", true},
        {R"({"delay": {"t": 99, "u": 0}})", false},
        {R"({"clientLimitations": ["currentTime > 5", "promosSeen.total.a != 1"]})", true},
        {R"({"clientLimitations": ["currentTime < 5"]})", false},
        {R"({"linkedTrigger": "gone"})", false},
        {R"({"linkedTrigger": "other"})", true},
        {R"({"linkedTrigger": "t"})", false},
        {R"({"popup": "panel"})", false},
        {R"({"popup": "missing"})", false}};
    for (const auto& [campaign, offered] : cases) {
        offer(Value::object({{"a", parseJson(campaign)}, {"b", Value::object()}}),
              parseJson(
                  R"({"t": {"type": "seq", "events": ["a"]}, "other": {"type": "seq", "events": ["b"]}})"));
        EXPECT_EQ(next(), offered ? "a" : "") << campaign;
    }
    EXPECT_EQ(next("unknown"), "");
}

TEST_F(Campaigns, take_turns_or_chances_or_come_one_after_another) {
    const Value all =
        parseJson(R"({"a": {}, "b": {"startTime": 9e15}, "c": {}, "d": {}, "e": {"delay": {"later": 2}}})");
    offer(all, parseJson(R"({"turns": {"type": "seq", "events": ["a", "b", "c", "d"]},
        "chance": {"type": "rand", "events": [{"id": "a", "weight": 1}, {"id": "b", "weight": 90}, {"id": "c", "weight": 3}]},
        "none": {"type": "rand", "events": [{"id": "a", "weight": 0}]},
        "later": {"type": "seq", "events": ["e"]},
        "all": {"type": "wat", "events": ["c", "b", "a"]}, "odd": {"type": "odd", "events": ["a"]}})"));
    const auto take = [] { return next("turns"); };
    EXPECT_THAT((std::vector{take(), take(), take(), take()}), ElementsAre("a", "c", "d", "a"));
    EXPECT_TRUE(crm().isEventAvailable("turns"));
    EXPECT_EQ(take(), "d");
    EXPECT_EQ(next("later") + next("later"), "");
    EXPECT_EQ(next("later"), "e");

    std::map<std::string, int> drawn;
    for (int i = 0; i < 1000; ++i) ++drawn[next("chance")];
    EXPECT_EQ(drawn["a"] + drawn["c"], 1000);
    EXPECT_NEAR(drawn["c"], 750, 60);
    EXPECT_EQ(next("none") + next("odd"), "");

    const Offer waterfall = crm().checkForEvent("all");
    EXPECT_EQ(waterfall->eventId(), "");
    EXPECT_TRUE(waterfall->hasNext() && waterfall->eventId() == "c");
    EXPECT_TRUE(waterfall->hasNext() && waterfall->eventId() == "a");
    EXPECT_FALSE(waterfall->hasNext() || waterfall->popup());
}

TEST_F(Campaigns, that_lead_to_one_another_without_end_are_not_offered) {
    Value campaigns = Value::object(), triggers = Value::object();
    for (int depth = 0; depth < 8; ++depth) {
        Value ids = Value::array();
        for (int i = 0; i < 9; ++i) {
            const std::string id = std::to_string(depth) + "-" + std::to_string(i);
            campaigns.set(id, Value::object({{"linkedTrigger", std::to_string(depth + 1)}}));
            ids.add(id);
        }
        triggers.set(std::to_string(depth), Value::object({{"type", "seq"}, {"events", ids}}));
    }
    campaigns.set("7-0", Value::object({{"linkedTrigger", "0"}}));
    offer(campaigns, triggers);
    EXPECT_EQ(next("0"), "");
}

TEST_F(Campaigns, rest_after_they_were_seen_and_the_server_remembers_it) {
    offerOne(R"({"cooldown": 60000, "limits": {"total": 2}})");
    show(crm().checkForEvent("t"));
    EXPECT_EQ(next(), "");
    wait(60.1);
    const auto afterTheFirst = server().snapshot();
    const Offer second = crm().checkForEvent("t");
    show(second);
    wait(61);
    EXPECT_EQ(next(), "");
    EXPECT_EQ(heard("seen").size(), 2u);
    const auto afterTheSecond = server().snapshot();
    server().restore(afterTheFirst);
    fetch();
    EXPECT_EQ(next(), "");  // the device remembers the completion
    server().restore(afterTheSecond);

    restart();
    wait(1);
    EXPECT_EQ(next(), "");
    server().loseFile();
    wait(1);
    restart();
    wait(1);
    EXPECT_EQ(next(), "a");
}

TEST_F(Campaigns, that_run_out_go_on_while_the_game_is_closed) {
    offerOne(R"({"timer": "pack", "runTime": 3600000})");
    const Offer first = crm().checkForEvent("t");
    const double end = first->expireAt();
    show(first);
    wait(1);
    restart(1800);
    wait(1);
    EXPECT_NEAR(crm().checkForEvent("t")->expireAt(), end, 1000);
    restart(1800);
    wait(1);
    EXPECT_EQ(next(), "");
}

TEST_F(Campaigns, that_were_taken_stay_taken_though_the_report_was_lost) {
    offerOne(R"({"completes": 1})");
    const auto reportsGo = [this](test::Trouble how) {
        const std::string check = heard("check").back().name;
        server().trouble(check.substr(0, check.rfind('/')) + "/completed", how);
    };
    reportsGo(test::Status{503});
    crm().checkForEvent("t")->complete();
    EXPECT_EQ(next(), "");
    wait(4);
    reportsGo(test::AnswerLost{});
    restart();
    wait(12);
    EXPECT_EQ(next(), "");
    restart(61);
    wait(3);
    EXPECT_EQ(next(), "");
    EXPECT_EQ(heard("completed").size(), 3u);
    restart();
    wait(1);
    EXPECT_EQ(next(), "");
    EXPECT_EQ(heard("completed").size(), 3u);  // the last completion was confirmed

    offerOne(R"({"actionIds": [4, 7]})");
    crm().checkForEvent("t")->complete();
    EXPECT_EQ(heard("completed").back().body["actionIds"], "4,7");
    offerOne(R"({"actionIds": [1, 7.0]})");
    EXPECT_EQ(next(), "");
}

TEST_F(Campaigns, are_prepared_for_their_trigger_and_player) {
    const gs::NEXHandler::Extension device("com.vantor.mobile.VantorMobile",
                                           {{"appInstalled", [](auto given) { return given[0] == "pier"; }}});
    offer(parseJson(R"({
        "a": {"runTime": 3600000, "endTime": 1800000001000, "assignmentEndtime": true, "completes": 3,
              "overrides": {"t": [["data.amount", 9]]}, "data": {"amount": 1,
              "link": "https://hollowmere.example/?w={{trigger}}&n={{event.data.amount}}&m={{none}}&{{a-b}}"}},
        "b": {"data": {"link": "x", "deeplink": "pier://x", "appScheme": "pier"}},
        "c": {"data": {"link": "x", "deeplink": "lake://x", "appScheme": "lake"}}})"),
          parseJson(
              R"({"t": {"type": "seq", "events": ["a"]}, "u": {"type": "seq", "events": ["a", "b", "c"]}})"));
    const Offer first = crm().checkForEvent("t");
    EXPECT_EQ(first->data()["link"], "https://hollowmere.example/?w=t&n=9&m=null&{{a-b}}");
    EXPECT_EQ(first->expireAt(), rt::now() + 3'600'000);
    wait(1.5);
    EXPECT_EQ(first->timeLeft(), 3599);
    const Offer second = crm().checkForEvent("u");
    EXPECT_EQ(second->data()["amount"], 1);
    EXPECT_EQ(second->expireAt(), first->expireAt());
    const auto link = [] { return crm().checkForEvent("u")->data()["link"].toString(); };
    EXPECT_EQ(link(), "pier://x");
    EXPECT_EQ(link(), "x");
}

TEST_F(Campaigns, tell_the_page_they_lead_to_who_saw_them) {
    offerOne(R"({"data": {"link": "https://hollowmere.example/?a=1"}})");
    const Offer event = crm().checkForEvent("t");
    EXPECT_TRUE(event->hasNext());
    EXPECT_FALSE(event->hasNext());
    show(event);
    EXPECT_THAT(event->data()["link"].toString(),
                testing::MatchesRegex("https://hollowmere.example/\\?a=1&click_id=[0-9]+-[a-zA-Z0-9]+"));
    event->data().set("bundleId", "a");
    EXPECT_EQ(event->data()["bundleId"], "a");
}

// ---- promo codes ----

// A popup with a text input, which records what it shows.
struct CodePopup : gs::Popup {
    explicit CodePopup(std::string typed) : typed(std::move(typed)) {}
    bool isLoaded() const override { return true; }
    bool hasDisplayObject() const override { return true; }
    rt::Container& displayObject() const override { return *box; }
    const Value& data() const override { return none; }
    gs::FileCache assets() const override { return {}; }
    std::optional<std::string> getText(std::string_view) const override { return typed; }
    void removeAsset(std::string_view name) override { log += " -" + std::string(name); }
    void swapAsset(std::string_view name) override { log += " " + std::string(name); }
    void rearm() override {}
    void dispose() override {}

    std::string typed, log;
    Value none;
    rt::Ref<rt::Container> box = rt::make<rt::Container>();
};

struct PromoCodes : Campaigns {
    PromoCodes() {
        server().content("campaigns", R"({"codes": {"FRESHJUICE": {"group": "summer", "items": [
            {"id": "coins", "subtype": "coins", "amount": 100}]}, "SPILT": {"items": [{"amount": "many"}]}}})");
        wait(0.5);
    }

    // `open` opens the popup, and `after` returns what it shows after a click.
    void open(const char* typed) {
        popup = rt::make<CodePopup>(typed);
        event = rt::make<gs::DefaultCustomerRelationshipEvent>(
            crm(), Singleton::gs().services().get<gs::SystemServices>(), "promo_code",
            gs::Campaign{"code", parseJson(R"({"type": "deep_link", "data": {"type": "promo_code"}})"),
                         popup});
        event->onRedeemed(
            [this](const Value& promo) { return paid.insert(promo["code"].toString()).second; });
        probe->on(*popup, gs::PopupEvent::BUTTON_CLICK,
                  [this](const gs::PopupEvent& click) { left = click.id(); });
    }
    std::string after(const char* button, double seconds = 0.5) {
        popup->log.clear();
        click(event, button);
        wait(seconds);
        return popup->log;
    }

    rt::Ref<CodePopup> popup;
    rt::Ref<gs::DefaultCustomerRelationshipEvent> event;
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
    std::set<std::string> paid;
    std::string left;
};

TEST_F(PromoCodes, pay_once_and_say_what_is_wrong_with_the_others) {
    const std::pair<const char*, const char*> cases[] = {
        {"", " -ok loading err_action_btn -message err_invalid"},
        {"STALEJUICE", " -ok loading err_action_btn -message err_invalid"},
        {"SPILT", " -ok loading err_action_btn -message err_invalid"},
        {" freshjuice", " -ok loading -message success"}};
    for (const auto& [typed, shown] : cases) {
        open(typed);
        EXPECT_EQ(after("ok"), shown) << typed;
        EXPECT_EQ(left, "");
        const bool won = typed == cases[3].first;
        after(won ? "ok" : "close");  // the code is settled, so this only closes the popup
        EXPECT_EQ(std::exchange(left, ""), won ? "ok" : "cancel") << typed;
    }
    EXPECT_EQ(event->data()["items"][0]["amount"], 100);
    EXPECT_THAT(paid, ElementsAre("FRESHJUICE"));

    open("FRESHJUICE");
    EXPECT_THAT(after("ok"), testing::EndsWith("err_invalid"));
    const auto theirs = [this] {
        return server().player("b").call("promocode.redeem", Value::object({{"code", "FRESHJUICE"}}));
    };
    EXPECT_EQ(theirs()["success_state"], "success");
    server().player("b").post("dsu", parseJson(R"({"u": {"claims": {"promoCode/FRESHJUICE": 1}}})"));
    EXPECT_EQ(theirs()["success_state"], "err_invalid");  // as after a reinstall, before the copy comes back
}

TEST_F(PromoCodes, whose_answer_was_lost_pay_days_later) {
    server().trouble("promocode.redeem", test::AnswerLost{});
    open("FRESHJUICE");
    EXPECT_THAT(after("ok", 40), testing::EndsWith("err_connection"));
    runtime().time().advance(3 * 86'400);
    open("FRESHJUICE");
    after("ok");
    EXPECT_THAT(paid, ElementsAre("FRESHJUICE"));
}

TEST_F(PromoCodes, are_asked_about_once_and_pay_though_the_popup_has_gone) {
    server().trouble("promocode.redeem", test::Late{3000});
    open("FRESHJUICE");
    after("ok");
    after("ok");
    after("close");
    EXPECT_EQ(left, "cancel");
    event = nullptr;
    wait(4);
    EXPECT_THAT(paid, ElementsAre("FRESHJUICE"));
    EXPECT_EQ(server().requests("promocode.redeem").size(), 1u);

    open("OTHER");
    server().trouble("promocode.redeem", test::Silent{});
    EXPECT_THAT(after("ok", 40), testing::EndsWith("err_connection"));
}

}  // namespace
