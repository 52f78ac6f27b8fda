// Finds the objects that a step points at. Do not store the results: look them up again for each new layer.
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
bool isInSight(const rt::DisplayObject&);         // neither the object nor any ancestor is hidden

rt::Point anchorOf(const rt::DisplayObject&, rt::Point shift = {});  // position of its pivot on the stage
rt::Rect boxAtOriginOf(const rt::DisplayObject&);                    // globalBounds, moved to its origin

// Steps give offsets in pixels of a 640 x 1136 stage. This factor fits them to the actual stage.
float designScale();

AbstractGameView* boardView();
// From the cell's own pixels to the stage. A small board is shown enlarged.
rt::Matrix cellToStage(const AbstractGameView&, Cell);

}  // namespace game::StageTargets
