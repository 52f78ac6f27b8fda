#pragma once
#include "runtime/paint/Texture.h"

#include <unordered_map>

namespace pugi {
class xml_node;
}

namespace game {

// A page of pictures, and where each lies on it:
//
//     <TextureAtlas imagePath="perm-0.png">
//       <Region name="panel" x="2" y="2" width="160" height="160" scale="1" slice="56 56 56 60"/>
//
// All is in pixels but `slice`, which is in stage units; `scale` is pixels for each unit, the page's if left
// out. A region without its clear borders adds trimLeft, trimTop, fullWidth and fullHeight.
class TextureAtlas {
public:
    // A region that makes no sense is logged and left out.
    TextureAtlas(rt::Texture page, pugi::xml_node description);

    const rt::Texture& texture() const { return _page; }
    const rt::Texture* findRegion(std::string_view name) const;
    void addNamesTo(std::vector<std::string>& names, std::string_view prefix) const;

private:
    rt::Texture _page;
    std::unordered_map<std::uint64_t, rt::Texture> _regions;  // by the hash of their names
};

}  // namespace game
