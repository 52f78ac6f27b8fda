#include "ui/screens/LayoutUtils.h"

#include "runtime/Runtime.h"
#include "runtime/display/SlicedImages.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/FLTextField.h"
#include "ui/ImageButton.h"

namespace game::LayoutUtils {

namespace {

using rt::DisplayObject;

constexpr rt::Rect WINDOW_BACKGROUND{176, 116, 672, 280};

rt::Size roomOf(const DisplayObject& container) {
    const auto* stage = dynamic_cast<const rt::Stage*>(&container);
    return stage ? stage->size() : container.bounds().size();
}

int wholeNumberIn(std::string_view text) {
    return rt::Value(text).toInt();
}

void applyAnchor(DisplayObject& object, std::string word) {
    using Anchor = void (*)(const DisplayObject&, DisplayObject&, float);
    static constexpr std::pair<std::string_view, Anchor> SIDES[] = {
        {"Top", anchorTop},     {"Bottom", anchorBottom},   {"Left", anchorLeft},
        {"Right", anchorRight}, {"HCenter", anchorHCenter}, {"VCenter", anchorVCenter}};
    if (word.empty()) return;
    word[0] = char(std::toupper(static_cast<unsigned char>(word[0])));
    const std::size_t caret = word.find('^');
    const int padding = caret == word.npos ? 0 : wholeNumberIn(word.substr(caret + 1));
    for (const auto& [side, anchor] : SIDES) {
        if (side == word.substr(0, caret)) anchor(rt::runtime().stage(), object, float(padding));
    }
}

void spread(std::span<DisplayObject* const> objects, float available, float position,
            float (DisplayObject::*sizeOf)() const, void (DisplayObject::*place)(float)) {
    for (const DisplayObject* object : objects) available -= (object->*sizeOf)();
    const float gap = available / float(objects.size() + 1);
    for (DisplayObject* object : objects) {
        const float size = (object->*sizeOf)();
        (object->*place)(position + gap + size / 2);
        position += gap + size;
    }
}

rt::Point stairPlace(int index, int count, rt::Size room) {
    if (count <= 2) return {room.width * float(index + 1) / float(count + 1), room.height / 2};
    const int lowerCount = count / 2, upperCount = count - lowerCount;
    const bool upper = index >= lowerCount;
    const int sixths = (upper ? 2 * (index - lowerCount) + 4 : 2 * index + 5) - upperCount;
    const float shift = count % 2 == 0 ? room.height / 9 : 0;
    return {float(sixths) * room.width / 6 - shift, room.height * (upper ? 1 : 2) / 3};
}

}  // namespace

float stageWidth() {
    return rt::runtime().stage().stageWidth();
}

float stageHeight() {
    return rt::runtime().stage().stageHeight();
}

float contentScaleFactor() {
    return rt::runtime().stage().pixelsPerUnit();
}

std::string_view screenOrientation() {
    return stageHeight() > stageWidth() ? PORTRAIT : LANDSCAPE;
}

void anchorTop(const DisplayObject& container, DisplayObject& child, float padding) {
    child.setY(std::trunc(container.y() + child.pivotY() + padding));
}

void anchorBottom(const DisplayObject& container, DisplayObject& child, float padding) {
    child.setY(std::trunc(roomOf(container).height - child.height() + child.pivotY() - padding));
}

void anchorLeft(const DisplayObject& container, DisplayObject& child, float padding) {
    child.setX(std::trunc(container.x() + child.pivotX() + padding));
}

void anchorRight(const DisplayObject& container, DisplayObject& child, float padding) {
    child.setX(std::trunc(roomOf(container).width - child.width() + child.pivotX() - padding));
}

void anchorHCenter(const DisplayObject& container, DisplayObject& child, float padding) {
    child.setX(std::trunc((roomOf(container).width - child.width()) / 2 + child.pivotX() - padding));
}

void anchorVCenter(const DisplayObject& container, DisplayObject& child, float padding) {
    child.setY(std::trunc((roomOf(container).height - child.height()) / 2 + child.pivotY() - padding));
}

void centerWidth(const DisplayObject& container, DisplayObject& child, float padding) {
    child.setX(std::trunc((roomOf(container).width - child.width()) / 2 + padding));
}

void centerHeight(const DisplayObject& container, DisplayObject& child, float padding) {
    child.setY(std::trunc((roomOf(container).height - child.height()) / 2 + padding));
}

void expandWidth(const DisplayObject& container, DisplayObject& child) {
    child.setWidth(roomOf(container).width);
    child.setX(0);
}

void expandHeight(const DisplayObject& container, DisplayObject& child) {
    child.setHeight(roomOf(container).height);
    child.setY(0);
}

void borderLayout(const DisplayObject& container, const DisplayObject* top, DisplayObject* center,
                  DisplayObject* bottom) {
    const float above = top ? top->height() : 0;
    const float below = roomOf(container).height - (bottom ? bottom->height() : 0);
    if (bottom) bottom->setY(std::trunc(below));
    if (center) center->setY(std::trunc((above + below - center->height()) / 2));
}

void setAssetProperties(DisplayObject& asset, const SubObject& node, const Layout* parent) {
    asset.setName(node.name);
    const double width = parent ? double(parent->width) : stageWidth();
    const double height = parent ? double(parent->height) : stageHeight();
    asset.setPosition(float(std::trunc(width * node.x())), float(std::trunc(height * node.y())));
    asset.setWidth(float(node.width));
    if (!dynamic_cast<rt::TextField*>(&asset)) asset.setHeight(float(node.height));
    const rt::Size own = asset.localBounds().size();
    asset.setPivot({own.width / 2, own.height / 2});

    // A pivot is in the object's own units, but the anchor functions need it in the parent's. So the pivot is
    // replaced until they have run.
    const rt::Point pivot = asset.pivot();
    asset.setPivot({asset.width() / 2, asset.height() / 2});
    for (const std::string& word : node.anchor) applyAnchor(asset, word);
    asset.setPivot(pivot);
}

DisplayObject* initImage(std::string_view name, const Layout& layout, rt::Container& layer,
                         std::string_view textureName, Crop crop) {
    if (!layout.getChildByName(name)) return nullptr;
    if (textureName.empty()) textureName = name;
    rt::Ref<rt::Image> image = createScaleImageByName(textureName);
    if (!image) {
        const rt::Texture texture = Singleton::assetManager().getTexture(textureName);
        image =
            rt::make<rt::Image>(crop == Crop::WindowBackground ? texture.cut(WINDOW_BACKGROUND) : texture);
    }
    image->setTouchable(false);
    return initAssetWith(name, layout, layer, image);
}

TextureButton* initButton(std::string_view name, const Layout& layout, rt::Container& layer,
                          std::string_view textureName) {
    const SubObject* node = layout.getChildByName(name);
    if (!node) return nullptr;
    const rt::Texture face =
        Singleton::assetManager().getTexture(textureName.empty() ? node->textureName : textureName);
    auto& button = layer.add<TextureButton>(TextureButton::Faces{face});
    setAssetProperties(button, *node, &layout);
    return &button;
}

FLTextField* initTextField(std::string_view name, const Layout& layout, rt::Container& layer,
                           const TextSpec& spec) {
    const SubObject* node = layout.getChildByName(name);
    if (!node) return nullptr;
    auto& field = layer.add<FLTextField>(node->width, node->height, "0", rt::TextFormat{.size = 12});
    field.setAutoScale(true);
    field.setTouchable(false);
    setAssetProperties(field, *node, &layout);
    field.setFontName(spec.fontName);
    field.setFontSize(spec.fontSize);
    field.setText(spec.text);
    field.setRotation(rt::radians(float(wholeNumberIn(node->data))));
    return &field;
}

DisplayObject* initAssetWith(std::string_view name, const Layout& layout, rt::Container& layer,
                             rt::Ref<DisplayObject> asset, int index) {
    const SubObject* node = layout.getChildByName(name);
    if (!node) return nullptr;
    setAssetProperties(*asset, *node, &layout);
    return &layer.addChildAt(std::move(asset), index < 0 ? layer.numChildren() : index);
}

void disposeLayout(rt::Container& owner, const Layout& layout) {
    for (const SubObject& node : layout.children) disposeLayoutAssetByName(owner, node.name);
}

void disposeLayoutAssetByName(rt::Container& owner, std::string_view assetName) {
    if (DisplayObject* child = owner.childByName(assetName)) child->dispose();
}

void hCenterDisplayObjects(std::span<DisplayObject* const> objects, float availableWidth, float initialX) {
    spread(objects, availableWidth, initialX, &DisplayObject::width, &DisplayObject::setX);
}

void vCenterDisplayObjects(std::span<DisplayObject* const> objects, float availableHeight, float initialY) {
    spread(objects, availableHeight, initialY, &DisplayObject::height, &DisplayObject::setY);
}

void stairLayoutRewards(rt::Container& group, rt::Container& items, float childrenScale) {
    const rt::Size room = group.bounds().size();
    const std::vector<rt::Ref<DisplayObject>> rewards = items.children();
    const int count = int(rewards.size());
    for (int step = 0; step < count; ++step) {
        const int index = count <= 2 ? step : count - 1 - step;
        DisplayObject& reward = group.addChild(rewards[index]);
        reward.setWidth(room.width / float(std::clamp(count, 2, 3)));
        reward.setScale(reward.scaleX() * childrenScale);
        reward.alignPivot();
        reward.setPosition(stairPlace(index, count, room));
    }
}

}  // namespace game::LayoutUtils
