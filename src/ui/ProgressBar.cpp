#include "ui/ProgressBar.h"

namespace game {

namespace {
constexpr double SHIMMER_PHASE_SECONDS = 1;
}

void ProgressBar::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("background", _background);
    b.need("bar", _bar);
    b.maybe("progressBarMaxWidth", _progressBarMaxWidth);
    b.maybe("finalBarIcon", _finalBarIcon);
    b.maybe("barEffect", _barEffect);
    b.maybe("barEffect2", _barEffect2);
    b.maybe("progressText", _progressText);
    b.maybe("middleThreshold", _middleThreshold);
    b.maybe("middleThresholdText", _middleThresholdText);
    b.maybe("finalThresholdText", _finalThresholdText);
}

void ProgressBar::build() {
    UIBuilderUIElement::build();
    _minWidth = _barWidth = _bar->width();
    _maxWidth = (_progressBarMaxWidth ? _progressBarMaxWidth : _background)->width();
    placeFinalIcon(_minWidth);
    if (_finalThresholdText) _finalThresholdText->setText(std::to_string(_targetAmount));
    setPercentProgress(0);
    startShimmer();
}

void ProgressBar::setPercentProgress(double percent) {
    if (_progressText)
        _progressText->setText(rt::numberToText(percent) + "/" + std::to_string(_targetAmount));
    _bar->setVisible(percent > 0);  // even the shortest bar would look like progress
    const float width = widthAt(percent), before = std::exchange(_barWidth, width);
    if (width == before) return;
    _bar->setWidth(width);
    placeFinalIcon(width);
    if (_barEffect2) _barEffect2->setWidth(width);
    if (width < before) startShimmer();
    send(rt::CHANGE);
}

void ProgressBar::setMiddleThresholdPercent(double percent) {
    if (!_middleThreshold) return;
    _middleThreshold->setX(widthAt(percent));
    if (_middleThresholdText) _middleThresholdText->setText(rt::numberToText(percent * _targetAmount / 100));
}

void ProgressBar::resetBarEffect() {
    if (!_barEffect) return;
    _barEffect->setWidth(0);
    _bar->setWidth(_barWidth = 0);
}

void ProgressBar::startShimmer() {
    if (!_barEffect) return;
    rt::stopTweens(*_barEffect);
    _barEffect->setWidth(0);
    _barEffect->setAlpha(1);
    tween(*_barEffect, SHIMMER_PHASE_SECONDS).width(_barWidth).then([this] {
        tween(*_barEffect, SHIMMER_PHASE_SECONDS).alpha(0).then([this] { startShimmer(); });
    });
}

void ProgressBar::placeFinalIcon(float barWidth) {
    if (_finalBarIcon) _finalBarIcon->setX(barWidth - _maxWidth / 2);
}

float ProgressBar::widthAt(double percent) const {
    return std::min(_maxWidth, std::max(_minWidth, float(percent * _maxWidth / 100)));
}

}  // namespace game
