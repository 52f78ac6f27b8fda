#include "features/tutorial/awards/AwardMagic.h"

#include "features/rewards/RewardDef.h"
#include "features/tutorial/layers/StageTargets.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/boardview/EffectTools.h"
#include "ui/effects/particles/ParticleBezierEffect.h"

namespace game {
namespace {

constexpr float PHONE_SHAPE = 640.f / 1136, ELSEWHERE = 0.333f;

struct Award {
    std::string_view boosterType, texture;
    std::string_view slot;  // the booster's place in the bar of a level
};
constexpr Award AWARDS[] = {{"single_block_breaker", "booster_singlespace_reward", "boostSlot0"},
                            {"row_breaker", "booster_row_reward", "boostSlot1"},
                            {"column_breaker", "booster_column_reward", "boostSlot2"}};

constexpr rt::Name FLASH[] = {"boosterGlow1", "boosterGlow2", "boosterParticles1", "boosterRing"};
constexpr rt::Name RAYS[] = {"boosterLightRay1", "boosterLightRay2", "boosterLightRay3", "boosterLightRay4",
                             "boosterLightRay5", "boosterLightRay6", "boosterLightRays"};

const Award* awardOf(std::string_view boosterType) {
    const Award* found = std::ranges::find(AWARDS, boosterType, &Award::boosterType);
    return found == std::end(AWARDS) ? nullptr : found;
}

void sendWave(ParticleField& field, float side) {
    const auto offMiddle = [&field, reach = side * AwardMagic::columnWidth()](rt::Point share) {
        return field.globalToLocal(AwardMagic::middleOfStage() + share * reach);
    };
    const rt::Point curve[] = {offMiddle({0.5f, 0}), offMiddle({0.25f, 0.5f}), offMiddle({})};
    ParticleBezierEffectPool::instance().create(field, "boosterWave",
                                                {.period = 1, .coords = curve, .segment = 0});
}

}  // namespace

rt::Texture AwardMagic::pictureOf(std::string_view boosterType) {
    const Award* award = awardOf(boosterType);
    return Singleton::assetManager().getTexture(award ? std::string(award->texture)
                                                      : rewardNamed(boosterType, 1).asset);
}

rt::Point AwardMagic::middleOfStage() {
    return rt::Rect::of(rt::runtime().stage().size()).center();
}

float AwardMagic::columnWidth() {
    const rt::Size stage = rt::runtime().stage().size();
    return std::min(stage.width, stage.height * PHONE_SHAPE);
}

float AwardMagic::flightTargetX(std::string_view boosterType) {
    const Award* award = awardOf(boosterType);
    if (const rt::DisplayObject* slot = award ? StageTargets::named(award->slot) : nullptr)
        return slot->globalBounds().center().x;
    return middleOfStage().x + (ELSEWHERE - 0.5f) * columnWidth();
}

void AwardMagic::build() {
    Container::build();
    _front = &add<ParticleField>();
    _front->run(ParticleField::POPUP);
}

rt::Script AwardMagic::conjure(ParticleField& back) {
    back.run(ParticleField::POPUP);
    co_await rt::Pause(scope(), 1);
    sendWave(*_front, -1);
    sendWave(*_front, 1);
    co_await rt::Pause(scope(), REVEALED_AT - 1);
    playSound("hm_sfx_claim_quest_reward_uranium");
    Singleton::particleEffects().executePresetEffects(*_front, globalToLocal(middleOfStage()), FLASH);
    Singleton::particleEffects().executePresetEffects(back, back.globalToLocal(middleOfStage()), RAYS);
}

void AwardMagic::trail(rt::DisplayObject& booster) {
    for (const auto& emitter : Singleton::particleEffects().trail(*_front, booster, {"boosterTrail"}))
        emitter->leaveFieldAfter(FLIGHT_SECONDS);
}

}  // namespace game
