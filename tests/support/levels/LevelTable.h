// The tables of content/levels/README.md: what each level was like when it was last measured.
#pragma once
#include "data/Value.h"

#include <map>
#include <string>
#include <vector>

namespace test {

struct LevelTrial;

// Percentages of games, unless a comment says otherwise. `careful`, `middling` and `random` are the games
// that these three automatic players win: see LevelTrial.h.
struct LevelFigures {
    static LevelFigures of(const rt::Value& level, const LevelTrial&);

    int careful = 0, middling = 0, random = 0;
    int moves = 0;                       // the limit
    int taken = 0;                       // the moves that a win of the careful player takes
    int calm = 0;                        // the careful player wins with half the moves unused
    int close = 0;                       // the careful player wins in the last two moves
    std::vector<std::string> wallpaper;  // pieces that make no difference
    std::string form;                    // tells whether the level has changed since
};

// A hash of all members that can change how the level plays.
std::string formOf(const rt::Value& level);

class LevelTable {
public:
    static constexpr const char* FILE = "content/levels/README.md";

    static LevelTable read();
    void put(const rt::Value& level, const LevelFigures&);
    void write() const;

    const std::map<int, LevelFigures>& rows() const { return _rows; }

private:
    void addRow(int id);

    std::vector<std::string> _lines;
    std::map<int, std::size_t> _lineOf;
    std::map<int, LevelFigures> _rows;
};

}  // namespace test
