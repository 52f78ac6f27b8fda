#include "ui/boardview/animation/AnimationManager.h"

#include "runtime/clock/FrameClock.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"

namespace game {

AnimationManager& Singleton::animationManager() {
    return service<AnimationManager>();
}

double AnimationManager::speed() {
    return Singleton::gameConfig().ANIMATION_SPEED;
}

void AnimationManager::queueAnimation(Animation animation) {
    const double due = _now + animation.offset * (EXPLODE_DELAY_DURATION / game::EXPLODE_DELAY_DURATION);
    _entries.push_back({std::move(animation), due});
}

void AnimationManager::reset() {
    _entries.clear();
}

void AnimationManager::advance(double seconds) {
    if (isComplete()) return;
    _now += seconds;
    startWhatIsDue();
    std::erase_if(_entries, [this](const Entry& entry) { return isOver(entry); });
    if (!isComplete()) return;
    for (const auto& message : {PRE_COMPLETE, COMPLETE}) {
        send(message);
        bus().send(message);
    }
}

void AnimationManager::hurry(double seconds) {
    _now += seconds;  // also lets animations that are still waiting start earlier
}

// An animation may queue others or reset everything, so the loop uses indices.
void AnimationManager::startWhatIsDue() {
    for (std::size_t i = 0; i < _entries.size(); ++i) {
        if (_entries[i].started || _entries[i].due > _now + rt::TIME_TOLERANCE || mustWait(i)) continue;
        _entries[i].started = true;
        const double seconds = std::exchange(_entries[i].animation.play, nullptr)();
        if (i < _entries.size()) _entries[i].due = _now + seconds;
    }
}

bool AnimationManager::isOver(const Entry& entry) const {
    return entry.started && entry.due <= _now + rt::TIME_TOLERANCE;
}

bool AnimationManager::mustWait(std::size_t index) const {
    const auto& pieces = _entries[index].animation.pieces;
    const auto shared = [&](ObjectId piece) { return piece && (piece == pieces[0] || piece == pieces[1]); };
    return std::any_of(_entries.begin(), _entries.begin() + long(index), [&](const Entry& earlier) {
        return !isOver(earlier) && std::ranges::any_of(earlier.animation.pieces, shared);
    });
}

}  // namespace game
