#pragma once
#include "support/Game.h"

namespace shot {

// Each throws for a text that it cannot read.
void perform(test::Game&, const std::string& step);
double readNumber(const std::string&);
rt::Size readSize(const std::string&);  // "640x1136"

std::string describeSteps();

}  // namespace shot
