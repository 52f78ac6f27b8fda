#pragma once
#include "features/pages/IMainMapScreen.h"
#include "runtime/controls/Group.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class IAlbumDioramaController;
class MainMapScreenScroller;

// Everything that the hub shows: the pages in their pager, the two bars and the small icons. Load what
// `assetsToLoad` and `skeletonsToLoad` list, then call `init`, which builds it.
class MainMapHUD : public UIBuilderContainer, public IAssetsLoader {
public:
    static constexpr rt::Name NAME = "MainMapHUD";
    MainMapHUD() : UIBuilderContainer(NAME, "main_map_hud") {}

    std::vector<std::string> assetsToLoad() override;
    std::vector<rt::Name> skeletonsToLoad() const;
    void init(rt::Size);
    void resize(rt::Size);

    IMainMapScreen* currentScreen() const;  // none before init

private:
    void build() override;
    void bind(rt::Binder&) override;
    void createPages();
    void createPager();
    void withEachPage(const std::function<void(IMainMapScreen&)>& work);  // a page that throws is left out
    void placeBottomRow();
    void onBackKey();
    void keepEarlyTaps();
    void repeatEarlyTap();

    std::vector<rt::Ref<IMainMapScreen>> _screens;
    rt::Ref<IAlbumDioramaController> _albumController;
    rt::Size _size;
    bool _locked = false;
    bool _buttonsAreDeaf = false, _touchIsUnheard = false;
    rt::Point _earlyTapAt;  // where the player tapped while the buttons did not react yet
    rt::Handle _earlyTap;   // a timer; when it ends, the early tap is too old to be repeated

    rt::Group* _layoutGroup = nullptr;
    ContainerButton* _devTool = nullptr;
    rt::Ref<rt::Container> _content = rt::make<rt::Container>();
    MainMapScreenScroller* _scroller = nullptr;
    MainMapBottomElement* _bottomBar = nullptr;
    rt::Ref<MainMapTopElement> _topBar;  // removes itself from the hub when a level starts
    rt::DisplayObject* _internetErrorIcon = nullptr;
};

}  // namespace game
