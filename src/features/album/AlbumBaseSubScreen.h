// The common part of the two albums: a book of pages that turn upwards, and the backdrop behind it.
#pragma once
#include "features/loading/SceneLease.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class PageContainer;
}

namespace game {

class ISubScreen {
public:
    virtual void openScreen(rt::Container& parent) = 0;
    virtual void closeScreen() = 0;
    virtual bool hasNewNotifications() const = 0;
    virtual Scenes getAssetsToLoad() const = 0;  // for the page in view

protected:
    ~ISubScreen() = default;
};

// Loads the pictures of a page once it has stayed in view for "timeToLoad" seconds, and frees those of the
// page before.
class AlbumBaseSubScreen : public UIBuilderUIElement, public ISubScreen {
public:
    static constexpr rt::Size PAGE{640, 826};

    void openScreen(rt::Container& parent) override;  // an override calls its base
    void closeScreen() override;
    virtual bool stepBack() { return false; }  // false: there is no step back, so close the album

protected:
    explicit AlbumBaseSubScreen(rt::Name name)
        : UIBuilderUIElement(name, "album_base_sub_screen", Scaling::ToParent) {}

    void bind(rt::Binder&) override;
    void build() override;
    virtual void onScrollStart() { _pendingUpdate.end(); }
    virtual void onScrollComplete();
    virtual void onLoadComplete() = 0;
    virtual void onBack();
    void unloadAndLoadAssets();

    static constexpr int NO_PAGE = -1;
    int _currentPageIndex = NO_PAGE;  // the page at which scrolling last stopped
    rt::Ref<SceneLease> _assets;
    rt::PageContainer* _scroller = nullptr;
    rt::Container *_book = nullptr, *_helpButton = nullptr, *_backButton = nullptr, *_devTool = nullptr;

private:
    rt::Scope _pendingUpdate{*this};
};

class AlbumBackgroundElement : public UIBuilderUIElement {
public:
    static constexpr double FADE_SECONDS = 0.35;
    AlbumBackgroundElement()
        : UIBuilderUIElement("AlbumBackgroundElement", "album_background", Scaling::ToParent) {}

    void resize(rt::Size);
    void useMainBackground() { show(*_main); }
    void useDioramaBackground() { show(*_diorama); }
    void useLastStickerBackground();

private:
    void bind(rt::Binder&) override;
    void build() override;
    void show(rt::DisplayObject&);
    void swapSides(bool toHolo);

    rt::DisplayObject* _shown = nullptr;
    bool _lastSideWasHolo = false;
    float _coveringScale = 1;
    rt::Container *_container = nullptr, *_stickers = nullptr;
    rt::DisplayObject *_tiledImage = nullptr, *_main = nullptr, *_diorama = nullptr, *_normal = nullptr,
                      *_holo = nullptr, *_holoSwapAnim = nullptr;
};

}  // namespace game
