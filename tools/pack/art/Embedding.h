#pragma once
#include "core/Source.h"

#include <vector>

namespace pack {

// Drawings may show each other, by their files' names:
//
//     <image href="coin.svg" x="8" y="8" width="48" height="48"/>
//
// The link becomes a group around that drawing, which thus stays sharp at any size. A drawing with data-slice
// stretches between its margins if the link says preserveAspectRatio="none".
class Embedding {
public:
    explicit Embedding(std::vector<Source> drawings);

    const std::vector<Source>& drawings() const { return _drawings; }
    std::string writtenOut(const Source& drawing) const;

private:
    pugi::xml_document withEmbedded(const Source&, int depth) const;
    void embed(const Source&, pugi::xml_node image, int depth) const;

    const std::vector<Source> _drawings;
    std::map<std::string, const Source*> _byName;  // the first drawing of each name
};

}  // namespace pack
