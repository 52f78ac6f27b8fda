// Who may do what in a clan
//
// The game checks these rules before it sends anything, so that the player learns at once what is not
// allowed. The server checks them again, because it trusts no client.
//
// A clan is a document: "players" by their ids, each with a "rank"; "pending", with "requestedAt" for a
// player who asks to join and "invitedAt" for one who is invited; "banned", each until "bannedTo"; a
// "joinPermission"; and whatever else describes it.
#pragma once
#include "data/Value.h"

namespace rt {

namespace Rank {  // a lower number is a higher rank
enum : int { LEADER, MASTER, ADMIN, MEMBER, RECRUIT };
}
namespace JoinPermission {
enum : int { PUBLIC, PROTECTED, PRIVATE };  // protected: a player who is not invited must ask first
}

// The reason for a refusal. The numbers are part of the server's protocol.
enum class ClanRefusal {
    NONE,
    NOT_CONNECTED,
    ALREADY_CONNECTED,
    NOT_AUTHORIZED,
    NOT_ALLOWED,
    NOT_REQUESTED,
    ALREADY_REQUESTED,
    NOT_INVITED,
    ALREADY_INVITED,
    NOT_BANNED,
    ALREADY_BANNED,
    INVALID_JOIN_PERMISSION,
    CLAN_FULL,
    NOT_FOUND,
    INVALID_ID,
    ALREADY_IN_CLAN
};

// What one player, `self`, may do at one moment. Each rule returns the first reason to refuse, or NONE.
class ClanRules {
public:
    using Id = std::string_view;

    ClanRules(const Value& clan, std::string self, std::int64_t now)
        : _clan(clan), _self(std::move(self)), _now(double(now)) {}

    ClanRefusal join() const;
    ClanRefusal leave() const;
    ClanRefusal accept(Id) const;
    ClanRefusal invite(Id) const;
    ClanRefusal uninvite(Id) const;
    ClanRefusal decline(Id) const;
    ClanRefusal promote(Id, int rank) const;
    ClanRefusal demote(Id, int rank) const;
    ClanRefusal kick(Id) const;
    ClanRefusal ban(Id) const;
    ClanRefusal unban(Id) const;
    ClanRefusal update(Id) const;    // to change the data kept about a player
    ClanRefusal updateData() const;  // to change the clan's own data
    ClanRefusal change(const Value& fields) const;

    bool isPlayer(Id id) const { return _clan["players"].has(id); }
    bool isInvited(Id id) const { return _clan["pending"][id].has("invitedAt"); }

private:
    int rankOf(Id id) const { return _clan["players"][id]["rank"].toInt(Rank::RECRUIT); }
    bool outranks(Id id) const { return isPlayer(_self) && rankOf(_self) < rankOf(id); }
    bool hasRequested(Id id) const { return _clan["pending"][id].has("requestedAt"); }
    bool hasAnotherLeader() const;
    int joinPermission() const { return _clan["joinPermission"].toInt(); }

    const Value _clan;
    const std::string _self;
    const double _now;
};

}  // namespace rt
