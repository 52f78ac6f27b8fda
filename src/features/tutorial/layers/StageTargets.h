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
// As large as globalBounds(), but with the top left corner at the object's origin.
rt::Rect boxAtOriginOf(const rt::DisplayObject&);

// Steps give offsets in pixels of a 640 x 1136 stage. This factor fits them to the actual stage.
float designScale();

AbstractGameView* boardView();
// Converts a point within the cell to the stage. This also scales, because small boards are shown enlarged.
rt::Matrix cellToStage(const AbstractGameView&, Cell);

}  // namespace game::StageTargets
