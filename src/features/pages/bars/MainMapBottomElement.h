#pragma once
#include "features/pages/bars/MainMapBottomButton.h"

namespace game {

class IAlbumDioramaController;

// The tabs along the bottom, one for each page. The tab of the current page is raised, on a highlight two
// slots wide. In a wide window, the background reaches the sides, but the tabs and the bar's bounds are only
// as wide as on a phone.
class MainMapBottomElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "MainMapBottomElement";
    explicit MainMapBottomElement(rt::Ref<IAlbumDioramaController> albumController)
        : UIBuilderUIElement(NAME, "main_map_bottom_element", Scaling::ToParent),
          _albumController(std::move(albumController)) {}

    void placeAtBottomOf(rt::Size window);
    MainMapBottomButton* tabOf(std::string_view screenId) const;  // none if the hub has no such page

private:
    void bind(rt::Binder&) override;
    void build() override;
    rt::Ref<MainMapBottomButton> createButton(std::string_view screenId) const;
    void onNewScreenReady(std::string_view screenId);
    void onUnblock();
    void activate(std::string_view screenId, double seconds);
    void layOut(double seconds);
    float xOf(int index) const;

    rt::Ref<IAlbumDioramaController> _albumController;
    std::vector<MainMapBottomButton*> _tabs;
    int _activeIndex = 2;
    float _slotWidth = 0;
    bool _blocked = false;
    std::string _reachedWhileBlocked;

    rt::Container *_scrollContainer = nullptr, *_separators = nullptr;
    rt::Image *_background = nullptr, *_activeButtonBG = nullptr;
};

}  // namespace game
