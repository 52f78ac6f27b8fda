#pragma once
#include "data/Value.h"

namespace test {

// A small level of each mode that has rules of its own, as a record.
rt::Value bossLevel(std::string_view boss = "bossTebbin", std::string_view attack = "column");
rt::Value fireLevel();
rt::Value runnerLevel();
rt::Value pathLevel();

}  // namespace test
