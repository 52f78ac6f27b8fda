// Plays the real game off screen from a list of steps, and writes pictures of it.
#include "Steps.h"

#include "data/formats/Json.h"
#include "support/Gallery.h"
#include "support/TestServer.h"

#include <fstream>
#include <gtest/gtest.h>
#include <iostream>

namespace {

// Ends with the heading "Steps:" because main prints describeSteps right after it. The options are
// listed by hand, so a new one in readPlan or readOption needs its line here.
constexpr const char* USAGE = R"(usage: shot [option]... step...

    shot title 'wait 2' 'picture title.png'
    shot --size 1600x900 'level 3' autoplay 'wait 10' 'picture level.png' tree

A step is one argument; an argument may also hold several, separated by ";".

    shot 'gallery FOLDER [NAME]' [step]...

writes build/gallery/FOLDER/NAME.png for that entry of the gallery, or for each entry of that folder of tests ("all"
for every folder), and reports what is wrong with it. Further steps continue from each picture.

Options:
  --size WxH         of the window (640x1136)
  --language LOCALE  such as ja-JP (en-US)
  --platform NAME    android, amazon, ios, desktop or web
  --storage FOLDER   keeps the saved game there (by default in a new, empty folder)
  --package FOLDER   uses the content that is packed there (package)
  --seed N           for all random numbers (1)
  --config NAME=JSON changes that document, for example 'FirstTryWinConfig={"enabled": false}'
  --open URL         the link that starts the game
  --day N            begins on that day of the fortnight's calendar, in the morning (the fifth)
  --tutorials        with the tutorials and the cards
  --live             the server has its calendar and its campaigns
  --dev              with the developers' menus
  --file FILE        steps, one a line; "#" begins a comment
  --follow           then goes on with the lines of standard input, each as it comes; a miss does not end it

Steps:
)";

// Filled completely before a game is created, so an option counts from the start even when it
// stands behind the steps.
struct Plan {
    test::GameOptions options;
    std::vector<std::string> steps;
    bool follow = false;
};

void addSteps(Plan& plan, std::istream&& text, char separator) {
    // Blanks and line breaks before a piece are skipped, so an indented "#" still begins a comment
    // and "tap ok; wait 2" gives "tap ok" and "wait 2". A comment ends at the separator.
    for (std::string step; std::getline(text >> std::ws, step, separator);)
        if (!step.empty() && !step.starts_with('#')) plan.steps.push_back(step);
}

void readOption(Plan& plan, const std::string& option, const std::string& value) {
    if (option == "--size") {
        plan.options.ground.windowSize = shot::readSize(value);
    } else if (option == "--language") {
        plan.options.launch.language = value;
    } else if (option == "--platform") {
        plan.options.launch.platform = value;
    } else if (option == "--storage") {
        plan.options.ground.storageFolder = value;
    } else if (option == "--package") {
        plan.options.ground.packageFolder = value;
    } else if (option == "--open") {
        plan.options.launch.url = value;
    } else if (option == "--seed") {
        plan.options.ground.seed = std::uint64_t(shot::readNumber(value));
    } else if (option == "--day") {
        // The large number is a whole multiple of DAY, and DAY / 3 adds eight hours to make it
        // morning. Day 1 is that moment itself, so day 5 lies 4 * 86'400'000 milliseconds later.
        constexpr rt::Milliseconds DAY = 86'400'000, FIRST_MORNING = 1'799'625'600'000 + DAY / 3;
        plan.options.ground.now = FIRST_MORNING + rt::Milliseconds(shot::readNumber(value) - 1) * DAY;
    } else if (option == "--config") {
        // Splits at the first "=", so the JSON may contain more of them.
        const std::size_t equals = value.find('=');
        plan.options.documents[value.substr(0, equals)] = rt::parseJson(value.substr(equals + 1));
    } else if (option == "--file") {
        std::ifstream file(value);
        if (!file) throw std::invalid_argument("cannot read " + value);
        // The lines join the list where the option stands: steps before it on the command line run
        // first, those behind it afterwards.
        addSteps(plan, std::move(file), '\n');
    } else {
        throw std::invalid_argument("there is no option " + option);
    }
}

Plan readPlan(const std::vector<std::string>& arguments) {
    Plan plan;
    for (auto argument = arguments.begin(); argument != arguments.end(); ++argument) {
        if (*argument == "--tutorials") {
            plan.options.tutorials = true;
        } else if (*argument == "--live") {
            plan.options.ground.live = true;
        } else if (*argument == "--dev") {
            plan.options.launch.developer = true;
        } else if (*argument == "--follow") {
            plan.follow = true;
        } else if (argument->starts_with("--")) {
            // Refers to the text and not to the iterator, so it still names the option after the
            // step forward to the value.
            const std::string& option = *argument;
            if (++argument == arguments.end()) throw std::invalid_argument(option + " needs a value");
            readOption(plan, option, *argument);
        } else {
            // Splits at each ";", even one inside quotes or JSON. A step that needs one belongs in
            // a --file, where a whole line is one step.
            addSteps(plan, std::istringstream(*argument), ';');
        }
    }
    return plan;
}

// The helpers of test::Game report a failure to GoogleTest, as in a test.
bool somethingFailed() {
    // No test is running here, so GoogleTest keeps such failures in its result for code outside of
    // tests. Nothing clears it: after one failure this stays true until the program ends.
    return testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed();
}

void perform(test::Game& game, std::span<const std::string> steps) {
    for (const std::string& step : steps) {
        shot::perform(game, step);
        // The helpers report a failure without throwing, so it is looked up after each step;
        // otherwise later steps would go on in a game that is not where they expect it.
        if (somethingFailed()) throw std::runtime_error("stopped at the step \"" + step + "\"");
    }
}

void walkGallery(const Plan& plan) {
    std::string step, folder, name;
    // A missing word leaves its variable empty, so the name may be left out.
    std::istringstream(plan.steps.front()) >> step >> folder >> name;
    const std::vector<const test::Exhibit*> exhibits = test::Exhibit::find(folder, name);
    if (exhibits.empty()) throw std::invalid_argument("the gallery has no such entry");
    for (const test::Exhibit* exhibit : exhibits) {
        // Every entry gets a game of its own, so nothing carries over from one picture to the
        // next.
        test::Player game(exhibit->optionsOver(plan.options));
        exhibit->bringUp(game);
        const std::string file = "build/gallery/" + exhibit->folder() + "/" + exhibit->name() + ".png";
        game.savePicture(file);
        std::cout << file << "\n";
        for (const std::string& flaw : test::flawsOfWhatShows(game)) std::cout << "    " << flaw << "\n";
        for (const std::string& text : test::smallPrintOf(game.stage())) std::cout << "    " << text << "\n";
        // The first step is the gallery itself; the others run again for each entry. A failure in
        // them ends the whole walk.
        perform(game, std::span(plan.steps).subspan(1));
    }
}

void follow(test::Game& game, std::istream& lines) {
    Plan plan;
    // Clearing in the loop header also happens after a miss, so the steps of a failed line do not
    // run again with the next one.
    for (std::string line; std::getline(lines, line); plan.steps.clear()) {
        try {
            addSteps(plan, std::istringstream(line), ';');
            // Calls the step directly and not through the function above, because a failure once
            // reported to GoogleTest would otherwise count against every later line.
            for (const std::string& step : plan.steps) shot::perform(game, step);
        } catch (const std::exception& error) {
            std::cout << "missed: " << error.what() << "\n";
        }
        // Echoed after a miss as well, and flushed, so whoever feeds the lines through a pipe can
        // tell when each is done.
        std::cout << "> " << line << std::endl;
    }
}

void play(const Plan& plan) {
    // Branches off before a game is made, since the gallery makes its own. It does not go on to
    // standard input, even with --follow.
    if (!plan.steps.empty() && plan.steps.front().starts_with("gallery")) return walkGallery(plan);
    test::Game game(plan.options);
    if (plan.options.ground.live) game.server().offerCampaigns();
    perform(game, plan.steps);
    if (plan.follow) follow(game, std::cin);
}

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (arguments.empty() || arguments.front() == "--help") {
        std::cout << USAGE << shot::describeSteps();
        return 0;
    }
    // Comes before any game is made, as its helpers report to GoogleTest.
    testing::InitGoogleTest();
    try {
        play(readPlan(arguments));
    } catch (const std::exception& error) {
        std::cerr << "shot: " << error.what() << "\n";
        return 1;
    }
    // Gives exit code 1 also for failures that did not stop the run, such as those during
    // --follow.
    return somethingFailed();
}
