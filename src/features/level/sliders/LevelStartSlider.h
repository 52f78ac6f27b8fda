#pragma once
#include "board/definitions/LevelDef.h"
#include "ui/popups/BaseUIBuilderSlider.h"

namespace game {

// Says what the level wants. When it has left, "startGameSliderEnd" brings the board in.
class LevelStartSlider : public BaseUIBuilderSlider {
public:
    static constexpr rt::Name NAME = "LevelStartSlider";
    explicit LevelStartSlider(std::optional<LevelDef> = {});  // none: the player's current level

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
