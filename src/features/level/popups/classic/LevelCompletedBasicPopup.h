#pragma once
#include "features/level/popups/classic/LevelCompletedBasePopup.h"

namespace game {

// After an ordinary level: the stars fly in one by one, and the level's best scores slide in below the popup.
class LevelCompletedBasicPopup : public LevelCompletedBasePopup {
public:
    static constexpr rt::Name NAME = "LevelCompletedBasicPopup";
    explicit LevelCompletedBasicPopup(LevelResult result)
        : LevelCompletedBasePopup(std::move(result), {}, NAME) {}

protected:
    void bind(rt::Binder&) override;
    void init() override;
};

}  // namespace game
