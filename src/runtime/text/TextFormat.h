#pragma once
#include "runtime/display/Geometry.h"

#include <optional>
#include <string>
#include <vector>

namespace rt {

enum class HAlign { Left, Center, Right };
enum class VAlign { Top, Center, Bottom };

struct TextOutline {
    Color color = 0;
    float width = 0;  // how far it reaches beyond the letter; to match an SVG, half its stroke-width
    float alpha = 1;

    bool operator==(const TextOutline&) const = default;
};

// Drawn behind the outlines, and as wide as the widest of them. Without an offset it is a glow.
struct TextShadow {
    Color color = 0;
    float alpha = 0.5f;
    Point offset;
    float blur = 0;

    bool operator==(const TextShadow&) const = default;
};

struct TextFormat {
    std::string font;  // see Fonts; empty is the default font
    float size = 24;
    Color color = WHITE;
    std::optional<Color> bottomColor;  // if set, letters change from `color` at the top to this colour
    bool bold = false;                 // thickens a font that is not bold by itself
    HAlign hAlign = HAlign::Center;
    VAlign vAlign = VAlign::Center;  // Center: the capital letters are in the middle
    float lineHeight = 1.2f;         // as a multiple of `size`
    float letterSpacing = 0;
    std::vector<TextOutline> outlines;  // innermost first
    std::optional<TextShadow> shadow;

    bool operator==(const TextFormat&) const = default;
};

}  // namespace rt
