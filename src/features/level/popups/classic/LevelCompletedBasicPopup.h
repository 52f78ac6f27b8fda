#pragma once
#include "features/level/popups/classic/LevelCompletedBasePopup.h"

namespace game {

// The plain one: its stars fly in one by one, and the level's best scores slide in below it.
class LevelCompletedBasicPopup : public LevelCompletedBasePopup {
public:
    static constexpr rt::Name NAME = "LevelCompletedBasicPopup";
    explicit LevelCompletedBasicPopup(LevelResult result)
        : LevelCompletedBasePopup(std::move(result), {}, NAME) {}

protected:
    void bind(rt::Binder&) override;
    void init() override;

private:
    void addHighScores();
    void showStars();
    void sendStar(std::size_t index);
    void landStar(std::size_t index);

    rt::Container* _bottomPart = nullptr;
    rt::DisplayObject *_placeholder = nullptr, *_leader_board_frame = nullptr;
};

}  // namespace game
