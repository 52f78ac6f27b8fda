#pragma once
#include "runtime/paint/Texture.h"
#include "runtime/text/TextField.h"

namespace rt {

// A glow round the letters. With an offset it looks like a shadow, with a high strength like an outline.
struct TextGlow {
    Color color = 0;
    float alpha = 1, strength = 2;
    Point blur{4, 4};  // each pass spreads the glow by half of this, across and down
    int passes = 1;    // blur passes; more look rounder
    Point offset;
    bool inner = false;      // drawn inside the letters
    bool knockout = false;   // shows only the glow; an outer glow has holes in place of the letters
    bool hidesText = false;  // shows only the glow, also in place of the letters

    bool operator==(const TextGlow&) const = default;
};

// A text with effects that cannot be drawn letter by letter. With a decoration, it is painted as one picture
// whenever it has changed, and the outlines and the shadow of its format do not show.
class DecoratedText : public TextField {
public:
    using TextField::TextField;

    struct Decoration {
        bool italic = false, underline = false;
        std::vector<TextGlow> glows;  // each is applied to the result of the one before

        bool operator==(const Decoration&) const = default;
    };
    void setDecoration(Decoration decoration) { _decoration = std::move(decoration); }

protected:
    void draw(Painter&, const Matrix& toScreen, Look) override;

private:
    struct Subject {
        std::string text;
        TextFormat format;
        Size box;
        Decoration decoration;
        float pixelsPerUnit;
        int fontsRevision;

        bool operator==(const Subject&) const = default;
    };
    struct Picture {
        Texture texture;
        Point corner;
    };
    static Picture paint(const Subject&);

    Decoration _decoration;
    std::optional<Subject> _painted;
    Picture _picture;
};

}  // namespace rt
