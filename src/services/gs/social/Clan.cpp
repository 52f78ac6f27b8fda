#include "services/gs/social/Clan.h"

#include "data/DataUtils.h"
#include "services/gs/social/ClanManager.h"

namespace game::gs {

using rt::Value;

static constexpr int MAX_RETRIES = 5, INITIAL_BACK_OFF = 1000;

// ---- errors ----

APIError ClanError::of(ClanRefusal refusal) {
    struct Named {
        std::string_view name;
        const char* message;
    };
    static constexpr Named ERRORS[] = {
        {"NotConnectedError", "This user is not connected to this clan"},
        {"AlreadyConnectedError", "User is already connected to this clan"},
        {"NotAuthorizedError", "This user is not authorized to perform this action"},
        {"NotAllowedError", "This user is not allowed to perform this action"},
        {"NotRequestedError", "The user has not requested to join this clan"},
        {"AlreadyRequestedError", "User has already requested to join this clan"},
        {"NotInvitedError", "This user was not invited to this clan"},
        {"AlreadyInvitedError", "User is already invited to this clan"},
        {"NotBannedError", "This user is not banned from this clan"},
        {"AlreadyBannedError", "User is already banned from this clan"},
        {"InvalidJoinPermissionError", "This clan is has an invalid join permission for this functionality"},
        {"ClanFullError", "This clan has already reached max users"},
        {"NotFoundError", "This clan was not found"},
        {"InvalidIdError", "The specified id is in an invalid format"},
        {"AlreadyInClanError", "User is already in a clan"}};
    static_assert(std::size(ERRORS) == std::size_t(ClanRefusal::ALREADY_IN_CLAN));

    const Named& named = ERRORS[std::size_t(refusal) - 1];
    APIError error{std::string(named.message)};
    error.name = named.name;
    error.code = int(refusal);
    return error;
}

std::optional<APIError> ClanError::mapErrorCode(int code) {
    if (code <= int(ClanRefusal::NONE) || code > int(ClanRefusal::ALREADY_IN_CLAN)) return std::nullopt;
    return of(ClanRefusal(code));
}

APIError ClanError::currentlySyncing() {
    APIError error{std::string("You cannot perform this action while user is syncing")};
    error.name = "CurrentlySyncingError";
    return error;
}

// ---- the copy of the clan ----

AsyncOpClan::AsyncOpClan(AsyncOpClanManager& owner, AsyncOpManager& manager, SystemServices& sys,
                         std::string userId, std::string clanId, const Value& record)
    : _cm(owner), _manager(manager), _sys(sys), _userId(std::move(userId)), _clanId(std::move(clanId)) {
    if (!record["d"].isObject() || !record["v"].isNumber()) return;
    _data = record["d"];
    _version = record["v"].toDouble();
}

void AsyncOpClan::build() {
    EventDispatcher::build();
    if (_data.isAbsent()) fetch(_version);
}

void AsyncOpClan::setUserId(std::string id) {
    if (std::exchange(_userId, id) != id) send(ClanEvent::ON_CHANGE);
}

void AsyncOpClan::take(Value data, double version) {
    _data = std::move(data);
    _version = version;
    _cm.with([](AsyncOpClanManager& owner) { owner.flush(); });
    send(ClanEvent::ON_CHANGE);
}

void AsyncOpClan::applyDelta(const Value& delta, double newVersion) {
    if (_fetching || !(newVersion > _version)) return;
    if (newVersion > _version + 1) return fetch(_version);
    try {
        take(rt::DataUtils::applyDelta(_data, delta), newVersion);
    } catch (const rt::DataError&) {
        fetch(-1);
    }
}

void AsyncOpClan::fetch(double fromVersion) {
    if (std::exchange(_fetching, true)) return;
    _retries = 0;
    _backOff.emplace(_sys, INITIAL_BACK_OFF);
    sendFetch(fromVersion);
}

void AsyncOpClan::sendFetch(double fromVersion) {
    if (!_cm) return;
    AsyncOpHelper(_manager,
                  guarded([this, fromVersion](const Value& answer) { onFetched(fromVersion, answer); }),
                  guarded([this, fromVersion](const APIError&) { retryFetch(fromVersion); }), _sys)
        .asyncOp("clan.fetch", Value::object({{"id", _clanId}, {"v", fromVersion}}));
}

// The response contains either the whole clan, or its changes since `fromVersion`. If the changes cannot be
// applied, the whole clan is requested.
void AsyncOpClan::onFetched(double fromVersion, const Value& answer) {
    Value data = answer["d"];
    const bool isDelta = data.isArray();
    try {
        if (isDelta) data = rt::DataUtils::applyDelta(_data, data);
    } catch (const rt::DataError&) {
        return fromVersion == -1 ? retryFetch(-1) : sendFetch(-1);
    }
    if (!data.isObject() || !answer["v"].isNumber()) return retryFetch(fromVersion);
    _fetching = false;
    take(std::move(data), answer["v"].toDouble());
}

void AsyncOpClan::retryFetch(double fromVersion) {
    if (_retries++ == MAX_RETRIES)
        _fetching = false;
    else
        afterMs(_backOff->nextBackOff(), [this, fromVersion] { sendFetch(fromVersion); });
}

// ---- operations ----

rt::ClanRules AsyncOpClan::rules() const {
    if (!_cm) throw APIError("The client of this clan has ended");
    return {_data, _userId, _sys.epochMilliseconds()};
}

void AsyncOpClan::run(const std::string& operation, ClanRefusal refusal, Value params, Success success,
                      Failure failure) {
    const AsyncOpHelper helper(
        _manager, std::move(success), std::move(failure), _sys, [cm = _cm](const AsyncOpError& error) {
            const rt::Ref<AsyncOpClanManager> owner = cm.lock();
            return owner ? owner->mapErrorCode(error) : AsyncOpHelper::mapErrorCode(error);
        });
    if (refusal != ClanRefusal::NONE) return helper.callFailure(ClanError::of(refusal));
    helper.asyncOp(operation, params.set("id", _clanId));
}

static Value about(const std::string& player) {
    return Value::object({{"player", player}});
}

void AsyncOpClan::join(const Value& obj, Success success, Failure failure) {
    run("clan.join", rules().join(), Value().set("data", obj), success, failure);
}

void AsyncOpClan::leave(Success success, Failure failure) {
    run("clan.leave", rules().leave(), {}, success, failure);
}

void AsyncOpClan::accept(Id id, const Value& obj, Success success, Failure failure) {
    run("clan.accept", rules().accept(id), about(id).set("data", obj), success, failure);
}

void AsyncOpClan::invite(Id id, const Value& obj, Success success, Failure failure) {
    run("clan.invite", rules().invite(id), about(id).set("data", obj), success, failure);
}

void AsyncOpClan::uninvite(Id id, Success success, Failure failure) {
    run("clan.uninvite", rules().uninvite(id), about(id), success, failure);
}

void AsyncOpClan::decline(Id id, Success success, Failure failure) {
    run("clan.decline", rules().decline(id), about(id), success, failure);
}

void AsyncOpClan::promote(Id id, int rank, Success success, Failure failure) {
    run("clan.promote", rules().promote(id, rank), about(id).set("rank", rank), success, failure);
}

void AsyncOpClan::demote(Id id, int rank, Success success, Failure failure) {
    run("clan.demote", rules().demote(id, rank), about(id).set("rank", rank), success, failure);
}

void AsyncOpClan::kick(Id id, Success success, Failure failure) {
    run("clan.kick", rules().kick(id), about(id), success, failure);
}

void AsyncOpClan::ban(Id id, double durationMs, const Value& obj, Success success, Failure failure) {
    run("clan.ban", rules().ban(id), about(id).set("duration", durationMs).set("data", obj), success,
        failure);
}

void AsyncOpClan::unban(Id id, Success success, Failure failure) {
    run("clan.unban", rules().unban(id), about(id), success, failure);
}

void AsyncOpClan::update(Id id, const Value& obj, Success success, Failure failure) {
    const std::string& player = id.empty() ? _userId : id;
    run("clan.updatePlayer", rules().update(player), about(player).set("data", obj), success, failure);
}

void AsyncOpClan::updateData(const Value& obj, Success success, Failure failure) {
    const Value delta = rt::DataUtils::getDelta(data(), obj);
    run("clan.updateData", rules().updateData(), Value().set("delta", delta), success, failure);
}

void AsyncOpClan::change(const Value& fields, Success success, Failure failure) {
    run("clan.updateClan", rules().change(fields), Value().set("data", fields), success, failure);
}

}  // namespace game::gs
