// Functions that walk the display tree and describe what is in it.
#pragma once
#include "runtime/display/DisplayObject.h"

namespace game {

// The parts of a matrix. Angles are in radians.
struct Transform {
    double x = 0, y = 0, pivotX = 0, pivotY = 0, scaleX = 1, scaleY = 1, skewX = 0, skewY = 0, rotation = 0;

    Transform& setFromMatrix(const rt::Matrix&);
    Transform& setFromObject(const rt::DisplayObject& object) { return setFromMatrix(object.matrix()); }
    bool isScaled() const;
    bool isRotated() const;
    bool isSkewed() const;
};

namespace DisplayListUtils {

using Visitor = std::function<void(rt::DisplayObject&, int index, int depth)>;
void visit(rt::DisplayObject& root, const Visitor&);  // each object before its children
std::string describe(const rt::DisplayObject&);
void logLine(const rt::DisplayObject&, int index, int depth);
void dumpTree(rt::DisplayObject& root);  // into the log

}  // namespace DisplayListUtils

namespace StringUtils {

std::string leftPad(std::string_view text, int width, std::string_view pad = " ");
std::string multiply(std::string_view text, int count);  // only the count's low eight bits are used

}  // namespace StringUtils

}  // namespace game
