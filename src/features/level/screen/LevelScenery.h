#pragma once
#include "ui/cast/customers/Counter.h"
#include "ui/screens/Layout.h"

namespace rt {
class Texture;
class Tiled;
}  // namespace rt

namespace game {

struct LevelDef;

// The textures of the place where a level is played.
struct LevelPlace {
    std::string window;  // behind the customers
    std::string view;    // the world's landscape behind the window; only in "clear_tiles" levels
    std::string wall;    // behind the board, repeated; "grid_bg" if there is no such texture
};

// The juice bar of one level, and the layers for everything else on the level screen. It is built in the
// coordinates of "QZ_GameboardLayout", and scaled as a whole. On a wider screen the awning and the counter
// get longer, and the bar's walls come into view.
class LevelScenery : public rt::Container {
public:
    static constexpr std::string_view LAYOUT_NAME = "QZ_GameboardLayout";
    static constexpr float WIDTH = 640;  // of the part that is always visible
    enum Layer {
        LAYER_WINDOW_BG,
        LAYER_CUSTOMERS,
        LAYER_GRID_BG,
        LAYER_UI,
        LAYER_CUSTOMERS_FRONT,
        LAYER_UNDERBOARD,
        LAYER_GAMEBOARD,
        LAYER_TOP_UI,
        LAYER_GAMEBOARD_EFFECTS,
    };

    LevelScenery(std::string mode, LevelPlace);

    void fitInto(rt::Size);

    rt::Container& layer(Layer index) const { return static_cast<rt::Container&>(childAt(index)); }
    CastLayers castLayers() const;
    CounterPlaces counterPlaces() const;
    float counterGlobalHeight() const;
    rt::Container& boardContainer() const { return *_boardContainer; }  // its origin is the board's middle
    rt::Container& onTheTable() const { return *_onTheTable; }  // starts at the booster table's upper edge
    rt::DisplayObject& settingsButton() const { return *_settingsButton; }

    void fitBoard(rt::Size cells);  // a small board is shown a little larger

    void raiseShutter();
    void slideBoardIn();  // takes BOARD_ARRIVAL_SECONDS
    static constexpr double BOARD_ARRIVAL_SECONDS = 1.5;
    void setBannerText(std::string_view);
    void slideScoreBannerIn();
    void showLine(std::string_view);  // a text between the counter and the board; an empty one removes it
    void dimBoard();                  // for a few seconds, behind a callout
    void undimBoard();

private:
    void build() override;
    void addWindow();
    rt::Texture wallTexture() const;
    void addStrips();
    rt::Container& addBanner(const rt::Rect& place, std::string_view textName, float fontSize);
    rt::Rect placeOf(std::string_view holder) const;
    rt::Tiled& addStrip(Layer, rt::Texture, float top);

    std::string _mode;
    LevelPlace _place;
    Layout _layout;
    rt::Rect _inView{0, 0, WIDTH, 0};
    std::vector<rt::Tiled*> _strips;  // as wide as the screen
    std::array<rt::Tiled*, 2> _walls{};
    rt::Tiled *_counter = nullptr, *_gridBackground = nullptr, *_boosterTable = nullptr;
    rt::DisplayObject *_boardShade = nullptr, *_shutter = nullptr, *_settingsButton = nullptr;
    rt::Container *_boardContainer = nullptr, *_onTheTable = nullptr, *_scoreBanner = nullptr,
                  *_line = nullptr, *_shadow = nullptr;
    bool _boardCalledIn = false;
};

}  // namespace game
