#pragma once
#include "data/Value.h"

namespace test {

// Each returns the record of a small level in one of the special modes.
rt::Value bossLevel(std::string_view boss = "bossTebbin", std::string_view attack = "column");
rt::Value fireLevel();
rt::Value runnerLevel();
rt::Value pathLevel();

}  // namespace test
