#pragma once
#include "runtime/core/EventDispatcher.h"
#include "services/assets/RawAssets.h"
#include "services/assets/TextureAtlas.h"

#include <map>
#include <set>

namespace game {

enum class IfMissing { Placeholder, Nothing };

// The tables of the AssetManager: all that is loaded, by name. The first asset under a name stays, but a
// later sound replaces an earlier one. A removed asset continues to exist while anything uses it.
class AssetStore : public rt::EventDispatcher {
public:
    static constexpr rt::Message<> DAMAGED{"assetsDamaged"};  // sent once, for the first damaged file

    template <class T> using Table = std::map<std::string, T, std::less<>>;
    using Names = std::vector<std::string>;  // sorted, ignoring case

    // A missing texture is replaced by a transparent placeholder of 100 by 100. If FeaturesConfig switches
    // `subtle_missing_texture` on, the placeholder has the requested name, by which isMarkedPlaceholder
    // recognises it.
    rt::Texture getTexture(std::string_view name, IfMissing = IfMissing::Placeholder);
    std::vector<rt::Texture> getTextures(std::string_view prefix, IfMissing = IfMissing::Placeholder);
    bool hasTexture(std::string_view name) const { return findTexture(name); }
    bool isMarkedPlaceholder(const rt::Texture&) const;

    // Each returns null, or an empty or absent value, if there is no such name.
    const TextureAtlas* getTextureAtlas(std::string_view name) const;
    const Table<TextureAtlas>& getTextureAtlases() const { return _atlases; }
    rt::Sound getSound(std::string_view name) const;
    XmlDocument getXml(std::string_view name) const;
    rt::Value getObject(std::string_view name) const;
    const std::string* getByteArray(std::string_view name) const;  // valid until the asset is removed

    bool isAssetLoaded(std::string_view name) const {
        return _textures.contains(name) || isAtlasLoaded(name);
    }
    bool isAtlasLoaded(std::string_view name) const { return _atlases.contains(name); }

    Names getTextureNames(std::string_view prefix = "") const;
    Names getTextureAtlasNames(std::string_view prefix = "") const;
    Names getSoundNames(std::string_view prefix = "") const;
    Names getXmlNames(std::string_view prefix = "") const;
    Names getObjectNames(std::string_view prefix = "") const;
    Names getByteArrayNames(std::string_view prefix = "") const;

    void addTexture(const std::string& name, const rt::Texture&);
    void addTextureAtlas(const std::string& name, TextureAtlas);
    void addSound(const std::string& name, const rt::Sound&);  // sends "soundAdded" on the bus
    void addXml(const std::string& name, XmlDocument);
    void addObject(const std::string& name, rt::Value);
    void addByteArray(const std::string& name, std::string bytes);

    void removeTexture(std::string_view name);
    void removeTextureAtlas(std::string_view name);
    void removeSound(std::string_view name);
    void removeXml(std::string_view name);
    void removeObject(std::string_view name);
    void removeByteArray(std::string_view name);

    // `owner` is the name of the file that contained the asset. removeZlibAssets removes all assets of that
    // file, except sounds, fonts, and those that another file contained, too.
    void addZlibAsset(const std::string& owner, const std::string& assetName);
    void removeZlibAssets(const std::string& owner);

    // Files on this machine that could not be loaded, the earliest failure first.
    const std::vector<std::string>& damagedFiles() const { return _damagedFiles; }

    bool verbose = true;

protected:
    void build() override;  // forwards the stage's TEXTURES_RESTORED
    void clearTables();
    void noteDamage(const std::string& source, const std::string& message);
    void log(const std::string& message) const;

private:
    const rt::Texture* findTexture(std::string_view name) const;
    rt::Texture textureNotFound(std::string_view name);
    template <class T>
    void add(Table<T>&, const std::string& name, T asset, const char* kind, const char* ifHeld);
    template <class T> void remove(Table<T>&, std::string_view name, const char* kind);

    Table<rt::Texture> _textures;
    Table<TextureAtlas> _atlases;
    Table<rt::Sound> _sounds;
    Table<XmlDocument> _xmls;
    Table<rt::Value> _objects;
    Table<std::string> _byteArrays;
    Table<std::set<std::string>> _owned;
    std::vector<std::string> _damagedFiles;
    std::set<std::string> _complaints;
    rt::Texture _placeholder;
    std::set<std::string, std::less<>> _missingTextures;
};

}  // namespace game
