#include "ui/screens/Layout.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

#include <pugixml.hpp>

namespace game {

namespace {

constexpr int MAX_DEPTH = 64;
constexpr std::string_view LANDSCAPE_SUFFIX = "_landscape";
constexpr std::pair<std::string_view, SubObject::Type> PREFIXES[] = {{"BT", SubObject::BUTTON},
                                                                     {"SB", SubObject::SCALE_BUTTON},
                                                                     {"JB", SubObject::QZ_BUTTON},
                                                                     {"CL", SubObject::CLASS},
                                                                     {"TX", SubObject::TEXT}};

std::vector<std::string> split(std::string_view text, char separator) {
    std::vector<std::string> pieces(1);
    for (const char letter : text) {
        if (letter == separator)
            pieces.emplace_back();
        else
            pieces.back() += letter;
    }
    return pieces;
}

int truncated(double number) {
    return rt::Value(number).toInt();
}

void readName(std::string_view written, SubObject& node) {
    std::vector<std::string> pieces = split(written, ':');
    const bool anchored = pieces.back().starts_with("anchor");
    if (anchored) {
        node.anchor = split(pieces.back(), '_');
        node.anchor.erase(node.anchor.begin());
    }
    const std::size_t count = pieces.size();
    for (const auto& [prefix, type] : PREFIXES) {
        if (count > 1 && pieces[0] == prefix) node.type = type;
    }
    pieces.resize(3);
    switch (node.type) {
    case SubObject::IMAGE: node.textureName = pieces[0]; break;
    case SubObject::CLASS: node.textureName = pieces[1]; break;
    case SubObject::TEXT:
        node.textureName = pieces[1];
        if (!anchored || count > 3) node.data = pieces[2];
        break;
    default: node.data = pieces[1]; node.textureName = pieces[2];
    }
    node.name = node.textureName;
    if (const std::size_t at = node.name.find(LANDSCAPE_SUFFIX); at != node.name.npos) {
        node.name.erase(at, LANDSCAPE_SUFFIX.size());
    }
}

void readBox(const pugi::xml_node& element, Layout& box, int depth) {
    box.width = truncated(element.attribute("width").as_double());
    box.height = truncated(element.attribute("height").as_double());
    if (depth == MAX_DEPTH) return;
    for (const pugi::xml_node& child : element.children()) {
        if (child.type() != pugi::node_element) continue;
        SubObject& node = box.children.emplace_back();
        readName(child.attribute("name").value(), node);
        node.writtenX = child.attribute("x").as_double();
        node.writtenY = child.attribute("y").as_double();
        node.isVisible = child.attribute("visible").value() != std::string_view("NO");
        readBox(child, node, depth + 1);
    }
}

}  // namespace

Layout Layout::read(const pugi::xml_node& root) {
    Layout layout;
    readBox(root, layout, 0);
    return layout;
}

const SubObject* Layout::getChildByName(std::string_view name, Search search) const {
    for (const SubObject& child : children) {
        if (child.name == name) return &child;
        const SubObject* below = search == Search::DepthFirst ? child.getChildByName(name) : nullptr;
        if (below) return below;
    }
    return nullptr;
}

rt::Point Layout::positionOf(const SubObject& child) const {
    return {float(width * child.x()), float(height * child.y())};
}

void Layout::scaleLayout(int holderWidth, int holderHeight) {
    if (width <= 0 || height <= 0) return;
    // The scale is a fraction of whole numbers, so that the width or the height fits exactly.
    const bool byWidth = std::int64_t(holderWidth) * height >= std::int64_t(holderHeight) * width;
    const std::int64_t over = byWidth ? holderWidth : holderHeight, under = byWidth ? width : height;
    const auto scale = [&](Layout& box) {
        box.width = int(box.width * over / under);
        box.height = int(box.height * over / under);
    };
    scale(*this);
    for (SubObject& child : children) scale(child);
}

void Layout::centerLayout() {
    if (width <= 0 || height <= 0) return;
    const rt::Size stage = rt::runtime().stage().size();
    for (SubObject& child : children) {
        child.offsetX = (stage.width - double(width)) * 0.5 / width;
        child.offsetY = (stage.height - double(height)) * 0.5 / height;
    }
}

}  // namespace game
