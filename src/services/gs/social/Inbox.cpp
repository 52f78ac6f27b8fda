#include "services/gs/social/Inbox.h"

#include "services/gs/core/APIError.h"

namespace game::gs {

using rt::Value;

static const Injectable<DefaultInbox, AsyncOpManager, StateManager> CLASS{"com.vantor.gs.inbox.DefaultInbox"};

IdList::IdList(const std::vector<std::string>& ids) {
    for (const std::string& id : ids) _ids.add(id);
}

IdList::IdList(const Value& ids) {
    if (!ids.isText() && !ids.isArray())
        throw APIError("List must be either a String or an Vector of Strings");
    if (!std::ranges::all_of(ids.elements(), &Value::isText))
        throw APIError("All elements in passed list must be Strings");
    _ids = ids.isText() ? Value::array({ids}) : ids;
}

void DefaultInbox::run(const std::string& operation, Value params, Delivered delivered) {
    _operations.asyncOp(operation, std::move(params),
                        [delivered = std::move(delivered)](const Value& answer) {
                            if (delivered) delivered(!answer.has("_error"));
                        });
}

void DefaultInbox::send(const IdList& target, std::string_view type, std::string_view subject,
                        const Value& params, Delivered delivered) {
    const std::string socialId = _state.socialId();
    run("_sm",
        Value::object({{"from", socialId.empty() ? Value(nullptr) : Value(socialId)},
                       {"target", target.toValue()},
                       {"type", type},
                       {"subject", subject},
                       {"params", params.isObject() ? params : Value::object()}}),
        std::move(delivered));
}

void DefaultInbox::list(Messages callback, Page page) {
    if (!callback) throw APIError("Callback function for list must not be null");
    _operations.asyncOp("_rm",
                        Value::object({{"clear", page.clear},
                                       {"offset", page.offset},
                                       {"max", page.max > 0 ? page.max : std::numeric_limits<int>::max()}}),
                        [callback = std::move(callback)](const Value& answer) {
                            const Value& messages = answer["r"]["messages"];
                            callback(messages.isArray() ? messages : Value(nullptr));
                        });
}

void DefaultInbox::del(const IdList& ids, Delivered delivered) {
    run("_dm", Value::object({{"ids", ids.toValue()}}), std::move(delivered));
}

}  // namespace game::gs
