#pragma once
#include "art/Sprite.h"

namespace pack {

// A drawing of content/rigs/figures, taken apart into its top-level groups.
class Figure {
public:
    struct Part {
        std::string name;
        std::string parent;  // empty: it hangs on no other part
        std::string family;  // only one part of a family is visible at a time; may be empty
        float x = 0, y = 0;  // its joint
        bool shown = true;
        bool tinted = false;
    };

    explicit Figure(Source);

    const Source& source() const { return _source; }
    const std::vector<Part>& parts() const { return _parts; }
    float ground() const { return _ground; }
    float left() const { return _left; }  // every part's picture begins at (left, top)
    float top() const { return _top; }

    std::vector<Sprite> render(const Job&, const std::string& sheet) const;

private:
    Part readPart(pugi::xml_node group) const;
    std::string partName(pugi::xml_node group, const char* attribute) const;
    Source drawingOf(const Part&, const char* color) const;

    Source _source;
    std::vector<Part> _parts;
    float _left = 0, _top = 0, _width = 0, _height = 0, _ground = 0;
};

std::string textureName(const std::string& sheet, const Figure::Part&);
std::string tintTextureName(const std::string& sheet, const Figure::Part&);

}  // namespace pack
