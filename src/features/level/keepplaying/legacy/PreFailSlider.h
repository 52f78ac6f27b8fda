#pragma once
#include "features/level/keepplaying/legacy/OutOfMovesPopup.h"
#include "features/level/popups/shared/GoalPieces.h"

namespace game {

// The older out-of-moves popup while a level is played: it adds the missing goals, the video, and the choice
// of the "are you sure?" popup.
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
