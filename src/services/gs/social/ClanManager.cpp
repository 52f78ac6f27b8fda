#include "services/gs/social/ClanManager.h"

#include "services/gs/core/GSEvent.h"
#include "services/gs/core/Logger.h"

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.clan.AsyncOpClanManager");
const Injectable<AsyncOpClanManager, Backend, ServerEvents, AsyncOpManager, Mandatory, SystemServices> CLASS{
    LOG.name()};

constexpr int INITIAL_BACK_OFF = 1000, MAX_BACK_OFF = 30'000;

Value mapOrEmpty(const Value& map) {
    return map.isObject() ? map : Value::object();
}

}  // namespace

void ClanManager::build() {
    EventDispatcher::build();
    _handle = _persistence.registerObject(*this);
    on(_serverEvents, GSServerEvent::CLAN_CONNECT, [this](const Value& data) { onClanConnect(data); });
    on(_serverEvents, GSServerEvent::CLAN_DISCONNECT, [this](const Value& data) { onClanDisconnect(data); });
    on(_serverEvents, GSServerEvent::CLAN_CHANGE, [this](const Value& data) { onClanChange(data); });
    on(_serverEvents, GSServerEvent::CLAN_USER_CHANGE, [this] { syncUser(); });
}

void ClanManager::onStartup() {
    if (!_backend.clientId().empty()) afterMs(0, [this] { syncUser(); });
    on(_backend, GSEvent::CLIENT_ID_CHANGE, [this] { syncUser(); });
}

// ---- saved data ----

// If the client has no id yet, the saved clan is ignored. The first sync then fetches it from the server.
void ClanManager::recover(std::string_view, int storedVersion, const Value& blob) {
    if (storedVersion < 1) return;
    _userId = blob["userId"].toString();
    _bans = mapOrEmpty(blob["bans"]);
    _invites = mapOrEmpty(blob["invites"]);
    _requests = mapOrEmpty(blob["requests"]);
    const std::string clanId = blob["clanId"].toString();
    if (clanId.empty() || _backend.clientId().empty()) return;
    _clanId = clanId;
    _clan = makeClan(clanId, blob["clan"]);
}

Value ClanManager::persist(std::string_view) {
    Value blob = Value::object();
    for (const auto& [key, map] :
         {std::pair{"bans", &_bans}, {"invites", &_invites}, {"requests", &_requests}})
        if (!map->empty()) blob.set(key, *map);
    if (!_userId.empty()) blob.set("userId", _userId);
    if (!_clanId.empty()) blob.set("clanId", _clanId);
    return _clan ? blob.set("clan", _clan->toObj()) : blob;
}

rt::Ref<Clan> ClanManager::makeClan(const std::string& id, const Value& record) {
    return rt::make<Clan>(*this, _operations, _system, userId(), id, record);
}

void ClanManager::enter(const std::string& clanId, const Value& record) {
    _clan = makeClan(clanId, record);
    _clanId = clanId;
}

void ClanManager::leave() {
    _clan = nullptr;
    const std::string left = std::exchange(_clanId, {});
    flush();
    send(ClanManagerEvent::DISCONNECT, {.clanId = left});
}

// ---- the user sync ----

void ClanManager::syncUser() {
    if (std::exchange(_syncing, true)) return;
    _backOff.emplace(_system, INITIAL_BACK_OFF, MAX_BACK_OFF);
    send(ClanManagerEvent::SYNC_START);
    sendUserSync(0);
}

void ClanManager::sendUserSync(int attempt) {
    if (attempt == MAX_USER_SYNC_RETRIES) {
        _syncing = false;
        _clan = nullptr;
        _clanId.clear();
        flush();
        return send(ClanManagerEvent::SYNC_FAIL);
    }
    const Value params = _clanId.empty() ? Value::object() : Value::object({{"id", _clanId}});
    _operations.asyncOp("clan.user", params, guarded([this, attempt](const Value& answer) {
                            if (answer["r"].isObject() && !answer["r"].has("error") &&
                                !_backend.clientId().empty())
                                return takeUser(answer["r"]);
                            if (const Value& error = answer["_error"]; !error.isAbsent()) {
                                constexpr const char* FORMAT = "Error during Clan User Sync - %s";
                                if (answer["networkResult"] == int(NetworkResult::SUCCESS))
                                    LOG.error(FORMAT, error["message"]);
                                else
                                    LOG.debug(FORMAT, error["message"]);
                            }
                            afterMs(_backOff->nextBackOff(), [this, attempt] { sendUserSync(attempt + 1); });
                        }));
}

void ClanManager::takeUser(const Value& user) {
    if (const std::string id = user["userId"].toString(); std::exchange(_userId, id) != id)
        send(ClanManagerEvent::USER_ID_CHANGE, {.userId = id});
    _bans = mapOrEmpty(user["bans"]);
    _invites = mapOrEmpty(user["invites"]);
    _requests = mapOrEmpty(user["requests"]);

    const std::string clanId = user["clanId"].toString();
    if (clanId.empty() && !_clanId.empty()) {
        leave();
    } else if (clanId != _clanId) {
        enter(clanId, user["clan"]);
        send(ClanManagerEvent::CONNECT, {.clan = _clan});
    } else if (_clan) {
        _clan->setUserId(userId());
    }
    flush();
    _syncing = false;
    send(ClanManagerEvent::SYNC_SUCCESS);
}

// ---- events from the server ----

void ClanManager::onClanConnect(const Value& data) {
    const std::string id = data["id"].toString();
    if (!_clanId.empty() || id.empty() || _backend.clientId().empty()) return syncUser();
    enter(id, data);
    flush();
    send(ClanManagerEvent::CONNECT, {.clan = _clan});
}

void ClanManager::onClanDisconnect(const Value& data) {
    _clanId.empty() || data["id"] != _clanId ? syncUser() : leave();
}

void ClanManager::onClanChange(const Value& data) {
    if (!_clan || data["id"] != _clanId) return syncUser();
    _clan->applyDelta(data["d"], data["v"].toDouble());
}

// ---- creating and finding clans ----

APIError ClanManager::mapErrorCode(const AsyncOpError& refusal) {
    if (refusal.code == int(ClanRefusal::ALREADY_IN_CLAN)) syncUser();
    if (const auto error = ClanError::mapErrorCode(refusal.code)) return *error;
    APIError error("Unexpected error: %s %s %s", refusal.codeString, refusal.cls, refusal.msg);
    error.code = refusal.code;
    return error;
}

// Sends "clan.create" or "clan.search". If the server refuses one of these, its response has the error code
// in "error". For a clan's other operations, the code is in "r.error".
void ClanManager::ask(const std::string& operation, Value params,
                      std::function<void(const Value& result)> success, Failure failure) {
    _operations.asyncOp(operation, std::move(params), guarded([this, success, failure](const Value& answer) {
                            if (answer.has("_error"))
                                return failure(APIError(answer["_error"]["message"].toString()));
                            if (answer["error"].toBool()) return failure(mapErrorCode(AsyncOpError(answer)));
                            if (_backend.clientId().empty())
                                return failure(
                                    APIError("Client id must be assigned before clans can be created"));
                            success(answer["r"]);
                        }));
}

void ClanManager::createWithData(const std::string& name, Value data, Created created, Failure failure) {
    if (!created) throw APIError("Missing success callback");
    if (!failure) throw APIError("Missing failure callback");
    if (_syncing) return failure(ClanError::currentlySyncing());
    if (name.empty()) return failure(ClanError::of(ClanRefusal::INVALID_ID));
    if (_clan) return failure(ClanError::of(ClanRefusal::ALREADY_IN_CLAN));
    if (!data["name"].toBool()) data.set("name", name);

    ask(
        "clan.create", Value::object({{"data", data}}),
        [this, created, failure](const Value& clan) {
            if (clan["id"].text().empty()) return failure(APIError("That is no clan"));
            enter(clan["id"].toString(), clan);
            flush();
            created(_clan);
            send(ClanManagerEvent::CONNECT, {.clan = _clan});
        },
        failure);
}

void ClanManager::search(const Value& filters, const Value& ordering, double limit, double offset,
                         Found found, Failure failure) {
    if (!found) throw APIError("Missing success callback");
    if (!failure) throw APIError("Missing failure callback");
    ask(
        "clan.search",
        Value::object({{"filters", filters}, {"ordering", ordering}, {"size", limit}, {"offset", offset}}),
        [this, found](const Value& answer) {
            std::vector<rt::Ref<Clan>> clans;
            for (const Value& clan : answer["clans"].elements())
                if (!clan["id"].text().empty()) clans.push_back(makeClan(clan["id"].toString(), clan));
            found(clans);
        },
        failure);
}

}  // namespace game::gs
