// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// The prompt with the stars is the one in use, and it is never due.
class RatingManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "RatingManager";

    bool isNewRatingEnabled() const { return newRating; }
    bool canShowPopup() { return due; }
    void taskStart() {}

    bool appiraterEnabled = false;       // the store's own prompt
    bool newRating = true, due = false;  // for a test
};

}  // namespace game
