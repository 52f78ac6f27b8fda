#include "Diary.h"

#include "Traveller.h"
#include "board/session/Board.h"
#include "data/StringUtil.h"
#include "features/pages/IMainMapScreen.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Input.h"
#include "services/ScreenID.h"
#include "services/texts/TextManager.h"
#include "ui/BendableTextField.h"
#include "ui/popups/BaseUIBuilderPopup.h"

#include <ctime>

namespace journey {
namespace {

using namespace game;

constexpr rt::Milliseconds GLANCE = 250;
constexpr int LOOKS_AT_MOST = 6;  // after that, a text is written even if it still moves
constexpr long LOOKS_UNTIL_FORGOTTEN = 12;
constexpr float A_LINE = 20, A_STEP = 2;
constexpr std::string_view SAID_AFTER_EVERY_MOVE[] = {"CalloutText", "SkipButtonPopup"};
constexpr const char* INDENT = "       ";

std::string formatted(const char* format) {
    const std::time_t now = std::time_t(rt::now() / 1000);
    char text[40];
    std::strftime(text, sizeof text, format, std::gmtime(&now));
    return text;
}

// Turns "Level 12" into "Level #".
std::string patternOf(std::string_view text) {
    std::string pattern;
    for (const char letter : text)
        if (!std::isdigit(static_cast<unsigned char>(letter)))
            pattern += letter;
        else if (!pattern.ends_with('#'))
            pattern += '#';
    return pattern;
}

// True for "1h 5m" and "12:05".
bool isAClock(std::string_view text) {
    std::string rest(text);
    if (Singleton::inited())
        for (const char* unit :
             {"days_abbreviation", "hours_abbreviation", "minutes_abbreviation", "seconds_abbreviation"})
            rest = rt::StringUtil::replaceAll(rest, Singleton::textManager().getText(unit), "");
    return rest.find_first_not_of("0123456789dhms: ") == rest.npos;
}

// False for "2h 5m", "x3" and "+". One Japanese character is three bytes, and may be a word.
bool hasAWord(std::string_view text) {
    int letters = 0;
    for (const char letter : text) {
        const auto byte = static_cast<unsigned char>(letter);
        letters = std::isalpha(byte) || byte >= 0x80 ? letters + 1 : 0;
        if (letters == 3) return !isAClock(text);
    }
    return false;
}

std::string inOneLine(std::string_view text) {
    std::string line;
    for (const char letter : text)
        if (letter != '\n')
            line += letter;
        else if (!line.ends_with(' '))
            line += ' ';
    return std::string(rt::StringUtil::trim(line));
}

// Returns the text that the object shows, even if each letter is an object of its own. Null if the object
// shows no text.
std::optional<std::string> textOf(const rt::DisplayObject& object) {
    if (const auto* field = dynamic_cast<const rt::TextField*>(&object)) return inOneLine(field->text());
    if (const auto* arc = dynamic_cast<const BendableTextField*>(&object)) return inOneLine(arc->text());
    const auto* loose = dynamic_cast<const rt::LooseText*>(&object);
    if (!loose) return std::nullopt;
    std::string text;
    for (const auto& letter : loose->children())
        if (const auto* field = dynamic_cast<const rt::TextField*>(letter.get())) text += field->text();
    return inOneLine(text);
}

std::string joined(const std::vector<std::string>& texts) {
    std::string line;
    for (const std::string& text : texts) line += (line.empty() ? "" : " | ") + text;
    return line;
}

}  // namespace

Diary::Diary(Traveller& player, const std::string& file) : _player(player), _file(file) {
    if (!_file) throw std::runtime_error("cannot write " + file);
}

void Diary::beginADay(int number) {
    _file << "\nDay " << number << ", " << formatted("%A %-d %B") << "\n";
    _time.clear();
}

void Diary::write(const std::string& line) {
    std::string time = formatted("%H:%M");
    _file << (time == _time ? INDENT : time + "  ") << line << std::endl;
    _time = std::move(time);
}

// ---- what is on the screen ----

void Diary::look() {
    if (rt::now() >= _lookedAt && rt::now() < _lookedAt + GLANCE) return;
    _lookedAt = rt::now();
    ++_look;
    if (Singleton::inited() && !isListening()) listenTo(Traveller::board().bus());
    _seenNow.clear();
    std::erase_if(_pages, [](const Page& page) { return !page.object; });
    read(_player.stage(), nullptr);
    for (Page& page : _pages)
        if (page.seenAt == _look) writeNews(page, false);
}

void Diary::read(rt::DisplayObject& object, Page* page) {
    if (!object.visible() || object.alpha() == 0 || object.scaleX() == 0 || object.scaleY() == 0) return;
    if (const auto* popup = dynamic_cast<const BaseUIBuilderPopup*>(&object)) {
        const char* name = popup->getPopupName().text();
        if (std::ranges::count(SAID_AFTER_EVERY_MOVE, name) > 0) return;
        page = &pageOf(object, name, true);
    } else if (object.name() == "PhoneSheet")
        page = &pageOf(object, "The phone", true);
    else if (const auto* ofHome = dynamic_cast<const IMainMapScreen*>(&object))
        page = &pageOf(object, "Home, " + std::string(ofHome->getScreenId()), false);
    const std::size_t number = page ? std::size_t(page - _pages.data()) : 0;
    if (const std::optional<std::string> text = textOf(object)) {
        const std::string_view screen = Singleton::inited() ? _player.screen() : "";
        const char* place = screen.empty()                        ? "Title"
                            : screen == ScreenID::MAIN_MAP_SCREEN ? "Home"
                                                                  : "In the level";
        return note(page ? *page : pageOf(_player.stage(), place, false), object, *text);
    }
    if (auto* container = dynamic_cast<rt::Container*>(&object))
        for (const auto& child : container->children()) read(*child, page ? &_pages[number] : nullptr);
}

Diary::Page& Diary::pageOf(rt::DisplayObject& object, const std::string& name, bool isAPopup) {
    auto page = std::ranges::find_if(
        _pages, [&](const Page& known) { return known.object.get() == &object && known.name == name; });
    if (page == _pages.end())
        page = _pages.insert(page, {.object = &object, .name = name, .isAPopup = isAPopup});
    page->seenAt = _look;
    return *page;
}

void Diary::note(Page& page, const rt::DisplayObject& object, const std::string& text) {
    const rt::Point place = object.globalBounds().center();
    if (text.empty() || !rt::Rect::of(_player.stage().size()).contains(place)) return;
    if (!page.isAPopup && !hasAWord(text)) return;
    const std::string pattern = patternOf(text);
    const int alike = _seenNow[page.name + pattern]++;
    Sentence& sentence = page.sentences[pattern + std::to_string(alike)];
    sentence.stands = (sentence.place - place).length() < A_STEP && sentence.text == text;
    sentence.text = text;
    sentence.place = place;
    sentence.seenAt = _look;
    ++sentence.looks;
}

void Diary::writeNews(Page& page, bool isInAHurry) {
    std::erase_if(page.sentences,
                  [this](const auto& known) { return known.second.seenAt + LOOKS_UNTIL_FORGOTTEN < _look; });
    std::vector<Sentence*> news;
    // A number may have counted up since it was written. Its last value is written before the next tap.
    const auto hasCounted = [&](const Sentence& sentence) {
        return isInAHurry && page.isAPopup && sentence.written != sentence.text && !isAClock(sentence.text);
    };
    for (auto& [pattern, sentence] : page.sentences)
        if (sentence.seenAt == _look && (sentence.written.empty() || hasCounted(sentence)))
            news.push_back(&sentence);
    const bool isStill = std::ranges::all_of(
        news, [](const Sentence* sentence) { return sentence->stands || sentence->looks > LOOKS_AT_MOST; });
    if (news.empty() || (!isStill && !isInAHurry)) return;

    const auto rowOf = [](const Sentence* sentence) { return std::floor(sentence->place.y / A_LINE); };
    std::ranges::sort(
        news, {}, [&](const Sentence* sentence) { return std::pair(rowOf(sentence), sentence->place.x); });
    std::vector<std::string> texts;
    for (Sentence* sentence : news) {
        sentence->written = sentence->text;
        // Some texts are drawn twice, for a shadow.
        if (texts.empty() || texts.back() != sentence->text) texts.push_back(sentence->text);
    }
    write(page.name + ": " + joined(texts));
}

void Diary::writeAll() {
    _lookedAt = 0;
    look();
    for (Page& page : _pages)
        if (page.seenAt == _look) writeNews(page, true);
}

// ---- what the player does ----

void Diary::noteTap(rt::Point place) {
    writeAll();
    rt::DisplayObject* button = _player.stage().hitTest(place);
    while (button && !button->showsHandCursor()) button = button->parent();
    if (!button) return;
    std::vector<std::string> texts;
    test::walk(*button, [&texts](rt::DisplayObject& object, int) {
        if (const auto text = textOf(object); text && hasAWord(*text)) texts.push_back(*text);
    });
    if (button->name() == "_skipButton") return;
    write(texts.empty() ? "taps [" + button->name() + "]" : "taps \"" + joined(texts) + "\"");
}

void Diary::noteBackKey() {
    writeAll();
    write("presses the back key");
}

// ---- levels ----

void Diary::onRoundStart() {
    _isUnderWay = true;
}

void Diary::onGoalsMet() {
    noteRound(true);
}

void Diary::onLevelFailed() {
    noteRound(false);
}

void Diary::noteRound(bool isWon) {
    constexpr int FIRST_LEVEL_ON_A_MAP = 90'001;
    if (!std::exchange(_isUnderWay, false)) return;
    _wins = isWon ? _wins + 1 : 0;
    const Board& board = Traveller::board();
    const int number = board.level().numericId;
    std::string line =
        number < FIRST_LEVEL_ON_A_MAP ? "Level " + std::to_string(number) : "A level of an event";
    line += isWon ? ": won, " + std::to_string(board.matchManager().moveLeft()) + " moves left" : ": lost";
    if (_wins > 1) line += ", " + std::to_string(_wins) + " wins in a row";
    write(line);
}

}  // namespace journey
