#include "board/definitions/ColorConfig.h"

#include "data/Log.h"

#include <charconv>

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("ColorConfig");

struct ColorEntry {
    std::string_view name;
    std::uint32_t rgb;
};
constexpr std::array<ColorEntry, COLOR_COUNT> COLORS{{
    {"", 0},
    {"red", 0xFF0000},
    {"green", 0x008000},
    {"blue", 0x0000FF},
    {"yellow", 0xFFFF00},
    {"purple", 0x800080},
    {"orange", 0xFF6010},
    {"white", 0xFFFFFF},
    {"black", 0x000000},
    {"any", 0x000000},
    {"random", 0x12345678},
    {"random1", 0},
    {"random2", 0x12345678},
    {"random3", 0x12345678},
    {"random4", 0},
    {"random5", 0},
}};

ColorMap allColorsAlike() {
    ColorMap colors;
    for (const Color color : ColorConfig::MATCH_COLORS) colors.set(color, 1);
    return colors;
}

int slotNumbered(std::string_view text) {
    int slot = -1;
    std::from_chars(text.data(), text.data() + text.size(), slot);
    return slot;
}

}  // namespace

Color colorNamed(std::string_view name) {
    for (int i = 0; i < COLOR_COUNT; ++i)
        if (COLORS[i].name == name) return Color(i);
    return name.find("random") != std::string_view::npos ? Color::RANDOM : Color::NONE;
}

std::string_view nameOf(Color color) {
    return COLORS[std::size_t(color)].name;
}

ColorMap ColorMap::read(PieceData weights) {
    ColorMap colors;
    for (const PieceData& weight : weights.items())
        if (const Color color = colorNamed(weight.key()); isMatchColor(color))
            colors.set(color, weight.asNumber());
    return colors;
}

void ColorMap::set(Color color, double weight) {
    Entry* entry = std::ranges::find(_entries, color, &Entry::color);
    if (entry == _entries.end()) _entries.push_back({color, 0});
    entry->weight = std::max(weight, 0.0);
    _total = 0;
    for (const Entry& each : _entries) _total += each.weight;
}

double ColorMap::weightOf(Color color) const {
    const Entry* entry = std::ranges::find(_entries, color, &Entry::color);
    return entry == _entries.end() ? 0 : entry->weight;
}

std::uint32_t ColorConfig::name2Color(Color color) {
    return COLORS[std::size_t(color)].rgb;
}

ColorMap ColorConfig::removeEmptyColorsFromMap(const ColorMap& colors) {
    ColorMap kept;
    for (const auto& [color, weight] : colors)
        if (weight > 0) kept.set(color, weight);
    return kept;
}

Color ColorConfig::selectColor(const ColorMap& colors) {
    if (colors.total() <= 0) return _random.pick(MATCH_COLORS);
    const double drawn = _random.uniform() * colors.total();
    double sum = 0;
    int passed = 0;
    for (const ColorMap::Entry* entry = colors.begin(); entry + 1 != colors.end(); ++entry) {
        sum += entry->weight;
        passed += sum <= drawn;
    }
    return colors.begin()[passed].color;
}

void ColorConfig::resetRandomColor(const ColorMap& colors) {
    ColorMap left = colors.empty() ? allColorsAlike() : colors;
    _slots.fill(Color::NONE);
    for (Color& slot : _slots) {
        slot = selectColor(left);
        left.set(slot, 0);
        if (left.total() <= 0) return;
    }
}

// Row n lists the slots whose colours slot n must not repeat. Those slots get their colours before slot n.
bool ColorConfig::getChainedRandoms(PieceData table) {
    _slots.fill(Color::NONE);
    const std::span<const PieceData> rows = table.items();
    for (bool waiting = true, progress = true; waiting;) {
        if (!progress) {
            resetRandomColor({});
            return false;
        }
        waiting = progress = false;
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const int slot = table.isList() ? int(i) : slotNumbered(rows[i].key());
            if (slot < 0 || slot >= int(_slots.size()) || _slots[slot] != Color::NONE) continue;
            (rollChainedSlot(slot, rows[i]) ? progress : waiting) = true;
        }
    }
    return true;
}

bool ColorConfig::rollChainedSlot(int slot, PieceData row) {
    const std::span<const PieceData> chain = row["chain"].items();
    ColorMap weights = chain.empty() ? allColorsAlike() : ColorMap::read(row);
    ColorMap unused = allColorsAlike();
    for (const PieceData& link : chain) {
        const int other = link.asInt();
        if (other < 0 || other >= int(_slots.size()) || _slots[other] == Color::NONE) return false;
        weights.set(_slots[other], 0);
        unused.set(_slots[other], 0);
    }
    _slots[slot] = selectColor(weights.total() > 0 ? weights : unused);
    return true;
}

Color ColorConfig::getRandomColor(Color random) {
    if (_slots[0] == Color::NONE) _slots[0] = selectColor({});
    const Color color = isRandom(random) ? _slots[int(random) - int(Color::RANDOM)] : _slots[0];
    if (color != Color::NONE) return color;
    LOG.debug("Tried to resolve an impossible to roll random %s", nameOf(random).data());
    return _slots[0];
}

}  // namespace game
