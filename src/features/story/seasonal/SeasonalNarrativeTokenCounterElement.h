#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// The season's tokens: the player's balance, or those found so far in this level.
class SeasonalNarrativeTokenCounterElement : public UIBuilderUIElement {
public:
    enum class Counts { Balance, Temporal };
    explicit SeasonalNarrativeTokenCounterElement(Counts counts)
        : UIBuilderUIElement("SeasonalNarrativeTokenCounterElement",
                             "narrative_seasonal_token_counter_element", Scaling::ToParent),
          _counts(counts) {}

    void makeAnimation();

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showCount();

    Counts _counts;
    rt::Image* _tokenIcon = nullptr;
    rt::TextField* _tokenCounter = nullptr;
    rt::DisplayObject* _particlesTween = nullptr;
};

}  // namespace game
