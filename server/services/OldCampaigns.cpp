// Campaigns for the game's older campaign client, VantorCRMManager. old_campaigns.json has a list for each
// trigger. The client itself leaves out a campaign that it has shown often enough.
#include "server/Service.h"

namespace server {
namespace {

constexpr Table SEEN{"oldCampaignsSeen"};        // owner: the player; key: a campaign; value: how often
constexpr Table ACTIONS{"oldCampaignsActions"};  // owner: the player; key: an action that was completed

const Route CHECK{"GET", "old/crm/*/*/check", [](Call& call) {
                      const std::string player = call.playerInPath(1);
                      const Value document = call.content.document("old_campaigns");
                      const Value done = call[ACTIONS].all(player);
                      Value answer = Value::object();
                      for (const auto& [trigger, campaigns] : document.members()) {
                          answer.set(trigger, Value::array());
                          for (const Value& campaign : campaigns.elements())
                              if (!done.has(campaign["actionId"].toString()))
                                  answer.set(trigger, Value(answer[trigger]).add(campaign));
                      }
                      const Value seen = call[SEEN].all(player);
                      return Response::json(
                          answer.set("__seen__", Value::array({seen.isObject() ? seen : Value::object()})));
                  }};

const Route REPORT_SEEN{"POST", "old/crm/*/*/seen", [](Call& call) {
                            const std::string player = call.playerInPath(1);
                            const std::string id = call.bodyAsForm()["id"].toString().substr(0, Call::NAME);
                            call[SEEN].put(player, id, call[SEEN].get(player, id).toInt() + 1);
                            call[SEEN].keepLatest(player, Call::LIST);
                            return Response::json(Value::object());
                        }};

const Route MARK{"POST", "old/crm/*/*/mark", [](Call& call) {
                     const std::string player = call.playerInPath(1);
                     call[ACTIONS].put(player, std::to_string(call.bodyAsForm()["actionId"].toInt()),
                                       call.now);
                     call[ACTIONS].keepLatest(player, Call::LIST);
                     return Response::json(Value::object());
                 }};

}  // namespace
}  // namespace server
