#include "runtime/text/StatsBox.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace rt {

static constexpr const char* NAME = "stats";

static float shareOf(std::string_view align, std::string_view first, std::string_view last) {
    return align == first ? 0 : align == last ? 1 : 0.5f;
}

StatsBox::StatsBox(std::string_view horizontalAlign, std::string_view verticalAlign)
    : TextField(600, 20, "",
                {.size = 16, .hAlign = HAlign::Left, .outlines = {{.color = 0x2a1050, .width = 2}}}),
      _acrossShare(shareOf(horizontalAlign, "left", "right")),
      _downShare(shareOf(verticalAlign, "top", "bottom")) {}

void StatsBox::show(std::string_view horizontalAlign, std::string_view verticalAlign) {
    remove();
    runtime().stage().add<StatsBox>(horizontalAlign, verticalAlign);
}

void StatsBox::remove() {
    if (auto* shown = runtime().stage().find<StatsBox>(NAME)) shown->removeFromParent();
}

void StatsBox::build() {
    TextField::build();
    setName(NAME);
    setTouchable(false);
    everyFrame([this](double) { ++_frames; });
    every(1, [this] { report(); });
}

void StatsBox::report() {
    const FrameStats& stats = runtime().stats();
    char line[96];
    std::snprintf(line, sizeof line, "%d fps   %d quads   %d draws   %ld objects", std::exchange(_frames, 0),
                  stats.quads, stats.drawCalls, liveObjects());
    setText(line);
    const Stage& stage = runtime().stage();
    setPosition(4 + _acrossShare * (stage.stageWidth() - textBounds().width - 8),
                _downShare * (stage.stageHeight() - height()));
}

}  // namespace rt
