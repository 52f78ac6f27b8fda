#pragma once
#include "services/gs/recurrence/Date.h"

#include <map>

namespace game::gs::recurrence::TimeZoneUtils {

struct Offsets {
    double UTCOffset = 0, UTCDSTOffset = 0;  // hours east of UTC, in standard and in daylight-saving time
};

const std::map<std::string_view, Offsets>& timeZones();  // by their exact names in the tz database

// Assumes that every zone changes its clocks on the same days as the United States. The zone must be in the
// table.
bool isObservingDTS(Date, std::string_view timezone);

}  // namespace game::gs::recurrence::TimeZoneUtils
