// The tuning service. tuning.json holds, for each function and level, the values that replace the game's own.
#include "server/Service.h"

namespace server {
namespace {

Value evaluate(Call& call, const Value& request) {
    const Value& function = call.content.document("tuning")[request["name"].toString()];
    if (!function.isObject()) return Value::object({{"status", "404"}});

    const Value& inputs = request["clientValues"];
    Value outputs = inputs;
    for (const auto& [name, value] : function["levels"][inputs["levelIndex"].toString()].members())
        outputs.set(name, value.toString());
    return Value::object({{"status", "OK"},
                          {"returnValueMap", outputs},
                          {"inputValueMap", inputs},
                          {"functionName", request["name"]},
                          {"configName", function["configName"]},
                          {"version", function["version"]},
                          {"serverTimeStamp", call.now}});
}

const Route TUNING{"POST", "tuning", [](Call& call) {
                       call.params = call.bodyAsJson();
                       Value responses = Value::object();
                       for (const auto& [uuid, request] : call.params["requests"].members()) {
                           if (responses.size() == Call::LIST) throw Rejection{400, "too many requests"};
                           responses.set(uuid, evaluate(call, request));
                       }
                       return Response::json(Value::object({{"responses", responses}}));
                   }};

}  // namespace
}  // namespace server
