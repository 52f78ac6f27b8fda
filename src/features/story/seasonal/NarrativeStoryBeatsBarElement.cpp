#include "features/story/seasonal/NarrativeStoryBeatsBarElement.h"

namespace game {
namespace {

constexpr double FILL_SECONDS = 0.5, SECONDS_BETWEEN_MARKERS = 0.1;
constexpr float MARKER_DEPTH = 25, WIGGLE = 0.18f;

}  // namespace

void NarrativeBarMarkerStoryBeatsElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("on", _on);
    b.need("off", _off);
}

void NarrativeBarMarkerStoryBeatsElement::build() {
    UIBuilderUIElement::build();
    _on->setVisible(false);
}

void NarrativeBarMarkerStoryBeatsElement::check() {
    _on->setVisible(true);
    playLayoutTweens();
}

void NarrativeStoryBeatsBarElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("background", _background);
    b.need("bar", _bar);
    b.need("arrow", _arrow);
    b.need("rewardChest", _rewardChest);
}

double NarrativeStoryBeatsBarElement::getPercentage() const {
    if (_season->isFinished()) return 1;
    const std::vector<NarrativeEpisode>& beats = _season->getAllStoryBeats();
    double sum = 0;
    for (const NarrativeEpisode& beat : beats) sum += beat.completePercent();
    return sum / double(beats.size()) / 100;
}

float NarrativeStoryBeatsBarElement::filledWidth() const {
    return _background->width() * float(getPercentage());
}

void NarrativeStoryBeatsBarElement::init() {
    _bar->setWidth(filledWidth());
    _rewardChest->setTouchable(false);
    const std::size_t beats = _season->getAllStoryBeats().size();
    for (std::size_t read = 1; read < beats; ++read) {
        auto& marker = _bar->parent()->add<NarrativeBarMarkerStoryBeatsElement>();
        marker.alignPivot();
        marker.setPosition(_bar->x() + _background->width() * float(read) / float(beats),
                           _bar->y() + MARKER_DEPTH);
        _markers.push_back(&marker);
    }
}

void NarrativeStoryBeatsBarElement::updateBar() {
    playSound("hm_winstreak_sfx_meter_up");
    tween(*_arrow, FILL_SECONDS).from(rt::Property::X, _bar->x()).x(_bar->x() + filledWidth());
    tween(*_bar, FILL_SECONDS).from(rt::Property::Width, 0).width(filledWidth()).then([this] {
        lightMarkers();
        if (!_season->isFinished()) return;
        _arrow->setVisible(false);
        wiggle();
    });
}

void NarrativeStoryBeatsBarElement::lightMarkers() {
    const std::vector<NarrativeEpisode>& beats = _season->getAllStoryBeats();
    for (std::size_t index = 0; index < std::min(_markers.size(), beats.size()) && beats[index].isComplete();
         ++index)
        after(SECONDS_BETWEEN_MARKERS * double(index), [this, index] { _markers[index]->check(); });
}

void NarrativeStoryBeatsBarElement::wiggle() {
    playSound("sfx_the_heist_golden_vault_reward");
    rt::Timeline& shake = timeline();
    shake.append(*_rewardChest, 0.5).rotation(WIGGLE).ease(rt::ease::Linear);
    shake.append(*_rewardChest, 0.25).rotation(-WIGGLE).ease(rt::ease::Linear);
    shake.append(*_rewardChest, 0.5).rotation(0).ease(rt::ease::Linear);
    shake.then([this] { _chestOpens(); });
}

}  // namespace game
