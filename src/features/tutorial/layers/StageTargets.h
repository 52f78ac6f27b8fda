// Finding what a step points at. Nothing found here may be kept: it is looked up anew whenever a layer is
// built.
#pragma once
#include "board/model/Cell.h"
#include "runtime/display/Geometry.h"

namespace rt {
class DisplayObject;
}

namespace game {
class AbstractGameView;
}

namespace game::StageTargets {

rt::DisplayObject* named(std::string_view name);  // the first one, depth first
bool isInSight(const rt::DisplayObject&);         // neither it nor an ancestor is hidden

// Three places are easily confused; the third is the object's globalBounds.
rt::Point anchorOf(const rt::DisplayObject&, rt::Point shift = {});  // its pivot, on the stage
rt::Rect boxAtOriginOf(const rt::DisplayObject&);                    // its size, from its own 0, 0

// Steps are written for a phone's stage; in a wider window the screens are smaller by this.
float designScale();

AbstractGameView* boardView();
// From a cell's own pixels to the stage; a small board is shown enlarged.
rt::Matrix cellToStage(const AbstractGameView&, Cell);

}  // namespace game::StageTargets
