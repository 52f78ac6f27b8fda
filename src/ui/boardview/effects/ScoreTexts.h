#pragma once
#include "board/definitions/ColorConfig.h"
#include "board/stage/BoardListener.h"
#include "runtime/core/Object.h"
#include "runtime/display/Geometry.h"

namespace game {

class GameView;

// Floats the points of a pass up from where they were earned. Pieces that burst together share one number.
class ScoreTexts : public rt::Object, private BoardListener {
public:
    static constexpr double SECONDS = 0.75;  // gone by the time that the player looks for the next move

    explicit ScoreTexts(GameView&);

    void reset();
    void showEarned();  // when the pass begins to be shown

private:
    struct Group {
        rt::Point centre;
        double time;
        Color color;
        int pieces = 0, points = 0;
    };

    void onExplode(const GameObject&) override;
    void foldSmallGroups();
    void foldOverlappingGroups();
    Group& groupFor(rt::Point, double time, Color);

    GameView& _view;
    std::vector<Group> _groups;
    int _counted = 0;
};

}  // namespace game
