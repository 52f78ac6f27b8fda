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

// The results of these two functions differ from the object's globalBounds.
rt::Point anchorOf(const rt::DisplayObject&, rt::Point shift = {});  // position of its pivot on the stage
rt::Rect boxAtOriginOf(const rt::DisplayObject&);                    // the object's size, at its own origin

// Steps are written for a phone's stage. In a wider window the screens are scaled down by this factor.
float designScale();

AbstractGameView* boardView();
// From the cell's own pixels to the stage. A small board is shown enlarged.
rt::Matrix cellToStage(const AbstractGameView&, Cell);

}  // namespace game::StageTargets
