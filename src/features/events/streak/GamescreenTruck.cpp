#include "features/events/streak/GamescreenTruck.h"

#include "features/events/streak/MapAvatar.h"
#include "runtime/Runtime.h"
#include "runtime/display/Image.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/ServicesManager.h"
#include "services/assets/AssetManager.h"
#include "services/sound/SoundNotification.h"
#include "services/sound/Sounds.h"
#include "ui/boardview/GameView.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {
namespace {

constexpr float DIMMING = 0.7f, TRUCK_SCALE = 0.6f, ROAD = 0.7f;  // ROAD is a share of the stage's height
constexpr double FADE_SECONDS = 0.2 * GamescreenTruck::PASS_SECONDS, DELIVERY_SECONDS = 1, THROWS_AFTER = 0.6;
constexpr int FIRST_WITH_AN_EXHAUST = 3;

}  // namespace

GamescreenTruck& GamescreenTruck::instance() {
    return Singleton::service<GamescreenTruck>();
}

void GamescreenTruck::startTruck() {
    if (_truck) return;
    dimScreen();
    rt::Stage& stage = rt::runtime().stage();
    auto& truck =
        stage.add<rt::Image>(Singleton::assetManager().getTexture(MapAvatar::getParticleTruckTexture()));
    truck.setName("streakTruck");
    truck.setTouchable(false);
    truck.alignPivot();
    truck.setScale(TRUCK_SCALE);
    const rt::Point start{-truck.width() / 2, ROAD * stage.size().height};
    const rt::Point end{stage.size().width + truck.width() / 2, start.y};
    truck.setPosition(start);
    _truck = truck;
    tween(truck, PASS_SECONDS).x(end.x).ease(rt::ease::Linear).then([this] {
        std::exchange(_truck, nullptr).get()->dispose();
    });

    if (MapAvatar::getWinStreakTruckId() >= FIRST_WITH_AN_EXHAUST) {
        ParticleField& field = GameView::particleField();
        Singleton::particleEffects().staticTrailEmission(
            field, {field.globalToLocal(start), field.globalToLocal(end), PASS_SECONDS, rt::ease::Linear},
            {"mt_smoke_trail_01", "mt_fireExhaust_02", "mt_fireExhaust_01", "mt_sparks_burst_01",
             "mt_sparks_burst_02"});
    }
    SoundNotification::play(Sounds::SOUND_WINSTREAK_REWARD_TRUCK_PASS);
}

void GamescreenTruck::dimScreen() {
    rt::Stage& stage = rt::runtime().stage();
    auto& overlay = stage.add<rt::Quad>(stage.size().width, stage.size().height, rt::Color(0x000000));
    overlay.setAlpha(0);
    tween(overlay, FADE_SECONDS).alpha(DIMMING).ease(rt::ease::Linear);
    tween(overlay, FADE_SECONDS)
        .alpha(0)
        .ease(rt::ease::Linear)
        .delay(PASS_SECONDS - FADE_SECONDS)
        .then([shown = rt::Weak(overlay)] { shown.get()->dispose(); });
}

void GamescreenTruck::sendRainbow(rt::Point target) {
    deliver(target, {"rainbowTrail1", "rainbowTrail2"},
            {"rainbow_burstUp", "rainbow_bubbles_burstUp", "rainbow_bloop", "rainbow_starBurst"},
            Sounds::SOUND_WINSTREAK_REWARD_POWERUP);
}

void GamescreenTruck::sendMoves(rt::Point target) {
    deliver(target, {"plusMoves_beam_trail", "plusMoves_stars_trail"},
            {"rainbow_burstUp", "plusMoves_burst", "plusMoves_bloop", "plusMoves_starBurst",
             "plusMoves_raySpack", "plusMoves_cloudSpack"},
            Sounds::SOUND_WINSTREAK_REWARD_PLUSMOVES);
}

void GamescreenTruck::deliver(rt::Point target, PresetKeys trail, PresetKeys bursts, rt::Name sound) {
    if (!_truck) return;
    // The truck throws the gift THROWS_AFTER seconds after its start, or at once if that time has passed.
    const float margin = _truck.get()->width() / 2;
    const double driven =
        PASS_SECONDS * (_truck.get()->x() + margin) / (rt::runtime().stage().size().width + 2 * margin);
    after(std::max(THROWS_AFTER - driven, 0.0),
          [this, target, trail = std::vector<rt::Name>(trail.begin(), trail.end()),
           bursts = std::vector<rt::Name>(bursts.begin(), bursts.end()), sound] {
              if (!_truck) return;
              ParticleField& field = GameView::particleField();
              const rt::Point from = field.globalToLocal(_truck.get()->position());
              Singleton::particleEffects().staticTrailEmission(field, {from, target, DELIVERY_SECONDS}, trail,
                                                               {}, bursts);
              SoundNotification::play(sound);
          });
}

}  // namespace game
