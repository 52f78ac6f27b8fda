#pragma once
#include "features/level/popups/shared/RevampElement.h"

namespace game {

// The stars of a won level, which appear one after another. When the last star has landed, the element sends
// "startBadgeAnimation", which starts the rest of the popup's show.
class StarsRevampElement : public RevampElement {
public:
    static constexpr rt::Name NAME = "StarsRevampElement";
    static constexpr rt::Message<rt::Point> STAR_LANDED{"starLanded"};  // the star's position on the stage
    static constexpr double START_DELAY = 0.5;

    StarsRevampElement(int firstWinAttempt, bool hard);

private:
    struct Pop;

    void bind(rt::Binder&) override;
    void build() override;
    void animate();
    void pop(const Pop&, rt::Name sound);
    void lightNeon();

    int _starCount;
    bool _hard;
    std::array<rt::Container*, 3> _groups{};
    rt::Container* _chosen = nullptr;
};

}  // namespace game
