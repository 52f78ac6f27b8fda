#include "ui/boardview/effects/ShuffleEffect.h"

#include "board/session/GameController.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/sound/SoundIds.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/effects/GameEffectManager.h"

namespace game {
namespace {

using rt::ease::Linear;

constexpr double STAGE_SECONDS = 0.35;  // duration of the jar's drop, and of each move of its lid
constexpr double STEP_IN = 0.004, STEP_OUT = 0.003;
constexpr double SHAKING_SECONDS = 1.54, FADE_SECONDS = 0.3;
constexpr float TILT = 0.15f, ABOVE_THE_MOUTH = -300, SCALE_INSIDE = 0.55f;

}  // namespace

double ShuffleEffect::totalDuration(int pieces) {
    return STAGE_SECONDS + pieces * STEP_IN + 0.3 + 1.62;
}

ShuffleEffect::ShuffleEffect(GameView& view) : _boardArea(areaOf(view.board())) {
    for (const GameObject* object : view.controller().board().boardMoveMaker().getShuffleObjects())
        if (GameSprite* sprite = view.spriteOf(object->id())) _pieces.push_back({sprite});
}

void ShuffleEffect::build() {
    Container::build();
    const auto addPart = [this](std::string_view name) {
        return &_jar->add<rt::Image>(Singleton::assetManager().getTexture(name));
    };
    _holder = &add<rt::Container>();
    _jar = &_holder->add<rt::Container>();
    _back = addPart("shaker_back");
    _inside = &_jar->add<rt::Container>();
    _front = addPart("shaker_front");
    _lid = addPart("shaker_top");
    _jarSize = _front->box();
    _inside->setPosition(rt::Rect::of(_jarSize).center());
    _holder->setPivot({_jarSize.width / 2, _jarSize.height * 0.9f});
    _holder->setRotation(-TILT);
    _holder->setPosition(_boardArea.center().x, -0.1f * _jarSize.height);
}

double ShuffleEffect::flyingInSeconds() const {
    return double(_pieces.size()) * STEP_IN + 0.3;
}

double ShuffleEffect::flyingOutSeconds() const {
    return double(_pieces.size()) * STEP_OUT + 0.65;
}

double ShuffleEffect::start() {
    playSound(SoundIds::SOUND_PIECES_SHUFFLING);
    _holder->setAlpha(0);
    rt::Timeline& arrival = timeline();
    arrival.append(*_holder, STAGE_SECONDS).y(0.6f * _boardArea.height).ease(rt::ease::BackOut);
    arrival.alongside(*_holder, 0.1).alpha(1);
    arrival.at(STAGE_SECONDS, *_lid, STAGE_SECONDS).y(-_jarSize.height / 4).ease(rt::ease::BackOut);

    double time = 0;
    after(time += 2 * STAGE_SECONDS, [this] { flyIn(); });
    after(time += flyingInSeconds(), [this] { shake(); });
    after(time += SHAKING_SECONDS, [this] { fallApart(); });
    after(time += flyingOutSeconds(), [this] { fade(); });
    after(time += FADE_SECONDS, [this] { complete(); });
    return time;
}

void ShuffleEffect::flyIn() {
    std::vector<Piece*> order;
    for (Piece& piece : _pieces)
        if (piece.sprite) order.push_back(&piece);
    ParticleCommons::instance().random.shuffle(order);

    double delay = 0;
    for (Piece* piece : order) {
        GameSprite& sprite = *piece->sprite.get();
        piece->copy = &_inside->addChild(sprite.cloneSprite());
        const rt::Point from = localTo(*_inside, sprite.position());
        const rt::Point over{-from.x * randomBetween(-0.25f, 0.25f), ABOVE_THE_MOUTH};
        const rt::Point rest{randomBetween(-46, 46), randomBetween(-10, 105)};
        sprite.setVisible(false);
        piece->copy->setPosition(from);
        piece->copy->setRotation(TILT);
        tween(*piece->copy, 0.65)
            .delay(delay)
            .along(rt::Path::through({from, over, rest}))
            .scale(SCALE_INSIDE);
        delay += STEP_IN;
    }
}

void ShuffleEffect::shake() {
    rt::Timeline& shaking = timeline();
    const auto bobTwice = [&] { shaking.append(*_jar, 0.08).y(-_jarSize.height / 2).repeat(3).yoyo(); };
    shaking.append(*_lid, STAGE_SECONDS).y(0).ease(rt::ease::CubicIn);
    bobTwice();
    shaking.append(*_holder, 0.05).rotation(TILT).ease(rt::ease::QuadInOut);
    bobTwice();
    shaking.append(*_holder, 0.5)
        .rotation(2)
        .to(rt::Property::PivotY, 0.3f * _jarSize.height)
        .y(0.4f * _boardArea.height)
        .ease(rt::ease::SineInOut);
}

void ShuffleEffect::fallApart() {
    tween(*_lid, 1)
        .position({-2 * _jarSize.width, -_jarSize.height / 4})
        .rotation(-1.5f)
        .alpha(0)
        .ease(Linear);
    for (rt::Image* part : {_back, _front}) tween(*part, 1).y(_jarSize.height).ease(Linear);
    Singleton::gameEffectManager().burst(_jar->localTo(*this, {_jarSize.width / 2, 0.2f * _jarSize.height}),
                                         {"shuffle_splash"});
    double delay = 0;
    for (const Piece& piece : _pieces) {
        const GameSprite* sprite = piece.sprite.get();
        if (!piece.copy || !sprite) continue;
        const rt::Point from = piece.copy->position();
        const rt::Point to = localTo(*_inside, centreOf(sprite->model().cell, sprite->board()));
        const rt::Point over{(to.x - from.x) * randomBetween(-0.25f, 0.25f), ABOVE_THE_MOUTH};
        piece.copy->setRotation(-_holder->rotation());
        tween(*piece.copy, 0.6).delay(delay).along(rt::Path::through({from, over, to})).scale(1);
        delay += STEP_OUT;
    }
}

void ShuffleEffect::fade() {
    _inside->setVisible(false);
    for (const Piece& piece : _pieces) {
        piece.sprite.with([](GameSprite& sprite) {
            sprite.setVisible(true);
            sprite.arrive();
            sprite.land();
        });
    }
    tween(*_holder, FADE_SECONDS).alpha(0).y(0.5f * _boardArea.height - 400);
}

void ShuffleEffect::complete() {
    bus().send(NotificationType::SHUFFLE_ANIMATION_COMPLETE);
    removeFromParent();
}

}  // namespace game
