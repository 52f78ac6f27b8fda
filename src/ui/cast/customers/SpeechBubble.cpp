#include "ui/cast/customers/SpeechBubble.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"
#include "services/texts/FontsManager.h"
#include "ui/FLTextField.h"
#include "ui/cast/customers/PiecePicture.h"
#include "ui/screens/LayoutUtils.h"
#include "ui/screens/Layouts.h"

namespace game {
namespace {

namespace ease = rt::ease;

constexpr float COUNT_SHIFT = 50;
constexpr float BADGE_SCALE = 1.3f;
constexpr float COUNT_FONT_SIZE = 30;
constexpr float HIDDEN_SCALE = 0.1f;

constexpr std::pair<Color, rt::Color> TEXT_COLORS[] = {
    {Color::BLUE, 0x072e91}, {Color::PURPLE, 0x77127f}, {Color::GREEN, 0x0c592d},
    {Color::RED, 0x961518},  {Color::ORANGE, 0xa75000}, {Color::YELLOW, 0xab6d00},
};

rt::Color textColorOf(Color goal) {
    for (const auto& [color, text] : TEXT_COLORS)
        if (color == goal) return text;
    return 0x000000;
}

// Things that fill their cell to the edges are shown smaller.
float scaleOfPicture(std::string_view texture) {
    const auto contains = [texture](const char* word) { return texture.find(word) != texture.npos; };
    if (contains("clearable") || contains("target")) return 0.8f;
    if (texture == "honey" || texture == "yogurt" || texture == "peanut_butter") return 0.8f;
    return texture == "powerups" ? 0.95f : 1;
}

}  // namespace

void SpeechBubble::build() {
    Container::build();
    setName("speechBubble_" + std::to_string(_options.customerNumber));
    setTouchable(false);

    const Layout layout = Layouts::portrait(LAYOUT_NAME);
    setPivot({float(layout.width) / 2, float(layout.height) / 2});
    addCount(layout);
    addItem(layout);
    showNumber(_req.value);
    setQuantity(_options.hideQty ? NO_QUANTITY : std::max(_req.left(), 0));

    on(bus(), NotificationType::PULSE_SPEECH_BUBBLE, [this](const rt::Value& data) {
        const int number = data["customerNumber"].toInt();
        if (number == 0 || number == _options.customerNumber) pulse();
    });
    on(bus(), NotificationType::STOP_PULSE_SPEECH_BUBBLE, [this] { stopPulse(); });
}

void SpeechBubble::addCount(const Layout& layout) {
    _countBg =
        LayoutUtils::initImage("qz_speechbubble_amount_bg", layout, *this, "speechbubble_amount_white");
    _countText = LayoutUtils::initTextField("qz_speechbubble_amount_text", layout, *this,
                                            {"9", Fonts::contemp_white_86, COUNT_FONT_SIZE});
    _check = LayoutUtils::initImage("qz_checkmark", layout, *this, "check_icon");
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{_countBg, _countText, _check})
        if (part) part->setX(part->x() + COUNT_SHIFT);

    if (_countBg) _countBg->setScale(_countBg->scaleX() * BADGE_SCALE, _countBg->scaleY() * BADGE_SCALE);
    if (_countText) _countText->setColor(textColorOf(_req.color));
}

void SpeechBubble::addItem(const Layout& layout) {
    const bool large = _options.picture == Picture::Large;
    if (large) LayoutUtils::initImage("qz_speechbubble_bg", layout, *this, "speechbubble_plate");
    const SubObject* holder =
        layout.getChildByName(large ? "qz_speechbubble_icon_holder" : "qz_speechbubble_garnish_holder");
    if (!holder) return;

    const rt::Name target = _req.getTargetTextureName();
    const rt::Name texture = target == "cow" ? rt::Name("milk") : target;
    _item = &addChild(pictureOfPiece(texture, _req.target));
    _itemScale =
        scaleOfPicture(texture) * float(holder->width) / std::max({_item->width(), _item->height(), 1.f});
    _item->setScale(_itemScale);
    _item->setPosition(layout.positionOf(*holder) - rt::Point{0, texture == "powerups" ? 5.f : 0.f});
}

// ---- the number ----

void SpeechBubble::setQuantity(int quantity) {
    _counting.cancel();
    if (_countBg) _countBg->setVisible(quantity != NO_QUANTITY);
    if (quantity == NO_QUANTITY) {
        if (_countText) _countText->setVisible(false);
        if (_check) _check->setVisible(false);
        return;
    }
    _value = quantity;
    if (quantity <= 0) return showNumber(quantity);
    showNumber(std::max(_shown, 1));
    _counting =
        tween(1).count(_shown, quantity, [this](double number) { showNumber(int(std::lround(number))); });
}

void SpeechBubble::reduceQuantity() {
    _counting.cancel();
    --_value;
    if (_countBg && _countBg->visible()) showNumber(_value);
    if (!_item) return;
    _item->setScale(_itemScale * 1.25f);
    tween(*_item, 0.3).scale(_itemScale).ease(ease::BackOut);
}

void SpeechBubble::showNumber(int number) {
    _shown = number;
    if (_check) _check->setVisible(number <= 0);
    if (!_countText) return;
    _countText->setVisible(number > 0);
    _countText->setText(std::to_string(number));
}

// ---- coming and going ----

void SpeechBubble::appear() {
    const float size = scale();
    setScale(HIDDEN_SCALE);
    _scaling = tween(0.7 + rt::runtime().random().between(0, 0.15)).scale(size).ease(ease::ElasticOut);
}

void SpeechBubble::unappear(rt::Action callback) {
    stopTweens();
    const double delay = _req.object_type == "popsicle" ? 1.5 : 0;
    _scaling = tween(0.2).scale(HIDDEN_SCALE).ease(ease::BackIn).delay(delay).then(std::move(callback));
}

void SpeechBubble::pulse(float largest) {
    if (!_scaling.active()) _scaling = tween(0.5).scale(largest).yoyo().endless();
}

void SpeechBubble::stopPulse() {
    stopTweens();
    setScale(1);
}

void SpeechBubble::stopTweens() {
    _scaling.cancel();
    if (!_item) return;
    rt::stopTweens(*_item);
    _item->setScale(_itemScale);
}

}  // namespace game
