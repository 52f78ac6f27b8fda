#pragma once
#include "data/Record.h"
#include "runtime/display/Container.h"
#include "services/gs/core/SystemServices.h"
#include "services/gs/popup/FileCache.h"

namespace game::gs::popup {

// A piece of a campaign's popup, made from its entry in the popup's document. An invalid entry throws an
// APIError.
class Asset : public rt::Container {
public:
    virtual bool hasOutro() const { return false; }
    virtual void triggerOutro() {}  // sends COMPLETE at its end
};

// Limits a number from the server; NaN becomes `least`.
inline float within(float least, float number, float most) {
    return number > least ? std::min(number, most) : least;
}
inline float stageLength(float length) {  // no further than a few screens
    return within(-4096, length, 4096);
}

}  // namespace game::gs::popup
