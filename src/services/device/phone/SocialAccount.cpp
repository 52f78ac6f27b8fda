#include "services/device/phone/SocialAccount.h"

#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/Singleton.h"
#include "services/device/HostMachine.h"
#include "services/texts/NameText.h"
#include "services/texts/TextManager.h"

namespace game::SocialAccount {
namespace {

using rt::Value;

constexpr rt::Milliseconds SESSION_LASTS = 60 * 86'400'000LL;
constexpr std::size_t LONGEST_NAME = 30;               // bytes
constexpr std::string_view ACCOUNT = "socialAccount";  // name of the file with the account's id
constexpr std::string_view FRIENDS = "user_friends", ALONE = "loginAlone";

std::string said(std::string_view key) {
    return Singleton::textManager().getText(key);
}

// Names and friends, from a file that the game's server reads, too.
Value townsfolk(std::string_view list) {
    static constexpr const char* FILE = "server/townsfolk.json";
    return rt::parseJson(rt::runtime().package().read(FILE).value_or("{}"), FILE)[list];
}

std::string nameFor(const Value& session) {
    if (session["name"].isText()) return session["name"].toString();
    const Value names = townsfolk("names");
    return names.empty() ? said("phone_you") : nameText(names[std::stoull(id()) % names.size()].text());
}

std::string shortened(std::string_view name) {
    const auto isWithinALetter = [&](std::size_t place) { return (name[place] & 0xc0) == 0x80; };
    std::size_t end = std::min(name.size(), LONGEST_NAME);
    while (end > 0 && end < name.size() && isWithinALetter(end)) --end;
    return std::string(name.substr(0, end));
}

bool isAllowed(const Value& session, std::string_view permission) {
    return session["permissions"][permission].toBool();
}

std::string newId() {
    return id() + "_" + std::to_string(rt::now());
}

Value listOfFriends(const Value& session) {
    Value list = Value::array();
    if (!isAllowed(session, FRIENDS)) return list;
    const Value friends = townsfolk("friends");
    for (const Value& one : friends.elements())
        list.add(
            Value::object({{"id", one["id"]}, {"name", nameText(one["name"].text())}, {"installed", true}}));
    return list;
}

Value listOfPermissions(const Value& session) {
    Value list = Value::array();
    for (const auto& [name, granted] : session["permissions"].members())
        list.add(
            Value::object({{"permission", name}, {"status", granted.toBool() ? "granted" : "declined"}}));
    return list;
}

}  // namespace

// The id is calculated from the secret device key. If it were calculated from public data, another person
// could calculate it, too, and register it with the server first. Players who used the account before there
// was a key keep the id that was calculated from their device's id.
std::string id() {
    if (const Value known = Phone::kept(ACCOUNT)["id"]; known.isText()) return known.toString();
    const HostMachine& device = HostMachine::instance();
    const bool isEarly = Phone::hasKept(KEPT_AS) || device.deviceKey().empty();
    const std::string digest = rt::md5(KEPT_AS + (isEarly ? device.deviceId() : device.deviceKey()));
    const std::string drawn = std::to_string(std::stoull(digest.substr(0, 12), nullptr, 16));
    if (!device.deviceKey().empty()) Phone::keep(ACCOUNT, Value::object({{"id", drawn}}));
    return drawn;
}

Value failure(std::string_view why) {
    return Value::object().set({"error", "message"}, why);
}

bool isValid(const Value& session) {
    return session["expireDate"].toInt64() > rt::now();
}

Value renewed(Value session) {
    const rt::Milliseconds end = rt::now() + SESSION_LASTS;
    return session.set("accessToken", rt::md5(id() + std::to_string(end))).set("expireDate", end);
}

Question loginSheet(const Value& session, const Value& permissions) {
    const auto isNew = [&](const Value& name) { return !isAllowed(session, name.text()); };
    if (isValid(session) && std::ranges::any_of(permissions.elements(), isNew))
        return {.kind = "login",
                .title = said("phone_social_permission"),
                .text = said(std::ranges::count(permissions.elements(), Value(FRIENDS)) > 0
                                 ? "phone_social_friends"
                                 : "phone_social_publish"),
                .choices = {"allow", "deny"}};
    Question sheet{.kind = "login",
                   .title = said("phone_social"),
                   .text = said("phone_social_body"),
                   .choices = {"login", "cancel"},
                   .input = nameFor(session)};
    if (std::ranges::count(permissions.elements(), Value(FRIENDS)) > 0)
        sheet.choices.insert(sheet.choices.begin() + 1, std::string(ALONE));
    return sheet;
}

Outcome outcomeOf(const Answer& answer, Value session, const Value& permissions) {
    if (answer.choice == "fail") return {.session = session, .error = "The login failed"};
    const bool agreed = answer.choice == "login" || answer.choice == "allow" || answer.choice == ALONE;
    if (agreed) session = renewed(session);
    for (const Value& name : permissions.elements())
        if (agreed || !session["permissions"].has(name.text()))
            session.set({"permissions", name.text()}, agreed && !(answer.choice == ALONE && name == FRIENDS));
    if (const std::string_view typed = rt::StringUtil::trim(answer.input); agreed && !typed.empty())
        session.set("name", shortened(typed));
    return {session, agreed, ""};
}

Value graph(const Value& session, std::string_view path, const Value& params, std::string_view method) {
    if (!HostMachine::instance().hasNetworkLink()) return failure("There is no network");
    if (!isValid(session)) return failure("Nobody is logged in");
    if (path.starts_with("me/") && path.find(':') != path.npos)  // a request to publish something
        return Value::object({{"id", newId()}});
    if (method != "GET") return true;
    path = path.substr(0, path.find('?'));
    if (path == "me") {
        const std::string name = nameFor(session);
        return Value::object({{"id", id()}, {"name", name}, {"first_name", name}});
    }
    if (path == "me/permissions") return Value().set("data", listOfPermissions(session));
    if (path == "me/friends") return Value().set("data", listOfFriends(session));
    if (path.starts_with("me/")) return Value().set("data", Value::array());
    return params["ids"].isText() ? Value::object() : failure("There is no such path");
}

// The message is in quotation marks, because it is for the friends and not for the player.
Question dialog(const Value& params, bool isRequest) {
    const std::string message = params["message"].toString(params["description"].text());
    const std::string kind = isRequest ? "request" : "feed";
    return {.kind = kind,
            .title = said("phone_social_" + kind),
            .text = message.empty() ? "" : '"' + message + '"',
            .choices = {"send", "cancel"}};
}

Value sent(const Value& params, bool isRequest) {
    Value result = Value::object({{isRequest ? "request" : "post_id", newId()}});
    return isRequest ? result.set("to", listOf(params["to"])) : result;
}

Value listOf(const Value& words) {
    const std::string written = words.toString();  // a list becomes a text with commas, too
    Value list = Value::array();
    for (const std::string_view word : rt::StringUtil::split(written, ','))
        if (!word.empty()) list.add(word);
    return list;
}

}  // namespace game::SocialAccount
