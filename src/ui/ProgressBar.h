#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A bar that grows from its width in the layout to the width of its track, with a shimmer that sweeps over
// it. setPercentProgress() sends CHANGE if it changes the bar's width.
class ProgressBar : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "ProgressBar";
    explicit ProgressBar(std::string_view layoutName, int targetAmount = 0,
                         Scaling scaling = Scaling::ToStage)
        : UIBuilderUIElement(NAME, layoutName, scaling), _targetAmount(targetAmount) {}

    void setPercentProgress(double percent);
    void setMiddleThresholdPercent(double percent);
    void resetBarEffect();

private:
    void bind(rt::Binder&) override;
    void build() override;
    void startShimmer();
    void placeFinalIcon(float barWidth);
    float widthAt(double percent) const;

    rt::DisplayObject* _background = nullptr;
    rt::DisplayObject* _bar = nullptr;
    rt::DisplayObject* _progressBarMaxWidth = nullptr;
    rt::DisplayObject* _finalBarIcon = nullptr;
    rt::DisplayObject* _barEffect = nullptr;
    rt::DisplayObject* _barEffect2 = nullptr;
    rt::DisplayObject* _middleThreshold = nullptr;
    rt::TextField* _progressText = nullptr;
    rt::TextField* _middleThresholdText = nullptr;
    rt::TextField* _finalThresholdText = nullptr;
    int _targetAmount;
    float _minWidth = 0, _maxWidth = 0, _barWidth = 0;
};

}  // namespace game
