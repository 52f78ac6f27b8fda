#include "services/gs/social/Rating.h"

#include "services/gs/core/APIError.h"

namespace game::gs {
namespace {

using rt::Value;

const Injectable<DefaultRating, AsyncOpManager> CLASS{"com.vantor.gs.rating.DefaultRating"};

void requireBoth(bool success, bool failure) {
    if (!success) throw APIError("Missing success callback");
    if (!failure) throw APIError("Missing failure callback");
}

DefaultAsyncOpManager::Callback deciding(DefaultRating::Votes success, DefaultRating::Failure failure) {
    return [success, failure](const Value& answer) {
        if (answer["status"] == true) return success(answer["r"]);
        const Value& message = answer["_error"]["message"];
        failure(message.isAbsent() ? nullptr : message);
    };
}

}  // namespace

RatingVote::RatingVote(std::string storyId, std::string voteType)
    : id(std::move(storyId)), type(std::move(voteType)) {
    if (id.empty()) throw APIError("story id is undefined");
    if (type.empty()) throw APIError("type is undefined");
}

void DefaultRating::vote(const RatingVote& vote, Voted success, Failure failure) {
    requireBoth(bool(success), bool(failure));
    _operations.asyncOp("rating.vote", vote.getParams(),
                        deciding([success](const Value&) { success(); }, std::move(failure)));
}

void DefaultRating::getVotes(const std::vector<std::string>& stories, Votes success, Failure failure) {
    if (stories.empty()) throw APIError("storyIds is empty");
    requireBoth(bool(success), bool(failure));
    _operations.asyncOp("rating.getVotes", Value::object({{"sids", rt::writeRecord(stories)}}),
                        deciding(
                            [success](const Value& answer) {
                                const Value& votes = answer["stories"];
                                success(votes.isAbsent() ? nullptr : votes);
                            },
                            std::move(failure)));
}

}  // namespace game::gs
