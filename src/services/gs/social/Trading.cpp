#include "services/gs/social/Trading.h"

#include "data/formats/Json.h"

namespace game::gs {
namespace {

using rt::Value;

const Injectable<DefaultTrading, AsyncOpManager> CLASS{"com.vantor.gs.trading.DefaultTrading"};

constexpr const char* KEPT[] = {
    "postCount",      "lastClaimedPrizeDate",    "friendItems",    "randomItems",  "missedClaimsItems",
    "claimableItems", "nextClaimableItemsReset", "maxDailyClaims", "maxItemClaims"};

// Counts UTF-16 units.
std::size_t lengthOf(std::string_view text) {
    std::size_t units = 0;
    for (const char c : text) units += ((c & 0xc0) != 0x80) + ((c & 0xf8) == 0xf0);
    return units;
}

Value about(const std::string& item) {
    return Value::object({{"itemId", item}});
}

}  // namespace

void DefaultTrading::keep(const Value& answer) {
    for (const char* name : KEPT)
        if (answer.has(name)) _state.set(name, answer[name]);
}

void DefaultTrading::run(const std::string& operation, Value params, Success success, Fail fail) {
    if (!success && !fail) return void(_operations.asyncOp(operation, std::move(params)));
    _operations.asyncOp(operation, std::move(params), guarded([this, success, fail](const Value& answer) {
                            const Value& result = answer["r"];
                            if (!answer.has("_error") && result["success"] == true) {
                                keep(result);
                                return success ? success(result) : void();
                            }
                            if (!fail) return;
                            if (answer.has("_error"))
                                return fail(APIError("Request failed: %s.", rt::toJson(answer["_error"])));
                            APIError error("Operation failed.");
                            if (result.has("error")) error.code = result["error"].toInt();
                            fail(error);
                        }));
}

void DefaultTrading::putItem(Id item, Id type, Success success, Fail fail) {
    if (lengthOf(item) != ITEM_ID_LENGTH)
        throw std::invalid_argument("Item id must be a randomly generated id with length 12.");
    run("trading.putItem", about(item).set("itemTypeId", type), std::move(success), std::move(fail));
}

void DefaultTrading::claimItem(Id item, Success success, Fail fail) {
    run("trading.claimItem", about(item), std::move(success), std::move(fail));
}

void DefaultTrading::claimPrize(Success success, Fail fail) {
    run("trading.claimPrize", Value::object(), std::move(success), std::move(fail));
}

void DefaultTrading::cancelItem(Id item, Success success, Fail fail) {
    run("trading.cancelItem", about(item), std::move(success), std::move(fail));
}

void DefaultTrading::getItems(const std::vector<std::string>& friends, Success success, Fail fail) {
    run("trading.getItems", Value::object({{"friends", rt::writeRecord(friends)}}), std::move(success),
        std::move(fail));
}

void DefaultTrading::getPostCount(Success success, Fail fail) {
    run("trading.getPostCount", Value::object(), std::move(success), std::move(fail));
}

}  // namespace game::gs
