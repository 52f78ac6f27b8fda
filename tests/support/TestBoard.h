// A level drawn as text, and played without a picture.
//
//     board("grb/"                                   // top row first
//           "rgr").refill("yoy").swap(1, 0, Up).becomes("yoy/ggb");
//
//     r g b y p o   fruit                  ?  fruit of any colour; in `becomes`, anything at all
//     - | @ x ^     a red row breaker, column breaker, bomb, X and rocket; in `becomes`, of any colour
//     * m           rainbow, magnet        .  nothing     _  a hole     #  a brick
//     ~             what drops in once `refill` is used up: it falls and breaks, but never matches
//
// Any other letter is explained by `where`. The level is laid out, and its opening cascade played, by the
// first call that needs the board. It has 20 moves and a goal that cannot be met, and is never shuffled,
// unless told so.
#pragma once
#include "board/session/GameController.h"
#include "data/Value.h"

#include <map>
#include <source_location>
#include <string>

namespace test {

inline constexpr game::Direction Up = game::Direction::N;
inline constexpr game::Direction Down = game::Direction::S;
inline constexpr game::Direction Left = game::Direction::W;
inline constexpr game::Direction Right = game::Direction::E;

// The game's own pieces and points, from content/config.
std::shared_ptr<const game::BoardConfig> boardConfig(game::BoardFeatures = {},
                                                     const rt::Value& moreDefinitions = {});

// Remembers each pass, and tells the board at once that it has been shown.
class RecordingStage final : public game::BoardStage {
public:
    void showBoard(const game::Board&) override { passes.clear(); }
    void show(std::span<const game::Happening>, game::PassShown) override;

    // All happenings of one kind with their times: `stage.all<happened::Hit>()`.
    template <class What> std::vector<std::pair<double, What>> all() const {
        std::vector<std::pair<double, What>> found;
        for (const auto& pass : passes)
            for (const game::Happening& happening : pass)
                if (const What* what = std::get_if<What>(&happening.what))
                    found.emplace_back(happening.time, *what);
        return found;
    }

    std::vector<std::vector<game::Happening>> passes;
};

class TestBoard {
public:
    explicit TestBoard(std::string_view picture);
    ~TestBoard();

    // ---- the level ----
    TestBoard& where(char letter, std::string_view type, std::string_view color = {}, rt::Value data = {});
    TestBoard& whereRecord(char letter, std::string_view json);  // an entry of object_db
    TestBoard& tiles(std::string_view picture);   // adds pieces to the same cells, such as belts or walls
    TestBoard& refill(std::string_view letters);  // in the order of arrival: column by column, lowest first
    TestBoard& randomRefill(std::string_view colorLetters = "rgbyp");
    TestBoard& withoutRefill();
    TestBoard& goal(std::string_view objectType, int value, std::string_view color = {});
    TestBoard& moves(int);
    TestBoard& set(std::string_view levelField, std::string_view json);
    TestBoard& define(std::string_view id, std::string_view json);  // a definition for this test alone
    TestBoard& features(game::BoardFeatures);
    TestBoard& options(const game::RoundOptions&);  // replaces all options, also `shuffles`
    TestBoard& seed(std::uint64_t);
    rt::Value level() const;

    // ---- playing; each goes on until the board has settled ----
    TestBoard& load();  // only lays the level out
    TestBoard& start();
    TestBoard& swap(int x, int y, game::Direction);
    TestBoard& hit(int x, int y, rt::Name source = {});  // as a booster would

    // ---- looking ----
    TestBoard& becomes(std::string_view picture, int layer = game::Layer::PIECES,
                       std::source_location = std::source_location::current());
    std::string picture(int layer = game::Layer::PIECES);
    game::GameObject& at(int x, int y, int layer = game::Layer::PIECES);  // throws where there is none
    game::GameController& game() { return *_game; }                       // does not start the level
    RecordingStage& stage() { return _stage; }
    game::Board& operator*() { return start()._game->board(); }
    game::Board* operator->() { return &**this; }

private:
    rt::Value cellsOf(std::string_view picture, rt::Value& objects) const;
    rt::Value recordOf(char letter) const;
    char letterOf(const game::GameObject&) const;

    std::string _picture;
    std::vector<std::string> _tiles;
    std::string _refill;
    bool _refills = true;
    std::map<char, rt::Value> _legend;
    rt::Value _level;
    rt::Value _definitions;
    game::BoardFeatures _features;
    game::RoundOptions _options{.shuffles = false};
    RecordingStage _stage;
    std::unique_ptr<game::GameController> _game;
};

inline TestBoard board(std::string_view picture) {
    return TestBoard(picture);
}

}  // namespace test
