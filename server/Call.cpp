#include "data/DataUtils.h"
#include "data/StringUtil.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "runtime/text/Utf8.h"
#include "server/Service.h"

#include <charconv>
#include <fstream>

namespace server {
namespace {

constexpr Table COUNTERS{"counters"};
constexpr std::int64_t START_OF_2024 = 1'704'067'200;
constexpr int DEEPEST_BODY = 56;  // stored data is sent back, and clients refuse replies that nest too deep
constexpr std::size_t LONGEST_SOCIAL_ID = 100, MOST_FIELDS = 10'000;
// A social id begins with the name of its network.
constexpr std::string_view ACCOUNT = "tg", FRIENDS = "fb", OTHERS[] = {"siwa", "vantor"};

// Returns nothing if the text is not valid UTF-8.
std::optional<std::size_t> charactersIn(std::string_view text) {
    std::size_t count = 0;
    for (; !text.empty(); ++count) {
        const auto letter = rt::letterAt(text, 0);
        if (letter.bytes == 1 && std::uint8_t(text[0]) >= 0x80) return {};
        text.remove_prefix(letter.bytes);
    }
    return count;
}

std::string decoded(std::string_view text) {
    std::string plain;
    for (std::size_t at = 0; at < text.size(); ++at) {
        unsigned char byte = text[at] == '+' ? ' ' : text[at];
        const char* digits = text.data() + at + 1;
        if (byte == '%' && at + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2)
            at += 2;
        plain += char(byte);
    }
    return plain;
}

std::string inflated(const std::string& body, std::size_t largest) {
    try {
        return rt::uncompress(body, "body", largest);
    } catch (const rt::LoadError& error) {
        const bool isTooLarge = std::string_view(error.what()).find("too large") != std::string::npos;
        throw Rejection{isTooLarge ? 413 : 400, error.what()};
    }
}

}  // namespace

std::string Call::text(std::string_view name, std::size_t longest) const {
    const Value& value = params[name];
    const std::optional<std::size_t> length = charactersIn(value.text());
    if (value.isArray() || value.isObject() || !length || *length > longest)
        throw Rejection{400, std::string(name) + " must be a text of at most " + std::to_string(longest) +
                                 " characters"};
    return value.toString();
}

std::span<const Value> Call::list(std::string_view name) const {
    const Value& value = params[name];
    if ((!value.isNothing() && !value.isArray()) || value.size() > LIST)
        throw Rejection{400, std::string(name) + " must be a list of at most " + std::to_string(LIST)};
    return value.elements();
}

std::string Call::body() const {
    if (request.header("content-encoding") != "gzip") return request.body;
    return inflated(request.body, std::min(LARGEST_BODY, request.inflatedSize()));
}

Value Call::bodyAsJson() const {
    const Value body = rt::tryParseJson(Call::body()).value_or(Value());
    if (!body.isObject()) throw Rejection{400, "the body must be a JSON object"};
    if (rt::DataUtils::depthOf(body) > DEEPEST_BODY) throw Rejection{400, "the body nests too deep"};
    return body;
}

Value Call::bodyAsForm() const {
    const std::string body = Call::body();
    const auto fields = rt::StringUtil::split(body, '&');
    if (fields.size() > MOST_FIELDS) throw Rejection{413, "too many fields"};
    Value form = Value::object();
    for (const std::string_view field : fields)
        if (const std::size_t equals = field.find('='); equals != field.npos)
            form.set(decoded(field.substr(0, equals)), decoded(field.substr(equals + 1)));
    return form;
}

// Who is calling
//
// A game first sends its credentials, and then the client id that our response contains. This id is made from
// the device's key, which is secret. So the same device gets the same id again if the server's database, or
// the game's save, was lost.
//
// Early games had no key. Their client ids were made from the device's id, which others can learn. Such an id
// is valid until the player's game first sends a key. The game then gets an id made from the key, and the
// player keeps everything.
void Call::identify() {
    const std::string session(request.header("x-gs-clientid")), last(request.header("x-gs-last-clientid")),
        device(request.header("x-gs-deviceid")), key(request.header("x-gs-devicekey"));
    if (!session.empty()) return void(isPlayerOf(session));

    const std::string ofKey = key.empty() ? "" : rt::md5("key" + key),
                      ofDevice = device.empty() ? "" : rt::md5("client" + device);
    if (!isPlayerOf(ofKey) && !isPlayerOf(last) && !isPlayerOf(ofDevice) && mayBegin(key))
        beginPlayer(ofKey.empty() ? ofDevice : ofKey);
    if (_player.empty() || ofKey.empty() || (*this)[CLIENT_IDS].get(ofKey).isText()) return;
    const int keys = profileOf(_player)["keys"].toInt();
    if (keys >= int(LIST)) return;
    (*this)[CLIENT_IDS].put(ofKey, _player);
    remember("hasKey", true);
    remember("keys", keys + 1);
    _clientId = ofKey;
}

bool Call::mayBegin(std::string_view deviceKey) {
    const Value& file = content.document(OWNERS_KEY);
    if (!file.isText()) return true;
    std::string owners;
    std::ifstream(file.toString()) >> owners;
    // Compares hashes, since the time of a plain comparison would tell how much of a guess is right.
    return !owners.empty() && rt::md5(deviceKey) == rt::md5(owners);
}

void Call::beginPlayer(const std::string& name) {
    if (name.empty() || profileOf(name).isObject()) return;  // the player exists, but the key is missing
    _player = _clientId = name;
    remember("installTs", now / 1000);
    (*this)[SOCIAL_IDS].put(aliasOf(name), name);
}

bool Call::isPlayerOf(const std::string& clientId) {
    _player = playerWithClientId(clientId);
    _clientId = _player.empty() ? "" : clientId;
    return !_player.empty();
}

// A client id made from a device's id is itself the player's name in our tables. It is valid until the game
// first sends a key.
std::string Call::playerWithClientId(const std::string& id) const {
    const Value ofKey = Records(_database, CLIENT_IDS).get(id), early = profileOf(id);
    return ofKey.toString(early.isObject() && !early.has("hasKey") ? id : "");
}

const std::string& Call::player() {
    if (_player.empty()) identify();
    if (_player.empty()) throw Rejection{403, "unknown client"};
    return _player;
}

std::string Call::playerInPath(std::size_t part) const {
    std::string player = playerWithClientId(pathParts[part]);
    if (player.empty()) throw Rejection{403, "unknown client"};
    return player;
}

void Call::remember(std::string_view key, Value value) {
    Value profile = profileOf(player());
    if (!profile.isObject() && _database.isCrowded())
        throw Rejection{507, "there is no room for new players"};
    (*this)[PLAYERS].put(player(), profile.set(key, std::move(value)));
}

bool Call::connect(const std::string& socialId) {
    const bool isPossible = !socialId.empty() && socialId.size() <= LONGEST_SOCIAL_ID && mayBe(socialId);
    const std::size_t count = std::size_t(profileOf(player())["socialIds"].toInt());
    if (isPossible && count < LIST && playerKnownAs(socialId).empty()) {
        (*this)[SOCIAL_IDS].put(socialId, player());
        remember("socialIds", count + 1);
    }
    const bool connected = isPossible && playerKnownAs(socialId) == player();
    remember("socialId", connected ? socialId : Value());
    return connected;
}

// True if the caller may connect this id. Other players will see it, so it must belong to a network. After
// "fb" comes a number, which must not be the id of one of the townsfolk, nor begin with 0: the game's own
// messages come from the sender "0".
bool Call::mayBe(std::string_view socialId) {
    if (socialId.starts_with(ACCOUNT))
        return (*this)[ACCOUNTS].get(player())["a"] == socialId.substr(ACCOUNT.size());
    if (!socialId.starts_with(FRIENDS))
        return std::ranges::any_of(OTHERS, [&](auto network) { return socialId.starts_with(network); });
    const std::string_view id = socialId.substr(FRIENDS.size());
    const auto neighbours = content.document("townsfolk")["friends"].elements();
    return !id.empty() && id[0] != '0' && id.find_first_not_of("0123456789") == id.npos &&
           std::ranges::none_of(neighbours, [&](const Value& one) { return one["id"] == id; });
}

std::string Call::aliasOf(std::string_view player) {
    return "alias" + rt::md5("alias" + std::string(player)).substr(0, 16);
}

std::string Call::playerNamed(const std::string& publicId) {
    std::string player = playerKnownAs(publicId);
    if (player.empty()) throw std::invalid_argument("there is no such player; `players` lists them");
    return player;
}

std::int64_t Call::newId() {
    const std::int64_t id = std::max((*this)[COUNTERS].get("id").toInt64() + 1, now / 1000 - START_OF_2024);
    (*this)[COUNTERS].put("id", id);
    return id;
}

void Call::push(const std::string& player, std::string_view type, Value data) {
    const std::int64_t id = newId();
    (*this)[PUSHED].put(player, std::to_string(id), Value::object({{"s", id}, {"t", type}}).set("d", data));
    (*this)[PUSHED].keepLatest(player, LIST);
}

Value Call::attempt(const std::function<Value(Call&)>& operation) {
    _database.run("SAVEPOINT operation");
    try {
        return operation(*this);
    } catch (const Refusal& refusal) {
        _database.run("ROLLBACK TO operation");
        return Value::object({{"error", refusal.code}, {"message", refusal.text}, {"cls", "Refusal"}});
    }
}

std::string upTo(std::size_t most, std::string_view text) {
    if (text.size() <= most) return std::string(text);
    while (most > 0 && (text[most] & 0xc0) == 0x80) --most;  // do not cut a letter in two
    return std::string(text.substr(0, most));
}

}  // namespace server
