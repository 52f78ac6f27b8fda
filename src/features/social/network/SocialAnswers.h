// How the networks' responses reach a callback.
#pragma once
#include "features/social/network/ISocialLibrary.h"

namespace game::SocialAnswers {

using Callback = ISocialLibrary::Callback;

inline void give(const Callback& to, const rt::Value& answer) {
    if (to) to(answer);
}

// A response with an `error` has failed, and so has a response that is only false or 0. If there is a `data`
// member, the callback gets only that.
inline void byResponse(const rt::Value& answer, const Callback& success, const Callback& failure) {
    const bool isNo = !answer.isNothing() && !answer.isArray() && !answer.isObject() &&
                      (answer.text() == "0" || !answer.toBool());
    if (isNo) return give(failure, answer);
    if (answer.has("error")) return give(failure, answer["error"]);
    give(success, answer.has("data") ? answer["data"] : answer);
}

// A dialog that the player closed also counts as a success: check that the result has the members you need.
inline void byDialog(const rt::Value& result, const Callback& success, const Callback& failure) {
    const rt::Value& error = result["error"];
    error.toBool() ? give(failure, error) : give(success, result);
}

}  // namespace game::SocialAnswers
