#include "runtime/text/TextLayout.h"

#include "runtime/Runtime.h"
#include "runtime/text/Fonts.h"
#include "runtime/text/Utf8.h"

namespace rt {
namespace {

constexpr float SMALLEST_SIZE = 6, LARGEST_SIZE = 2000, SHRINK_STEP = 0.96f, SLACK = 0.01f;

bool isSpace(char32_t letter) {
    return letter == ' ' || letter == '\t' || letter == '\r' || letter == 0x3000 || letter == 0x200b;
}

// Japanese and Chinese have no spaces, and break between almost any two letters.
bool isIdeographic(char32_t letter) {
    return (letter >= 0x3000 && letter <= 0x30ff) || (letter >= 0x3400 && letter <= 0x9fff) ||
           (letter >= 0xff00 && letter <= 0xffef);
}

// Foreign words and names are spelt in katakana, and stay whole.
bool isKatakana(char32_t letter) {
    return letter >= U'ァ' && letter <= U'ー' && letter != U'・';
}

bool mayBreakBetween(char32_t before, char32_t after) {
    constexpr std::u32string_view NEVER_FIRST =
        U"、。，．・：；！？）」』】ー〜…ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)";
    constexpr std::u32string_view NEVER_LAST = U"（「『【(";
    if (isSpace(after) || NEVER_FIRST.find(after) != NEVER_FIRST.npos) return false;
    if (NEVER_LAST.find(before) != NEVER_LAST.npos) return false;
    if (isKatakana(before) && isKatakana(after)) return false;
    // A number stays with the letter directly after it, as in 3つ.
    if (before >= '0' && before <= '9') return false;
    return isSpace(before) || before == '-' || isIdeographic(before) || isIdeographic(after);
}

bool isHiragana(char32_t letter) {
    return letter >= U'ぁ' && letter <= U'ゟ';
}

// Japanese phrases end in hiragana. Most begin with another script, which a polite お or ご may precede.
bool mayBreakBetweenPhrases(char32_t before, char32_t after, char32_t next) {
    const auto isPolite = [](char32_t letter) { return letter == U'お' || letter == U'ご'; };
    constexpr std::u32string_view ENDS = U"、。！？…」』）";
    if (!mayBreakBetween(before, after)) return false;
    if (isSpace(before) || before == '-' || ENDS.find(before) != ENDS.npos) return true;
    if (isPolite(after)) return isHiragana(before) && isIdeographic(next) && !isHiragana(next);
    return isHiragana(before) && !isHiragana(after) && !isPolite(before);
}

float share(auto alignment) {
    return float(alignment) / 2;
}

}  // namespace

void TextLayout::arrange(std::string_view text, const TextFormat& format, const Room& room) {
    shape(text, format);
    const bool hasPhrases = std::ranges::any_of(
        glyphs, [&](const ShapedGlyph& glyph) { return isIdeographic(letterAt(text, glyph.byte).code); });
    const float widthOfLines = room.wraps ? room.width.value_or(INFINITY) : INFINITY;
    Breaks used = Breaks::BetweenPhrases;
    const auto fits = [&](Breaks breaks) {
        used = breaks;
        const bool wordsKeptWhole = breakLines(text, format, widthOfLines, breaks);
        // The room between lines is not needed above the first and below the last.
        const float height = size * (1 + format.lineHeight * float(lines.size() - 1));
        return wordsKeptWhole && widest() <= room.width.value_or(INFINITY) + SLACK &&
               height <= room.height.value_or(INFINITY) + SLACK;
    };
    for (size = std::min(LARGEST_SIZE, format.size);; size *= SHRINK_STEP) {
        overflows = !fits(Breaks::BetweenPhrases) && !(hasPhrases && fits(Breaks::Anywhere));
        if (!overflows || !room.shrinks || size <= SMALLEST_SIZE) break;
    }
    const bool phrasesAreWhole = _phrasesSplit == 0 && (!hasPhrases || used == Breaks::BetweenPhrases);
    if (format.hAlign == HAlign::Center && !overflows && phrasesAreWhole) evenOutLines(text, format, used);
    place(format, room);
}

// Centred lines look best if they are about equally long, and if the last one has more than one word.
void TextLayout::evenOutLines(std::string_view text, const TextFormat& format, Breaks breaks) {
    constexpr int TRIES = 6;
    const std::size_t count = lines.size();
    if (count < 2) return;
    float tooNarrow = 0, width = widest();
    for (int i = 0; i < TRIES; ++i) {
        const float between = (tooNarrow + width) / 2;
        const bool isWideEnough =
            breakLines(text, format, between, breaks) && lines.size() == count && _phrasesSplit == 0;
        (isWideEnough ? width : tooNarrow) = between;
    }
    breakLines(text, format, width, breaks);
}

void TextLayout::shape(std::string_view text, const TextFormat& format) {
    Fonts& fonts = runtime().fonts();
    FontFace& wanted = fonts.face(format.font);
    fontsRevision = fonts.revision();
    capHeight = wanted.capHeight();

    glyphs.clear();
    FontFace* face = &wanted;
    std::size_t runBegin = 0;
    for (std::size_t byte = 0; byte < text.size(); byte += letterAt(text, byte).bytes) {
        FontFace& next = fonts.faceFor(letterAt(text, byte).code, wanted);
        if (&next == face) continue;
        face->shape(text, std::exchange(runBegin, byte), byte, glyphs);
        face = &next;
    }
    face->shape(text, runBegin, text.size(), glyphs);
    for (ShapedGlyph& glyph : glyphs)
        if (static_cast<unsigned char>(text[glyph.byte]) <= ' ') glyph.face = nullptr;
}

float TextLayout::advanceOf(std::size_t glyph, const TextFormat& format) const {
    return (glyphs[glyph].advance + format.letterSpacing / format.size) * size;
}

float TextLayout::widest() const {
    return std::ranges::max(lines, {}, &Line::width).width;
}

// Returns whether every word fits on a line.
bool TextLayout::breakLines(std::string_view text, const TextFormat& format, float width, Breaks breaks) {
    const float limit = width + SLACK;
    const auto letterOf = [&](std::size_t glyph) { return letterAt(text, glyphs[glyph].byte).code; };
    bool wordsKeptWhole = true;

    _phrasesSplit = 0;
    lines.clear();
    for (std::size_t begin = 0;;) {
        std::size_t end = begin;
        float pen = 0, inked = 0;
        std::optional<Line> atLastBreak;
        bool isBetweenPhrases = false;
        for (; end < glyphs.size() && letterOf(end) != '\n'; ++end) {
            if (end > begin && mayBreakBetween(letterOf(end - 1), letterOf(end))) {
                const bool isBetter = breaks == Breaks::Anywhere ||
                                      mayBreakBetweenPhrases(letterOf(end - 1), letterOf(end),
                                                             end + 1 < glyphs.size() ? letterOf(end + 1) : 0);
                if (isBetter || !isBetweenPhrases)
                    atLastBreak = Line{begin, end, glyphs[end - 1].byte, inked};
                isBetweenPhrases |= isBetter;
            }
            pen += advanceOf(end, format);
            if (isSpace(letterOf(end))) continue;
            if (pen > limit && end > begin) break;
            inked = pen;
        }

        const bool isLast = end == glyphs.size(), isFull = !isLast && letterOf(end) != '\n';
        if (isFull && !atLastBreak) wordsKeptWhole = false;
        _phrasesSplit += isFull && !isBetweenPhrases;
        lines.push_back(isFull && atLastBreak
                            ? *atLastBreak
                            : Line{begin, end, isLast ? text.size() : glyphs[end].byte, inked});
        if (isLast) return wordsKeptWhole;
        begin = isFull ? lines.back().end : end + 1;
    }
}

void TextLayout::place(const TextFormat& format, const Room& room) {
    const float lineHeight = size * format.lineHeight;
    const Size needed{widest(), lineHeight * float(lines.size())};
    box = {room.width.value_or(needed.width), room.height.value_or(needed.height)};
    bounds = {(box.width - needed.width) * share(format.hAlign),
              (box.height - needed.height) * share(format.vAlign), needed.width, needed.height};

    pens.resize(glyphs.size());
    float top = bounds.y;
    for (Line& line : lines) {
        line.corner = {(box.width - line.width) * share(format.hAlign), top};
        Point pen{line.corner.x, top + (lineHeight + capHeight * size) / 2};
        for (std::size_t i = line.begin; i < line.end; ++i) {
            pens[i] = pen;
            pen.x += advanceOf(i, format);
        }
        top += lineHeight;
    }
}

}  // namespace rt
