#pragma once
#include "data/Value.h"

namespace server {

// A campaign's popup with its texts in that language, or in English.
rt::Value popupIn(const std::string& language, rt::Value popup);

}  // namespace server
