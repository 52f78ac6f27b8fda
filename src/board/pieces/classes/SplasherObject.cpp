#include "board/pieces/classes/SplasherObject.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr double SQUASH_SECONDS = 0.135, JET_SECONDS = 0.2;
constexpr Direction DIAGONALS[]{Direction::SW, Direction::NW, Direction::NE, Direction::SE};
constexpr rt::Name OWN_SPLASH = GameObjectType::SPLASHER;  // the source of a splasher's hit on itself

// A piece that is being matched keeps its colour until it breaks.
bool canBeSplashed(const GameObject* piece, Color color) {
    return piece && GameObjectUtil::isMatchObject(*piece) && isMatchColor(piece->color()) &&
           piece->color() != color && piece->checkFlag(GameObjectFlags::SPLASHABLE) &&
           !ObjectBreakerUtil::isSpokenFor(*piece);
}

void splash(const GameObject& splasher, Direction diagonal, double time) {
    GameObject* piece = splasher.board().getObject(splasher.cell().towards(diagonal));
    if (!canBeSplashed(piece, splasher.color())) return;
    splasher.board().show(time,
                          happened::Flight{happened::Flight::SplasherJet, splasher.id(), splasher.cell(),
                                           piece->id(), piece->cell(), splasher.color(), JET_SECONDS});
    piece->setColor(splasher.color());
    piece->showChange(time + JET_SECONDS);
}

void splasherEffect(const GameObject& splasher, double time) {
    for (const Direction diagonal : DIAGONALS) splash(splasher, diagonal, time);
    splasher.board().show(time, happened::Sound{"hm_sfx_explode_splasher"});
}

void trySplash(GameObject& splasher) {
    if (!std::exchange(splasher.state.marked, false)) return;
    splasher.board().show(0, happened::Acted{splasher.id(), happened::Acted::Squashes});
    splasherEffect(splasher, SQUASH_SECONDS);
    splasher.explode(SQUASH_SECONDS, nullptr, OWN_SPLASH);
    splasher.board().resettle();
}

}  // namespace

void SplasherObject::doExplode(GameObject& splasher, rt::Name source) const {
    if (source != OWN_SPLASH) splasherEffect(splasher, ObjectBreakerUtil::hitTime(splasher));
    PieceClass::doExplode(splasher, source);
}

void SplasherObject::onExplode(GameObject& splasher, GameObject& source) const {
    if (splasher.isNearbyExplosion(source) && !std::exchange(splasher.state.marked, true))
        splasher.board().show(source.animationOffset(),
                              happened::Acted{splasher.id(), happened::Acted::Trembles});
    PieceClass::onExplode(splasher, source);
}

void SplasherObject::hear(GameObject& splasher, Moment moment) const {
    if (moment == Moment::ReduceCompleteLowerPriority) trySplash(splasher);
}

}  // namespace game
