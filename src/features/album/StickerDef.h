#pragma once
#include "data/Record.h"

namespace game {

// One sticker of the album, or its holo twin, with the player's progress. Every change is saved before it is
// announced; the notifications carry {id}.
class StickerDef {
public:
    using Text = std::string_view;
    static constexpr Text HOLO_SUFFIX = "-H", SILHOUETTE_SUFFIX = "-S";
    static constexpr double NOT_OWNED = -1;

    static std::string normalIdOf(Text id) { return std::string(id.substr(0, id.find(HOLO_SUFFIX))); }
    static std::string holoIdOf(Text id) { return normalIdOf(id).append(HOLO_SUFFIX); }

    StickerDef() = default;
    StickerDef(Text id, const rt::Value& configured);

    const std::string& id() const { return _id; }
    const std::string& category() const { return _category; }
    const std::string& componentName() const { return _componentName; }
    const std::string& stickerRarity() const { return _stickerRarity; }
    bool enabled() const { return _enabled; }
    bool isHolo() const { return _id.ends_with(HOLO_SUFFIX); }
    std::string atlas() const { return normalIdOf(_id); }  // the scene of its pictures

    double unlockedAt() const { return _saved.unlockedAt; }
    bool isOwned() const { return _saved.unlockedAt > 0; }
    bool isPlaced() const { return _saved.isPlaced; }
    bool isFavourite() const { return _saved.isFavourite; }
    int duplicatedAmount() const;  // all copies, at most as many as a holo needs
    int copiesWanted() const;      // how many more copies the player can use
    bool capReached() const { return copiesWanted() == 0; }
    bool canComeFromAPack() const { return isHolo() ? !isOwned() : !capReached(); }

    void awardSticker(int amount = 1);
    void unlock();  // marks it as owned without adding a copy; keeps an earlier unlock time
    void place();   // cannot be undone
    void setFavourite(bool);

    int pageNumber() const { return _pageNumber; }
    void setPageNumber(int page) { _pageNumber = _pageNumber == -1 ? page : _pageNumber; }

    rt::Value toJSONObject() const;  // only the fields that differ from those of an unowned sticker
    void fromJSONObject(const rt::Value& saved);

private:
    struct Saved {
        double unlockedAt = NOT_OWNED;
        bool isPlaced = false, isFavourite = false;
        int duplicatedAmount = 0;
        bool operator==(const Saved&) const = default;
    };
    void change(const std::function<void(Saved&)>&);
    bool twinIsOwned() const;
    int mostCopies() const;

    std::string _id, _category, _componentName, _stickerRarity;
    bool _enabled = false;
    Saved _saved;
    int _pageNumber = -1;
};

using Stickers = std::vector<StickerDef*>;  // owned by StickerManager, valid until the game ends

}  // namespace game
