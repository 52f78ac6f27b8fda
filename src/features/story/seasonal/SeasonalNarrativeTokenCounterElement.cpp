#include "features/story/seasonal/SeasonalNarrativeTokenCounterElement.h"

#include "features/story/Narrative.h"
#include "services/bus/StoryNotifications.h"

namespace game {

using namespace NotificationType;

void SeasonalNarrativeTokenCounterElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("tokenIcon", _tokenIcon);
    b.need("tokenCounter", _tokenCounter);
    b.need("particlesTween", _particlesTween);
}

void SeasonalNarrativeTokenCounterElement::build() {
    UIBuilderUIElement::build();
    alignPivot();
    _tokenIcon->setTexture(texture("token_" + Singleton::seasonalNarrativeManager().getSeasonalSkin()),
                           rt::Image::Fit::KeepSize);
    showCount();
    on(bus(), _counts == Counts::Temporal ? SEASONAL_TEMPORAL_TOKENS_UPDATED : SEASONAL_TOKENS_UPDATED,
       [this] {
           showCount();
           makeAnimation();
       });
}

void SeasonalNarrativeTokenCounterElement::showCount() {
    const SeasonalNarrativeManager& story = Singleton::seasonalNarrativeManager();
    _tokenCounter->setText(std::to_string(_counts == Counts::Temporal ? story.getTemporalTokens()
                                                                      : story.getSeasonalTokensAmount()));
}

void SeasonalNarrativeTokenCounterElement::makeAnimation() {
    if (rt::isTweening(*_tokenIcon)) return;
    constexpr float SWELL = 0.4f / 0.3f;
    tween(*_tokenIcon, 0.2).scale(_tokenIcon->scale() * SWELL).ease(rt::ease::Linear).repeat(1).yoyo();
    tween(*_particlesTween, 2.1).from(rt::Property::Alpha, 1).alpha(0);
}

}  // namespace game
