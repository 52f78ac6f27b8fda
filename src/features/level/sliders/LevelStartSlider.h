#pragma once
#include "board/definitions/LevelDef.h"
#include "ui/popups/BaseUIBuilderSlider.h"

namespace game {

// Shows the level's goals. When it has left, it sends "startGameSliderEnd", and the board comes in.
class LevelStartSlider : public BaseUIBuilderSlider {
public:
    static constexpr rt::Name NAME = "LevelStartSlider";
    explicit LevelStartSlider(std::optional<LevelDef> = {});  // by default the player's current level

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onExitCallback() override;

    std::optional<LevelDef> _level;
    rt::TextField* _body = nullptr;
    rt::DisplayObject* _rays = nullptr;
    std::array<rt::DisplayObject*, 12> _pictures{};
};

}  // namespace game
