#include "app/developer/DisplayListUtils.h"

#include "data/Log.h"
#include "runtime/text/TextField.h"

#include <cxxabi.h>
#include <numbers>

namespace game {
namespace {

// Everything is logged as a warning, because the terminal shows those by default.
constexpr rt::Logger LOG = rt::getLogger("DisplayList");
constexpr double QUARTER_PI = std::numbers::pi / 4, DEGREES = 180 / std::numbers::pi;

bool isEquivalent(double a, double b) {
    return std::abs(a - b) < 0.0001;
}

double angleOf(double tangent) {
    return std::isnan(tangent) ? 0 : std::atan(tangent);
}

std::string formatted(const char* format, auto... values) {
    char text[128];
    std::snprintf(text, sizeof text, format, values...);
    return text;
}

std::string toHundredths(double number) {
    return rt::numberToText(std::round(number * 100) / 100 + 0.0);
}

std::string classNameOf(const rt::DisplayObject& object) {
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), std::free);
    const std::string qualified = name ? name.get() : typeid(object).name();
    return qualified.starts_with("rt::") ? qualified.substr(4) : qualified;
}

void visitFrom(rt::DisplayObject& object, const DisplayListUtils::Visitor& visitor, int index, int depth) {
    visitor(object, index, depth);
    if (auto* container = dynamic_cast<rt::Container*>(&object))
        for (int i = 0; i < container->numChildren(); ++i)
            visitFrom(container->childAt(i), visitor, i, depth + 1);
}

}  // namespace

Transform& Transform::setFromMatrix(const rt::Matrix& m) {
    *this = {.x = m.tx, .y = m.ty, .skewX = angleOf(double(-m.c) / m.d), .skewY = angleOf(double(m.b) / m.a)};
    scaleY = std::abs(skewX) < QUARTER_PI ? m.d / std::cos(skewX) : -m.c / std::sin(skewX);
    scaleX = std::abs(skewY) < QUARTER_PI ? m.a / std::cos(skewY) : m.b / std::sin(skewY);
    if (isEquivalent(skewX, skewY)) {
        rotation = skewX;
        skewX = skewY = 0;
    }
    return *this;
}

bool Transform::isScaled() const {
    return !isEquivalent(scaleX, 1) || !isEquivalent(scaleY, 1);
}

bool Transform::isRotated() const {
    return !isEquivalent(rotation, 0);
}

bool Transform::isSkewed() const {
    return !isEquivalent(skewX, 0) || !isEquivalent(skewY, 0);
}

void DisplayListUtils::visit(rt::DisplayObject& root, const Visitor& visitor) {
    visitFrom(root, visitor, 0, 0);
}

std::string DisplayListUtils::describe(const rt::DisplayObject& object) {
    const Transform own = Transform().setFromObject(object);
    const rt::Point origin = object.localToGlobal();
    const rt::Rect box = object.globalBounds();
    std::string line = formatted("(%3s %3s) (%3s %3s) %3dx%3d", toHundredths(origin.x).c_str(),
                                 toHundredths(origin.y).c_str(), toHundredths(own.x).c_str(),
                                 toHundredths(own.y).c_str(), int(box.width), int(box.height));
    if (own.isScaled()) line += formatted(" scale(%.2f, %.2f)", own.scaleX, own.scaleY);
    if (own.isRotated()) line += formatted(" rot(%.0f)", own.rotation * DEGREES);
    if (own.isSkewed()) line += formatted(" skew(%.0f, %.0f)", own.skewX * DEGREES, own.skewY * DEGREES);

    const auto* field = dynamic_cast<const rt::TextField*>(&object);
    const std::string label = field ? field->text() : object.name().empty() ? "<anon>" : object.name();
    return line + " " + classNameOf(object) + " (" + label + ")";
}

void DisplayListUtils::logLine(const rt::DisplayObject& object, int index, int depth) {
    LOG.warn("%s %s", StringUtils::leftPad(std::to_string(index), 2 * depth + 2).c_str(),
             describe(object).c_str());
}

void DisplayListUtils::dumpTree(rt::DisplayObject& root) {
    visit(root, logLine);
}

std::string StringUtils::leftPad(std::string_view text, int width, std::string_view pad) {
    return multiply(pad, std::max(0, width - int(text.size()))).append(text);
}

std::string StringUtils::multiply(std::string_view text, int count) {
    std::string repeated;
    for (int i = count & 0xff; i > 0; --i) repeated += text;
    return repeated;
}

}  // namespace game
