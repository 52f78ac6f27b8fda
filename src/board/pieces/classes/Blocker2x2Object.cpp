#include "board/pieces/classes/Blocker2x2Object.h"

#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr int LAYERS_OF_A_PART = 1000;
constexpr Cell PARTS[]{{1, 0}, {0, -1}, {1, -1}};

enum class Counts { OnceInAPass, Always };

void tryToExplode(GameObject& master, double time, Counts counts) {
    if (master.exploded && counts == Counts::OnceInAPass) return;
    master.setAnimationOffset(time);
    master.exploded = true;
    ++master.explodeCount;
    master.doExplode();
}

void reactToHit(GameObject& piece) {
    piece.explodeComponents();
    piece.board().show(piece.animationOffset(), happened::Acted{piece.id(), happened::Acted::Reacts});
    piece.removeComponentByType(ComponentType::PARTICLE);
}

}  // namespace

bool Blocker2x2Object::isBlocker(const GameObject& piece) {
    return std::ranges::count(GameObjectUtil::BLOCKERS_2x2, piece.type()) > 0;
}

GameObject* Blocker2x2Object::findMaster(GameObject& piece) {
    if (isMaster(piece)) return &piece;
    for (const Cell offset : PARTS) {
        GameObject* other = piece.board().getObject(piece.cell() - offset);
        if (other && isBlocker(*other) && isMaster(*other)) return other;
    }
    return nullptr;
}

void Blocker2x2Object::disposeAll(GameObject& piece) {
    if (GameObject* master = findMaster(piece))
        for (GameObject* part : findAll(*master)) part->board().removeObject(*part);
}

void Blocker2x2Object::setData(GameObject& piece, PieceData data) const {
    piece.explodeNum = data.asInt() > 0 ? data.asInt() : LAYERS_OF_A_PART;
}

void Blocker2x2Object::explode(GameObject& piece, const Hit& hit) const {
    GameObject* master = findMaster(piece);
    if (!master || !master->isOnBoard()) return;
    const bool byRocket = hit.explodeSource && hit.explodeSource->is(GameObjectType::ROCKET);
    tryToExplode(*master, hit.animationOffset, byRocket ? Counts::Always : Counts::OnceInAPass);
}

void Blocker2x2Object::onExplode(GameObject& piece, GameObject& source) const {
    GameObject* master = findMaster(piece);
    if (master && piece.isNearbyExplosion(source))
        tryToExplode(*master, source.animationOffset(), Counts::OnceInAPass);
    PieceClass::onExplode(piece, source);
}

Blocker2x2Object::Block Blocker2x2Object::findAll(GameObject& master) {
    Block block{&master};
    for (const Cell offset : PARTS) {
        GameObject* part = master.board().getObject(master.cell() + offset);
        if (part && isBlocker(*part)) block.push_back(part);
    }
    return block;
}

void Blocker2x2Object::showHitOrExplodeAll(GameObject& master) {
    if (master.layerCount() > 0) return master.doViewExplode();
    for (GameObject* part : findAll(master)) {
        part->exploded = true;
        part->explodeCount = part->explodeNum + 1;
        part->setAnimationOffset(master.animationOffset());
        part->doViewExplode();
    }
}

void DonutObject::doExplode(GameObject& master, rt::Name) const {
    reactToHit(master);
    showHitOrExplodeAll(master);
}

void BrowniePlateObject::doExplode(GameObject& master, rt::Name) const {
    for (GameObject* part : findAll(master)) {
        if (part == &master) continue;
        part->setAnimationOffset(master.animationOffset());
        reactToHit(*part);
    }
    showHitOrExplodeAll(master);
}

}  // namespace game
