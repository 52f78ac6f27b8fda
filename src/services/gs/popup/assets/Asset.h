#pragma once
#include "data/Record.h"
#include "runtime/display/Container.h"
#include "services/gs/core/SystemServices.h"
#include "services/gs/popup/FileCache.h"

namespace game::gs::popup {

// A part of a campaign's popup, made from an entry in the popup's document. An invalid entry throws an
// APIError.
class Asset : public rt::Container {
public:
    virtual bool hasOutro() const { return false; }
    virtual void triggerOutro() {}  // plays the closing animation, then sends COMPLETE
};

// Limits a number that comes from the server; NaN becomes `least`.
inline float within(float least, float number, float most) {
    return number > least ? std::min(number, most) : least;
}
inline float stageLength(float length) {  // at most a few screens
    return within(-4096, length, 4096);
}

}  // namespace game::gs::popup
