#include "data/formats/Json.h"
#include "services/BaseStartupManager.h"
#include "services/Singleton.h"
#include "services/bus/GameCommandDispatcher.h"
#include "support/Ground.h"

#include <gtest/gtest.h>

using namespace game;

TEST(TextCommands, are_cut_into_a_name_and_parameters) {
    const struct {
        const char *text, *name, *param;
    } cases[] = {
        {"", "", "{}"},
        {"cancel_booster", "cancel_booster", "{}"},
        {"booster -type single_block_breaker", "booster", R"({"type":"single_block_breaker"})"},
        {R"(say -text "two words" -id 2 -to "a b")", "say", R"({"text":"two words","id":2,"to":"a b"})"},
        {R"(show -at [1,2] -on true -o {"k":"x y"})", "show", R"({"at":[1,2],"on":true,"o":{"k":"x y"}})"},
        {"say -a \"x\ty\" -b x&nbsp;y", "say", R"({"a":"x y","b":"x y"})"},
        {"say type 1 -k 1 -k 2", "say", R"({"ype":1,"k":2})"},
        {"say -n 007 -empty  -last", "say", R"({"n":"007","empty":""})"},
        {R"(say -a "open -b 1)", "say", R"({"a":"\"open","b":1})"},
        {R"("my name" -a 1)", "\"my&nbsp;name\"", R"({"a":1})"},
    };
    for (const auto& [text, name, param] : cases) {
        const GameCommand command = GameCommand::fromString(text);
        EXPECT_EQ(command.name, name) << text;
        EXPECT_EQ(rt::toJson(command.param), param) << text;
    }
}

TEST(TextCommands, reach_those_who_listen_for_their_name) {
    test::Ground ground;
    const auto probe = rt::make<test::Probe>();
    GameCommandDispatcher& commands = Singleton::gameCommandDispatcher();
    std::string started;
    probe->on(commands, GameCommandEvent{"booster"},
              [&](const GameCommand& command) { started += command.param["type"].text(); });

    commands.executeCommandFromString("nobody -type listens");
    commands.executeCommandFromString("booster -type spoon");
    EXPECT_EQ(started, "spoon");
}

namespace {

struct Task : ICommand {
    enum Pace { AtOnce, Later };
    Task(std::string& journal, char letter, Pace pace) : journal(journal), letter(letter), pace(pace) {}

    rt::Name className() const override { return "Task"; }
    void execute() override {
        journal += letter;
        if (pace == AtOnce) send(rt::COMPLETE);
    }

    std::string& journal;
    char letter;
    Pace pace;
};

struct Queue : BaseStartupManager {
    using BaseStartupManager::addCommand;
};

}  // namespace

TEST(StartupQueue, runs_its_tasks_one_by_one_and_hears_each_only_once) {
    test::Ground ground;
    const auto probe = rt::make<test::Probe>();
    const auto queue = rt::make<Queue>();
    std::string journal;
    probe->on(*queue, rt::COMPLETE, [&] { journal += '.'; });

    const auto slow = rt::make<Task>(journal, 'b', Task::Later);
    queue->addCommand(rt::make<Task>(journal, 'a', Task::AtOnce));
    queue->addCommand(slow);
    queue->addCommand(rt::make<Task>(journal, 'c', Task::AtOnce));
    queue->start();
    EXPECT_EQ(journal, "ab");

    slow->send(rt::COMPLETE);
    slow->send(rt::COMPLETE);
    EXPECT_EQ(journal, "abc.");
}
