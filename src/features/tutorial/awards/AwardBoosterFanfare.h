#pragma once
#include "runtime/clock/Script.h"
#include "runtime/display/Container.h"

namespace game {

// Solomir rises from a cloud with a booster, which then flies away. Add it to the top of the stage: it takes
// no touches, and removes itself. It grants nothing.
class AwardBoosterFanfare : public rt::Container {
public:
    static constexpr std::string_view NAME = "AwardBoosterFanfare";

    // `callBack` runs once the booster has flown away. `text` replaces the booster's name.
    AwardBoosterFanfare(std::string_view boosterType, rt::Action callBack, int count,
                        std::string_view text = {})
        : _boosterType(boosterType), _text(text), _count(count), _callBack(std::move(callBack)) {}

private:
    void build() override;
    void followTheStage();
    rt::Script play();
    rt::DisplayObject& reveal(rt::Container& scene, rt::Point middle);

    std::string _boosterType, _text;
    int _count;
    float _column = 0;  // AwardMagic::columnWidth() at the start
    rt::Action _callBack;
    rt::Script _show;
};

}  // namespace game
