#include "services/assets/AssetStore.h"

#include "data/Log.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/assets/AssetSources.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/sound/SoundNotification.h"

#include <strings.h>

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Assets");
constexpr int PLACEHOLDER_SIZE = 100;

template <class T> const T* find(const AssetStore::Table<T>& table, std::string_view name) {
    const auto entry = table.find(name);
    return entry == table.end() ? nullptr : &entry->second;
}

template <class T> T copyOf(const AssetStore::Table<T>& table, std::string_view name) {
    const T* asset = find(table, name);
    return asset ? *asset : T();
}

AssetStore::Names sorted(AssetStore::Names names) {
    std::ranges::sort(names, [](const std::string& a, const std::string& b) {
        const int order = strcasecmp(a.c_str(), b.c_str());
        return order == 0 ? a < b : order < 0;
    });
    return names;
}

template <class T> AssetStore::Names namesIn(const AssetStore::Table<T>& table, std::string_view prefix) {
    AssetStore::Names names;
    for (const auto& [name, asset] : table)
        if (name.starts_with(prefix)) names.push_back(name);
    return sorted(std::move(names));
}

}  // namespace

void AssetStore::build() {
    EventDispatcher::build();
    on(rt::runtime().stage(), rt::TEXTURES_RESTORED, [this] { send(rt::TEXTURES_RESTORED); });
}

// ---- textures ----

const rt::Texture* AssetStore::findTexture(std::string_view name) const {
    if (const rt::Texture* loose = find(_textures, name)) return loose;
    for (const auto& [atlasName, atlas] : _atlases)
        if (const rt::Texture* region = atlas.findRegion(name)) return region;
    return nullptr;
}

rt::Texture AssetStore::getTexture(std::string_view name, IfMissing ifMissing) {
    if (const rt::Texture* texture = findTexture(name)) return *texture;
    return ifMissing == IfMissing::Placeholder ? textureNotFound(name) : rt::Texture();
}

std::vector<rt::Texture> AssetStore::getTextures(std::string_view prefix, IfMissing ifMissing) {
    std::vector<rt::Texture> textures;
    for (const std::string& name : getTextureNames(prefix)) textures.push_back(getTexture(name));
    if (textures.empty() && ifMissing == IfMissing::Placeholder) textures.push_back(textureNotFound(prefix));
    return textures;
}

rt::Texture AssetStore::textureNotFound(std::string_view name) {
    const rt::Name missing = rt::Name::of(name);
    // If a texture page is damaged, dozens of textures are missing. Warnings about each of them would hide
    // the message about the page.
    if (_missingTextures.emplace(name).second && _damagedFiles.empty())
        LOG.warn("No loaded scene has the texture '%s'", missing.text());
    if (!_placeholder) _placeholder = rt::Texture::fromBitmap(rt::Bitmap(PLACEHOLDER_SIZE, PLACEHOLDER_SIZE));
    return BootstrapConfig::getFeaturesConfig()->subtle_missing_texture ? _placeholder.withName(missing)
                                                                        : _placeholder;
}

bool AssetStore::isMarkedPlaceholder(const rt::Texture& texture) const {
    return texture && _placeholder && &texture.page() == &_placeholder.page() && !texture.name().empty();
}

// ---- other lookups ----

const TextureAtlas* AssetStore::getTextureAtlas(std::string_view name) const {
    return find(_atlases, name);
}

rt::Sound AssetStore::getSound(std::string_view name) const {
    return copyOf(_sounds, name);
}

XmlDocument AssetStore::getXml(std::string_view name) const {
    return copyOf(_xmls, name);
}

rt::Value AssetStore::getObject(std::string_view name) const {
    return copyOf(_objects, name);
}

const std::string* AssetStore::getByteArray(std::string_view name) const {
    return find(_byteArrays, name);
}

AssetStore::Names AssetStore::getTextureNames(std::string_view prefix) const {
    Names names = namesIn(_textures, prefix);
    for (const auto& [name, atlas] : _atlases) atlas.addNamesTo(names, prefix);
    return sorted(std::move(names));
}

AssetStore::Names AssetStore::getSoundNames(std::string_view prefix) const {
    return namesIn(_sounds, prefix);
}

AssetStore::Names AssetStore::getTextureAtlasNames(std::string_view prefix) const {
    return namesIn(_atlases, prefix);
}

AssetStore::Names AssetStore::getXmlNames(std::string_view prefix) const {
    return namesIn(_xmls, prefix);
}

AssetStore::Names AssetStore::getObjectNames(std::string_view prefix) const {
    return namesIn(_objects, prefix);
}

AssetStore::Names AssetStore::getByteArrayNames(std::string_view prefix) const {
    return namesIn(_byteArrays, prefix);
}

// ---- adding assets ----

template <class T>
void AssetStore::add(Table<T>& table, const std::string& name, T asset, const char* kind,
                     const char* ifHeld) {
    const bool isNew = table.try_emplace(name, std::move(asset)).second;
    log("Adding " + (kind + (" '" + name)) + "'" + (isNew ? "" : ifHeld));
}

void AssetStore::addTexture(const std::string& name, const rt::Texture& texture) {
    add(_textures, name, texture.withName(rt::Name::of(name)), "texture",
        " [Texture already loaded, disposing it]");
}

void AssetStore::addTextureAtlas(const std::string& name, TextureAtlas atlas) {
    add(_atlases, name, std::move(atlas), "texture atlas", " [TextureAtlas already loaded, disposing it]");
}

void AssetStore::addSound(const std::string& name, const rt::Sound& sound) {
    log("Adding sound '" + name + "'");
    _sounds[name] = sound;
    bus().send(SoundAdded::MESSAGE, {name, sound});
}

void AssetStore::addXml(const std::string& name, XmlDocument xml) {
    add(_xmls, name, std::move(xml), "XML", " [XML already loaded, disposing it]");
}

void AssetStore::addObject(const std::string& name, rt::Value object) {
    add(_objects, name, std::move(object), "object", " [Object already loaded, ignoring it]");
}

void AssetStore::addByteArray(const std::string& name, std::string bytes) {
    add(_byteArrays, name, std::move(bytes), "byte array", " [ByteArray already loaded, disposing it]");
}

void AssetStore::addZlibAsset(const std::string& owner, const std::string& assetName) {
    _owned[owner].insert(assetName);
}

// ---- removing assets ----

template <class T> void AssetStore::remove(Table<T>& table, std::string_view name, const char* kind) {
    const auto entry = table.find(name);
    if (entry == table.end()) return;
    log("Removing " + (kind + (" '" + entry->first)) + "'");
    table.erase(entry);
}

void AssetStore::removeTexture(std::string_view name) {
    remove(_textures, name, "texture");
}

void AssetStore::removeTextureAtlas(std::string_view name) {
    remove(_atlases, name, "texture atlas");
}

void AssetStore::removeSound(std::string_view name) {
    remove(_sounds, name, "sound");
}

void AssetStore::removeXml(std::string_view name) {
    remove(_xmls, name, "xml");
}

void AssetStore::removeObject(std::string_view name) {
    remove(_objects, name, "object");
}

void AssetStore::removeByteArray(std::string_view name) {
    remove(_byteArrays, name, "byte array");
}

void AssetStore::removeZlibAssets(const std::string& owner) {
    const auto owned = _owned.extract(owner);
    if (!owned) return;
    for (const std::string& name : owned.mapped()) {
        if (std::ranges::any_of(_owned, [&](const auto& other) { return other.second.contains(name); }))
            continue;
        removeTextureAtlas(name);
        removeTexture(name);
        removeObject(name);
        removeByteArray(name);
        removeXml(name);
    }
}

void AssetStore::clearTables() {
    _textures.clear();
    _atlases.clear();
    _sounds.clear();
    _xmls.clear();
    _objects.clear();
    _byteArrays.clear();
    _owned.clear();
}

void AssetStore::noteDamage(const std::string& source, const std::string& message) {
    if (!_complaints.insert(message).second) return;
    LOG.error("%s", message.c_str());
    if (isRemoteSource(source)) return;
    _damagedFiles.push_back(source);
    if (_damagedFiles.size() == 1) send(DAMAGED);
}

void AssetStore::log(const std::string& message) const {
    if (verbose) LOG.debug("%s", message.c_str());
}

}  // namespace game
