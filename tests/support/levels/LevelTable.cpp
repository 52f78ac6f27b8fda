/*
 * Keeps the measured figures of the levels in a Markdown file that people edit too. Reading stores
 * every line as it stands, and beside the lines an index from level to line and the parsed
 * figures. Putting a level rewrites its one line, adding a row first if there is none, and writing
 * puts all lines back, so that text around the tables survives. The figures themselves are worked
 * out from a finished trial.
 */
#include "support/levels/LevelTable.h"

#include "board/metrics/LevelHash.h"
#include "data/Errors.h"
#include "data/formats/Md5.h"
#include "support/levels/LevelTrial.h"

#include <cmath>
#include <fstream>
#include <sstream>

namespace test {
namespace {

// In the order of the table's columns, since the values index the cells of a row. FORM has to stay
// last, because COLUMNS is counted from it.
enum Column {
    LEVEL,
    CAREFUL,
    MIDDLING,
    RANDOM,
    MOVES,
    TAKEN,
    CALM,
    CLOSE,
    DIFFICULTY,
    MODE,
    TITLE,
    NEW,
    WALLPAPER,
    FORM
};
constexpr std::size_t COLUMNS = FORM + 1;

// A mode that is not listed here makes put() throw std::out_of_range.
const std::map<std::string_view, const char*> MODE_NAMES{
    {"order_fulfillment", "orders"}, {"clear_tiles", "tiles"}, {"collect_target", "buried"}, {"dig", "dig"},
    {"boss_battle", "boss"},         {"kitchen_fire", "fire"}, {"krzd", "runner"},           {"path", "path"},
};

std::string trimmed(const std::string& text) {
    const std::size_t first = text.find_first_not_of(' ');
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

// The cells of "| 7 | 99% | ... |"; none for any other line.
std::vector<std::string> cellsOf(const std::string& line) {
    std::vector<std::string> cells;
    // Headings and rulers have no number after the first bar, so atoi gives 0 and they are passed
    // over. A level numbered 0 would be too.
    if (!line.starts_with("| ") || std::atoi(line.c_str() + 2) == 0) return cells;
    std::istringstream text(line.substr(1));
    for (std::string cell; std::getline(text, cell, '|');) cells.push_back(trimmed(cell));
    // Short rows are filled up with empty cells, so every Column is a valid index. The row "| 41
    // |" that addRow() makes becomes 41 and thirteen empty cells.
    cells.resize(COLUMNS);
    return cells;
}

std::string joined(const std::vector<std::string>& words) {
    std::string text;
    for (const std::string& word : words) text += (text.empty() ? "" : ", ") + word;
    return text;
}

std::vector<std::string> wordsOf(const std::string& text) {
    std::vector<std::string> words;
    std::istringstream stream(text);
    for (std::string word; std::getline(stream, word, ',');) words.push_back(trimmed(word));
    return words;
}

LevelFigures figuresIn(const std::vector<std::string>& cells) {
    // atoi stops at the percent sign, so "99%" gives 99, and an empty cell gives 0.
    const auto number = [&](Column column) { return std::atoi(cells[column].c_str()); };
    return {number(CAREFUL), number(MIDDLING), number(RANDOM), number(MOVES),
            number(TAKEN),   number(CALM),     number(CLOSE),  wordsOf(cells[WALLPAPER]),
            cells[FORM]};
}

int percent(double share) {
    return int(std::lround(100 * share));
}

}  // namespace

LevelFigures LevelFigures::of(const rt::Value& level, const LevelTrial& trial) {
    const Tally& careful = trial.careful;
    LevelFigures figures{
        .careful = percent(careful.rate()),
        .middling = percent(trial.middling.rate()),
        .random = percent(trial.random.rate()),
        .moves = level["limit"][0]["value"].toInt(),
        .taken = int(std::lround(careful.movesAWinTakes())),
        .calm = percent(double(careful.calm) / careful.played),
        .close = percent(double(careful.close) / careful.played),
        .form = formOf(level),
    };
    // Inert kinds are listed as well, because their `missed` stays false. The map hands them over
    // sorted by name.
    for (const auto& [kind, without] : trial.withoutKinds)
        if (!without.missed) figures.wallpaper.push_back(kind);
    return figures;
}

std::string formOf(const rt::Value& level) {
    rt::Value played = level;
    // These members are left out of the hash, so that changing a title or a background does not
    // make the figures look outdated.
    for (const char* look : {"title", "notes", "scores", "difficulty", "background", "vignette"})
        played.remove(look);
    return rt::md5(game::toStableJson(played)).substr(0, 4);
}

LevelTable LevelTable::read() {
    LevelTable table;
    std::ifstream file(FILE);
    if (!file)
        throw rt::LoadError(std::string(FILE) + " cannot be read; run this from the root of the checkout");
    for (std::string line; std::getline(file, line);) {
        if (const std::vector<std::string> cells = cellsOf(line); !cells.empty()) {
            const int id = std::stoi(cells[LEVEL]);
            // Taken before the line is appended, so the size is the index that the line is about
            // to get.
            table._lineOf[id] = table._lines.size();
            table._rows[id] = figuresIn(cells);
        }
        table._lines.push_back(line);
    }
    return table;
}

void LevelTable::put(const rt::Value& level, const LevelFigures& figures) {
    const int id = level["numericId"].toInt();
    if (!_lineOf.contains(id)) addRow(id);
    // The reference is taken after addRow(), whose insertion would invalidate it. The cells are
    // parsed anew from the old line, so the NEW column, which is not set below, keeps its text.
    std::string& line = _lines[_lineOf[id]];
    std::vector<std::string> cells = cellsOf(line);
    const auto inPercent = [](int share) { return std::to_string(share) + "%"; };
    cells[CAREFUL] = inPercent(figures.careful);
    cells[MIDDLING] = inPercent(figures.middling);
    cells[RANDOM] = inPercent(figures.random);
    cells[MOVES] = std::to_string(figures.moves);
    cells[TAKEN] = std::to_string(figures.taken);
    cells[CALM] = inPercent(figures.calm);
    cells[CLOSE] = inPercent(figures.close);
    cells[DIFFICULTY] = std::to_string(level["difficulty"].toInt());
    cells[MODE] = MODE_NAMES.at(level["mode"].text());
    cells[TITLE] = level["title"].toString();
    cells[WALLPAPER] = joined(figures.wallpaper);
    cells[FORM] = figures.form;
    line = "|";
    for (const std::string& cell : cells) line += " " + cell + " |";
    _rows[id] = figures;
}

// Inserts an empty row for this level, below the row of the previous one.
void LevelTable::addRow(int id) {
    // The nearest lower level decides the place, so one has to be in the table already.
    const auto next = _lineOf.upper_bound(id);
    if (next == _lineOf.begin()) throw rt::LoadError(std::string(FILE) + " has no table");
    const std::size_t line = std::prev(next)->second + 1;
    for (auto& [other, place] : _lineOf) place += place >= line;
    _lines.insert(_lines.begin() + std::ptrdiff_t(line), "| " + std::to_string(id) + " |");
    _lineOf[id] = line;
}

void LevelTable::write() const {
    std::ofstream file(FILE);
    for (const std::string& line : _lines) file << line << '\n';
}

}  // namespace test
