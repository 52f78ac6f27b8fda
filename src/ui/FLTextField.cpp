#include "ui/FLTextField.h"

#include "runtime/Runtime.h"
#include "runtime/layout/LayoutElement.h"
#include "runtime/text/Fonts.h"
#include "services/texts/FontsManager.h"

#include <charconv>

namespace game {

namespace {

constexpr float STROKE_WIDTH = 2;

// Returns the colour beside `word` in a font's name: "Stroke2a1050" is 0x2a1050. It is black if the digits
// are not hexadecimal.
std::optional<rt::Color> hintIn(std::string_view fontName, std::string_view word) {
    const std::size_t at = fontName.find(word);
    if (at == fontName.npos) return {};
    const std::size_t begin = fontName.rfind('_', at) + 1,
                      end = std::min(fontName.find('_', at), fontName.size());
    const std::string digits =
        std::string(fontName.substr(begin, end - begin)).erase(at - begin, word.size());
    rt::Color color = 0;
    const char* last = digits.data() + digits.size();
    return std::from_chars(digits.data(), last, color, 16).ptr == last ? color : 0;
}

rt::Ref<rt::DisplayObject> fromLayout(rt::LayoutElement& element) {
    const rt::Size size = element.takeSize({100, 0});
    const bool digits = element.take("digitsOnly").toBool();
    auto field =
        rt::make<FLTextField>(size.width, size.height, "", element.takeTextFormat(),
                              digits ? FLTextField::Content::DigitsOnly : FLTextField::Content::Words);
    element.takeTextSettings(*field);
    return field;
}

const rt::LayoutClasses::Entry ENTRY{"FLTextField", fromLayout};

}  // namespace

FLTextField::FLTextField(float width, float height, std::string_view text, rt::TextFormat format,
                         Content content)
    : TextField(width, std::max(height, std::ceil(format.size * HEIGHT_FONTSIZE_RATIO)), text, format),
      _content(content) {
    setFontName(format.font);
}

void FLTextField::setText(std::string_view text) {
    if (text == this->text()) return;
    TextField::setText(text);
    if (rotation() != 0) alignPivot();
}

void FLTextField::setFontName(std::string_view name) {
    const std::string requested(name);
    setFont(_content == Content::DigitsOnly ? requested : FontsManager::getFontNameByLanguage(requested));
    if (!isBitmapFont()) updateLanguageDependentFields(requested);
}

void FLTextField::setFontSize(float size) {
    const float fitting = isBitmapFont() ? box().height / format().lineHeight : MAX_FONT_SIZE;
    TextField::setFontSize(std::min({size, fitting, MAX_FONT_SIZE}));
}

bool FLTextField::isBitmapFont() const {
    return format().font.empty() || rt::runtime().fonts().has(format().font);
}

void FLTextField::updateLanguageDependentFields(std::string_view requestedFont) {
    rt::TextFormat styled = format();
    styled.color = hintIn(requestedFont, "Color").value_or(styled.color);
    if (const auto stroke = hintIn(requestedFont, "Stroke")) styled.outlines = {{*stroke, STROKE_WIDTH}};
    styled.bold = true;
    setFormat(std::move(styled));
}

}  // namespace game
