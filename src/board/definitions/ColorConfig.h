#pragma once
#include "board/definitions/PieceData.h"
#include "board/model/FixedList.h"
#include "data/Random.h"

#include <array>
#include <cstdint>
#include <string_view>

namespace game {

enum class Color : std::uint8_t {
    NONE,  // not given
    RED,
    GREEN,
    BLUE,
    YELLOW,
    PURPLE,
    ORANGE,
    WHITE,
    BLACK,
    ANY,
    RANDOM,  // from here on: placeholders for colours that are chosen anew in every round
    RANDOM1,
    RANDOM2,
    RANDOM3,
    RANDOM4,
    RANDOM5,
};
inline constexpr int COLOR_COUNT = int(Color::RANDOM5) + 1;

Color colorNamed(std::string_view);  // NONE for a text that names no colour
std::string_view nameOf(Color);

constexpr bool isMatchColor(Color color) {
    return color >= Color::RED && color <= Color::ORANGE;
}
constexpr bool isRandom(Color color) {
    return color >= Color::RANDOM;
}

// How often each colour comes; without entries, the six match colours come equally often.
class ColorMap {
public:
    struct Entry {
        Color color;
        double weight;
    };

    static ColorMap read(PieceData);  // ignores members that name no match colour
    void set(Color, double weight);

    bool empty() const { return _entries.empty(); }
    double total() const { return _total; }
    double weightOf(Color) const;
    const Entry* begin() const { return _entries.begin(); }
    const Entry* end() const { return _entries.end(); }

private:
    FixedList<Entry, COLOR_COUNT> _entries;
    double _total = 0;
};

// Chooses colours at random, and decides for each round what "random", "random1" and so on stand for.
class ColorConfig {
public:
    static constexpr std::array MATCH_COLORS{Color::RED,    Color::GREEN,  Color::BLUE,
                                             Color::YELLOW, Color::PURPLE, Color::ORANGE};

    explicit ColorConfig(rt::Random& random) : _random(random) {}

    static std::uint32_t name2Color(Color);  // 0xRRGGBB
    static ColorMap removeEmptyColorsFromMap(const ColorMap&);

    Color selectColor(const ColorMap&);
    void resetRandomColor(const ColorMap&);  // "random", "random1" and so on get different colours
    // Chooses the colours of "random", "random1" and so on by a level's "random_chain". Each row is for one
    // of these, and may name other rows whose colours it must not repeat. If rows name each other in a
    // circle, or name a missing row, calls resetRandomColor({}) and returns false.
    bool getChainedRandoms(PieceData table);
    Color getRandomColor(Color random = Color::RANDOM);

private:
    bool rollChainedSlot(int slot, PieceData row);

    rt::Random& _random;
    std::array<Color, MATCH_COLORS.size()> _slots{};
};

}  // namespace game
