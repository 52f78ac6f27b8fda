#include "services/gs/social/IdentityManager.h"

#include "data/ObjectUtil.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/Utils.h"

namespace game::gs {
namespace {

using rt::Value;
using StringUtils::toLowerCase;
using enum IdentityError;

constexpr Logger LOG = getLogger("com.vantor.gs.id.AsyncOpIdentityManager");
const Injectable<AsyncOpIdentityManager, AsyncOpManager, SystemServices, Configuration, StateManager,
                 DeviceOnly, DisplayManager>
    CLASS{LOG.name()};

constexpr std::pair<const char*, const char*> ERRORS[] = {
    {"AlreadyAuthorizedError", "Account has already been authorized"},
    {"NotPendingError", "Account is not pending"},
    {"NotAuthorizedError", "Account not authorized"},
    {"NoActiveAccountError", "No active account"},
    {"IsActiveError", "Account is active"},
    {"AccountBlacklistedError", "Account is blacklisted"},
    {"InvalidAuthCodeError", "Invalid auth code specified"},
    {"TooManyAuthRequestsError", "Account has received too many auth requests"},
    {"InvalidEmailFormatError", "Invalid email format"},
    {"EmailSendError", "Error during email send"}};

APIError errorOf(IdentityError code) {
    const auto& [name, message] = ERRORS[int(code) - 1];
    APIError error(message);
    error.name = name;
    error.code = int(code);
    return error;
}

APIError mapErrorCode(const AsyncOpError& refusal) {
    const bool isKnown = refusal.code >= 1 && refusal.code <= std::ssize(ERRORS);
    return isKnown ? errorOf(IdentityError(refusal.code)) : AsyncOpHelper::mapErrorCode(refusal);
}

std::string socialIdOf(const Value& accountId) {
    return std::string(SocialUtils::TOLLGARTHID) + accountId.toString();
}

}  // namespace

void AsyncOpIdentityManager::build() {
    EventDispatcher::build();
    _handle = _persistence.registerObject(*this);
}

// ---- accounts and games ----

Value AsyncOpIdentityManager::accountMappings() const {
    Value ids = Value::object();
    for (const auto& [id, email] : _record["am"].members()) ids.set(email.toString(), id);
    return ids;
}

Value AsyncOpIdentityManager::byEmail(const Value& accounts) const {
    Value view = Value::object();
    for (const auto& [id, email] : _record["am"].members())
        if (accounts.has(id)) view.set(email.toString(), accounts[id]);
    return view;
}

Value AsyncOpIdentityManager::games(Activity wanted) const {
    Value view = Value::object();
    for (const auto& [id, game] : _configuration.data()["__gs"]["id"]["games"].members())
        if ((std::ranges::count(_record["ag"].elements(), Value(id)) > 0) == (wanted == Activity::Active))
            view.set(id, game);
    return view;
}

// ---- operations ----

AsyncOpHelper AsyncOpIdentityManager::helper(Success success, Failure failure) {
    return {_operations, std::move(success), std::move(failure), _system, mapErrorCode};
}

void AsyncOpIdentityManager::getDisplayInfo(const Value& byId, Success success, Failure failure) {
    _display.getDisplayInfo(rt::ObjectUtil::objectKeyToArray(byId), success, failure);
}

void AsyncOpIdentityManager::getFriends(Success success, Failure failure) {
    helper(success, failure).callFailure(APIError("Friends are not available from this service"));
}

void AsyncOpIdentityManager::sync(Success success, Failure failure) {
    helper(success, failure).asyncOp("id.sync", {}, [this](const Value& answer) {
        takeAccounts(answer);
        return Value::object({{"hasActive", hasActive()},
                              {"activeId", hasActive() ? Value(activeId()) : nullptr},
                              {"authorizedAccounts", authorizedAccounts()},
                              {"pendingAccounts", pendingAccounts()},
                              {"activeGames", activeGames()},
                              {"moreGames", moreGames()}});
    });
}

void AsyncOpIdentityManager::getAccountInfo(std::string_view email, Success success, Failure failure) {
    helper(success, failure).asyncOp("id.info", Value::object({{"e", toLowerCase(email)}}));
}

void AsyncOpIdentityManager::sendAuthCode(std::string_view address, Success success, Failure failure) {
    const AsyncOpHelper call = helper(success, failure);
    const std::string email = toLowerCase(address);
    if (authorizedAccounts().has(email)) return call.callFailure(errorOf(AlreadyAuthorizedError));
    change(call, "id.sendAuthCode", Value::object({{"e", email}}));
}

void AsyncOpIdentityManager::authorize(std::string_view address, const Authorization& wish, Success success,
                                       Failure failure) {
    const AsyncOpHelper call = helper(success, failure);
    const std::string email = toLowerCase(address);
    if (authorizedAccounts().has(email)) return call.callFailure(errorOf(AlreadyAuthorizedError));
    if (!pendingAccounts().has(email)) return call.callFailure(errorOf(NotPendingError));
    const Value params = Value::object({{"e", email},
                                        {"c", wish.code},
                                        {"a", wish.addToList},
                                        {"l", wish.login},
                                        {"f", wish.onLogout == OnLogout::Forget}});
    wish.login ? changeWhenDisconnected(call, "id.authorize", params) : change(call, "id.authorize", params);
}

void AsyncOpIdentityManager::login(std::string_view address, OnLogout onLogout, Success success,
                                   Failure failure) {
    const AsyncOpHelper call = helper(success, failure);
    const std::string email = toLowerCase(address);
    if (!authorizedAccounts().has(email)) return call.callFailure(errorOf(NotAuthorizedError));
    if (email == activeId()) return updateForgetOnLogout(onLogout, success, failure);
    changeWhenDisconnected(call, "id.login",
                           Value::object({{"e", email}, {"f", onLogout == OnLogout::Forget}}));
}

void AsyncOpIdentityManager::updateForgetOnLogout(OnLogout onLogout, Success success, Failure failure) {
    const AsyncOpHelper call = helper(success, failure);
    if (!hasActive()) return call.callFailure(errorOf(NoActiveAccountError));
    change(call, "id.updateLogout", Value::object({{"f", onLogout == OnLogout::Forget}}));
}

void AsyncOpIdentityManager::logout(OnLogout onLogout, Success success, Failure failure) {
    const AsyncOpHelper call = helper(success, failure);
    const bool forgets = onLogout == OnLogout::Forget;
    if (!hasActive()) return forgets ? call.callFailure(errorOf(NoActiveAccountError)) : call.callSuccess();
    change(call, "id.logout", Value::object({{"f", forgets}}));
}

void AsyncOpIdentityManager::forget(std::string_view address, Success success, Failure failure) {
    const AsyncOpHelper call = helper(success, failure);
    const std::string email = toLowerCase(address);
    if (!authorizedAccounts().has(email)) return call.callFailure(errorOf(NotAuthorizedError));
    if (email == activeId()) return call.callFailure(errorOf(IsActiveError));
    change(call, "id.forget", Value::object({{"e", email}}));
}

void AsyncOpIdentityManager::change(const AsyncOpHelper& call, const std::string& operation, Value params) {
    call.asyncOp(operation, std::move(params), [this](const Value& answer) {
        takeAccounts(answer);
        return Value::object();
    });
}

void AsyncOpIdentityManager::changeWhenDisconnected(const AsyncOpHelper& call, const std::string& operation,
                                                    Value params) {
    if (_state.socialId().empty()) return change(call, operation, params);
    once(_state, GSEvent::SOCIAL_DISCONNECT, [=, this] { change(call, operation, params); });
}

// ---- responses ----

void AsyncOpIdentityManager::takeAccounts(const Value& answer) {
    if (!answer.isObject()) throw APIError("That is no list of accounts");
    const bool hasOne = answer["a"].isText();
    if (hasOne && !hasActive()) connectAs(socialIdOf(answer["a"]));
    if (!hasOne && hasActive()) {
        if (const std::string expected = socialIdOf(_record["a"]); _state.socialId() != expected)
            LOG.error("The social id is %s, but %s was expected", _state.socialId(), expected);
        _state.setSocialId({});
    }
    for (const char* part : {"a", "aa", "pa", "ag"}) _record.set(part, answer[part]);
    if (answer["id"].isText() && answer["eid"].isText())
        _record.set({"am", answer["id"].text()}, answer["eid"]);
    _persistence.persist(*this);
    send(IdentityEvent::ACCOUNTS_CHANGED);
}

void AsyncOpIdentityManager::connectAs(const std::string& socialId) {
    if (_state.socialId().empty() || _state.socialId() == socialId) return _state.setSocialId(socialId);
    once(_state, GSEvent::SOCIAL_DISCONNECT, [this, socialId] { _state.setSocialId(socialId); });
    _state.setSocialId({});
}

}  // namespace game::gs
