// Accounts by e-mail address. The code that confirms an address is not mailed: the server's operator reads it
// with the command `code ADDRESS`.
#include "data/Secret.h"
#include "data/formats/Md5.h"
#include "server/Service.h"

namespace server {
namespace {

// ACCOUNTS has {a: the active id; aa, pa: the authorised and pending ids; f: forget on logout}
// CODES has {code, sentAt, guesses, since: the start of an hour, count: the codes requested in that hour}
constexpr Table CODES{"codes"};  // owner: the account; key: the player

enum Error {
    ALREADY_AUTHORIZED = 1,
    NOT_PENDING,
    NOT_AUTHORIZED,
    NO_ACTIVE_ACCOUNT,
    IS_ACTIVE,
    WRONG_CODE = 7,
    TOO_MANY,
    BAD_ADDRESS
};

constexpr int MOST_CODES_AN_HOUR = 5, MOST_GUESSES = 5;
constexpr Milliseconds HOUR = 3'600'000;  // how long a code is valid
constexpr std::size_t CODE_LENGTH = 10;   // hex digits: too many to guess, even for a thousand players
constexpr std::size_t LONGEST_ADDRESS = 254;

std::string idOf(const std::string& address) {
    return rt::md5("account" + address).substr(0, 16);
}

// One player's accounts, and the one that the request names.
struct Accounts {
    explicit Accounts(Call& call)
        : call(call), record(call[ACCOUNTS].get(call.player())), address(call.text("e", LONGEST_ADDRESS)),
          id(idOf(address)) {}

    bool isAuthorized() const { return record["aa"].has(id); }
    void activate() { record.set("a", id).set("f", call.params["f"].toBool()); }

    Value save() {
        call[ACCOUNTS].put(call.player(), record);
        Value answer =
            Value::object({{"a", record["a"].isText() ? record["a"] : nullptr}, {"ag", Value::array()}});
        for (const char* list : {"aa", "pa"})
            answer.set(list, record[list].isObject() ? record[list] : Value::object());
        if (record["a"].isText()) answer.set("ag", Value::array({call.pathParts[0]}));
        return address.empty() ? answer : answer.set("id", id).set("eid", address);
    }

    Call& call;
    Value record;
    const std::string address, id;
};

bool looksLikeAnAddress(std::string_view address) {
    const std::size_t at = address.find('@'), dot = address.rfind('.');
    return at > 0 && at != address.npos && at == address.rfind('@') && dot != address.npos && dot > at + 1 &&
           dot + 1 < address.size() && address.find_first_of(" \t\r\n") == address.npos;
}

const Operation INFO("id.info", [](Call& call) {
    const Accounts accounts(call);
    return Value::object(
        {{"authorized", accounts.isAuthorized()}, {"pending", accounts.record["pa"].has(accounts.id)}});
});

const Operation SYNC("id.sync", [](Call& call) { return Accounts(call).save(); });

const Operation SEND_CODE("id.sendAuthCode", [](Call& call) {
    Accounts accounts(call);
    if (!looksLikeAnAddress(accounts.address)) throw Refusal{BAD_ADDRESS, "that is no e-mail address"};
    if (accounts.isAuthorized()) throw Refusal{ALREADY_AUTHORIZED, "authorized already"};

    Value sent = call[CODES].get(accounts.id, call.player());
    if (call.now - sent["since"].toInt64() > HOUR) sent = Value::object({{"since", call.now}});
    if (sent["count"].toInt() >= MOST_CODES_AN_HOUR || accounts.record["pa"].size() >= Call::LIST)
        throw Refusal{TOO_MANY, "too many codes were asked for"};
    sent.set("code", rt::drawSecret().substr(0, CODE_LENGTH))
        .set("sentAt", call.now)
        .set("count", sent["count"].toInt() + 1)
        .set("guesses", 0);
    call[CODES].put(accounts.id, call.player(), sent);
    accounts.record.set({"pa", accounts.id}, Value::object({{"since", sent["since"]}}));
    return accounts.save();
});

const Operation AUTHORIZE("id.authorize", [](Call& call) {
    Accounts accounts(call);
    if (!accounts.isAuthorized() && !accounts.record["pa"].has(accounts.id))
        throw Refusal{NOT_PENDING, "not pending"};
    if (!accounts.isAuthorized()) {
        Value sent = call[CODES].get(accounts.id, call.player());
        if (sent["guesses"].toInt() >= MOST_GUESSES) throw Refusal{TOO_MANY, "too many guesses"};
        const bool isOver = call.now - sent["sentAt"].toInt64() > HOUR;
        if (isOver || sent["code"] != call.text("c")) {  // a Refusal would undo the count of guesses
            call[CODES].put(accounts.id, call.player(), sent.set("guesses", sent["guesses"].toInt() + 1));
            return Value::object({{"error", int(WRONG_CODE)}, {"message", "wrong code"}});
        }
        call[CODES].erase(accounts.id, call.player());
        accounts.record.set({"pa", accounts.id}, {})
            .set({"aa", accounts.id}, Value::object({{"since", call.now}}));
    }
    if (call.params["l"].toBool()) accounts.activate();
    return accounts.save();
});

const Operation LOGIN("id.login", [](Call& call) {
    Accounts accounts(call);
    if (!accounts.isAuthorized()) throw Refusal{NOT_AUTHORIZED, "not authorized"};
    accounts.activate();
    return accounts.save();
});

const Operation UPDATE_LOGOUT("id.updateLogout", [](Call& call) {
    Accounts accounts(call);
    if (!accounts.record.has("a")) throw Refusal{NO_ACTIVE_ACCOUNT, "no active account"};
    accounts.record.set("f", call.params["f"].toBool());
    return accounts.save();
});

const Operation LOGOUT("id.logout", [](Call& call) {
    Accounts accounts(call);
    const std::string active = accounts.record["a"].toString();
    if (call.params["f"].toBool() || accounts.record["f"].toBool()) accounts.record.remove({"aa", active});
    accounts.record.remove("a");
    return accounts.save();
});

const Operation FORGET("id.forget", [](Call& call) {
    Accounts accounts(call);
    if (accounts.record["a"] == accounts.id) throw Refusal{IS_ACTIVE, "the account is active"};
    accounts.record.remove({"aa", accounts.id});
    return accounts.save();
});

const Command SHOW_CODE("code", [](Call& call, Words words) {
    if (words.size() != 1) throw std::invalid_argument("usage: code ADDRESS");
    const Value sent = call[CODES].all(idOf(words[0]));
    if (sent.empty()) throw std::invalid_argument("no code waits for that address");
    const auto sentAt = [](const Value::Member& one) { return one.value["sentAt"].toInt64(); };
    return std::ranges::max_element(sent.members(), {}, sentAt)->value["code"].toString();
});

}  // namespace
}  // namespace server
