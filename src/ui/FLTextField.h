#pragma once
#include "runtime/text/TextField.h"

namespace game {

// The game's text field. It is tall enough for its font, and uses the font of the player's language. While
// the field is rotated, each new text moves the pivot to the field's centre.
class FLTextField : public rt::TextField {
public:
    static constexpr float HEIGHT_FONTSIZE_RATIO = 1.278f;
    static constexpr float MAX_FONT_SIZE = 200;

    enum class Content { Words, DigitsOnly };  // digits keep their font in every language
    explicit FLTextField(float width = 100, float height = 30, std::string_view text = "",
                         rt::TextFormat = {}, Content = Content::Words);

    void setText(std::string_view) override;
    void setFontName(std::string_view);
    void setFontSize(float);    // limits the game's own fonts to what the field can hold
    bool isBitmapFont() const;  // true for one of the game's own fonts, false for the device's

private:
    // The game's own fonts include a colour and an outline. For a font of the device, both are read from the
    // name of the requested font, such as "contemp_Colorffffff_Stroke2a1050".
    void updateLanguageDependentFields(std::string_view requestedFont);

    Content _content;
};

}  // namespace game
