#include "ui/phone/AdvertPoster.h"

#include <cmath>

namespace game {

static constexpr float SHORTEST_BAR = 40;

void AdvertPoster::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("timer", _timer);
    b.need("progress", _progress);
    b.need("seconds", _seconds);
    b.need("done", _done);
    b.need("close", _close);
}

void AdvertPoster::build() {
    UIBuilderUIElement::build();
    _barWidth = _progress->width();
    _done->useTracking = _close->useTracking = false;
    tap(_done, [this] { _chosen("done"); });
    tap(_close, [this] { _chosen(_done->visible() ? "done" : "close"); });
}

void AdvertPoster::showTimeLeft(double seconds) {
    _timer->setVisible(seconds > 0);
    _done->setVisible(seconds <= 0);
    if (seconds <= 0) return;
    _seconds->setText(rt::numberToText(std::ceil(seconds)));
    _progress->setWidth(std::lerp(_barWidth, SHORTEST_BAR, float(seconds / _length)));
}

}  // namespace game
