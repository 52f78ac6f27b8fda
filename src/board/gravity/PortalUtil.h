#pragma once
#include "board/model/AbstractBoard.h"

namespace game::PortalUtil {

inline bool hasPortals(const AbstractBoard& board) {
    return !board.portals().empty();
}

// These two return null where there is no portal.
inline const Cell* getPortalOutletFromInlet(Cell inlet, const AbstractBoard& board) {
    for (const Portal& portal : board.portals())
        if (portal.inlet == inlet) return &portal.outlet;
    return nullptr;
}

inline const Cell* getPortalInletFromOutlet(Cell outlet, const AbstractBoard& board) {
    for (const Portal& portal : board.portals())
        if (portal.outlet == outlet) return &portal.inlet;
    return nullptr;
}

inline bool isPortalInlet(Cell cell, const AbstractBoard& board) {
    return getPortalOutletFromInlet(cell, board);
}

inline bool isPortalOutlet(Cell cell, const AbstractBoard& board) {
    return getPortalInletFromOutlet(cell, board);
}

}  // namespace game::PortalUtil
