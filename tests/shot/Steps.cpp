/*
 * Turns a line of text such as "move 3 0 3 1" into an action on a running game. perform takes the
 * first word, looks it up in the STEPS table and calls that row's function, which reads its own
 * values from the same Arguments. Values are consumed as they are read, so the order of reading is
 * the order in which the user writes them. The table also supplies the help text. A step that
 * cannot be carried out throws, with a message meant for the user.
 */
#include "Steps.h"

#include "Listening.h"
#include "data/formats/Json.h"
#include "features/level/screen/GameMainScreen.h"
#include "runtime/touch/Input.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/HostMachine.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Gallery.h"
#include "support/TestServer.h"
#include "ui/UIBuilder.h"
#include "ui/boardview/GameView.h"

#include <fstream>
#include <iomanip>
#include <iostream>
#include <regex>
#include <sstream>

namespace shot {
namespace {

using game::Singleton;
using test::Game;

// What follows the name of a step.
class Arguments {
public:
    explicit Arguments(const std::string& text) : _text(text) {}

    // Skips blanks before it looks, so trailing spaces do not pass for another value.
    bool any() { return !(_text >> std::ws).eof(); }
    // Peeks at one character without taking it, so the value can still be read whole. Only a digit
    // counts: "-5" is taken for a name.
    bool nextIsNumber() { return any() && std::isdigit(_text.peek()); }
    std::string word() {
        std::string word;
        if (!(_text >> word)) throw std::invalid_argument("a step lacks a value: " + _text.str());
        return word;
    }
    double number() { return readNumber(word()); }
    // Braces evaluate from left to right, so x is read before y; the arguments of a function call
    // have no such order.
    rt::Point point() { return {float(number()), float(number())}; }
    // Keeps the blanks inside the text, so a file name may contain spaces. With nothing left it
    // returns an empty text, where word() throws.
    std::string rest() {
        std::string line;
        std::getline(_text >> std::ws, line);
        return line;
    }

private:
    std::istringstream _text;
};

// The two messages tell a part that is on the stage but out of reach from one that never came.
void await(Game& game, const std::string& name) {
    if (game.waitFor(name, 120)) return;
    throw std::runtime_error(name +
                             (game.shows(name) ? " shows, but a finger cannot reach it" : " never showed"));
}

void wait(Game& game, Arguments& given) {
    given.nextIsNumber() ? game.wait(given.number()) : await(game, given.word());
}

// A point is tapped at once, whereas a name is first waited for.
void tap(Game& game, Arguments& given) {
    if (given.nextIsNumber()) return game.tap(given.point());
    const std::string name = given.word();
    await(game, name);
    game.tap(name);
}

void swipe(Game& game, Arguments& given) {
    // Read ahead of the call, since the two points come from one stream and a call may evaluate
    // its arguments in either order.
    const rt::Point from = given.point();
    game.swipe(from, given.point());
}

void move(Game& game, Arguments& given) {
    const game::GameMainScreen* screen = game::GameMainScreen::instance();
    const game::GameView* view = screen ? screen->boardView() : nullptr;
    if (!view) throw std::runtime_error("there is no board to move on");
    // Reads the column, then the row, and converts the cell's centre from the board's coordinates
    // to those of the stage, which swipe expects.
    const auto nextCell = [&] {
        return view->localToGlobal(view->centreOf({int(given.number()), int(given.number())}));
    };
    const rt::Point from = nextCell();
    game.swipe(from, nextCell(), 0.02);
}

void importLevels(Game&, Arguments& given) {
    const std::string name = given.rest();
    std::ostringstream json;
    // Inserting a buffer fails when not a single character comes out, so this one check catches a
    // file that cannot be opened as well as an empty one.
    if (!(json << std::ifstream(name).rdbuf())) throw std::invalid_argument("cannot read " + name);
    game::LevelDictionary& levels = game::BootstrapConfig::getLevelDictionary();
    // World 1 is read before the import. A file that has been read is not read again unless the
    // backend changes, so starting the world later leaves the imported levels in place.
    levels.loadLevelFilesToLevelDict(levels.getLevelFiles(1));
    // A message means that some levels were skipped; those that could be converted are already in
    // the dictionary when this throws.
    if (const auto message = levels.setLevelDictionary(json.str(), game::LevelDictionary::Import::Add))
        throw std::runtime_error(std::string(*message));
}

void film(Game& game, Arguments& given) {
    const int pictures = int(given.number());
    const double seconds = given.number();
    const std::string name = given.rest();
    // Each picture comes before its wait: "film 3 0.5 run" writes run000.png at once, run001.png
    // and run002.png after half a second each, and then waits once more.
    for (int i = 0; i < pictures; ++i) {
        std::ostringstream file;
        file << name << std::setfill('0') << std::setw(3) << i << ".png";
        game.savePicture(file.str());
        game.wait(seconds);
    }
}

void key(Game& game, Arguments& given) {
    static const std::map<std::string, rt::Key> keys{{"back", rt::Key::Back},   {"escape", rt::Key::Back},
                                                     {"enter", rt::Key::Enter}, {"space", rt::Key::Space},
                                                     {"tab", rt::Key::Tab},     {"left", rt::Key::Left},
                                                     {"right", rt::Key::Right}, {"up", rt::Key::Up},
                                                     {"down", rt::Key::Down},   {"f1", rt::Key::F1}};
    const std::string name = given.word();
    // A single character serves as its own key code and skips the table. Longer names must be in
    // the table, which makes at() below certain to find them.
    if (name.size() > 1 && !keys.contains(name)) throw std::invalid_argument("there is no key " + name);
    game.press(name.size() == 1 ? rt::Key(name.front()) : keys.at(name));
}

void resize(Game& game, Arguments& given) {
    const rt::Size size = readSize(given.rest());
    game.resize(int(size.width), int(size.height));
}

void away(Game& game, Arguments& given) {
    game.runtime().enterBackground();
    // The whole absence is one step between the two calls: "away 2" advances the game by 2 * 3600
    // = 7200 seconds at once while it is in the background.
    game.runtime().step(given.number() * 3600);
    game.runtime().enterForeground();
}

void language(Game& game, Arguments& given) {
    // Set before the restart, so that the new run starts with it.
    game.launchOptions().language = given.word();
    game.restart();
}

void notify(Game&, Arguments& given) {
    const std::string name = given.word();
    // The JSON is the whole rest of the line, blanks included; without it an empty value is sent.
    game::bus().sendText(name, given.any() ? rt::parseJson(given.rest()) : rt::Value());
}

void texts(Game& game, Arguments&) {
    for (const std::string& text : game.texts()) std::cout << text << "\n";
}

// Binds every part that the layout names, as the popup's class would do in the game.
rt::Ref<rt::LayoutRoot> loadWhole(const std::string& layout) {
    // The parts are found by searching the text, so the shared styles are searched along with the
    // layout.
    const std::string json = rt::toJson(game::BootstrapConfig::getLayout(layout)) +
                             rt::toJson(game::BootstrapConfig::getLayout("styles"));
    rt::Binder binder;
    // A map leaves its entries where they are while others are added, so a pointer that was handed
    // to the binder stays in place until the layout is loaded.
    std::map<std::string, rt::DisplayObject*> parts;
    const std::regex partName("\"_(\\w+)\"");
    // "_okButton" in the JSON is bound as okButton, without the underscore. A name that occurs
    // several times is bound once.
    for (std::sregex_iterator name(json.begin(), json.end(), partName), end; name != end; ++name)
        if (const auto [part, isNew] = parts.try_emplace((*name)[1]); isNew)
            binder.maybe(part->first, part->second);
    return game::UIBuilder::load(layout, binder);
}

void checkLayouts(Game&, Arguments& given) {
    while (given.any()) {
        const std::string name = given.word();
        const auto layout = loadWhole(name);
        // A layout that yields nothing is passed over, and the names after it are still checked.
        if (!layout) continue;
        for (const std::string& text : test::smallPrintOf(*layout)) std::cout << name << ": " << text << "\n";
    }
}

void hold(Game&, Arguments& given) {
    const std::string currency = given.word();
    // Balances change by earning and spending, so only the difference is booked: with 30 coins,
    // "hold coins 100" adds 70 and "hold coins 10" spends 20.
    const int more = int(given.number()) - Singleton::user().getCurrencyBalance(currency);
    if (more > 0) Singleton::user().addCurrency(more, currency, game::User::Source::Earned);
    if (more < 0 && !Singleton::user().spendCurrency(-more, currency))
        throw std::invalid_argument("there is no currency " + currency);
}

void setMoves(Game&, Arguments& given) {
    const int level = Singleton::user().unlockedLevelId();
    game::BootstrapConfig::getLevelDictionary().find(level)->setMoves(int(given.number()));
}

void listen(Game& game, Arguments& given) {
    // Taken before the call, as rest() could otherwise run first and swallow the number along with
    // the file name.
    const double seconds = given.number();
    listenTo(game, seconds, given.rest());
}

// One row of the table. Its functions are plain pointers, so a lambda in the table must not
// capture anything.
struct Step {
    std::string_view usage;
    std::string_view meaning;
    void (*perform)(Game&, Arguments&);

    // The name is the first word of the usage, so the two cannot drift apart: "hub [N]" gives
    // "hub". For "tree" no blank is found and substr takes the whole text.
    std::string_view name() const { return usage.substr(0, usage.find(' ')); }
};

constexpr Step STEPS[] = {
    {"title", "go to the title screen", [](Game& game, Arguments&) { game.toTitle(); }},
    {"play", "press play; a new player lands in level 1", [](Game& game, Arguments&) { game.pressPlay(); }},
    {"hub [N]", "go to the hub, with level N (2) unlocked",
     [](Game& game, Arguments& given) { game.toHub(given.any() ? int(given.number()) : 2); }},
    {"level N", "start that level", [](Game& game, Arguments& given) { game.toLevel(int(given.number())); }},
    {"import FILE", "at the hub: replace the levels of world 1 by this JSON of id -> level", importLevels},
    {"autoplay", "let the level play itself from now on",
     [](Game& game, Arguments&) { game.command("autoplay"); }},
    {"moves N", "at the hub: give the next level N moves", setMoves},
    {"hold CURRENCY N", "set the amount of coins, gems and the like", hold},
    {"wait SECONDS|NAME", "wait that long, or until NAME can be tapped", wait},
    {"tap NAME|X Y", "tap it as soon as possible; NAME may be Popup/okButton", tap},
    {"swipe X Y X Y", "swipe from one point of the stage to another", swipe},
    {"move COL ROW COL ROW", "swipe from cell to cell; row 0 is the bottom one", move},
    {"key NAME", "press back, enter, space, tab, left, right, up, down, f1 or a letter", key},
    {"type TEXT", "type into the focused field",
     [](Game& game, Arguments& given) { game.runtime().input().type(given.rest()); }},
    {"resize WxH", "resize the window", resize},
    {"minimise", "minimise the window", [](Game& game, Arguments&) { game.runtime().enterBackground(); }},
    {"restore", "restore the window", [](Game& game, Arguments&) { game.runtime().enterForeground(); }},
    {"away HOURS", "minimise the window for that long", away},
    {"network on|off", "switch the device's network on or off",
     [](Game& game, Arguments& given) {
         // Both the server and the device's link follow this one word, whereas the step "server"
         // leaves the link alone. Anything but "on" switches off.
         const bool on = given.word() == "on";
         on ? game.server().up() : game.server().down();
         game::HostMachine::instance().setNetworkLink(on);
     }},
    {"server on|off", "switch the server on or off, but not the network",
     [](Game& game, Arguments& given) { given.word() == "on" ? game.server().up() : game.server().down(); }},
    {"language LOCALE", "restart in that language", language},
    {"restart", "kill the game and start it again", [](Game& game, Arguments&) { game.restart(); }},
    {"command TEXT", "run a text command", [](Game& game, Arguments& given) { game.command(given.rest()); }},
    {"notify NAME [JSON]", "send a notification", notify},
    {"picture FILE", "write a PNG", [](Game& game, Arguments& given) { game.savePicture(given.rest()); }},
    {"film N SECONDS NAME", "write N pictures at that interval: NAME000.png and so on", film},
    {"listen SECONDS FILE", "wait, print each sound that starts, and write all as a WAV", listen},
    {"tree", "print the display tree", [](Game& game, Arguments&) { std::cout << game.tree(); }},
    {"texts", "print the visible texts", texts},
    {"layouts NAME...", "print texts of these layouts that are cut off or shrink a lot", checkLayouts},
};

}  // namespace

void perform(Game& game, const std::string& text) {
    Arguments given(text);
    const std::string name = given.word();
    // Compares whole names, so a shortened one is not found.
    const auto step = std::ranges::find(STEPS, name, &Step::name);
    if (step == std::end(STEPS)) throw std::invalid_argument("there is no step \"" + name + "\"; see --help");
    step->perform(game, given);
}

double readNumber(const std::string& text) {
    const double number = rt::textToNumber(text);
    // textToNumber answers NaN for text that it cannot read; stopped here, it does not reach waits
    // or coordinates.
    if (std::isnan(number)) throw std::invalid_argument("\"" + text + "\" is no number");
    return number;
}

rt::Size readSize(const std::string& text) {
    int width = 0, height = 0;
    // The starred set skips any run of "x" and blanks without counting it, so "640x1136" and "640
    // 1136" both give 2 values. "640" alone gives 1 and is refused.
    if (std::sscanf(text.c_str(), "%d%*[x ]%d", &width, &height) != 2 || width <= 0 || height <= 0)
        throw std::invalid_argument("\"" + text + "\" is no size such as 640x1136");
    return {float(width), float(height)};
}

std::string describeSteps() {
    std::ostringstream lines;
    // The width holds for one output only and is therefore set again for each row. The longest
    // usage, that of move, has 20 characters, so 22 columns leave a gap of two.
    for (const Step& step : STEPS)
        lines << "  " << std::left << std::setw(22) << step.usage << step.meaning << "\n";
    return lines.str();
}

}  // namespace shot
