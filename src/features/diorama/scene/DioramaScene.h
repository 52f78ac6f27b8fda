#pragma once

#include "ui/UIBuilderUIElement.h"

namespace game {

class DioramaCompleteEffect;

// The place of one sticker: it replaces the sticker's picture in the scene's layout, at the same position.
class DioramaSlot : public UIBuilderUIElement {
public:
    static constexpr double LANDING_SECONDS = 1.02, APPEARANCE_SECONDS = 1.5;
    static constexpr rt::Message<> LANDED{"stickerLanded"};  // bubbles

    const std::string& stickerId() const { return _stickerId; }
    bool shown() const { return _stickerContainer->visible(); }
    rt::Point foot() const { return position() + rt::Point{0, _footBelow}; }

protected:
    DioramaSlot(rt::Name className, rt::DisplayObject& art, bool shown);
    void bind(rt::Binder&) override;
    void build() override;
    void appear(rt::Action then);

    rt::Container* _stickerContainer = nullptr;
    rt::DisplayObject* _stickerButton = nullptr;

private:
    std::string _stickerId;
    rt::DisplayObject& _art;
    bool _shownAtFirst;
    float _footBelow = 0;
};

// The picture of a diorama, in either form. It is much larger than the page, and fills a window of any shape.
class DioramaScene : public UIBuilderUIElement {
public:
    static constexpr double SWAP_SECONDS = 2.1;
    static constexpr rt::Message<> SWAP_BEGAN{"swapBegan"};  // bubbles

    void resetOnScreen(float width, float height, double animationDuration = 0);
    static std::vector<rt::Name> castOf(std::string_view layoutName);  // the skeletons that the layout needs

protected:
    enum class Framed { Yes, No };

    DioramaScene(rt::Name className, std::string_view layoutName)
        : UIBuilderUIElement(className, layoutName, Scaling::ToParent) {}
    void bind(rt::Binder&) override;
    void build() override;
    void playSwap(int dioramaId, Framed, rt::Action gone);  // `gone` runs after this scene is disposed

    rt::Container* _container = nullptr;

private:
    void setFrameSize(rt::Size);
    void cheer();

    rt::Container *_maskLayout = nullptr, *_frame = nullptr;
    DioramaCompleteEffect* _completeEffect = nullptr;
    rt::Size _size;
    bool _swapping = false;
};

}  // namespace game
