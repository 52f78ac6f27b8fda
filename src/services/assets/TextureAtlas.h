#pragma once
#include "runtime/paint/Texture.h"

#include <unordered_map>

namespace pugi {
class xml_node;
}

namespace game {

// A page with several pictures, and the position of each:
//
//     <TextureAtlas imagePath="perm-0.png">
//       <Region name="panel" x="2" y="2" width="160" height="160" scale="1" slice="56 56 56 60"/>
//
// All values are in pixels except `slice`, which is in stage units. `scale` is in pixels per unit; the
// default is the page's scale. If a region's transparent borders have been cut off, it also has trimLeft,
// trimTop, fullWidth and fullHeight.
class TextureAtlas {
public:
    // Invalid regions are logged and ignored.
    TextureAtlas(rt::Texture page, pugi::xml_node description);

    const rt::Texture& texture() const { return _page; }
    const rt::Texture* findRegion(std::string_view name) const;
    void addNamesTo(std::vector<std::string>& names, std::string_view prefix) const;

private:
    rt::Texture _page;
    std::unordered_map<std::uint64_t, rt::Texture> _regions;  // by the hash of their names
};

}  // namespace game
