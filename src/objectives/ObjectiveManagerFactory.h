#pragma once
#include "board/session/IObjectiveManager.h"

namespace game::ObjectiveManagerFactory {

// Throws a LoadError for a mode that has no rules.
std::unique_ptr<IObjectiveManager> createManagerByLevelMode(rt::Name mode, Board&);

}  // namespace game::ObjectiveManagerFactory
