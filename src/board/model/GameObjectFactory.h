#pragma once
#include "board/model/GameObject.h"

namespace game {

// Decides whether a new piece carries a seasonal token.
class TokenSource {
public:
    virtual bool carriesTokens(rt::Name type) const = 0;
    virtual bool validateIfCanSpawnToken(rt::Name type, double shareWithTokens) = 0;

protected:
    ~TokenSource() = default;
};

// Makes the pieces of one board. A new piece is not on the board yet: put it there in the same pass, or it is
// destroyed.
class GameObjectFactory {
public:
    explicit GameObjectFactory(Board& board) : _board(board) {}

    GameObject& createModel(const CreateData&);  // throws a LoadError when no definition fits
    GameObject& clone(const GameObject&);
    const GameObjectDef* definitionForTypeAndColor(rt::Name type, Color = Color::NONE) const;

private:
    Color chooseColor(const GameObjectDef& ofType, Color asked);
    bool checkSeasonalNarrativeToken(rt::Name type) const;

    Board& _board;
};

// Turns an existing piece into a special one, or marks it as part of a combination.
namespace GameObjectComponentFactory {
enum class OldBreaker { Replace, Extend };

void addMorphToObject(GameObject&, rt::Name morphType);
void addBreakerToObject(GameObject&, BreakType shape, Color = Color::ANY,
                        std::span<const rt::Name> morphTypes = {}, OldBreaker = OldBreaker::Replace);
}  // namespace GameObjectComponentFactory

}  // namespace game
