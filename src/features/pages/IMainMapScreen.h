// A page of the hub
//
// The hub is built anew at every arrival. It makes its pages before their pictures are loaded, so a page
// draws nothing before `init`. The hub calls, in this order: assetsToLoad, init, getBackground, postInit,
// enabled.
//
// The pager scales a page so that its bounds (the frame of its layout) fit the window, and centres it. Parts
// of the page beyond the frame are visible as far as the window reaches. The page's parent is as large as the
// window and unscaled, so it has the same coordinates as the two bars: add parts there that must stay beside
// a bar.
#pragma once
#include "ui/UIBuilderContainer.h"

namespace game {

class MainMapBottomElement;
class MainMapTopElement;

class IAssetsLoader {
public:
    virtual std::vector<std::string> assetsToLoad() = 0;  // the scenes that it needs before it is built

protected:
    ~IAssetsLoader() = default;
};

class IMainMapScreen : public UIBuilderContainer, public IAssetsLoader {
public:
    std::vector<std::string> assetsToLoad() override { return {}; }
    // The rigs that the page needs. List them all, because the hub frees the rest.
    virtual std::vector<rt::Name> skeletonsToLoad() const { return {}; }
    virtual void init() { loadLayout(); }  // an override calls its base first
    // Null means black. Called again whenever the window changes its size.
    virtual rt::Ref<rt::DisplayObject> getBackground(float /*width*/, float /*height*/) { return nullptr; }
    virtual void postInit(MainMapTopElement&, MainMapBottomElement&) {}  // the bars live as long as the page
    virtual void windowResized() {}  // called after the page and the bars have been placed anew
    virtual void enabled(bool /*isThePageShown*/) {}
    virtual std::string_view getScreenId() const = 0;
    virtual bool hasSubScreenOpen() const { return false; }  // true: the back key sends "back" to close it

protected:
    using UIBuilderContainer::UIBuilderContainer;
};

}  // namespace game
