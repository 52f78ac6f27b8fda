#include "board/match/BoardReducer.h"

#include "board/match/MatchSpawner.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/GameController.h"

namespace game {
namespace {

bool hasMolecule(const GameObject* piece) {
    return piece->hasComponentOfType(ComponentType::MOLECULE);
}

// A molecule shields its piece, unless every piece of the match has one.
void dropMoleculesIfAllHaveOne(const MatchCombo& match) {
    if (!std::ranges::all_of(match.matches, hasMolecule)) return;
    for (GameObject* piece : match.matches) {
        piece->removeComponentByType(ComponentType::MOLECULE);
        piece->showChange();
    }
    match.matchPiece->board().show(0, happened::Sound{"hm_sfx_trans_machine_destroy"});
}

void markAsMatched(GameObject& piece, const MatchCombo& match) {
    piece.matchCombo = &match;
    piece.explodeFromDirectMatch =
        !piece.hasModifier() || piece.checkFlag(GameObjectFlags::EXPLODE_FROM_MATCH);
    piece.explodeCreatedPowerup = match.created != nullptr;
    piece.playExplodeEffect =
        !match.created || &piece == match.matchPiece || GameObjectUtil::isPowerup(piece);
    if (piece.playExplodeEffect)
        piece.setAnimationOffset(std::ceil(piece.cell().distanceTo(match.matchPiece->cell())) *
                                 EXPLODE_DELAY_DURATION);
}

void setMultiplier(const MatchCombo& match, int multiplier, bool doubleEffect) {
    for (GameObject* piece : match.matches) {
        piece->multiplier = multiplier;
        piece->doubleEffect = doubleEffect;
    }
}

}  // namespace

BoardReducer::BoardReducer(Board& board) : _board(board) {
    explodeOnNextReduce.reserve(2 * MAX_CELLS);
    _step.reserve(3 * MAX_CELLS);
    _matches.reserve(MAX_CELLS / 3);
}

void BoardReducer::reset() {
    explodeOnNextReduce.clear();
    _matches.clear();
}

bool BoardReducer::reduce() {
    _step.clear();
    if (_board.matchManager().complete()) EndGameBonusUtil::addObjectsToExplode(_board);
    takeQueuedExplosion();
    _board.boardMatcher().getAllMatchesOnBoard(_matches);
    for (MatchCombo& match : _matches) processMatch(match);
    for (const ObjectId id : explodeOnNextReduce)
        if (GameObject* piece = _board.find(id)) addToStep(*piece);
    explodeOnNextReduce.clear();

    for (GameObject* piece : _step) piece->explode();
    _board.controller().afterExplosions();
    for (const MatchCombo& match : _matches)
        if (match.created) _board.addObject(*match.created, {Arrival::Match, match.created->cell()});

    const bool exploded = !_step.empty();
    _board.bus().send(&BoardListener::onReduced, exploded);
    _board.tellPieces(Moment::Reduced);
    return exploded;
}

void BoardReducer::takeQueuedExplosion() {
    std::vector<ObjectId>& queue = _board.explodeQueue;
    while (!queue.empty()) {
        GameObject* piece = _board.find(queue.back());
        queue.pop_back();
        if (piece && piece->isOnBoard() && !piece->exploded && !piece->ignoresHit()) return addToStep(*piece);
    }
}

void BoardReducer::addToStep(GameObject& piece) {
    if (std::ranges::find(_step, &piece) == _step.end()) _step.push_back(&piece);
}

void BoardReducer::processMatch(MatchCombo& match) {
    match.created = MatchSpawner::spawnFromMatch(match);
    dropMoleculesIfAllHaveOne(match);
    for (GameObject* piece : match.matches) {
        markAsMatched(*piece, match);
        addToStep(*piece);
    }
    applyMatchMultiplier(match);
    _board.collectMatch(match.type);
    _board.bus().send(&BoardListener::onMatch, match);
}

// A match with several doublers is doubled only once, and several modifiers of one kind also count once.
void BoardReducer::applyMatchMultiplier(const MatchCombo& match) {
    bool doubled = false;
    int product = 1;
    std::bitset<MODIFIER_TYPE_COUNT> counted;
    for (const GameObject* piece : match.matches) {
        doubled = doubled || GameObjectUtil::standsOnDoubler(*piece);
        if (!piece->hasModifier() || counted[std::size_t(piece->modifier.type)]) continue;
        counted[std::size_t(piece->modifier.type)] = true;
        product *= piece->getMatchMultiplier();
    }
    if (doubled) product *= 2;
    if (product > 1) setMultiplier(match, product, doubled);
}

bool BoardReducer::comboBreak(GameObject& moved, GameObject& other) {
    const std::optional<MatchCombo> combination = _board.boardMatcher().getSwappedObjectsMatch(moved, other);
    if (!combination) return false;
    _combination = *combination;

    const bool oneIsShielded = hasMolecule(&moved) != hasMolecule(&other);
    dropMoleculesIfAllHaveOne(_combination);
    for (GameObject* piece : _combination.matches) {
        piece->explodeFromSpecialCombo = true;
        piece->explodeFromDirectMatch = true;
        piece->setExplodeSource(_combination.matchPiece);
        piece->matchCombo = &_combination;
        if (oneIsShielded) continue;
        piece->removeComponentByType(ComponentType::PARTICLE);
        if (piece != _combination.matchPiece) piece->removeComponentByType(ComponentType::BREAKER);
    }
    applyComboMultiplier(_combination);
    ++_board.tally.combinations;
    _board.collectMatch(_combination.type);
    MatchSpawner::applyBreakerFromMatch(_combination);
    _board.bus().send(&BoardListener::onMatch, _combination);
    for (GameObject* piece : _combination.matches) piece->explode();
    return true;
}

// The first of the two pieces that is worth more than usual decides for both.
void BoardReducer::applyComboMultiplier(const MatchCombo& match) {
    for (const GameObject* piece : match.matches) {
        const int factors = (GameObjectUtil::standsOnDoubler(*piece) ? 2 : 1) * piece->getMatchMultiplier();
        const int multiplier = factors > 1 ? factors : piece->multiplier;
        if (multiplier > 1) return setMultiplier(match, multiplier, true);
    }
}

ComboCount BoardReducer::comboDelta() const {
    ComboCount count;
    for (const MatchCombo& match : _matches) {
        count.match_4 += match.type >= MatchType::MATCH_4_SQUARE && match.type <= MatchType::MATCH_4_COLUMN;
        count.match_5 += match.type == MatchType::MATCH_5;
    }
    return count;
}

}  // namespace game
