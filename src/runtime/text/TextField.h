#pragma once
#include "runtime/display/Container.h"
#include "runtime/text/TextFormat.h"

namespace rt {

struct TextLayout;

// UTF-8 text in a box. Letters that its font lacks come from other fonts. A new text needs no new texture.
class TextField : public DisplayObject {
public:
    explicit TextField(float width = 100, float height = 30, std::string_view text = "", TextFormat = {});

    const std::string& text() const { return _text; }
    virtual void setText(std::string_view);

    const TextFormat& format() const { return _format; }
    void setFormat(TextFormat);
    void setFont(std::string_view font);
    void setFontSize(float);
    void setColor(Color color) { _format.color = color; }

    // Width and height set the box, not a scale.
    void setWidth(float) override;
    void setHeight(float) override;
    Size box() const;

    enum class AutoSize { None, Horizontal, Vertical, Both };
    AutoSize autoSize() const { return _autoSize; }
    void setAutoSize(AutoSize);  // the box follows the text
    void setAutoScale(bool);     // the text shrinks until it fits the box
    void setWordWrap(bool);      // default: on

    Rect textBounds() const;  // of the lines, in its own space
    float shownSize() const;  // the font size after shrinking
    bool overflows() const;   // true if the text does not fit the box, even after shrinking

    // For a caret: the top left corner of the letter at `byte`, and the byte before which the caret goes
    // after a tap at `local`.
    Point positionOf(std::size_t byte) const;
    std::size_t byteAt(Point local) const;

protected:
    ~TextField() override;
    Rect ownBounds() const override { return Rect::of(box()); }
    void draw(Painter&, const Matrix& toScreen, Look) override;

private:
    const TextLayout& layout() const;

    std::string _text;
    TextFormat _format;
    Size _box;
    AutoSize _autoSize = AutoSize::None;
    bool _autoScale = false, _wordWrap = true;
    mutable bool _stale = true;
    std::unique_ptr<TextLayout> _layout;
};

// One line whose letters are children of their own, to be moved one by one; their pivots are centred.
class LooseText : public Container {
public:
    LooseText(std::string_view text, const TextFormat&);
};

}  // namespace rt
