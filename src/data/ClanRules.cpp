#include "data/ClanRules.h"

#include <algorithm>

namespace rt {

using enum ClanRefusal;

namespace {

struct Check {
    bool holds;
    ClanRefusal otherwise;
};

ClanRefusal firstFailureAmong(std::initializer_list<Check> checks) {
    const auto* failed = std::ranges::find(checks, false, &Check::holds);
    return failed == checks.end() ? NONE : failed->otherwise;
}

}  // namespace

bool ClanRules::hasAnotherLeader() const {
    return std::ranges::any_of(_clan["players"].members(), [this](const Value::Member& player) {
        return player.key != _self && rankOf(player.key) == Rank::LEADER;
    });
}

ClanRefusal ClanRules::join() const {
    const bool isInvited = ClanRules::isInvited(_self);
    return firstFailureAmong(
        {{!isPlayer(_self), ALREADY_CONNECTED},
         {_clan["banned"][_self]["bannedTo"].toDouble() <= _now, ALREADY_BANNED},
         {joinPermission() != JoinPermission::PROTECTED || isInvited || !hasRequested(_self),
          ALREADY_REQUESTED},
         {joinPermission() != JoinPermission::PRIVATE || isInvited, NOT_INVITED}});
}

ClanRefusal ClanRules::leave() const {
    const bool isNeeded = rankOf(_self) == Rank::LEADER && _clan["players"].size() > 1;
    return firstFailureAmong(
        {{isPlayer(_self), NOT_CONNECTED}, {!isNeeded || hasAnotherLeader(), NOT_ALLOWED}});
}

ClanRefusal ClanRules::accept(Id id) const {
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {joinPermission() == JoinPermission::PROTECTED, INVALID_JOIN_PERMISSION},
                              {rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED},
                              {!isPlayer(id), ALREADY_CONNECTED},
                              {hasRequested(id), NOT_REQUESTED}});
}

ClanRefusal ClanRules::invite(Id id) const {
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED},
                              {!isPlayer(id), ALREADY_CONNECTED},
                              {_clan["banned"][id]["bannedTo"].toDouble() <= _now, ALREADY_BANNED},
                              {!isInvited(id), ALREADY_INVITED}});
}

ClanRefusal ClanRules::uninvite(Id id) const {
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED},
                              {!isPlayer(id), ALREADY_CONNECTED},
                              {isInvited(id), NOT_INVITED}});
}

ClanRefusal ClanRules::decline(Id id) const {
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {joinPermission() == JoinPermission::PROTECTED, INVALID_JOIN_PERMISSION},
                              {rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED},
                              {!isPlayer(id), ALREADY_CONNECTED},
                              {!isInvited(id), ALREADY_INVITED},
                              {hasRequested(id), NOT_REQUESTED}});
}

ClanRefusal ClanRules::promote(Id id, int rank) const {
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {isPlayer(id), NOT_CONNECTED},
                              {id != _self, NOT_ALLOWED},
                              {rankOf(id) >= rank, NOT_ALLOWED},
                              {outranks(id), NOT_ALLOWED},
                              {rankOf(_self) <= rank, NOT_AUTHORIZED},
                              {rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED}});
}

ClanRefusal ClanRules::demote(Id id, int rank) const {
    const bool isLeader = rankOf(_self) == Rank::LEADER;
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {isPlayer(id), NOT_CONNECTED},
                              {rankOf(id) <= rank, NOT_ALLOWED},
                              {id == _self || outranks(id), NOT_ALLOWED},
                              {id != _self || !isLeader || hasAnotherLeader(), NOT_ALLOWED},
                              {rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED}});
}

ClanRefusal ClanRules::kick(Id id) const {
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {id != _self, NOT_ALLOWED},
                              {isPlayer(id), NOT_CONNECTED},
                              {rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED},
                              {outranks(id), NOT_ALLOWED}});
}

ClanRefusal ClanRules::ban(Id id) const {
    const bool isBanned = _clan["banned"][id]["bannedTo"].toDouble() > _now;
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {id != _self, NOT_ALLOWED},
                              {rankOf(_self) <= Rank::MASTER, NOT_AUTHORIZED},
                              {!isPlayer(id) || outranks(id), NOT_ALLOWED},
                              {isPlayer(id) || !isBanned, ALREADY_BANNED}});
}

ClanRefusal ClanRules::unban(Id id) const {
    const Value& ban = _clan["banned"][id];
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {rankOf(_self) <= Rank::MASTER, NOT_AUTHORIZED},
                              {!ban.isNothing() && ban["bannedTo"].toDouble(_now) >= _now, NOT_BANNED}});
}

ClanRefusal ClanRules::update(Id id) const {
    return firstFailureAmong({{isPlayer(_self), NOT_CONNECTED},
                              {id == _self || isPlayer(id), NOT_CONNECTED},
                              {id == _self || rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED},
                              {id == _self || outranks(id), NOT_ALLOWED}});
}

ClanRefusal ClanRules::updateData() const {
    return isPlayer(_self) ? NONE : NOT_CONNECTED;
}

ClanRefusal ClanRules::change(const Value& fields) const {
    return firstFailureAmong({{!fields.has("data"), NOT_ALLOWED},
                              {isPlayer(_self), NOT_CONNECTED},
                              {rankOf(_self) <= Rank::ADMIN, NOT_AUTHORIZED}});
}

}  // namespace rt
