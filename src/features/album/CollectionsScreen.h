#pragma once
#include "features/diorama/IAlbumDioramaController.h"
#include "features/pages/IMainMapScreen.h"

namespace rt {
class TextField;
}

namespace game {

class AlbumBackgroundElement;
class AlbumBaseSubScreen;
class ContainerButton;
class LoadingOverlay;
class SceneLease;
class ToasterMessageElement;

// The albums' page at home. It shows a tile for each album, or the album that is open. Until the albums
// unlock, it only tells at which level they will.
class CollectionsScreen : public IMainMapScreen {
public:
    explicit CollectionsScreen(rt::Ref<IAlbumDioramaController> dioramas)
        : IMainMapScreen("CollectionsScreen", "collections_screen"), _dioramas(std::move(dioramas)) {}

    std::vector<std::string> assetsToLoad() override { return {"album"}; }
    void init() override;
    rt::Ref<rt::DisplayObject> getBackground(float width, float height) override;
    void postInit(MainMapTopElement&, MainMapBottomElement&) override;
    void windowResized() override;
    void enabled(bool isThePageShown) override;
    std::string_view getScreenId() const override { return "collections"; }
    bool hasSubScreenOpen() const override { return _actualSubScreen != nullptr; }

private:
    enum Kind { StickerAlbum, DioramaAlbum, Costumes, Upgrades, KINDS };
    struct Tile {
        ContainerButton* button = nullptr;
        rt::DisplayObject *unlocked = nullptr, *blocked = nullptr;
        rt::Container* toasterPosition = nullptr;
        ToasterMessageElement* toast = nullptr;
    };

    void bind(rt::Binder&) override;
    bool isAvailable(Kind) const;
    void refreshTiles();
    void showMark(Kind, bool);
    void onTile(Kind);
    void open(Kind);
    void dismiss();

    rt::Ref<IAlbumDioramaController> _dioramas;
    bool _isUnlocked = false, _isShown = false;
    std::array<Tile, KINDS> _tiles;
    rt::Ref<AlbumBaseSubScreen> _stickerSubScreen, _dioramaSubScreen;
    AlbumBaseSubScreen* _actualSubScreen = nullptr;  // the album that is open, or being loaded
    rt::Ref<SceneLease> _loading;
    rt::Ref<AlbumBackgroundElement> _background;
    LoadingOverlay* _loadingOverlay = nullptr;
    rt::DisplayObject *_topBar = nullptr, *_bottomBar = nullptr;
    rt::Container *_layoutGroup = nullptr, *_mainButtonsContainer = nullptr, *_comingSoonContainer = nullptr;
    rt::TextField* _comingSoonMessage = nullptr;
};

}  // namespace game
