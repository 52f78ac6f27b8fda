#pragma once
#include "data/ClanRules.h"
#include "services/gs/net/AsyncOpHelper.h"
#include "services/gs/net/ExponentialBackOff.h"

#include <optional>

namespace game::gs {

using rt::ClanRefusal;
namespace Rank = rt::Rank;
namespace JoinPermission = rt::JoinPermission;

// The errors of a clan's operations: APIErrors with the number and the name of the server's refusal.
namespace ClanError {
APIError of(ClanRefusal);
std::optional<APIError> mapErrorCode(int code);  // empty if the number is not a refusal
APIError currentlySyncing();
}  // namespace ClanError

namespace ClanEvent {
constexpr rt::Message<> ON_CHANGE{"on_change"};
}

class AsyncOpClanManager;

// A copy of a clan on the server, and the player's actions there. The copy of the player's own clan follows
// the server's changes; the result of a search does not. An operation does not change the copy directly: the
// server sends the change.
//
// Each operation later calls exactly one of its callbacks. An operation that the clan's rules forbid fails
// without being sent.
class AsyncOpClan : public rt::EventDispatcher {
public:
    using Id = const std::string&;  // the id by which the clan knows a player
    using Value = rt::Value;

    // `record` is {d: the clan's data, v: its version}. If one of them is missing, the clan is fetched.
    AsyncOpClan(AsyncOpClanManager& owner, AsyncOpManager&, SystemServices&, std::string userId,
                std::string clanId, const Value& record);

    const std::string& id() const { return _clanId; }
    bool connected() const { return _data["players"].has(_userId); }

    // ---- these values are empty until the clan has been fetched ----
    std::string createdBy() const { return _data["createdBy"].toString(); }
    double createdAt() const { return _data["createdAt"].toDouble(); }
    std::string updatedBy() const { return _data["updatedBy"].toString(); }
    std::string displayName() const { return _data["name"].toString(); }
    std::string displayImage() const { return _data["image"].toString(); }
    std::string motto() const { return _data["motto"].toString(); }
    std::string description() const { return _data["description"].toString(); }
    int visibility() const { return _data["visibility"].toInt(); }
    int joinPermission() const { return _data["joinPermission"].toInt(); }
    std::string language() const { return _data["language"].toString(); }
    std::string country() const { return _data["country"].toString(); }
    int region() const { return _data["region"].toInt(); }
    Value players() const { return mapIn("players"); }  // id -> {rank, ..}
    Value pending() const { return mapIn("pending"); }  // id -> {requestedAt, invitedAt, ..}
    Value banned() const { return mapIn("banned"); }    // id -> {bannedTo, ..}
    Value data() const { return mapIn("data"); }        // data of the game

    // ---- joining and leaving; the clan stores `obj` as data of the player ----
    void join(const Value& obj, Success, Failure);  // asks to join, if the clan is protected
    void leave(Success, Failure);
    void accept(Id, const Value& obj, Success, Failure);
    void invite(Id, const Value& obj, Success, Failure);
    void uninvite(Id, Success, Failure);
    void decline(Id, Success, Failure);

    // ---- ranks ----
    void promote(Id, int rank, Success, Failure);
    void demote(Id, int rank, Success, Failure);
    void kick(Id, Success, Failure);
    void ban(Id, double durationMs, const Value& obj, Success, Failure);
    void unban(Id, Success, Failure);

    // ---- data of players and of the clan ----
    void update(Id, const Value& obj, Success, Failure);  // an empty id means the player's own
    void updateData(const Value& obj, Success, Failure);
    void change(const Value& fields, Success, Failure);
    void changeName(std::string_view name, Success yes, Failure no) { changeField("name", name, yes, no); }
    void changeImage(std::string_view url, Success yes, Failure no) { changeField("image", url, yes, no); }
    void changeMotto(std::string_view text, Success yes, Failure no) { changeField("motto", text, yes, no); }
    void changeDescription(std::string_view text, Success yes, Failure no) {
        changeField("description", text, yes, no);
    }
    void changeVisibility(int visibility, Success yes, Failure no) {
        changeField("visibility", visibility, yes, no);
    }
    void changeJoinPermission(int permission, Success yes, Failure no) {
        changeField("joinPermission", permission, yes, no);
    }
    void changeLanguage(std::string_view code, Success yes, Failure no) {
        changeField("language", code, yes, no);
    }
    void changeCountry(std::string_view code, Success yes, Failure no) {
        changeField("country", code, yes, no);
    }
    void changeRegion(std::string_view code, Success yes, Failure no) {
        changeField("region", code, yes, no);
    }

    // ---- called by the manager ----
    void setUserId(std::string);
    void applyDelta(const Value& delta, double newVersion);
    Value toObj() const { return Value::object({{"v", _version}}).set("d", _data); }

protected:
    void build() override;

private:
    Value mapIn(std::string_view field) const {
        return _data[field].isObject() ? _data[field] : Value::object();
    }
    rt::ClanRules rules() const;  // throws an APIError if the manager no longer exists
    void run(const std::string& operation, ClanRefusal, Value params, Success, Failure);
    void changeField(std::string_view field, const Value& value, Success yes, Failure no) {
        change(Value().set(field, value), std::move(yes), std::move(no));
    }

    void fetch(double fromVersion);
    void sendFetch(double fromVersion);
    void onFetched(double fromVersion, const Value& answer);
    void retryFetch(double fromVersion);
    void take(Value data, double version);

    const rt::Weak<AsyncOpClanManager> _cm;  // a clan that was found by a search may outlive the manager
    AsyncOpManager& _manager;
    SystemServices& _sys;
    std::string _userId;
    const std::string _clanId;

    Value _data;  // absent until the clan has been fetched
    double _version = -1;
    bool _fetching = false;
    int _retries = 0;
    std::optional<ExponentialBackOff> _backOff;
};
using Clan = AsyncOpClan;

}  // namespace game::gs
