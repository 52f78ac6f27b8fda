#pragma once
#include "features/level/popups/shared/RevampElement.h"

namespace game {

// The stars for a win on this attempt; on a hard level each has a red frame.
class StarsElement : public RevampElement {
public:
    static constexpr rt::Name NAME = "StarsElement";

    struct Options {
        int attempt = 1;
        bool hard = false;
        // Warn the player that these stars may be lost: the red frames pulse, and the stars shake.
        bool pulse = false;
        bool shakeRewards = false;
    };
    explicit StarsElement(Options options) : RevampElement(NAME, "stars_element"), _options(options) {}

    static int starsShownFor(int attempt) { return attempt == 1 ? 3 : attempt == 2 ? 2 : 1; }

private:
    void bind(rt::Binder&) override;
    void build() override;

    Options _options;
    std::array<rt::Container*, 3> _groups{};  // with one, two and three stars
};

}  // namespace game
