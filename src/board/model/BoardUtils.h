#pragma once
#include "board/model/GameObject.h"

#include <initializer_list>
#include <span>

namespace game {

class AbstractBoard;

// One test of a piece; `!filter` is its opposite. A cell without an object on the filter's layer fails both.
class GameObjectFilter {
public:
    GameObjectFilter operator!() const;
    GameObjectFilter onLayer(int layer) const;

    bool apply(const GameObject&) const;
    int layer() const { return _layer; }

private:
    enum class Test : std::uint8_t { Type, Component, Modifier, Flag, OtherColor, CryoChamber };
    explicit GameObjectFilter(Test test, unsigned setting = 0) : _test(test), _setting(setting) {}
    bool test(const GameObject&) const;

    friend GameObjectFilter GameObjectTypeFilter(std::span<const rt::Name>);
    friend GameObjectFilter HasComponentFilter(ComponentType);
    friend GameObjectFilter HasModifierFilter();
    friend GameObjectFilter GameObjectBreakableFilter();
    friend GameObjectFilter GameObjectMatchableFilter();
    friend GameObjectFilter ColorFilter(Color);
    friend GameObjectFilter CryoChamberFilter();

    Test _test;
    bool _negated = false;
    int _layer = Layer::PIECES;
    unsigned _setting;
    std::span<const rt::Name> _types;
};

GameObjectFilter GameObjectTypeFilter(std::span<const rt::Name> types);  // the list must outlive the filter
GameObjectFilter GameObjectTypeFilter(const rt::Name& type);
GameObjectFilter HasComponentFilter(ComponentType);
GameObjectFilter HasModifierFilter();
GameObjectFilter GameObjectBreakableFilter();
GameObjectFilter GameObjectMatchableFilter();
GameObjectFilter ColorFilter(Color excluded);
GameObjectFilter CryoChamberFilter();

namespace BoardUtils {

using Filters = FixedList<GameObjectFilter, 8>;

// Finds targets in one layer, column by column. Their cells pass all filters, and hold nothing in the blocker
// layers.
ObjectList findGameObjects(const AbstractBoard&, std::span<const int> blockerLayers, const Filters&,
                           int targetLayer = Layer::PIECES);

ObjectList findBareFruit(const AbstractBoard&, int count);  // random ones, without a modifier or a bush

void highlightCustomerOrder(AbstractBoard&, const LevelRequirementDef&);
void highlightTutorialMatch(AbstractBoard&, Cell);
void stopHighlightTutorialMatch(AbstractBoard&, Cell);

}  // namespace BoardUtils
}  // namespace game
