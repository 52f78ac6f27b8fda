#pragma once
#include "services/gs/net/AsyncOpManager.h"

namespace game::gs {

// A player's opinion of a story.
class RatingVote {
public:
    RatingVote(std::string storyId, std::string type);  // throws an APIError if either is empty

    rt::Value getParams() const { return rt::Value::object({{"sid", id}, {"type", type}}); }

    const std::string id, type;
};

// Each function later calls one of its two callbacks. If either is missing, it throws an APIError.
class DefaultRating : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.rating.Rating";
    using Voted = std::function<void()>;
    using Votes = std::function<void(const rt::Value& stories)>;    // story id -> its votes
    using Failure = std::function<void(const rt::Value& message)>;  // null if the server sent no message

    explicit DefaultRating(AsyncOpManager& operations) : _operations(operations) {}

    void vote(const RatingVote&, Voted, Failure);
    void getVotes(const std::vector<std::string>& storyIds, Votes, Failure);

private:
    AsyncOpManager& _operations;
};
using Rating = DefaultRating;

}  // namespace game::gs
