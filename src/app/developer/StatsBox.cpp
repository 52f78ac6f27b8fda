#include "app/developer/StatsBox.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace game {

StatsBox::StatsBox()
    : TextField(600, 20, "",
                {.size = 16, .hAlign = rt::HAlign::Left, .outlines = {{.color = 0x2a1050, .width = 2}}}) {}

void StatsBox::build() {
    TextField::build();
    setName("stats");
    setTouchable(false);
    everyFrame([this](double) { ++_frames; });
    every(1, [this] { report(); });
}

void StatsBox::report() {
    const rt::FrameStats& stats = rt::runtime().stats();
    char line[96];
    std::snprintf(line, sizeof line, "%d fps   %d quads   %d draws   %ld objects", std::exchange(_frames, 0),
                  stats.quads, stats.drawCalls, rt::liveObjects());
    setText(line);
    setPosition(4, rt::runtime().stage().stageHeight() - height());
}

}  // namespace game
