#include "features/level/popups/after/StarsRevampElement.h"

#include "features/level/popups/shared/StarsElement.h"
#include "services/sound/Sounds.h"

namespace game {

struct StarsRevampElement::Pop {
    int ofStars;
    std::string_view holder;
    double fadeAt, shrinkAt;
    float restingScale;
    rt::Point slideFrom;
};

namespace {

constexpr double POP_SECONDS = 0.3;
constexpr float BURST_SCALE = 2.1205f;
constexpr rt::Name LANDING_SOUNDS[] = {Sounds::SOUND_STAR_LEVELCOMPLETE_01,
                                       Sounds::SOUND_STAR_LEVELCOMPLETE_02,
                                       Sounds::SOUND_STAR_LEVELCOMPLETE_03};

}  // namespace

StarsRevampElement::StarsRevampElement(int firstWinAttempt, bool hard)
    : RevampElement(NAME, "stars_element_improvement"),
      _starCount(StarsElement::starsShownFor(firstWinAttempt)), _hard(hard) {}

void StarsRevampElement::bind(rt::Binder& b) {
    RevampElement::bind(b);
    b.need("stars1", _groups[0]);
    b.need("stars2", _groups[1]);
    b.need("stars3", _groups[2]);
}

void StarsRevampElement::build() {
    RevampElement::build();
    for (rt::Container* group : _groups) group->setVisible(false);
    _chosen = _groups[_starCount - 1];
    part(*_chosen, "red base").setVisible(_hard);
    part(*_chosen, "blue base").setVisible(!_hard);
    after(START_DELAY, [this] { animate(); });
}

void StarsRevampElement::animate() {
    static constexpr Pop POPS[] = {
        {1, "starCenter", 0, 0.1, 0.7791f, {}},
        {2, "starLeft", 0, 0.1, 0.79f, {76, 0}},
        {2, "starRight", 0.3, 0.3, 0.79f, {-79.26f, 0}},
        {3, "starLeft", 0, 0.1, 0.7852f, {167.85f, -19.87f}},
        {3, "starRight", 0.3, 0.3, 0.79f, {-164.15f, 0}},
        {3, "starCenter", 0.5, 0.5, 0.98f, {}},
    };
    _chosen->setVisible(true);
    const Pop* first = std::ranges::find(POPS, _starCount, &Pop::ofStars);
    const std::span pops(first, std::size_t(_starCount));
    after(pops.back().shrinkAt + POP_SECONDS, [] { bus().send(NotificationType::START_BADGE_ANIMATION); });
    for (std::size_t i = 0; i < pops.size(); ++i) pop(pops[i], LANDING_SOUNDS[i]);
    if (_starCount > 1) lightNeon();
}

void StarsRevampElement::pop(const Pop& pop, rt::Name sound) {
    using enum rt::Property;
    auto& holder = part<rt::Container>(*_chosen, pop.holder);
    auto& star = part(holder, "star");
    const rt::Point start = holder.position() + pop.slideFrom;

    tween(holder, POP_SECONDS).from(Alpha, 0).delay(pop.fadeAt);
    tween(holder, POP_SECONDS).from(X, start.x).from(Y, start.y).delay(pop.shrinkAt).ease(rt::ease::Linear);
    star.setScale(BURST_SCALE);
    tween(star, POP_SECONDS).scale(pop.restingScale).delay(pop.shrinkAt).ease(rt::ease::Linear);

    after(pop.shrinkAt + POP_SECONDS, [this, name = pop.holder, sound] {
        auto& landed = part<rt::Container>(*_chosen, name);
        auto& glow = part(landed, "glow");
        glow.setAlpha(1);
        tween(glow, POP_SECONDS).alpha(0).repeat(2);
        playSound(sound);
        send(STAR_LANDED, landed.localToGlobal());
    });
}

void StarsRevampElement::lightNeon() {
    auto& neon = part<rt::Container>(part<rt::Container>(*_chosen, _hard ? "red base" : "blue base"), "neon");
    tween(neon, 0.3).alpha(1).delay(0.3);
    tween(part(neon, "stars_neon"), 0.8).alpha(0).delay(1).ease(rt::ease::Linear);
}

}  // namespace game
