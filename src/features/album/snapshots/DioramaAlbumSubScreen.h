#pragma once
#include "features/album/AlbumBaseSubScreen.h"
#include "features/diorama/IAlbumDioramaController.h"

namespace rt {
class TextField;
}

namespace game {

class ContainerButton;

// A diorama's scene with the stickers that the player has put into it.
class DioramaSnapshotElement : public UIBuilderUIElement {
public:
    DioramaSnapshotElement(const IDioramaDef&, std::vector<std::string> unlockedStickers);

private:
    void bind(rt::Binder&) override;
    void build() override;

    std::vector<std::string> _unlocked;
    rt::Container *_container = nullptr, *_maskLayout = nullptr;
};

// One page: the framed snapshot, dark until its pictures are loaded. A tap zooms into a finished diorama, or
// shows the rewards of an unfinished one.
class DioramaAlbumElement : public UIBuilderUIElement {
public:
    static constexpr double ZOOM_DURATION = 1, UNZOOM_DURATION = 0.1;
    static constexpr float ZOOM_EXTRA_SCALE = 1.1f, INCOMPLETE_ALPHA = 0.5f;

    DioramaAlbumElement(int dioramaId, IAlbumDioramaController& dioramas)
        : UIBuilderUIElement("DioramaAlbumElement", "diorama_element", Scaling::ToParent),
          _dioramaId(dioramaId), _dioramas(dioramas), _completed(dioramas.isDioramaCompleted(dioramaId)) {}

    Scenes getDioramaAssets() const;
    void loadAssetsAnimation() { _loadingImage->setVisible(true); }
    void activate();
    void deactivate();
    bool zoomOut();  // false if the page was not zoomed in

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showCompletionDate();
    void showRewards();
    void showNewLabel();
    void onTap();
    void zoomIn();

    int _dioramaId;
    IAlbumDioramaController& _dioramas;
    bool _completed, _zoomed = false;  // an unfinished diorama is "zoomed" while it shows its rewards
    rt::Point _maskHome;
    DioramaSnapshotElement* _snapshot = nullptr;

    rt::TextField *_dioramaName = nullptr, *_completedTime = nullptr;
    rt::Container *_dioramaMask = nullptr, *_rewards = nullptr, *_rewardsLayoutGroup = nullptr;
    rt::DisplayObject *_newLabel = nullptr, *_loadingImage = nullptr, *_overlay = nullptr,
                      *_dioramaPlaceholder = nullptr;
    ContainerButton* _actionBtn = nullptr;
};

// The album of the dioramas, a page for each.
class DioramaAlbumSubScreen : public AlbumBaseSubScreen {
public:
    explicit DioramaAlbumSubScreen(rt::Ref<IAlbumDioramaController> dioramas)
        : AlbumBaseSubScreen("DioramaAlbumSubScreen"), _dioramas(std::move(dioramas)) {}

    void openScreen(rt::Container& parent) override;
    void closeScreen() override;
    bool stepBack() override;
    bool hasNewNotifications() const override { return _dioramas->hasNewCompletedDiorama(); }
    Scenes getAssetsToLoad() const override;

private:
    void build() override;
    void onScrollStart() override;
    void onScrollComplete() override;
    void onLoadComplete() override;
    void lockScrolling(bool);
    void showButtons(bool);
    DioramaAlbumElement* pageInView() const;

    rt::Ref<IAlbumDioramaController> _dioramas;
    std::vector<DioramaAlbumElement*> _pages;
    std::optional<rt::Rect> _bookClip;
};

}  // namespace game
