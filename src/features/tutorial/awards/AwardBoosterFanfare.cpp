#include "features/tutorial/awards/AwardBoosterFanfare.h"

#include "features/rewards/RewardDef.h"
#include "features/tutorial/awards/AwardMagic.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/texts/TextManager.h"
#include "ui/FLTextField.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

using namespace rt::ease;

constexpr float FAR = 16000;  // beyond the edge of any window

rt::TextField& addLabel(rt::Container& parent, rt::Size box, float size, std::string_view text,
                        rt::Point at) {
    const rt::TextFormat format{
        .font = "contemp_stroke_86", .size = size, .outlines = {{0x2a1050, size / 10}}};
    auto& label = parent.add<FLTextField>(box.width, box.height, text, format);
    label.setAutoScale(true);
    label.alignPivot();
    label.setPosition(at);
    label.setAlpha(0);
    return label;
}

}  // namespace

void AwardBoosterFanfare::build() {
    Container::build();
    setName(NAME);
    setTouchable(false);
    _column = AwardMagic::columnWidth();
    setPivot(AwardMagic::middleOfStage());
    followTheStage();
    on(rt::runtime().stage(), rt::RESIZE, [this] { followTheStage(); });
    _show = play();
    _show.start();
}

// After a resize, the scene keeps its layout: it is only moved and scaled.
void AwardBoosterFanfare::followTheStage() {
    setPosition(AwardMagic::middleOfStage());
    setScale(AwardMagic::columnWidth() / _column);
}

rt::Script AwardBoosterFanfare::play() {
    const rt::Point middle = pivot();
    auto& dark = add<rt::Quad>(FAR, FAR, 0);
    dark.alignPivot();
    dark.setAlpha(0);
    tween(dark, 0.4).alpha(0.6f).ease(Linear);

    auto& giver = add<rt::Container>();
    rt::Image& solomir = giver.addChild(centredImage("boosterSolomir", middle));
    rt::Image& cloud = giver.addChild(centredImage("boosterCloud", middle));
    const float scale = 0.666f * _column / cloud.width();
    solomir.alignPivot(0.5f, 1);
    solomir.setScale(0.5f);
    solomir.setAlpha(0);
    tween(solomir, 0.1).delay(0.6).alpha(1);
    tween(solomir, 0.4).delay(0.6).scale(scale).y(middle.y - 0.36f * cloud.height() * scale).ease(CubicOut);
    cloud.setScale(0.3f);
    cloud.setAlpha(0);
    tween(cloud, 0.6).alpha(1).scale(scale).ease(BackOut);

    auto& rays = add<ParticleField>();
    auto& gift = add<rt::Container>();
    auto& magic = add<AwardMagic>();
    co_await magic.conjure(rays);
    rt::DisplayObject& booster = reveal(gift, middle);
    co_await rt::Pause(scope(), AwardMagic::HOLD_SECONDS);

    constexpr double FLIGHT = AwardMagic::FLIGHT_SECONDS;
    tween(giver, AwardMagic::FADE_SECONDS).alpha(0).ease(Linear);
    for (const auto& label : gift.children())
        if (label.get() != &booster) tween(*label, AwardMagic::FADE_SECONDS).alpha(0).ease(Linear);
    magic.trail(booster);
    const rt::Point target =
        globalToLocal({AwardMagic::flightTargetX(_boosterType), 0.94f * rt::runtime().stage().stageHeight()});
    tween(booster, FLIGHT).scale(0.4f * booster.scale()).y(target.y).ease(CubicOut);
    co_await tween(booster, FLIGHT).x(target.x).alpha(0).ease(CubicIn);
    tween(dark, AwardMagic::FADE_SECONDS).alpha(0).ease(Linear).then([this] { dispose(); });
    if (_callBack) _callBack();
}

rt::DisplayObject& AwardBoosterFanfare::reveal(rt::Container& gift, rt::Point middle) {
    auto& booster = gift.add<rt::Image>(AwardMagic::pictureOf(_boosterType));
    const float scale = 0.35f * _column / booster.width();
    const rt::Size full{booster.width() * scale, booster.height() * scale};
    booster.setName("booster");
    booster.alignPivot();
    booster.setPosition(middle);
    booster.setScale(scale / 2);
    booster.setAlpha(0);
    tween(booster, 0.3).alpha(1).scale(scale).ease(BackIn);
    tween(booster, 0.4).delay(0.3).y(middle.y - 15).ease(CubicInOut).endless().yoyo();

    const std::string words = _text.empty() ? Singleton::textManager().getText(_boosterType) : _text;
    rt::TextField& name = addLabel(gift, {460, 150}, 60, words, {middle.x, middle.y - 0.3f * full.height});
    tween(name, 0.5).alpha(1).y(middle.y - 0.75f * full.height).ease(BackOut);
    const rt::Point corner = middle + rt::Point{0.35f * full.width, 0.25f * full.height};
    tween(addLabel(gift, {200, 200}, 69, amountText(_count), corner), 0.5).alpha(1).ease(Linear);
    return booster;
}

}  // namespace game
