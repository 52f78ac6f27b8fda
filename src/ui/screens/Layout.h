#pragma once
#include "runtime/display/Geometry.h"

#include <string>
#include <vector>

namespace pugi {
class xml_node;
}

namespace game {

struct SubObject;

// The places of a screen's parts: a document of content/screens, or a node of one. To fit its parts to the
// stage, a screen scales a copy of the layout. When the window is resized, the screen scales a new copy.
struct Layout {
    static Layout read(const pugi::xml_node& root);

    int width = 0, height = 0;
    std::vector<SubObject> children;

    enum class Search { DepthFirst, DirectChildren };
    const SubObject* getChildByName(std::string_view name, Search = Search::DepthFirst) const;
    rt::Point positionOf(const SubObject& child) const;  // the child's centre

    // Both change only the top-level nodes.
    void scaleLayout(int holderWidth, int holderHeight);  // scales it to cover the holder
    void centerLayout();
};

struct SubObject : Layout {
    // Prefixes of the names in a document: "BT:", "SB:", "JB:", "CL:", none, "TX:"
    enum Type { BUTTON, SCALE_BUTTON, QZ_BUTTON, CLASS, IMAGE, TEXT };

    Type type = IMAGE;
    std::string name;                 // textureName without "_landscape"
    std::string textureName;          // as in the document
    std::string data;                 // a button's handler, or a text's rotation in degrees
    std::vector<std::string> anchor;  // "Top"; "Left^5": 5 units from the left
    bool isVisible = true;
    double writtenX = 0, writtenY = 0, offsetX = 0, offsetY = 0;

    // Its centre, as a share of the enclosing box.
    double x() const { return writtenX + offsetX; }
    double y() const { return writtenY + offsetY; }
};

}  // namespace game
