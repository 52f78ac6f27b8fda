#include "features/level/keepplaying/legacy/OutOfMovesPopup.h"

#include "features/rewards/RewardElement.h"
#include "runtime/Runtime.h"
#include "runtime/controls/Group.h"
#include "services/texts/MoneyText.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"
#include "ui/effects/armatures/SkelrigElement.h"

namespace game {

namespace {
using enum rt::Property;
constexpr float RIG_SCALE = 1.5f, REWARD_SCALE = 0.6f, REWARD_GAP = -10;
constexpr float BANKING = 25 * std::numbers::pi_v<float> / 180;
constexpr double FLIGHT_SECONDS = 1.5, FALL_SECONDS = 0.9, GROW_SECONDS = 0.75, REWARD_SECONDS = 1.25;
}  // namespace

void OutOfMovesPopup::bindHelicopter(rt::Binder& b) {
    b.need("zivuzodeduDB", _zivuzodeduDB);
    b.need("zivuzodeduHolder", _zivuzodeduHolder);
    b.need("zivuzodeduRewards", _zivuzodeduRewards);
    b.need("zivuzodeduPriceText", _zivuzodeduPriceText);
    b.need("zivuzodeduDiscountText", _zivuzodeduDiscountText);
    b.need("discountBadge", _discountBadge);
    b.need("purchaseButton", _purchaseButton);
    const auto bindAll = [&b](const std::string& prefix, auto& parts) {
        for (int number = 1; auto*& part : parts) b.maybe(prefix + std::to_string(number++), part);
    };
    bindAll("cloudWhite", _cloudsWhite);
    bindAll("cloudDark", _cloudsDark);
    bindAll("ray", _rays);
}

void OutOfMovesPopup::showBundle() {
    const CurrencyStoreObject& bundle = _offer->currencyStoreObject();
    _zivuzodeduDB->setVisible(false);
    _zivuzodeduPriceText->setText(dollarsText(bundle.cost()));
    _zivuzodeduDiscountText->setText(std::to_string(bundle.discountAmount) + "%");
    _discountBadge->setVisible(bundle.discountAmount != 0);
    _discountBadge->setAlpha(0);
    _purchaseButton->setAlpha(0);

    const Rewards goods = _offer->goods();
    rt::Group& group = *_zivuzodeduRewards;
    const float middle = group.bounds().center().x;
    if (goods.size() >= 3 && goods.size() <= 8) group.setWidth(float(100 + (goods.size() + 1) / 2 * 100));
    group.setX(group.x() + middle - group.bounds().center().x);
    group.setArrangement({.kind = rt::Arrangement::Flow,
                          .gap = REWARD_GAP,
                          .hAlign = rt::HAlign::Center,
                          .vAlign = rt::VAlign::Center});
    for (const RewardDef& good : goods) {
        auto& icon = group.add<RewardElement>(
            good, RewardElement::Options{.layout = "zivuzodedu_reward_element", .fixedScale = 0.8f});
        icon.setScale(REWARD_SCALE);
        icon.setAlpha(0);
    }
}

void OutOfMovesPopup::startPopupEffects() {
    rt::Random& random = rt::runtime().random();
    const auto sway = [this](rt::DisplayObject& part, double seconds) -> rt::Tween& {
        return tween(part, seconds).ease(rt::ease::Linear).endless().yoyo();
    };
    for (rt::DisplayObject* cloud :
         {_cloudsWhite[0], _cloudsWhite[2], _cloudsWhite[4], _cloudsWhite[5], _cloudsDark[0]})
        if (cloud) sway(*cloud, 2 + random.below(3)).by(ScaleX, -0.05f).by(ScaleY, -0.05f);
    for (rt::DisplayObject* cloud : {_cloudsWhite[1], _cloudsWhite[3]})
        if (cloud) sway(*cloud, 2 + random.below(3)).by(ScaleY, 0.05f);
    for (rt::DisplayObject* ray : _rays)
        if (ray) sway(*ray, 0.55 + std::floor(1.15 * random.uniform())).alpha(0).delay(0.1);
}

void OutOfMovesPopup::zivuzodeduSetup() {
    using namespace SkeletonAnimationName;
    setTouchable(false);
    SkelrigElement& helicopter = addCharacter(*_zivuzodeduHolder, OOM_ZIVUZODEDU);
    helicopter.setScale(RIG_SCALE);
    helicopter.seekAndPlay("ZivuzodeduFlying");
    _crate = &_zivuzodeduDB->addChildAt(
        rt::make<SkelrigElement>(OOM_ZIVUZODEDU_CRATE, nullptr, SkelrigElement::Load::Yes), 0);
    _crate->setScale(RIG_SCALE);
    _crate->setPosition(-15, -35);
    _crate->seekAndPlay("CrateStatic");

    const rt::Rect sky = _sprite->boundsIn(*_zivuzodeduDB->parent());
    _zivuzodeduDB->setVisible(true);
    tween(*_zivuzodeduDB, 1.75).from(Rotation, BANKING).ease(rt::ease::Linear);
    tween(*_zivuzodeduDB, FLIGHT_SECONDS).from(X, -sky.width).from(Y, -sky.height / 2).ease(rt::ease::Linear);
    after(FLIGHT_SECONDS, [this] { zivuzodeduEnterComplete(); });
}

void OutOfMovesPopup::zivuzodeduEnterComplete() {
    setTouchable(!isClosing());
    _crate->seekAndPlay("CrateFalling");
    after(FALL_SECONDS, [this] { onCrateFall(); });
    const rt::Rect sky = _sprite->boundsIn(*_zivuzodeduDB);
    tween(*_zivuzodeduHolder, 1)
        .position({sky.width * 1.5f, -sky.height})
        .rotation(BANKING)
        .delay(0.75)
        .ease(rt::ease::Linear)
        .then([this] { _zivuzodeduHolder->setVisible(false); });
}

void OutOfMovesPopup::onCrateFall() {
    _crate->seekAndPlay("CrateOnTheFloor");
    const auto grow = [this](rt::DisplayObject& part, double seconds) -> rt::Tween& {
        return tween(part, seconds).from(ScaleX, 0).from(ScaleY, 0).alpha(1);
    };
    grow(*_purchaseButton, GROW_SECONDS);
    grow(*_discountBadge, GROW_SECONDS);
    rt::Group& group = *_zivuzodeduRewards;
    group.setArrangement({});  // so that the group does not move the icons while they fly in
    for (int i = 0; i < group.numChildren(); ++i)
        grow(group.childAt(i), REWARD_SECONDS)
            .from(X, group.width() / 2)
            .from(Y, group.height())
            .delay(i * 0.15);
    tween(group, REWARD_SECONDS)
        .by(Y, 7)
        .delay(group.numChildren() * 0.1)
        .ease(rt::ease::Linear)
        .endless()
        .yoyo();
    grow(group, GROW_SECONDS);
}

}  // namespace game
