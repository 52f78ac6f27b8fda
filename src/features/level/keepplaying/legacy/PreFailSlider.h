#pragma once
#include "features/level/keepplaying/legacy/OutOfMovesPopup.h"
#include "features/level/popups/shared/GoalPieces.h"

namespace game {

// The first of the older out-of-moves popups: it shows the goals that are left, offers a video, and chooses
// the "are you sure?" popup that follows. The game now opens OOMRevampPopup instead.
class PreFailSlider : public OutOfMovesPopup {
public:
    static constexpr rt::Name NAME = "PreFailSlider";
    explicit PreFailSlider(const LevelDef&);

    void onExit() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void addListeners() override;
    rt::Ref<BaseUIBuilderPopup> makeConfirmation() const;

    GoalPieces _pieces;
    rt::Container *_signContainer = nullptr, *_pieceContainer = nullptr;
};

}  // namespace game
