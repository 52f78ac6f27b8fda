#pragma once
#include "board/model/AbstractBoard.h"

#include <optional>

namespace game::PortalUtil {

inline bool hasPortals(const AbstractBoard& board) {
    return !board.portals().empty();
}

inline std::optional<Cell> getPortalOutletFromInlet(Cell inlet, const AbstractBoard& board) {
    for (const Portal& portal : board.portals())
        if (portal.inlet == inlet) return portal.outlet;
    return std::nullopt;
}

inline std::optional<Cell> getPortalInletFromOutlet(Cell outlet, const AbstractBoard& board) {
    for (const Portal& portal : board.portals())
        if (portal.outlet == outlet) return portal.inlet;
    return std::nullopt;
}

inline bool isPortalInlet(Cell cell, const AbstractBoard& board) {
    return getPortalOutletFromInlet(cell, board).has_value();
}

inline bool isPortalOutlet(Cell cell, const AbstractBoard& board) {
    return getPortalInletFromOutlet(cell, board).has_value();
}

}  // namespace game::PortalUtil
