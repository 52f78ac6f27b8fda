#pragma once
#include "data/Record.h"
#include "runtime/display/Container.h"
#include "services/gs/core/SystemServices.h"
#include "services/gs/popup/FileCache.h"

namespace game::gs::popup {

// A piece of a campaign's popup, made from its entry of the popup's document. Whatever is wrong with that is
// thrown as an APIError.
class Asset : public rt::Container {
public:
    virtual bool hasOutro() const { return false; }
    virtual void triggerOutro() {}  // it sends COMPLETE when that is over
};

// For numbers from the server; what is no number is the least.
inline float within(float least, float number, float most) {
    return number > least ? std::min(number, most) : least;
}
inline float stageLength(float length) {  // no further than a few screens
    return within(-4096, length, 4096);
}

}  // namespace game::gs::popup
