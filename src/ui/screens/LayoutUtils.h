// Placing things on a screen, in whole pixels: at the nodes of its layout, against its edges, or in rows.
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

// Each sets one coordinate of the child. The container may be the stage.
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
// `bottom` goes to the bottom and `center` into the middle of what the other two leave. Each may be missing.
void borderLayout(const rt::DisplayObject& container, const rt::DisplayObject* top, rt::DisplayObject* center,
                  rt::DisplayObject* bottom);

// Gives it the node's name, centre, size and anchors. Without a parent the node's place counts on the stage.
void setAssetProperties(rt::DisplayObject&, const SubObject& node, const Layout* parent = nullptr);

// These put something on top of `layer` at the node of that name; null if the layout has no such node.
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

// A sliced image for a drawing that has margins, or whose name is known to stretch; else null.
rt::Ref<rt::NineSlice> createScaleImageByName(std::string_view assetName);

void disposeLayout(rt::Container& owner, const Layout&);  // removes children that top-level nodes name
void disposeLayoutAssetByName(rt::Container& owner, std::string_view assetName);

// Equal gaps between and round objects whose pivots are their centres.
void hCenterDisplayObjects(std::span<rt::DisplayObject* const>, float availableWidth, float initialX = 0);
void vCenterDisplayObjects(std::span<rt::DisplayObject* const>, float availableHeight, float initialY = 0);

// Moves the children of `items` into the group: one or two side by side, more in two staggered rows.
void stairLayoutRewards(rt::Container& group, rt::Container& items, float childrenScale = 1);

}  // namespace game::LayoutUtils
