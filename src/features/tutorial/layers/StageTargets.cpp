#include "features/tutorial/layers/StageTargets.h"

#include "board/session/Board.h"
#include "runtime/Runtime.h"
#include "runtime/display/DisplayObjectLocatorUtil.h"
#include "runtime/display/Stage.h"
#include "ui/boardview/AbstractGameView.h"
#include "ui/boardview/BoardGeometry.h"

namespace game::StageTargets {

rt::DisplayObject* named(std::string_view name) {
    return name.empty() ? nullptr : rt::DisplayObjectLocatorUtil::findChildByName(nullptr, name);
}

bool isInSight(const rt::DisplayObject& object) {
    for (const rt::DisplayObject* each = &object; each; each = each->parent())
        if (!each->visible()) return false;
    return true;
}

rt::Point anchorOf(const rt::DisplayObject& object, rt::Point shift) {
    return object.localToGlobal(object.pivot() + shift);
}

rt::Rect boxAtOriginOf(const rt::DisplayObject& object) {
    const rt::Point origin = object.localToGlobal();
    const rt::Rect bounds = object.globalBounds();
    return {origin.x, origin.y, bounds.width, bounds.height};
}

float designScale() {
    const rt::Size stage = rt::runtime().stage().size();
    return std::min(stage.width / 640, stage.height / 1136);
}

AbstractGameView* boardView() {
    for (rt::DisplayObject* object : rt::DisplayObjectLocatorUtil::findChildrenByName(nullptr, "board"))
        if (auto* view = dynamic_cast<AbstractGameView*>(object)) return view;
    return nullptr;
}

rt::Matrix cellToStage(const AbstractGameView& view, Cell cell) {
    return view.globalMatrix() * rt::Matrix::translation(areaOf(cell, view.board()).origin());
}

}  // namespace game::StageTargets
