/*
 * Holds the player's state, identifiers and records in one JSON value and writes all of it to a
 * single file after each change. init must come first: it reads the file, falls back on the
 * descriptor for a missing state, and only then lets save write. The config is kept apart from
 * that value, so it is never saved and comes from the descriptor or setConfig.
 */
#include "standin/GS.h"

#include "data/Json.h"
#include "data/Log.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("GS");
constexpr std::string_view SAVE_FILE = "player.json";

}  // namespace

void GS::init(const rt::Value& descriptor, rt::Function<void(bool)> ready) {
    rt::require(!_inited, "GS API is already initialized");
    const int version = descriptor["version"].toInt();
    if (version != 1 && version != 2) throw rt::LoadError("API descriptor 'version' parameter not specified.");
    if (!descriptor["gameId"].toBool()) throw rt::LoadError("Missing gameId in API descriptor");

    const std::optional<std::string> file = rt::runtime().storage().read(SAVE_FILE);
    // Text that does not parse counts as an empty save, so the next line fills in state0. With
    // 'reset' the stored file is ignored altogether, identifiers and records included.
    if (file && !descriptor["reset"].toBool()) _saved = rt::tryParseJson(*file).value_or(rt::Value());
    if (!state().isObject()) _saved.set("state", descriptor["state0"]);
    _config = descriptor["config0"];
    _inited = true;
    afterMs(0, [ready = std::move(ready)] { ready(true); });
}

void GS::edit(rt::Value::Path path, rt::Value value) {
    rt::Value changed = state();
    _saved.set("state", changed.set(path, std::move(value)));
    save();
}

void GS::setConfig(rt::Value config) {
    _config = std::move(config);
    send(CONFIG_CHANGE);
}

void GS::setIdentifier(std::string_view name, rt::Value value) {
    if (getIdentifier(name) == value) return;
    _saved.set({"identifiers", name}, std::move(value));
    save();
}

void GS::persist(std::string_view key, int version, rt::Value data) {
    _saved.set({"records", key}, rt::Value::object({{"v", version}, {"d", std::move(data)}}));
    save();
}

void GS::save() {
    // Before init nothing is written, so an early edit cannot overwrite a file that has not been
    // read yet.
    if (!_inited) return;
    const std::error_code error = rt::runtime().storage().write(SAVE_FILE, rt::toJson(_saved));
    if (!error) return;
    LOG.warn("The game could not be saved: %s", error.message().c_str());
    // Only a full disk is announced to listeners; other failures end in the log, and the change
    // stays in memory.
    if (error == std::errc::no_space_on_device) send(STORAGE_LOW);
}

}  // namespace game
