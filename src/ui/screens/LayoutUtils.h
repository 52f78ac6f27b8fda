// Places objects on a screen: at the nodes of its layout, against its edges, or in rows.
#pragma once
#include "runtime/display/Container.h"
#include "ui/screens/Layout.h"

#include <span>

namespace rt {
class NineSlice;
}

namespace game {
class FLTextField;
class TextureButton;
}  // namespace game

namespace game::LayoutUtils {

constexpr std::string_view PORTRAIT = "portrait", LANDSCAPE = "landscape";

float stageWidth();
float stageHeight();
float contentScaleFactor();
std::string_view screenOrientation();

// Each function moves or stretches the child along one axis. The container may be the stage.
void anchorTop(const rt::DisplayObject& container, rt::DisplayObject& child, float padding = 0);
void anchorBottom(const rt::DisplayObject& container, rt::DisplayObject& child, float padding = 0);
void anchorLeft(const rt::DisplayObject& container, rt::DisplayObject& child, float padding = 0);
void anchorRight(const rt::DisplayObject& container, rt::DisplayObject& child, float padding = 0);
void anchorHCenter(const rt::DisplayObject& container, rt::DisplayObject& child, float padding = 0);
void anchorVCenter(const rt::DisplayObject& container, rt::DisplayObject& child, float padding = 0);

void centerWidth(const rt::DisplayObject& container, rt::DisplayObject& child, float padding = 0);
void centerHeight(const rt::DisplayObject& container, rt::DisplayObject& child, float padding = 0);
void expandWidth(const rt::DisplayObject& container, rt::DisplayObject& child);
void expandHeight(const rt::DisplayObject& container, rt::DisplayObject& child);
// `bottom` goes to the bottom, and `center` into the middle of the space that `top` and `bottom` leave. Each
// may be null.
void borderLayout(const rt::DisplayObject& container, const rt::DisplayObject* top, rt::DisplayObject* center,
                  rt::DisplayObject* bottom);

// Sets the object's name, centre, size and anchors to those of the node. Without `parent`, the node's place
// is relative to the stage.
void setAssetProperties(rt::DisplayObject&, const SubObject& node, const Layout* parent = nullptr);

// These functions add an object on top of `layer`, at the node of that name. They return null if the layout
// has no such node.
enum class Crop { Whole, WindowBackground };
rt::DisplayObject* initImage(std::string_view name, const Layout&, rt::Container& layer,
                             std::string_view textureName = {}, Crop = Crop::Whole);
TextureButton* initButton(std::string_view name, const Layout&, rt::Container& layer,
                          std::string_view textureName = {});
struct TextSpec {
    std::string_view text, fontName;
    float fontSize;
};
FLTextField* initTextField(std::string_view name, const Layout&, rt::Container& layer, const TextSpec&);
rt::DisplayObject* initAssetWith(std::string_view name, const Layout&, rt::Container& layer,
                                 rt::Ref<rt::DisplayObject>, int index = -1);

// Returns null unless the texture has margins or is listed in ScaleImages.cpp.
rt::Ref<rt::NineSlice> createScaleImageByName(std::string_view assetName);

void disposeLayout(rt::Container& owner, const Layout&);  // removes children named like its top-level nodes
void disposeLayoutAssetByName(rt::Container& owner, std::string_view assetName);

// Leaves equal gaps between and around the objects. Their pivots must be their centres.
void hCenterDisplayObjects(std::span<rt::DisplayObject* const>, float availableWidth, float initialX = 0);
void vCenterDisplayObjects(std::span<rt::DisplayObject* const>, float availableHeight, float initialY = 0);

// Moves the children of `items` into the group: one or two side by side, more in two staggered rows.
void stairLayoutRewards(rt::Container& group, rt::Container& items, float childrenScale = 1);

}  // namespace game::LayoutUtils
