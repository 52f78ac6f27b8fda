// Votes on the town's stories. Each player has one vote on a story, and may change it.
#include "server/Service.h"

namespace server {
namespace {

constexpr Table VOTES{"votes"};      // owner: the player; key: the story; value: the vote's type
constexpr Table TALLIES{"tallies"};  // owner: the story; {type: how many}

constexpr std::size_t MOST_VOTES = 1000;
constexpr int TOO_MANY = 1;

const Operation VOTE("rating.vote", [](Call& call) {
    const std::string story = call.text("sid", Call::NAME), type = call.text("type", Call::NAME);
    const Value votes = call[VOTES].all(call.player()), &before = votes[story];
    if (!before.isText() && votes.size() >= MOST_VOTES) throw Refusal{TOO_MANY, "too many votes"};
    Value tally = call[TALLIES].get(story);
    const auto count = [&](std::string_view of, int by) {
        const int sum = tally[of].toInt() + by;
        tally.set(of, sum > 0 ? Value(sum) : Value());
    };
    if (before.isText()) count(before.text(), -1);
    count(type, 1);
    call[VOTES].put(call.player(), story, type);
    call[TALLIES].put(story, tally);
    call.beside.set("status", true);
    return Value::object();
});

const Operation GET_VOTES("rating.getVotes", [](Call& call) {
    Value stories = Value::object();
    for (const Value& id : call.list("sids")) {
        const Value tally = call[TALLIES].get(id.text());
        stories.set(id.text(), tally.isObject() ? tally : Value::object());
    }
    call.beside.set("status", true);
    return Value::object({{"stories", stories}});
});

}  // namespace
}  // namespace server
