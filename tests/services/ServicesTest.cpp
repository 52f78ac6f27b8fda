#include "services/ServicesManager.h"
#include "services/bus/DispatcherUtil.h"
#include "services/bus/NotificationType.h"
#include "support/Ground.h"

#include <gmock/gmock.h>

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

struct Journal : rt::Object {
    static constexpr rt::Name NAME = "Journal";
    std::shared_ptr<std::vector<std::string>> lines = std::make_shared<std::vector<std::string>>();
};

struct Juicer;

struct Barman : IService {
    static constexpr rt::Name NAME = "Barman";
    explicit Barman(Journal& journal) : journal(journal) {}
    void injectDependencies(ServicesManager&) override;
    void ending() override { journal.lines->push_back("Barman ends"); }

    Journal& journal;
    Juicer* juicer = nullptr;
};

struct Juicer : IService {
    static constexpr rt::Name NAME = "Juicer";
    void injectDependencies(ServicesManager& services) override {
        barman = &services.getService<Barman, Journal>();
        lines = barman->journal.lines;
        lines->push_back("Juicer is set up");
    }
    void ending() override { lines->push_back("Juicer ends"); }

    Barman* barman = nullptr;
    std::shared_ptr<std::vector<std::string>> lines;
};

void Barman::injectDependencies(ServicesManager& services) {
    juicer = &services.getService<Juicer>();
}

struct Quests : rt::Object {
    static constexpr rt::Name NAME = "Quests";
};
struct NewQuests : Quests {
    static constexpr rt::Name NAME = "NewQuests";
};
struct NewestQuests : Quests {
    static constexpr rt::Name NAME = "NewestQuests";
};
const ServiceClass<NewQuests> newQuests;
const ServiceClass<NewestQuests> newestQuests;
const ServiceClass<Journal> journal;

}  // namespace

TEST(Services, two_may_ask_for_each_other_and_each_outlives_whoever_asked_for_it) {
    ServicesManager services;
    Barman& barman = services.getService<Barman, Journal>();
    EXPECT_EQ(barman.juicer->barman, &barman);
    EXPECT_EQ(&services.getService("*Barman"), &barman);

    const auto lines = barman.journal.lines;
    services.resetServices();
    EXPECT_THAT(*lines, ElementsAre("Juicer is set up", "Barman ends", "Juicer ends"));
    EXPECT_FALSE(services.hasService<Barman>());
}

TEST(Services, the_configuration_redirects_by_one_step_and_keeps_what_is_built) {
    ServicesManager services;
    Quests& old = services.getService<Quests>();

    services.setConfig({{"Quests", "NewQuests"}, {"NewQuests", "NewestQuests"}});
    Quests& redirected = services.getService<Quests>();
    EXPECT_TRUE(dynamic_cast<NewQuests*>(&redirected));

    services.setConfig({});
    EXPECT_EQ(&services.getService<Quests>(), &old);
    EXPECT_EQ(&services.getService<NewQuests>(), &redirected);
}

TEST(Services, a_name_that_leads_nowhere_or_to_a_stranger_is_refused) {
    ServicesManager services;
    EXPECT_THAT([&] { services.getService("*Nobody"); },
                ThrowsMessage<ServiceError>("Class '*Nobody' not found (or not public)"));

    services.setConfig({{"Quests", "Nobody"}});
    EXPECT_THAT([&] { services.getService<Quests>(); },
                ThrowsMessage<ServiceError>(HasSubstr("'Quests' not found")));
    services.setConfig({{"Quests", "Journal"}});
    EXPECT_THAT([&] { services.getService<Quests>(); },
                ThrowsMessage<ServiceError>(HasSubstr("Unable to coerce")));
}

TEST(Locator, the_network_is_announced_when_it_changes_and_the_background_every_time) {
    test::Ground ground;
    const auto probe = rt::make<test::Probe>();
    std::vector<bool> network, background;
    probe->on(bus(), NotificationType::NETWORK_STATUS_CHANGED,
              [&](bool online) { network.push_back(online); });
    probe->on(bus(), NotificationType::APP_BACKGROUND_STATUS, [&](bool away) { background.push_back(away); });

    for (const bool value : {true, false, false, true}) {
        Singleton::setNetworkAvailable(value);
        Singleton::setAppInBackground(value);
    }
    EXPECT_THAT(network, ElementsAre(false, true));
    EXPECT_THAT(background, ElementsAre(true, false, false, true));
}

TEST(Locator, tasks_wait_for_the_player_to_come_back_and_run_once_in_order) {
    test::Ground ground;
    std::string done;
    Singleton::executeInForeground([&] { done += "a"; });
    Singleton::setAppInBackground(true);
    Singleton::executeInForeground([&] { done += "b"; });
    Singleton::executeInForeground([&] { done += "c"; });
    EXPECT_EQ(done, "a");

    Singleton::setAppInBackground(false);
    Singleton::setAppInBackground(false);
    EXPECT_EQ(done, "abc");
}

TEST(Locator, only_web_pages_open_and_offline_only_on_demand) {
    test::Ground ground;
    std::vector<std::string> opened;
    const rt::LogListener log([&](rt::LogLevel, std::string_view, std::string_view line) {
        if (line.starts_with("Opening")) opened.emplace_back(line);
    });
    Singleton::openPage("file:///etc/hostname");
    Singleton::setNetworkAvailable(false);
    Singleton::openPage("https://hollowmere.example/sale");
    Singleton::openPage("https://hollowmere.example/terms", Singleton::Offline::OpenAnyway);
    EXPECT_THAT(opened, ElementsAre(HasSubstr("/terms")));
}

TEST(Bus, pieces_that_land_together_say_so_once_on_whatever_dispatcher) {
    test::Ground ground;
    const auto probe = rt::make<test::Probe>();
    const auto other = rt::make<rt::EventDispatcher>();
    constexpr rt::Message<> LANDED{"landed"};
    int heard = 0;
    probe->on(bus(), LANDED, [&] { ++heard; });
    probe->on(*other, LANDED, [&] { ++heard; });

    for (int frame = 1; frame <= 2; ++frame) {
        ground.runtime().step();
        DispatcherUtil::dispatchOnceWithin(bus(), LANDED.name);
        DispatcherUtil::dispatchOnceWithin(*other, LANDED.name);
        EXPECT_EQ(heard, frame);
    }
    DispatcherUtil::dispatchOnceWithin(bus(), LANDED.name, 0);
    EXPECT_EQ(heard, 3);
}
