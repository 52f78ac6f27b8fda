#include "features/level/screen/CalloutLettering.h"

#include "runtime/paint/Painter.h"
#include "runtime/text/TextField.h"

namespace game {

rt::Ref<rt::DisplayObject> letterCallout(std::string_view text) {
    // Text without spaces, as in Japanese, is made smaller instead of being broken.
    const float height = text.find(' ') == text.npos ? 120 : 220;
    const auto letters =
        rt::make<rt::TextField>(480, height, text,
                                rt::TextFormat{.font = "Rizuz_header",
                                               .size = 88,
                                               .color = 0xfffbe0,
                                               .bottomColor = 0xffb01e,
                                               .lineHeight = 1.05f,
                                               .outlines = {{0x7a1430, 6}, {0x8a72fa, 11}, {0x2a1050, 14}},
                                               .shadow = rt::TextShadow{0x160838, 0.5f, {0, 9}, 8}});
    letters->setAutoScale(true);
    letters->setRotation(rt::radians(-4));
    return letters;
}

void prepareCallout(std::string_view text) {
    rt::Drawing unseen;
    rt::Painter painter(unseen, {});
    letterCallout(text)->paint(painter, {}, {});
}

}  // namespace game
