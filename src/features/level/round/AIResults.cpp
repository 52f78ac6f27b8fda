#include "features/level/round/AIResults.h"

#include "data/StringUtil.h"

#include <limits>

namespace game::AIResults {
namespace {

using rt::StringUtil::numbered;

using rt::Value;

// Statistics of one number in the games' records. The average also counts games without this number.
struct Figure {
    std::int64_t sum = 0, highest = 0, lowest = std::numeric_limits<int>::max();
    std::int64_t games = 0;

    std::int64_t wholeAverage() const { return games ? sum / games : 0; }
    double average() const { return games ? double(sum) / double(games) : 0; }
};

Figure figureOf(const Games& games, Value::Keys path) {
    Figure figure{.games = std::ssize(games)};
    for (const Value& game : games) {
        if (game.at(path).isNothing()) continue;
        const std::int64_t number = game.at(path).toInt64();
        figure.sum += number;
        figure.highest = std::max(figure.highest, number);
        figure.lowest = std::min(figure.lowest, number);
    }
    return figure;
}

Games wonOf(Games games) {
    std::erase_if(games, [](const Value& game) { return !game["state"].toBool(); });
    return games;
}

Games lostOf(Games games) {
    std::erase_if(games, [](const Value& game) { return game["state"].toBool(); });
    return games;
}

void addFields(std::string& line, std::initializer_list<Value> fields) {
    for (const Value& field : fields)
        line.append(line.empty() || line.ends_with('\n') ? "" : ",").append(field.toString());
}

void addLine(std::string& text, std::string_view label, const Value& value) {
    text.append(label).append(value.toString()).append("\n");
}

void addLineIfAny(std::string& text, std::string_view label, const Value& value) {
    if (value.toDouble() > 0) addLine(text, label, value);
}

void addOrderLines(std::string& text, const Games& lost) {
    std::set<std::string> orders;
    for (const Value& game : lost)
        for (const auto& [order, count] : game["goalDetails"]["ordersLeft"].members()) orders.insert(order);
    for (const std::string& order : orders)
        addLine(text, order + " Order Left: ",
                std::floor(figureOf(lost, {"goalDetails", "ordersLeft", order}).average() + 0.5));
}

void addLossLines(std::string& text, std::string_view mode, const Games& lost) {
    const auto left = [&](std::string_view key) { return figureOf(lost, {"goalDetails", key}); };
    if (mode == "boss_battle") {
        addLineIfAny(text, "Avg Rounds Left: ", left("roundsLeft").wholeAverage());
        addLineIfAny(text, "Avg Tiles Left: ", left("tilesLeft").wholeAverage());
    } else if (mode == "krzd") {
        addLineIfAny(text, "Avg Krzd Left: ", left("krzdLeft").average());
    } else if (mode == "path") {
        addLineIfAny(text, "Avg Steps Left: ", left("stepsLeft").wholeAverage());
        addLineIfAny(text, "Avg Path Tiles Left: ", left("pathTilesLeft").wholeAverage());
    } else {
        addLineIfAny(text, "Avg Lose Goal Left: ", figureOf(lost, {"goalsLeft"}).wholeAverage());
        addOrderLines(text, lost);
    }
}

// Boss battles and river rides record no single goals, only the tiles or steps that are left.
std::string keyOfGoal(const LevelDef& level, std::size_t goal) {
    if (level.mode == "boss_battle") return goal == 0 ? "tilesLeft" : "";
    if (level.mode == "path") return goal == 0 ? "stepsLeft" : "";
    return numbered("numLeft_", goal);
}

}  // namespace

std::string summaryText(const LevelDef& level, const Games& games, double seconds) {
    const Games won = wonOf(games), lost = lostOf(games);
    const Figure score = figureOf(won, {"score"});
    std::string text = level.mode + "\n";
    addLine(text, numbered("Wins: ", won.size()).append("  Losses: "), lost.size());
    addLine(text, "Avg Win Score: ", score.wholeAverage());
    addLine(text, "Highest Win Score: ", score.highest);
    addLine(text, "Lowest Win Score: ", score.lowest);
    addLine(text, "Avg Win Moves Left: ", figureOf(won, {"movesLeft"}).wholeAverage());
    addLossLines(text, level.mode, lost);
    addLine(text, "Shuffle Count: ", figureOf(games, {"shuffleCount"}).sum);
    addLine(text, "Time taken: ", std::round(seconds));
    return text;
}

std::string levelTable(const LevelDef& level, const Games& games) {
    const bool isDuel = level.mode == "boss_battle", isChase = level.mode == "path";
    std::string table = "level,state,movesLeft,score,shuffleCount";
    if (isDuel) addFields(table, {"rounds left", "tiles left"});
    if (isChase) addFields(table, {"stepsLeft"});
    for (std::size_t goal = 0; !isDuel && !isChase && goal < level.goals.size(); ++goal)
        addFields(table,
                  {numbered("object_type_", goal), numbered("color_", goal), numbered("numLeft_", goal)});
    table += '\n';

    for (const Value& game : games) {
        const Value& details = game["goalDetails"];
        const auto ifAny = [&](std::string_view key) {
            return details[key].toBool() ? details[key] : Value();
        };
        addFields(table, {game["level"], game["state"].toBool() ? "won" : "lost", game["movesLeft"],
                          game["score"], game["shuffleCount"]});
        if (isDuel) addFields(table, {ifAny("roundsLeft"), ifAny("tilesLeft")});
        if (isChase) addFields(table, {ifAny("stepsLeft")});
        for (std::size_t goal = 0; goal < level.goals.size(); ++goal)
            addFields(table, {details[numbered("object_type_", goal)], details[numbered("color_", goal)],
                              details[numbered("numLeft_", goal)]});
        table += '\n';
    }
    return table;
}

std::string summaryHeader(const LevelDef& first) {
    std::string header =
        "Level,Win Rate,Avg Win Score,Highest Win Score,Lowest Win Score,Avg Win Moves Left,"
        "Highest Win Moves Left,Lowest Win Moves Left,Shuffles,Avg Lose Score,Avg Lose Goals Left";
    for (std::size_t goal = 1; goal <= first.goals.size(); ++goal)
        addFields(header,
                  {numbered("Avg Goal ", goal), numbered("Min Goal ", goal), numbered("Max Goal ", goal)});
    return header;
}

std::string summaryRow(const LevelDef& level, const Games& games) {
    const Games won = wonOf(games), lost = lostOf(games);
    const Figure score = figureOf(won, {"score"}), moves = figureOf(won, {"movesLeft"});
    const std::size_t hundredthsOfAPerCent = games.empty() ? 0 : won.size() * 10000 / games.size();
    std::string row;
    addFields(row, {level.numericId, rt::numberToText(double(hundredthsOfAPerCent) / 100) + "%",
                    score.wholeAverage(), score.highest, score.lowest, moves.wholeAverage(), moves.highest,
                    moves.lowest, figureOf(games, {"shuffleCount"}).sum,
                    figureOf(lost, {"score"}).wholeAverage(), figureOf(lost, {"goalsLeft"}).wholeAverage()});
    for (std::size_t goal = 0; goal < level.goals.size(); ++goal) {
        const Figure left = figureOf(lost, {"goalDetails", keyOfGoal(level, goal)});
        addFields(row, {left.average(), left.lowest, left.highest});
    }
    return row;
}

std::optional<std::vector<int>> starThresholds(const Games& games) {
    const Figure score = figureOf(wonOf(games), {"score"});
    if (score.games == 0) return std::nullopt;
    std::vector<int> thresholds;
    for (const int percent : {30, 50, 70})
        thresholds.push_back(int(score.wholeAverage() * percent / 100 / 100 * 100));
    return thresholds;
}

}  // namespace game::AIResults
