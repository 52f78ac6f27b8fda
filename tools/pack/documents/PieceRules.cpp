// The game plays any level, however odd; a spring without a target simply does nothing. No designer means
// that, so the packer refuses it. Each rule returns what is wrong with one piece, or nothing.
#include "documents/PieceRules.h"

#include "board/definitions/GameObjectType.h"

#include <algorithm>
#include <cstdio>
#include <map>

namespace pack {
namespace {

using rt::Value;
using Text = std::string_view;
using Complaint = std::string;

constexpr int PIECES = game::Layer::PIECES, TRACKS = 2;
constexpr Text COLORS[]{"red", "green", "blue", "yellow", "purple", "orange"};
constexpr Text WAYS[]{"left", "right", "up", "down"};
constexpr Text SIDES[]{"left", "right", "top", "bottom"};
constexpr Text BLASTS[]{"row", "column", "x"};
constexpr std::pair<int, int> PARTS_OF_A_BLOCK[]{{1, 0}, {0, -1}, {1, -1}};

bool isOneOf(const Value& word, std::span<const Text> words) {
    return std::ranges::count(words, word.text()) > 0;
}

bool listsOnly(const Value& list, std::span<const Text> words) {
    return !list.elements().empty() &&
           std::ranges::all_of(list.elements(), [&](const Value& word) { return isOneOf(word, words); });
}

struct Piece {
    std::string cell;
    int x, y, layer;
    Value record;

    Text type() const { return record["type"].text(); }
    const Value& data() const { return record["data"]; }
};

struct Level {
    Level(const Value& record, const Value& definitions);

    const Piece* at(int x, int y, int layer) const;
    bool knows(Text type) const { return layerOfType.contains(type); }
    bool hasPartnerFor(const Piece&, Text type) const;
    Value recordFor(const Piece&) const;  // the entry of the level's "data" with the piece's type and number
    bool drops(Text color) const {
        return record["colors"].empty() || record["colors"][color].toDouble() > 0;
    }
    template <class Fits> int count(Fits fits) const { return int(std::ranges::count_if(pieces, fits)); }

    const Value& record;
    std::map<std::string, int, std::less<>> layerOfType;
    std::vector<Piece> pieces;

private:
    void place(const Value& cells);
};

Level::Level(const Value& level, const Value& definitions) : record(level) {
    for (const auto& [id, definition] : definitions.members())
        layerOfType.emplace(definition["type"].text(), definition["boardLayer"].toInt(PIECES));
    place(level["objects"]);
    for (const auto& [layer, cells] : level["layers"].members())
        if (Text(layer) != std::to_string(PIECES)) place(cells);
}

void Level::place(const Value& cells) {
    const auto objects = record["object_db"].elements();
    for (const auto& [cell, index] : cells.members()) {
        Piece piece{.cell = std::string(cell)};
        if (std::sscanf(piece.cell.c_str(), "%4d_%4d", &piece.x, &piece.y) != 2) continue;
        if (!index.isNumber() || std::size_t(index.toInt()) >= objects.size()) continue;
        piece.record = objects[index.toInt()];
        if (!knows(piece.type())) continue;
        piece.layer = layerOfType.find(piece.type())->second;
        pieces.push_back(piece);
    }
}

const Piece* Level::at(int x, int y, int layer) const {
    const auto found = std::ranges::find_if(
        pieces, [&](const Piece& p) { return p.x == x && p.y == y && p.layer == layer; });
    return found == pieces.end() ? nullptr : &*found;
}

bool Level::hasPartnerFor(const Piece& piece, Text type) const {
    return count([&](const Piece& other) {
        return &other != &piece && other.type() == type && other.data().toInt() == piece.data().toInt();
    });
}

Value Level::recordFor(const Piece& piece) const {
    Value found;
    for (const Value& entry : record["data"].elements())
        if (entry["type"].text() == piece.type() && entry["id"].toInt(-1) == piece.data().toInt(-2))
            found = entry;
    return found;
}

// ---- the rules ----

Complaint needsPartner(const Level& level, const Piece& piece) {
    static const std::map<Text, Text> PARTNERS{
        {"portal_inlet", "portal_outlet"},
        {"portal_outlet", "portal_inlet"},
        {"spring", "spring_target"},
        {"piece_swapper", "piece_swapper"},
        {"conveyor_belt_wrap_start", "conveyor_belt_wrap_end"},
        {"path_chase_wrap_start", "path_chase_wrap_end"},
    };
    const Text partner = PARTNERS.at(piece.type());
    return level.hasPartnerFor(piece, partner) ? "" : "without a " + std::string(partner) + " of its number";
}

Complaint needsTrack(const Level& level, const Piece& piece) {
    return level.at(piece.x, piece.y, TRACKS) ? "" : "without a belt, a path or a spring under it";
}

Complaint needsWay(const Level&, const Piece& piece) {
    return isOneOf(piece.data(), WAYS) ? "" : "whose data is not left, right, up or down";
}

Complaint needsSides(const Level&, const Piece& piece) {
    const Value& sides = piece.type() == "thin_wall" ? piece.data() : piece.data()["direction"];
    return listsOnly(sides, SIDES) ? "" : "without a list of sides: left, right, top, bottom";
}

Complaint needsPumpkin(const Level& level, const Piece& vine) {
    const auto owns = [&](const Piece& other) {
        return other.type() == "pumpkin" && other.record["color"].text() == vine.record["color"].text();
    };
    return level.count(owns) ? "" : "without a pumpkin of its colour";
}

Complaint needsColor(const Level&, const Piece& piece) {
    const Value& color = piece.record["color"];
    return isOneOf(color, COLORS) || color.text().starts_with("random") ? "" : "without a colour";
}

Complaint needsWholeBlock(const Level& level, const Piece& piece) {
    const bool isMaster = piece.data().toInt() > 0;
    int others = 0;
    for (const auto& [dx, dy] : PARTS_OF_A_BLOCK) {
        const int away = isMaster ? 1 : -1;
        const Piece* other = level.at(piece.x + away * dx, piece.y + away * dy, PIECES);
        others += other && other->type() == piece.type() && (other->data().toInt() > 0) != isMaster;
    }
    if (others != (isMaster ? 3 : 1))
        return "that is no part of a block of two by two, with its hits at the top left";
    const int mostHits = piece.type() == "donut" ? 7 : 8;
    return piece.data().toInt() <= mostHits
               ? ""
               : "with more hits than the " + std::to_string(mostHits) + " that it can show";
}

Complaint needsRoom(const Level& level, const Piece& piece) {
    const bool isSpinner = piece.type() == "object_spinner";
    const Value& size = isSpinner || piece.data().isObject() ? piece.data()["index"] : piece.data();
    int columns = isSpinner ? 2 : 0, rows = columns;
    std::sscanf(std::string(size.text()).c_str(), "%2dx%2d", &columns, &rows);
    if (columns < 1 || rows < 1) return "without a size such as 2x2";
    if (piece.x + columns > level.record["width"].toInt() || piece.y + 1 < rows)
        return "that reaches over the edge of the board";
    const Piece* track = level.at(piece.x, piece.y, TRACKS);
    return columns * rows > 1 && track && track->type() == "conveyor_belt"
               ? "that is too large to ride on its belt"
               : "";
}

Complaint needsBlast(const Level&, const Piece& piece) {
    return listsOnly(piece.data()["direction"], BLASTS) ? "" : "without a list of directions: row, column, x";
}

Complaint needsItsColors(const Level& level, const Piece& pie) {
    for (const Text color : COLORS) {
        const bool hasSlice = color != "purple" || pie.type() == "color_pie";
        if (hasSlice && !level.drops(color)) return "in a level that drops no " + std::string(color);
        if (!hasSlice && level.drops(color)) return "in a level that drops purple";
    }
    return "";
}

Complaint needsKnownGifts(const Level& level, const Piece& piece) {
    const Value gifts = level.recordFor(piece)["objects"];
    if (piece.data().toInt(-1) < 0) return "without a number";
    if (piece.type() == "surprise_box" && gifts.empty())
        return "without a record in data that lists its objects";
    for (const Value& gift : gifts.elements()) {
        Text types = gift[piece.type() == "cherry_bomb" ? "types" : "type"].text();
        for (std::size_t comma = 0; comma != Text::npos; types.remove_prefix(comma + 1)) {
            comma = types.find(',');
            if (!level.knows(types.substr(0, comma)))
                return "that is to leave \"" + std::string(types.substr(0, comma)) + "\", which is no piece";
        }
    }
    return "";
}

Complaint needsToShoot(const Level& level, const Piece& cannon) {
    const Value record = level.recordFor(cannon);
    const bool shoots = record["turns_to_shoot"].toInt() > 0 && record["splats_per_shot"].toInt() > 0;
    return record.empty() || shoots ? "" : "whose record lacks turns_to_shoot or splats_per_shot";
}

Complaint needsSnailLimit(const Level&, const Piece& spawner) {
    const auto limits = spawner.data()["maxSnailAmount"].elements();
    return !limits.empty() && limits[0].toInt() > 0 ? "" : "without a maxSnailAmount such as [1]";
}

Complaint needsMachineSettings(const Level& level, const Piece& machine) {
    const Value& data = machine.data();
    const int interval = data["fireMolecule"].toInt(), start = data["startTransMachineAt"].toInt();
    const int charge = data["startMoleculeAt"].toInt(1);
    if (interval < 1 || interval > 4) return "whose fireMolecule is not from 1 to 4";
    if (start < 0 || start > std::min(3, interval))
        return "whose startTransMachineAt is not from 0 to 3, or above its fireMolecule";
    if (charge < 1 || charge >= data["moleculeExplodeAt"].toInt(4))
        return "whose startMoleculeAt is not from 1 to below its moleculeExplodeAt";
    const auto pool = data["gameObjectData"].elements();
    const auto isKnown = [&](const Value& entry) {
        return level.knows(entry["gameObject"]["selectedItem"].text());
    };
    return !pool.empty() && std::ranges::all_of(pool, isKnown) ? ""
                                                               : "whose gameObjectData is no list of pieces";
}

Complaint needsMachine(const Level& level, const Piece& marker) {
    if (!level.count([](const Piece& other) { return other.type() == "trans_machine"; }))
        return "in a level without a trans_machine";
    return marker.data().toInt() >= 1 && marker.data().toInt() <= 3 ? "" : "whose charge is not from 1 to 3";
}

Complaint needsGround(const Level& level, const Piece& tile) {
    const Piece* piece = level.at(tile.x, tile.y, PIECES);
    return piece && (piece->type() == "empty" || piece->type() == "invisible_brick")
               ? "on a hole, where nothing reaches it"
               : "";
}

Complaint isNeverPlaced(const Level&, const Piece&) {
    return "which no level can place";
}

struct Rule {
    Complaint (*complaint)(const Level&, const Piece&);
    std::vector<Text> types;
};
const Rule RULES[]{
    {isNeverPlaced,
     {"snail_body", "snail_tail", "morph_modifier", "powerups", "default", "generic_bomb_breaker_goal",
      "generic_x_breaker_goal", "skidder_head", "skidder_head_sideways"}},
    {needsPartner,
     {"portal_inlet", "portal_outlet", "spring", "piece_swapper", "conveyor_belt_wrap_start",
      "path_chase_wrap_start"}},
    {needsTrack,
     {"spring_target", "conveyor_belt_wrap_start", "conveyor_belt_wrap_end", "path_chase_wrap_start",
      "path_chase_wrap_end"}},
    {needsWay, {"conveyor_belt", "path_chase"}},
    {needsSides, {"thin_wall", "vine", "vine_path"}},
    {needsPumpkin, {"vine", "vine_path"}},
    {needsColor, {"color_changer"}},
    {needsWholeBlock, {"donut", "brownie_plate"}},
    {needsRoom,
     {"target", "popsicle", "popsicle_other", "rocket_pop", "rocket_pop_other", "skidder", "object_spinner"}},
    {needsBlast, {"rocket_pop", "rocket_pop_other"}},
    {needsItsColors, {"color_pie", "color_pie_5"}},
    {needsKnownGifts, {"cherry_bomb", "surprise_box"}},
    {needsToShoot, {"spinach_cannon"}},
    {needsSnailLimit, {"snail_shell_spawner"}},
    {needsMachineSettings, {"trans_machine"}},
    {needsMachine, {"trans_machine_molecule"}},
    {needsGround,
     {"ice", "obstruction", "grease", "clearable", "cracker", "biscuit", "honey", "peanut_butter",
      "bush_blocker", "disco_square", "piece_swapper", "trans_machine_molecule", "controllable_tile"}},
};

// ---- the modes ----

int countOf(const Level& level, Text type) {
    return level.count([&](const Piece& piece) { return piece.type() == type; });
}

bool everSpawns(const Level& level, Text type) {
    const auto lists = [&](const Value& rules) {
        return std::ranges::any_of(rules["spawn_table"].elements(),
                                   [&](const Value& entry) { return entry["type"].text() == type; });
    };
    const auto spawners = level.record["spawners"].members();
    return lists(level.record) || level.count([&](const Piece& piece) { return lists(piece.data()); }) ||
           std::any_of(spawners.begin(), spawners.end(), [&](const auto& named) {
               const auto& [name, rules] = named;
               return lists(rules);
           });
}

const Value& settingOf(const Value& goal, Text key) {
    return goal.has(key) ? goal[key] : goal["data"][key];
}

Complaint checkBossBattle(const Level& level) {
    constexpr Text ATTACKS[]{"column", "row", "2x2", "scatter"};
    constexpr int MOST_ROUNDS = 3, MOST_MOVES_AWARDED = 99;  // what BossCallout can show
    const auto rounds = level.record["goals"].elements();
    const int tiles = countOf(level, "controllable_tile");
    if (!isOneOf(level.record["breakerToApply"], ATTACKS))
        return "its breakerToApply is not column, row, 2x2 or scatter";
    if (std::ssize(rounds) > MOST_ROUNDS) return "it has more than three rounds";
    for (const Value& round : rounds) {
        if (round["value"].toInt() > tiles)
            return "a round needs more than its " + std::to_string(tiles) + " tiles";
        if (!round["armature"].text().starts_with("boss")) return "a goal's armature is no boss";
        if (settingOf(round, "moves_to_award").toInt() > MOST_MOVES_AWARDED)
            return "a round awards more than 99 moves";
    }
    return "";
}

Complaint checkKitchenFire(const Level& level) {
    const int fires = countOf(level, "fire");
    if (fires == 0) return "nothing burns";
    if (level.record["goals"].size() > 1 || level.record["goals"].elements()[0]["value"].toInt() != 1)
        return "it needs one goal with the value 1";
    return everSpawns(level, "extinguisher") || countOf(level, "extinguisher") >= fires
               ? ""
               : "there are too few extinguishers";
}

Complaint checkRunner(const Level& level) {
    if (countOf(level, "skidder") != 1) return "it does not place exactly one skidder";
    if (level.count([](const Piece& piece) { return piece.layer == game::Layer::TARGETS; }) > 1)
        return "something else lies in the skidder's layer";
    if (countOf(level, "grease") == 0) return "there is no grease to hide under";
    const auto countsCatches = [](const Value& goal) { return goal["object_type"].text() == "skidder"; };
    return std::ranges::all_of(level.record["goals"].elements(), countsCatches)
               ? ""
               : "a goal is not for the skidder";
}

Complaint checkPath(const Level& level) {
    for (const Text type : {"path_character", "path_end", "path_chase"})
        if (countOf(level, type) == 0) return "it has no " + std::string(type);
    const Text fuel = settingOf(level.record["goals"].elements()[0], "path_movement").text();
    return level.knows(fuel) ? "" : "its goal's path_movement is no piece";
}

Complaint complaintAboutMode(const Level& level) {
    static const std::map<Text, Complaint (*)(const Level&)> CHECKS{{"boss_battle", checkBossBattle},
                                                                    {"kitchen_fire", checkKitchenFire},
                                                                    {"krzd", checkRunner},
                                                                    {"path", checkPath}};
    const auto check = CHECKS.find(level.record["mode"].text());
    if (check == CHECKS.end()) return "";
    return level.record["goals"].elements().empty() ? "it has no goal" : check->second(level);
}

Complaint complaintAbout(const Level& level, const Piece& piece) {
    if (const Piece* first = level.at(piece.x, piece.y, piece.layer); first != &piece)
        return "in the layer that its " + std::string(first->type()) + " takes";
    for (const Rule& rule : RULES)
        if (std::ranges::count(rule.types, piece.type()))
            if (Complaint complaint = rule.complaint(level, piece); !complaint.empty()) return complaint;
    return "";
}

}  // namespace

std::vector<Misuse> findMisusedPieces(const Value& record, const Value& definitions) {
    const Level level(record, definitions);
    std::vector<Misuse> misuses;
    for (const Piece& piece : level.pieces)
        if (const Complaint complaint = complaintAbout(level, piece); !complaint.empty())
            misuses.push_back({piece.cell, "holds a " + std::string(piece.type()) + " " + complaint});
    if (const Complaint complaint = complaintAboutMode(level); !complaint.empty())
        misuses.push_back({"mode", "is " + record["mode"].toString() + ", but " + complaint});
    return misuses;
}

}  // namespace pack
