// The player's progress in our other games, for the quests and achievements that promote them. No other game
// talks to this server, so its operator enters that progress.
#include "data/formats/Json.h"
#include "server/Service.h"

namespace server {
namespace {

constexpr Table OTHER_GAMES{"otherGames"};  // owner: the player; key: a game; value: the player's state there

const Operation USER_STATE("quests.userState", [](Call& call) {
    const Value state = call[OTHER_GAMES].get(call.player(), call.text("gid", Call::NAME));
    return Value::object({{"userState", state.isObject() ? state : nullptr}});
});

// A task is done once the player has played the game "xPromoGameId" at all.
const Operation CHECK_ACHIEVEMENTS("_xa", [](Call& call) {
    const Value played = call[OTHER_GAMES].all(call.player());
    Value verdicts = Value::array();
    for (const Value& task : call.list("achievements"))
        verdicts.add(Value().set("id", task["id"]).set("completed", played.has(task["xPromoGameId"].text())));
    return Value::object({{"achievements", verdicts}});
});

const Command PLAYED("played", [](Call& call, Words words) {
    const auto state = words.size() == 3 ? rt::tryParseJson(words[2]) : std::nullopt;
    if (!state || !state->isObject()) throw std::invalid_argument("usage: played PLAYER GAME JSON");
    const std::string player = call.playerNamed(words[0]);
    call[OTHER_GAMES].put(player, words[1], *state);
    return "That is now the player's state in that game.";
});

}  // namespace
}  // namespace server
