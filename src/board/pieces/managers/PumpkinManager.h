#pragma once
#include "board/model/GameObject.h"
#include "board/session/SpecialObjectManager.h"
#include "board/stage/BoardListener.h"

namespace game {

// Each vine belongs to the pumpkin of its colour. Of several pumpkins of one colour, only one has a vine.
class PumpkinManager : public SpecialObjectManager, BoardListener {
public:
    explicit PumpkinManager(Board&);
    static PumpkinManager& of(Board&);

    void init() override;
    void reset() override { _pumpkins = {}; }

    ObjectList vineOf(const GameObject& pumpkin) const;  // all its parts, grown or not, from root to tip

private:
    void onExplode(const GameObject&) override;

    Board& _board;
    std::array<ObjectId, COLOR_COUNT> _pumpkins{};
};

}  // namespace game
