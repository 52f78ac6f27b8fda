/*
 * Judges levels by their measured win rates, their outlines and the spread of kinds over the level
 * sequence. allFaults brings it together: it looks for kinds that stay away too long, then checks
 * each level against its row in the table and against the shapes of the levels before it. Each
 * fault has a short name and a text for the reader. The exceptions file is read and shortened here
 * too, but faults are not compared with it here.
 */
#include "support/levels/LevelRules.h"

#include "support/levels/LevelPieces.h"

#include <fstream>

namespace test {
namespace {

// A relative path, so it depends on the folder in which the program is started.
constexpr const char* EXCEPTIONS = "content/levels/exceptions.txt";

constexpr int FIRST_WORLD = 20, LAST_EASY_LEVEL = 40, LAST_LEVEL = 200;
constexpr int MOST_CALM = 20;       // per cent of games that may be won with half the moves unused
constexpr int MOST_AT_RANDOM = 65;  // per cent of games that random moves may win, from the third world on
constexpr int MOST_TEETH = 3;
constexpr int LONGEST_ABSENCE = 25;  // levels until a kind comes back
constexpr int SAME_OUTLINE_AFTER = 30;

// Players make these pieces themselves, by matching.
const std::set<std::string> ALWAYS_THERE{"row_breaker", "bomb_breaker", "x_breaker", "rainbow", "butterfly"};

// Both ends belong to the range: a careful player at exactly 92% still fits an easy level.
struct Range {
    int least, most;
    bool contains(int number) const { return least <= number && number <= most; }
};

struct Band {
    const char* name;
    Range careful, middling;
    int leastAtRandom;
};
// The key is the level's difficulty. There is no band for 4.
const std::map<int, Band> BANDS{
    {0, {"easy", {92, 100}, {74, 92}, 30}},     {1, {"ordinary", {88, 97}, {64, 85}, 17}},
    {2, {"tricky", {79, 93}, {50, 68}, 8}},     {3, {"hard", {67, 87}, {40, 55}, 3}},
    {5, {"super hard", {61, 75}, {28, 38}, 2}},
};

std::string percent(int share) {
    return std::to_string(share) + "%";
}

// Only the upper end gets the sign, as in \"79-93%\".
std::string bandText(const Range& range) {
    return std::to_string(range.least) + "-" + percent(range.most);
}

}  // namespace

LevelShapes shapesOf(const Levels& levels) {
    LevelShapes shapes;
    for (const auto& [id, level] : levels) shapes[id] = LevelShape::of(level);
    return shapes;
}

std::vector<LevelFault> faultsOf(const rt::Value& level, const LevelFigures& figures,
                                 const LevelShapes& all) {
    const int id = level["numericId"].toInt();
    const std::string number = std::to_string(id);
    std::vector<LevelFault> faults;
    // The name starts with the level's number, as in \"57 careful\", so the same fault in two
    // levels has two names.
    const auto add = [&](const std::string& what, const std::string& text) {
        faults.push_back({number + " " + what, text});
    };

    // The band is looked up before the id is compared, so a difficulty without a band throws even
    // for the first 20 levels.
    if (const Band& band = BANDS.at(level["difficulty"].toInt()); id > FIRST_WORLD) {
        const std::string wanted = std::string(", ") + band.name + " levels ";
        if (!band.careful.contains(figures.careful))
            add("careful",
                "the careful player wins " + percent(figures.careful) + wanted + bandText(band.careful));
        if (!band.middling.contains(figures.middling))
            add("middling",
                "the middling player wins " + percent(figures.middling) + wanted + bandText(band.middling));
        // A lower limit only; the upper one for random play is the same for all bands and follows
        // below.
        if (figures.random < band.leastAtRandom)
            add("luck", "only special pieces win it: " + percent(figures.random) + " at random" + wanted +
                            "at least " + percent(band.leastAtRandom));
        if (figures.calm > MOST_CALM)
            add("calm", percent(figures.calm) + " of the games are won with half the moves unused, at most " +
                            percent(MOST_CALM) + " should be");
    }
    if (id > LAST_EASY_LEVEL && figures.random > MOST_AT_RANDOM)
        add("random",
            "it plays itself: " + percent(figures.random) + " at random, at most " + percent(MOST_AT_RANDOM));
    for (const std::string& kind : figures.wallpaper) add(kind, "nobody misses its " + kind);

    const LevelShape shape = LevelShape::of(level);
    // Three teeth are accepted; a fourth makes it a fault.
    if (const std::size_t teeth = shape.teeth().size(); teeth > MOST_TEETH) {
        std::string cells;
        for (const game::Cell cell : shape.teeth()) cells += " " + cell.position();
        add("teeth",
            "its outline has " + std::to_string(teeth) + " teeth in which fruit hardly matches:" + cells);
    }
    for (const auto& [other, otherShape] : all) {
        // Relies on the shapes being in ascending order of id. It also keeps a level from being
        // compared with itself.
        if (other >= id) break;  // of two levels that are alike, the later one is at fault
        const Likeness likeness = Likeness::of(shape, otherShape);
        const std::string name = "like " + std::to_string(other);
        if (likeness.twins())
            add(name, "it is the board of level " + std::to_string(other) + " once more");
        else if (likeness.sameOutline() && id - other <= SAME_OUTLINE_AFTER)
            add(name, "it has the outline of level " + std::to_string(other));
    }
    return faults;
}

// Walks the levels in order and remembers where each kind was last seen. A kind that comes back
// after more than 25 levels, or is missing for too long at the end, gets one fault that lists all
// its gaps.
std::vector<LevelFault> forgottenKinds(const Levels& levels) {
    std::map<std::string, int> lastSeen;
    std::map<std::string, std::string> gaps;
    const auto check = [&](const std::string& kind, int id) {
        if (id - lastSeen[kind] <= LONGEST_ABSENCE) return;
        // Seen in 40 and then not before 70, a kind gets \"40-70\". A gap that is still open at
        // the end has no second number, as in \"150-\".
        gaps[kind] += (gaps[kind].empty() ? "" : ", ") + std::to_string(lastSeen[kind]) + "-" +
                      (id > LAST_LEVEL ? "" : std::to_string(id));
    };
    for (const auto& [id, level] : levels) {
        if (id > LAST_LEVEL) break;
        for (const std::string& kind : kindsIn(level)) {
            if (ALWAYS_THERE.contains(kind)) continue;
            // The first appearance isn't a gap. Without this test, a new kind would count as last
            // seen in level 0.
            if (lastSeen.contains(kind)) check(kind, id);
            lastSeen[kind] = id;
        }
    }
    // 201 stands for the next level after the end: a kind last seen in 176 is 25 away and passes,
    // one last seen in 175 does not.
    for (const auto& [kind, id] : lastSeen) check(kind, LAST_LEVEL + 1);

    std::vector<LevelFault> faults;
    for (const auto& [kind, text] : gaps) faults.push_back({kind, kind + " stays away: " + text});
    return faults;
}

std::vector<LevelFault> allFaults(const Levels& levels, const LevelTable& table) {
    const LevelShapes shapes = shapesOf(levels);
    std::vector<LevelFault> faults = forgottenKinds(levels);
    for (const auto& [id, level] : levels) {
        const auto row = table.rows().find(id);
        const bool isKnown = row != table.rows().end();
        // A changed level is reported and still judged by its old figures. One without a row has
        // no figures, so only the missing measurement is reported.
        if (!isKnown || row->second.form != formOf(level))
            faults.push_back({std::to_string(id) + " unmeasured",
                              "it has changed since it was measured; play it with --write"});
        if (!isKnown) continue;
        for (LevelFault& fault : faultsOf(level, row->second, shapes)) faults.push_back(std::move(fault));
    }
    return faults;
}

// Blank lines and those that start with # are skipped; the rest are taken whole. If the file can't
// be opened, the set is empty.
std::set<std::string> knownFaults() {
    std::set<std::string> known;
    std::ifstream file(EXCEPTIONS);
    for (std::string line; std::getline(file, line);)
        if (!line.empty() && !line.starts_with('#')) known.insert(line);
    return known;
}

// Drops the lines that match a mended fault exactly and keeps the others in order, including
// comments and blank lines.
void strikeOut(const std::set<std::string>& mended) {
    std::string rest;
    {
        // The block closes the file before it is opened for writing, which empties it. By then,
        // all that should remain is in memory.
        std::ifstream file(EXCEPTIONS);
        for (std::string line; std::getline(file, line);)
            if (!mended.contains(line)) rest += line + '\n';
    }
    std::ofstream(EXCEPTIONS) << rest;
}

}  // namespace test
