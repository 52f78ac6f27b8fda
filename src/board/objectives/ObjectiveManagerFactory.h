#pragma once
#include "board/session/IObjectiveManager.h"

namespace game::ObjectiveManagerFactory {

// Throws a LoadError for an unknown mode.
std::unique_ptr<IObjectiveManager> createManagerByLevelMode(rt::Name mode, Board&);

}  // namespace game::ObjectiveManagerFactory
