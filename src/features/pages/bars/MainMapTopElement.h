#pragma once
#include "features/pages/bars/TopElementCounters.h"
#include "runtime/controls/Group.h"

namespace game {

// The bar across the top: up to three counters and the settings button, as "MainMapConfig" says for the page
// that is shown. A popup can show a second bar above its overlay. In a wide window, the background reaches
// the sides, but the counters and the bar's bounds stay in the middle, as wide as on a phone.
class MainMapTopElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "MainMapTopElement";
    enum class Animation { DropIn, None };
    enum class Row { Bar, Sliding };  // new counters slide in over the bar's row, and then replace it

    explicit MainMapTopElement(float width, Animation animation = Animation::DropIn)
        : UIBuilderUIElement(NAME, "main_map_top_element", Scaling::ToParent), _width(width),
          _animation(animation) {}

    void setScreenVisual(std::string_view screenId);
    void addElements(const std::vector<std::string>& names, Row);

    // The counters to which rewards fly. A counter that the bar does not show at present has no parent.
    TopElementHeart& heartHud() const { return *_counters.heartHud; }
    TopElementCoins& coinHud() const { return *_counters.coinHud; }
    TopElementPearls& pearlsHud() const { return *_counters.pearlsHud; }
    TopElementUranium& uraniumHud() const { return *_counters.uraniumHud; }

    rt::Container& topHUDContainerOver() const { return *_topHUDContainerOver; }  // contains Row::Sliding
    rt::Rect boundsUnder(const rt::Matrix&) const override;

private:
    struct Counters {
        void create();
        UIBuilderUIElement* named(std::string_view) const;

        rt::Ref<TopElementCoins> coinHud;
        rt::Ref<TopElementHeart> heartHud;
        rt::Ref<TopElementPearls> pearlsHud;
        rt::Ref<TopElementUranium> uraniumHud;
    };

    void bind(rt::Binder&) override;
    void build() override;
    void listen();
    void place(float width);
    void placeSlidingRow();
    void blink(rt::DisplayObject& advertIcon);
    void animateDown();
    void refreshBarRow();

    float _width, _notch = 0;
    Animation _animation;
    Counters _counters, _slidingCounters;
    std::vector<std::string> _currentElements;

    rt::Image *_topHUDContainer = nullptr, *_topHUDContainerOverImage = nullptr;
    rt::Container* _topHUDContainerOver = nullptr;
    rt::Group *_layoutGroup = nullptr, *_layoutGroup2 = nullptr;
    ContainerButton* _settingsButton = nullptr;
    rt::DisplayObject* _settingsButtonFake = nullptr;
};

}  // namespace game
