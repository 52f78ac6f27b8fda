#pragma once
#include "board/model/GameObject.h"

namespace game {

// Something buried under ice or grease. It lies in the top left cell of its footprint, whose size is its data
// ("2x3"), and is collected when no cell of the footprint is covered any more.
class CollectionTargetComponent : public AbstractGameObjectComponent {
public:
    static Cell sizeOf(const GameObject& target);  // columns and rows
    static Cell sizeOf(PieceData);
    static bool coversSeveralCells(const GameObject&);
    static void onIceRemoved(const GameObject& obstruction);  // the obstruction may still be in its cell
    static void onTargetMoved(GameObject& target, int oldKey, int newKey);
    static void uncover(GameObject& target, const GameObject& cover);

    void setData(GameObject&, PieceData) const override;
    void onMoved(GameObject&, Cell from) const override;
};

}  // namespace game
