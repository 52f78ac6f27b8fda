#include "features/events/race/popups/RaceLanes.h"

#include "features/rewards/RewardElement.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "ui/effects/armatures/SkelrigElement.h"

namespace game {
namespace {

using namespace RaceEventConst;

constexpr float HEAD_START = 0.2f;  // share of the wake shown at the start
constexpr float MEDAL_BELOW_BOAT = 30, LOWEST_MEDAL = -150;
constexpr double FLIP_SECONDS = 0.2, START_SECONDS = 1.6;

float fillOf(double progress) {
    return (1 - HEAD_START) * float(progress) + HEAD_START;
}

}  // namespace

void RaceLanes::bind(rt::Binder& b) {
    b.need("userPositions", _userPositions);
    b.need("avatarContainer", _avatarContainer);
    b.need("firstBadge", _medals[0]);
    b.need("secondBadge", _medals[1]);
    b.need("thirdBadge", _medals[2]);
    for (int i = 0; i < COUNT; ++i) b.need("userProgressBar" + std::to_string(i), _lanes[i].bar);
}

void RaceLanes::measure() {
    for (Lane& lane : _lanes) {
        lane.wake = lane.bar->find("userFillProgress");
        lane.foam = lane.bar->find("Foam_raceEvt");
        lane.boat = lane.bar->find<SkelrigElement>("boat");
        rt::require(lane.wake && lane.foam, "a lane of the race has no wake");
    }
    _fullHeight = _lanes[PLAYER_RACER_ID].wake->height();
}

float RaceLanes::topOf(const Lane& lane) const {
    return -_fullHeight * fillOf(lane.progress);
}

// The medal hangs below the boat, but never covers the portrait.
float RaceLanes::medalHeight(const Lane& lane) const {
    return lane.bar->y() + std::min(topOf(lane) + MEDAL_BELOW_BOAT, LOWEST_MEDAL);
}

void RaceLanes::show(const Progress& progress) {
    for (int i = 0; i < COUNT; ++i) {
        _lanes[i].progress = progress[i];
        _lanes[i].wake->setScaleY(fillOf(progress[i]));
        _lanes[i].foam->setY(topOf(_lanes[i]));
    }
}

void RaceLanes::sailTo(const Progress& progress, Pace pace) {
    for (int i = 0; i < COUNT; ++i) {
        Lane& lane = _lanes[i];
        const double seconds = i == PLAYER_RACER_ID ? pace.playerSeconds : pace.botSeconds;
        const bool moves = lane.progress != progress[i];
        lane.progress = progress[i];
        tween(*lane.wake, seconds).scaleY(fillOf(progress[i])).ease(rt::ease::CubicInOut);
        tween(*lane.foam, seconds).y(topOf(lane)).ease(rt::ease::CubicInOut);
        if (!lane.boat) continue;
        if (moves) lane.boat->seekAndPlay("sail");
        after(seconds, [this, i] {
            const bool finished = _lanes[i].progress >= FINISH_PROGRESS;
            _lanes[i].boat->seekAndPlay(finished ? rt::Name("cheer") : rt::Name("bob"));
        });
    }
}

void RaceLanes::setMedals(const std::vector<int>& positions, Pace pace) {
    for (int racer = 0; racer < std::min(COUNT, int(positions.size())); ++racer) {
        if (positions[racer] >= PODIUM_SIZE) continue;
        ContainerButton& medal = *_medals[positions[racer]];
        medal.setX(_userPositions->x() + _userPositions->childAt(racer).x());
        const double seconds = racer == PLAYER_RACER_ID ? pace.playerSeconds : pace.botSeconds;
        const float y = medalHeight(_lanes[racer]);
        if (seconds > 0)
            tween(medal, seconds).y(y).ease(rt::ease::CubicInOut);
        else
            medal.setY(y);
    }
}

// ---- bubbles in the wakes ----

void RaceLanes::startBubbles() {
    for (int i = 0; i < COUNT; ++i)
        if (const auto* drops = _lanes[i].bar->find<rt::Container>("userFillMask"))
            for (const auto& drop : drops->children()) bubble(*drop, i);
}

void RaceLanes::bubble(rt::DisplayObject& drop, int lane) {
    rt::Random& chance = rt::runtime().random();
    const float fill = _lanes[lane].wake->scaleY();
    if (fill <= 0) return;
    drop.setVisible(true);
    drop.setY(_fullHeight);
    tween(drop, 3 * fill)
        .y(_fullHeight * (1 - fill) - float(chance.between(5, 30)))
        .ease(rt::ease::Linear)
        .delay(chance.between(0, 2))
        .then([this, lane, same = rt::Weak(drop)] {
            same.with([&](rt::DisplayObject& again) { bubble(again, lane); });
        });
}

// ---- portraits ----

void RaceLanes::showAvatar(int racer, std::string_view asset) {
    if (racer >= _avatarContainer->numChildren()) return;
    auto& portrait = dynamic_cast<rt::Container&>(_avatarContainer->childAt(racer));
    if (auto* image = portrait.find<rt::Image>("userAvatar"); image && !asset.empty())
        RewardElement::showIcon(*image, asset);
}

void RaceLanes::showAvatars(const RaceRoundWithBots& round) {
    for (const auto& racer : round.racers()) showAvatar(racer->getRacerId(), racer->getAvatar());
}

void RaceLanes::hideRivals(std::string_view playerAvatar, std::string_view hiddenAvatar) {
    for (int i = 0; i < COUNT; ++i) showAvatar(i, i == PLAYER_RACER_ID ? playerAvatar : hiddenAvatar);
}

// Turns over the rivals' portraits. Meanwhile the boats play their "sail" animation.
void RaceLanes::revealRivals(const RaceRoundWithBots& round, rt::Action revealed) {
    for (const Lane& lane : _lanes)
        if (lane.boat) lane.boat->seekAndPlay("sail");
    after(START_SECONDS, [this] {
        for (const Lane& lane : _lanes)
            if (lane.boat) lane.boat->seekAndPlay("bob");
    });
    std::vector<std::string> avatars;
    for (const auto& racer : round.racers()) avatars.push_back(racer->getAvatar());
    const auto flip = [this](float width, rt::Ease ease) {
        for (int i = 1; i < _avatarContainer->numChildren(); ++i)
            tween(_avatarContainer->childAt(i), FLIP_SECONDS).scaleX(width).ease(ease);
    };
    flip(0, rt::ease::CubicIn);
    after(FLIP_SECONDS, [this, avatars, flip] {
        for (std::size_t i = 0; i < avatars.size(); ++i) showAvatar(int(i), avatars[i]);
        flip(1, rt::ease::CubicOut);
    });
    after(2 * FLIP_SECONDS, std::move(revealed));
}

}  // namespace game
