#pragma once
#include "board/model/GameObject.h"
#include "board/session/SpecialObjectManager.h"
#include "board/stage/BoardListener.h"

namespace game {

// The vine of a colour belongs to the last pumpkin of that colour that is there when the level begins.
class PumpkinManager : public SpecialObjectManager, BoardListener {
public:
    explicit PumpkinManager(Board&);
    static PumpkinManager& of(Board&);

    void init() override;
    void reset() override { _pumpkins = {}; }

    ObjectList vineOf(const GameObject& pumpkin) const;  // grown or not, from the root to the tip

private:
    void onExplode(const GameObject&) override;

    Board& _board;
    std::array<ObjectId, COLOR_COUNT> _pumpkins{};
};

}  // namespace game
