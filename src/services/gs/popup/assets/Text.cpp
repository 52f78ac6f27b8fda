#include "services/gs/popup/assets/Text.h"

#include "runtime/Runtime.h"
#include "runtime/controls/TextInput.h"
#include "runtime/display/Shape.h"
#include "runtime/text/Fonts.h"
#include "services/texts/FontsManager.h"

namespace game::gs::popup {
namespace {

using rt::Value;

constexpr float LARGEST_TEXT = 400, WIDEST_BLUR = 64, LONGEST = 2048;

// `color` is a number, or a text such as "0x3a2699".
rt::Color colorOf(const Value& color) {
    return rt::Color(color.toInt64()) & rt::WHITE;
}

// Copies the filter's value for `key` into `setting`, unless that value is missing, empty or zero.
template <class T> void take(const Value& filter, std::string_view key, T& setting) {
    if (const Value& value = filter[key]; value.toBool()) setting = rt::readRecord<T>(value);
}

rt::TextGlow glowOf(const Value& filter) {
    rt::TextGlow glow;
    float blur = 0;
    take(filter, "blur", blur);
    if (blur > 0) glow.blur = {blur, blur};
    take(filter, "blurX", glow.blur.x);
    take(filter, "blurY", glow.blur.y);
    take(filter, "alpha", glow.alpha);
    take(filter, "strength", glow.strength);
    take(filter, "quality", glow.passes);
    take(filter, "inner", glow.inner);
    take(filter, "knockout", glow.knockout);
    take(filter, "hideObject", glow.hidesText);

    glow.blur = {within(0, glow.blur.x, WIDEST_BLUR), within(0, glow.blur.y, WIDEST_BLUR)};
    glow.alpha = within(0, glow.alpha, 1);
    glow.strength = within(0, glow.strength, 255);
    glow.passes = std::clamp(glow.passes, 1, 3);
    return glow;
}

rt::TextGlow outlineOf(const Value& filter) {
    rt::TextGlow glow = glowOf(filter);
    if (filter.has("color")) glow.color = colorOf(filter["color"]);
    glow.hidesText = false;
    return glow;
}

rt::TextGlow shadowOf(const Value& filter) {
    rt::TextGlow shadow = glowOf(filter);
    float distance = 4, angle = 45;
    take(filter, "distance", distance);
    take(filter, "angle", angle);
    if (filter["color"].toBool()) shadow.color = colorOf(filter["color"]);
    if (!filter["strength"].toBool()) shadow.strength = 1;
    distance = within(-WIDEST_BLUR, distance, WIDEST_BLUR);
    const float radians = rt::radians(within(-360, angle, 360));
    shadow.offset = {distance * std::cos(radians), distance * std::sin(radians)};
    return shadow;
}

std::string fontOf(const std::string& name, bool embedded) {
    if (embedded) return FontsManager::getFontNameByLanguage(name);
    const std::vector<std::string> ofThisMachine = rt::runtime().fonts().deviceFonts();
    return std::ranges::count(ofThisMachine, name) ? name : "_sans";
}

rt::TextFormat formatOf(const Value& format, bool embedded) {
    const std::string align = format["align"].toString();
    return {.font = fontOf(format["font"].toString(), embedded),
            .size = within(1, format["size"].toBool() ? format["size"].toFloat() : 12, LARGEST_TEXT),
            .color = colorOf(format["color"]),
            .bold = format["bold"].toBool(),
            .hAlign = align == "right"    ? rt::HAlign::Right
                      : align == "center" ? rt::HAlign::Center
                                          : rt::HAlign::Left};
}

void addBox(rt::Container& text, const Value& box, const rt::Rect& area) {
    if (!box.toBool()) return;
    auto& shape = text.add<rt::Shape>();
    shape.setTouchable(false);
    const float rounding = within(0, box["ellipseWidth"].toFloat(), LONGEST) / 2;
    if (box["background"].toBool()) shape.addRect(area, {colorOf(box["background"])}, rounding);
    if (const Value& border = box["border"]; border.toBool())
        shape.addFrame(area, within(0, border["width"].toFloat(), WIDEST_BLUR), {colorOf(border["color"])},
                       rounding);
}

}  // namespace

const rt::FieldList& Text::Entry::fields() {
    static const rt::FieldList list{{"x", &Entry::x},           {"y", &Entry::y},
                                    {"width", &Entry::width},   {"height", &Entry::height},
                                    {"text", &Entry::text},     {"embedded", &Entry::embedded},
                                    {"input", &Entry::input},   {"textbox", &Entry::textbox},
                                    {"format", &Entry::format}, {"outline", &Entry::outline},
                                    {"shadow", &Entry::shadow}, {"rotation", &Entry::rotation}};
    return list;
}

Text::Text(const Entry& entry) {
    setPosition(stageLength(entry.x), stageLength(entry.y));
    const rt::Rect area{0, 0, within(0, entry.width, LONGEST), within(0, entry.height, LONGEST)};
    rt::TextFormat format = formatOf(entry.format, entry.embedded);
    rt::DecoratedText::Decoration decoration{entry.format["italic"].toBool(),
                                             entry.format["underline"].toBool()};
    if (entry.outline.toBool()) decoration.glows.push_back(outlineOf(entry.outline));
    if (entry.shadow.toBool()) decoration.glows.push_back(shadowOf(entry.shadow));

    auto& turned = add<rt::Container>();
    addBox(turned, entry.textbox, area);
    if (entry.input) {
        _input = &turned.add<rt::TextInput>();
        _input->setSize(area.width, area.height);
        _input->setBare(format, decoration);
        _input->setText(entry.text);
    } else {
        auto& field = turned.add<rt::DecoratedText>(area.width, area.height, entry.text, std::move(format));
        field.setDecoration(std::move(decoration));
        field.setAutoScale(true);
        field.setTouchable(false);
        _field = &field;
    }

    if (entry.rotation == 0 || area.empty()) return;
    turned.setRotation(rt::radians(within(-360, entry.rotation, 360)));
    const rt::Rect bounds = turned.matrix().apply(area);
    setScale(area.width / bounds.width, area.height / bounds.height);
}

void Text::build() {
    Asset::build();
    if (!_input) return;
    on(*_input, rt::FOCUS_IN, [this] { _input->setText(""); });
    on(*_input, rt::ENTER, [this] { send(rt::ENTER); });
}

const std::string& Text::text() const {
    return _input ? _input->text() : _field->text();
}

}  // namespace game::gs::popup
