#include "features/level/boosters/BoosterElement.h"

#include "runtime/clock/Tween.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationRecords.h"

namespace game {
namespace {

constexpr std::pair<std::string_view, std::string_view> UNLIMITED_ICONS[] = {
    {"plus_extra_moves", "unlimited_extra_moves_claim_reward"},
    {"rainbow", "unlimited_rainbow_claim_reward"},
    {"rainbow_double", "unlimited_double_rainbow_claim_reward"}};

}  // namespace

void BoosterElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("unlockedBooster", _unlockedBooster);
    b.need("booster_lock", _booster_lock);
    b.need("icon", _icon);
    b.need("icon_unlimited", _icon_unlimited);
    b.need("plus", _plus);
    b.need("check", _check);
    b.need("countBG", _countBG);
    b.need("countTF", _countTF);
    b.need("unlimitedInfo", _unlimitedInfo);
    b.need("unlimitedTimeLeft", _unlimitedTimeLeft);
}

void BoosterElement::init(std::string_view name, std::string_view assetName, int amount) {
    _boosterName = name;
    _booster_lock->setVisible(name == LOCKED);
    _unlockedBooster->setVisible(name != LOCKED);
    setAmount(amount);
    if (name == LOCKED) return;

    _icon->setTexture(texture(assetName), rt::Image::Fit::KeepSize);
    playLayoutTweens();
    if (_isUnlimited) becomeUnlimited();
}

void BoosterElement::becomeUnlimited() {
    using namespace NotificationType;
    for (const auto& [booster, icon] : UNLIMITED_ICONS)
        if (booster == _boosterName) _icon_unlimited->setTexture(texture(icon), rt::Image::Fit::KeepSize);

    _listening.on(bus(), UPDATE_UNLIMITED_PRE_LEVEL_TIME, [this](const UnlimitedBoosterNews& time) {
        if (time.boosterName == _boosterName) _unlimitedTimeLeft->setText(time.infinityText);
    });
    _listening.on(bus(), REMOVE_UNLIMITED_PRE_LEVEL_UI, [this](const UnlimitedBoosterNews& ended) {
        if (ended.boosterName != _boosterName) return;
        _isUnlimited = false;
        setSelected(false);
    });
    setSelected(true);
    bus().send(TOGGLE_UNLIMITED_PRE_LEVEL_BOOSTER, {.boosterName = _boosterName});
}

void BoosterElement::setAmount(int amount) {
    _amount = amount;
    redraw();
}

void BoosterElement::setSelected(bool selected) {
    if (selected && !_selected)
        tween(*_check, 0.25)
            .from(rt::Property::ScaleX, 1.3f)
            .from(rt::Property::ScaleY, 1.3f)
            .scale(1)
            .ease(rt::ease::BackOut);
    _selected = selected;
    redraw();
}

void BoosterElement::disable() {
    _enabled = false;
    setTouchable(false);
    setAlpha(0.4f);
}

void BoosterElement::redraw() {
    _countTF->setText(std::to_string(_amount));
    _countTF->setFontSize(_amount < 10 ? 36 : _amount < 100 ? 30 : 22);
    _countTF->setVisible(!_selected && _amount > 0);
    _countBG->setVisible(!_selected && _amount > 0);
    _plus->setVisible(!_selected && _amount <= 0);
    _check->setVisible(_selected);
    _icon->setVisible(!_isUnlimited);
    _icon_unlimited->setVisible(_isUnlimited);
    _unlimitedInfo->setVisible(_isUnlimited);
}

}  // namespace game
