#pragma once
#include "features/level/popups/LevelResult.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class ParticleField;

// The ribbon and stars of the older popups. They are shown if the level was won at the first or second try,
// or if one of these tries is still to come. After a win at the first try the stars drop into place.
class FirstTryHeaderElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "FirstTryHeaderElement";
    using Stars = std::array<rt::Image*, 3>;

    struct Options {
        int firstWinAttempt = 0;
        bool normalLevel = true;
        int starsJustWon = 0;
        ParticleField* particleField = nullptr;  // set only by the popup after a win
    };
    FirstTryHeaderElement(const LevelDef&, Options);

    const Stars& stars() const { return _options.firstWinAttempt == 1 ? _starFirst : _starSecond; }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void tintForANormalLevel();
    void startStarAnimation();
    void dropStar(int index);

    int _attempts, _savedStars;
    Options _options;
    Stars _starFirst{}, _starSecond{}, _brokenTints{};
    rt::DisplayObject *_stoneDecor = nullptr, *_headerBg = nullptr, *_headerBgHard = nullptr,
                      *_burstImage = nullptr;
    rt::DisplayObject *_firstTryTextContainer = nullptr, *_secondTryTextContainer = nullptr;
    rt::Container* _emptyStarsBackground = nullptr;
};

}  // namespace game
