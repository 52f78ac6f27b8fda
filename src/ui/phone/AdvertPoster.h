#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A poster from the town, which the pretend phone shows as an advert. The player can close it at any time:
// `chosen` receives "close" before the time is up, and "done" afterwards.
class AdvertPoster : public UIBuilderUIElement {
public:
    using Chosen = rt::Function<void(const std::string& choice)>;

    AdvertPoster(std::string_view layoutName, double seconds, Chosen chosen)
        : UIBuilderUIElement("AdvertPoster", layoutName), _length(seconds), _chosen(std::move(chosen)) {}
    void showTimeLeft(double seconds);

private:
    void bind(rt::Binder&) override;
    void build() override;

    double _length;
    Chosen _chosen;
    float _barWidth = 0;
    rt::Container* _timer = nullptr;
    rt::Image* _progress = nullptr;
    rt::TextField* _seconds = nullptr;
    ContainerButton *_done = nullptr, *_close = nullptr;
};

}  // namespace game
