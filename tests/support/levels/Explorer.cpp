/*
 * Plays a level many times with seeded random play and collects what goes wrong. For each seed, an
 * Explorer resets its game, makes random swaps and tool uses, and then hands the same board to two
 * AI players. Meanwhile its Witness, the game's stage, follows the pieces from pass to pass and
 * notes losses. The counts and faults end up in an Exploration, one per thread, and these are
 * summed at the end.
 */
#include "support/levels/Explorer.h"

#include "board/ai/AIPlayer.h"
#include "board/boosters/BoosterType.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/GameController.h"
#include "support/Hand.h"

#include <atomic>
#include <future>
#include <unordered_map>

namespace test {
namespace {

using namespace game;

constexpr int MOST_WHIMS = 60;       // turns of the player without a plan
constexpr int MOST_MOVES = 300;      // for the player who then tries to win; far more than any level needs
constexpr double TOOL_SHARE = 0.15;  // the share of turns in which a tool is used
constexpr std::array TOOLS{BoosterType::SINGLE_BLOCK_BREAKER, BoosterType::ROW_BREAKER,
                           BoosterType::COLUMN_BREAKER,       BoosterType::BOMB_BREAKER,
                           BoosterType::SWAP_ANYWHERE,        BoosterType::SHUFFLE_BOOSTER,
                           BoosterType::BONUS_DETONATOR};

// These may disappear without a hit: new fruit replaces the old, a shell hatches, and the runner runs away.
constexpr std::array GOES_BY_ITSELF{GameObjectType::MATCH_OBJECT, GameObjectType::SNAIL_SHELL,
                                    GameObjectType::SKIDDER};

// Notes pieces that disappear although nothing has hit them. The board never has to wait for this stage.
class Witness final : public BoardStage {
public:
    // Must come before the first pass: it sets the board whose goals isMissed reads, and the kinds
    // of the pieces that are there from the start.
    void showBoard(const Board& board) override {
        _board = &board;
        _pieces.clear();
        board.forEachObject([this](const GameObject& piece) { remember(piece.look()); });
    }
    void show(std::span<const Happening> happenings, PassShown shown) override {
        _removed.clear();
        _given.clear();
        for (const Happening& happening : happenings)
            std::visit([this](const auto& what) { see(what); }, happening.what);
        // Pieces are judged only after all happenings of the pass have been seen, because the
        // Morphed that excuses a removed special piece may come later in the same pass.
        for (const Piece& piece : _removed)
            if (isMissed(piece)) losses.emplace_back(piece.kind->id);
        shown();
    }

    // This only grows. Whoever wants the effects of one move compares the numbers before and after
    // it.
    int effects = 0;  // how many pieces were hit or added
    std::vector<std::string> losses;

private:
    struct Piece {
        const GameObjectDef* kind = nullptr;
        bool hadMolecule = false;  // a piece with a molecule may have turned into another
        bool fed = false;          // the piece was swapped into a fountain
    };

    void remember(const PieceLook& look) {
        Piece& piece = _pieces[look.id];
        piece.kind = look.definition;
        // Once set, this stays set, even if the piece later changes to a look without a molecule.
        piece.hadMolecule |= look.has(ComponentType::MOLECULE);
    }

    // Catches every happening without an overload of its own, so that std::visit compiles for all
    // of them.
    void see(const auto&) {}
    void see(const happened::Hit&) { ++effects; }
    void see(const happened::Changed& changed) { remember(changed.piece); }
    void see(const happened::SwapFailed& nudge) { _pieces[nudge.piece].fed = true; }
    // Stores a copy as the piece was last known. An id that was never remembered gets an entry
    // without a kind, which isMissed ignores.
    void see(const happened::Removed& removed) { _removed.push_back(_pieces[removed.piece]); }
    void see(const happened::Added& added) {
        ++effects;
        remember(added.piece);
    }
    void see(const happened::Morphed& morphed) {
        remember(morphed.piece);
        _given.push_back(morphed.piece.type());
    }

    // A special piece is missed unless one of its type was given in the same pass. Any other piece
    // is missed only if an unfinished goal counts it and it isn't of a type that goes by itself.
    bool isMissed(const Piece& piece) {
        if (!piece.kind || piece.hadMolecule || piece.fed) return false;
        if (piece.kind->isPowerup) return !hasMoved(piece.kind->type);
        return !std::ranges::count(GOES_BY_ITSELF, piece.kind->type) &&
               std::ranges::any_of(_board->goals, [&piece](const LevelRequirementDef& goal) {
                   return !goal.isComplete() && std::ranges::count(piece.kind->goalTypes, goal.object_type);
               });
    }

    // A special piece that makes room for the runner's head is not lost: a fruit elsewhere turns into a piece
    // of the same type (see makeRoomForHead in KRZDManager.cpp).
    bool hasMoved(rt::Name type) {
        const auto found = std::ranges::find(_given, type);
        if (found == _given.end()) return false;
        // Each given piece excuses one removal: if two rockets go and one is given, one loss is
        // noted.
        _given.erase(found);
        return true;
    }

    const Board* _board = nullptr;
    std::unordered_map<ObjectId, Piece> _pieces;
    std::vector<Piece> _removed;   // the pieces that this pass has removed
    std::vector<rt::Name> _given;  // the types of pieces that this pass has put in the place of plain fruit
};

class Explorer {
public:
    explicit Explorer(std::shared_ptr<const LevelPlan> level) : _level(std::move(level)) {
        _game->setStage(&_witness);
        _game->loadLevel(_level);
    }

    // The seed drives both the game and the whims, so the same seed plays the same game again.
    // Only the losses are cleared here; conclude has already emptied the idle moves of the game
    // before.
    void play(std::uint64_t seed, Exploration& result) {
        _witness.losses.clear();
        _game->resetForReplay(seed);
        _game->board().start();
        _game->advanceTime();
        rt::Random whim(seed);
        Hand hand(_game->board());
        // Between 0 and 59 turns, so some games reach the AI players untouched and others after
        // much disorder.
        for (int turns = whim.below(MOST_WHIMS); turns > 0 && goesOn(whim); --turns) {
            if (whim.chance(TOOL_SHARE))
                useTool(hand, whim);
            else
                swapSomething(whim);
        }
        // The second player goes on where the first stopped. If the first has already won, goesOn
        // ends the loop before a move is made.
        for (const AIStyle style : {AIStyle::Weighing, AIStyle::Middling}) {
            AIPlayer player(*_game, style);
            for (int moves = 0; moves < MOST_MOVES && goesOn(whim); ++moves) {
                player.makeMove();
                _game->advanceTime();
            }
        }
        conclude(seed, result);
    }

private:
    MatchManager& match() { return _game->matchManager(); }

    // Not just a question: when the moves have run out, it buys five more and lets the game go on.
    // It returns false once the game is won or finally lost.
    bool goesOn(rt::Random& whim) {
        if (match().complete() || match().ended()) return false;
        if (!match().playing()) {
            constexpr std::array GIFTS{GameObjectType::RAINBOW, GameObjectType::ROCKET};
            // Picks 0, 1 or 2 gifts from the front of the list: none, a rainbow, or a rainbow and
            // a rocket, but never a rocket alone.
            match().keepPlaying(5, std::span(GIFTS).first(std::size_t(whim.below(3))));
            _game->advanceTime();
        }
        // Asked again because the time that has just passed may have decided the game.
        return !match().complete() && !match().ended();
    }

    void useTool(Hand& hand, rt::Random& whim) {
        const Board& board = _game->board();
        hand.take(whim.pick(TOOLS));
        // A tap may leave the tool in hand, so there are up to four tries, and then it is put
        // back.
        for (int taps = 0; hand.holding() && taps < 4; ++taps)
            hand.tap(whim.below(board.width()), whim.below(board.height()));
        hand.putBack();
        _game->advanceTime();
    }

    void swapSomething(rt::Random& whim) {
        Board& board = _game->board();
        constexpr int PATIENCE = 400;
        // Draws random cells and directions until a swap passes the test. After 400 misses, the AI
        // player makes the move instead.
        for (int tries = 0; tries < PATIENCE; ++tries) {
            const Move move{{whim.below(board.width()), whim.below(board.height())}, whim.pick(SIDES)};
            const GameObject *moved = board.getObject(move.from), *other = board.getObject(move.to());
            if (!moved || !other || !board.boardSwapper().testSwap(*moved, *other, move.direction)) continue;
            // The names are read before the swipe, as the pieces may be gone after it.
            const std::string pair = std::string(moved->definition().id) + " with " +
                                     std::string(other->definition().id) + " at " + move.from.position();
            const bool bothSpecial = GameObjectUtil::isPowerup(*moved) && GameObjectUtil::isPowerup(*other);
            const int effects = _witness.effects, moves = match().move();
            if (!board.swipe(move)) return;
            _game->advanceTime();
            // The move was counted, yet no piece was hit or added. Swaps of two special pieces are
            // left out.
            if (_witness.effects == effects && match().move() > moves && !bothSpecial) _idle.push_back(pair);
            return;
        }
        AIPlayer(*_game, AIStyle::Random).makeMove();  // shuffles if there is no move
        _game->advanceTime();
    }

    void conclude(std::uint64_t seed, Exploration& result) {
        ++result.games;
        result.moves += match().move();
        const std::string where = "seed " + std::to_string(seed) + ": ";
        for (const std::string& loss : _witness.losses)
            result.faults.push_back(where + "nothing had hit the " + loss);
        // The exchange leaves the list empty for the next game of this Explorer.
        for (const std::string& pair : std::exchange(_idle, {}))
            result.faults.push_back(where + "a move did nothing: " + pair);
        if (match().complete()) {
            ++result.won;
        } else if (match().ended()) {
            ++result.lostAtOnce;
        } else {
            // Reached when both AI players have used up their turns, up to 600 together, and the
            // game is still neither won nor ended.
            result.faults.push_back(where + "it cannot be won, and moves are still sold;" + whatIsMissing());
        }
    }

    std::string whatIsMissing() {
        IObjectiveManager& objective = _game->board().objectiveManager();
        objective.calculateGoalsRemainingRatio();
        std::string text;
        for (const auto& counts : {objective.goalDetails(), objective.requirementGoalsLeft()})
            for (const auto& [name, count] : counts) text += " " + std::to_string(count) + " " + name;
        return text;
    }

    std::shared_ptr<const LevelPlan> _level;
    // Declared before the game, and so destroyed after it, because the game holds a pointer to it
    // as its stage.
    Witness _witness;
    std::vector<std::string> _idle;
    std::unique_ptr<GameController> _game = std::make_unique<GameController>();
};

void add(Exploration& sum, const Exploration& part) {
    sum.games += part.games;
    sum.won += part.won;
    sum.lostAtOnce += part.lostAtOnce;
    sum.moves += part.moves;
    sum.faults.insert(sum.faults.end(), part.faults.begin(), part.faults.end());
}

}  // namespace

// The threads share only the level, which is const, and the counter; each has its own Explorer and
// result. Ten games from seed 1 use the seeds 1 to 10 whatever the number of threads, but the
// order of the faults may differ.
Exploration explore(std::shared_ptr<const LevelPlan> level, int games, int threads, std::uint64_t firstSeed) {
    std::atomic<int> next = 0;
    const auto playWhatIsLeft = [&] {
        Exploration result;
        Explorer explorer(level);
        // Taking the next number is atomic, so no game is played twice. A thread that draws a
        // number past the end stops.
        for (int game = next++; game < games; game = next++)
            explorer.play(firstSeed + std::uint64_t(game), result);
        return result;
    };
    std::vector<std::future<Exploration>> helpers;
    // Starts at 1 because the calling thread plays too: four threads mean three helpers, and one
    // means none.
    for (int i = 1; i < threads; ++i) helpers.push_back(std::async(std::launch::async, playWhatIsLeft));
    Exploration sum = playWhatIsLeft();
    for (std::future<Exploration>& helper : helpers) add(sum, helper.get());
    return sum;
}

}  // namespace test
