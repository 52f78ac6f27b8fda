// The textures that stretch although they have no margins of their own.
#include "runtime/display/SlicedImages.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

namespace {

enum Cut { Nine, Across, Upright };
enum NameTest { Equals, Contains };

struct ScaleImage {
    std::string_view name;
    Cut cut;
    rt::Rect middle;  // for three slices: x and y are the sizes of the first and the middle slice
    NameTest match = Equals;
};

constexpr ScaleImage SCALE_IMAGES[] = {
    {"generic_box_white", Nine, {7, 6, 40, 36}},
    {"generic_box_darkbrown", Nine, {19, 19, 20, 20}},
    {"generic_box_lightbrown", Nine, {19, 19, 20, 20}},
    {"generic_text_bg_brown", Nine, {7, 7, 11, 11}},
    {"generic_popup_bg", Upright, {45, 5}},
    {"generic_panel_darkwood", Across, {18, 15}},
    {"generic_square_button", Nine, {42, 42, 3, 3}, Contains},
    {"generic_text_bg_whitewood", Nine, {7, 7, 29, 48}},
    {"generic_panel_highscore", Across, {21, 1}},
    {"levelstartslider_bg_tile", Across, {1, 78}, Contains},
    {"prefailslider_bg_tile", Across, {1, 78}, Contains},
    {"generic_circle_brown", Nine, {20, 20, 1, 1}},
    {"mappaginator_bg", Across, {82, 1}},
    {"qz_currencyPopup_bg", Nine, {45, 25, 1, 1}},
    {"qz_generic_button", Nine, {20, 20, 150, 50}},
    {"qz_timer_bg", Across, {25, 30}},
    {"sale_banner", Across, {25, 30}},
    {"popup_image_frame", Upright, {100, 10}},
    {"qz_slider_coins_bg_brown", Across, {8, 1}},
    {"map_row_fill", Across, {8, 1}},
    {"map_row_bg", Across, {8, 1}},
    {"maprow_seperator", Across, {8, 1}},
    {"maprow_friend_bg", Across, {8, 1}},
    {"incentive_bg", Across, {8, 1}},
    {"maprow_shadow", Nine, {10, 10, 1, 1}},
    {"text_shadow", Nine, {10, 10, 1, 1}},
    {"overview_shadow", Across, {6.5f, 1}},
    {"container_bg_dark", Across, {15, 1}},
    {"container_bg_light", Across, {15, 1}},
    {"maprow_bg_instance_dark", Across, {50, 1}},
    {"maprow_bg_instance_light", Across, {30, 5}},
    {"qz_scroller_tab", Nine, {10, 10, 10, 10}},
    {"qz_scroller_blueGrad", Upright, {1, 1}},
    {"qz_scroller_redGrad", Upright, {1, 1}},
    {"qz_scroller_greenGrad", Upright, {1, 1}},
    {"facebook_color", Nine, {10, 10, 10, 10}},
    {"google_color", Nine, {10, 10, 10, 10}},
    {"support_color", Nine, {10, 10, 10, 10}},
    {"fb_highlight", Upright, {5, 5}},
    {"small_loading_bar", Across, {20, 2}},
    {"green_bar", Nine, {15, 15, 1, 1}},
};

// On a wide stage, these images use the texture whose name ends in "_landscape".
constexpr ScaleImage LANDSCAPE_IMAGES[] = {
    {"generic_panel_darkwood", Upright, {15, 18}},
    {"generic_panel_highscore", Upright, {21, 1}},
};

const ScaleImage* rowFor(std::span<const ScaleImage> table, std::string_view name) {
    const auto found = std::ranges::find_if(table, [name](const ScaleImage& row) {
        return row.match == Equals ? name == row.name : name.find(row.name) != name.npos;
    });
    return found == table.end() ? nullptr : &*found;
}

rt::Ref<rt::NineSlice> sliced(const rt::Texture& texture, const ScaleImage& row) {
    using Direction = rt::ThreeSlice::Direction;
    const rt::Rect& middle = row.middle;
    const float first = middle.x, firstTwo = middle.x + middle.y;
    switch (row.cut) {
    case Across:
        return rt::make<rt::ThreeSlice>(texture, Direction::Horizontal,
                                        rt::Margins{first, 0, texture.width() - firstTwo, 0});
    case Upright:
        return rt::make<rt::ThreeSlice>(texture, Direction::Vertical,
                                        rt::Margins{0, first, 0, texture.height() - firstTwo});
    default:
        return rt::make<rt::NineSlice>(texture,
                                       rt::Margins{middle.x, middle.y, texture.width() - middle.right(),
                                                   texture.height() - middle.bottom()});
    }
}

}  // namespace

rt::Ref<rt::NineSlice> LayoutUtils::createScaleImageByName(std::string_view assetName) {
    AssetManager& assets = Singleton::assetManager();
    const ScaleImage* wide = screenOrientation() == LANDSCAPE ? rowFor(LANDSCAPE_IMAGES, assetName) : nullptr;
    if (wide) return sliced(assets.getTexture(std::string(assetName) + "_landscape"), *wide);
    if (const ScaleImage* row = rowFor(SCALE_IMAGES, assetName))
        return sliced(assets.getTexture(assetName), *row);
    const rt::Texture texture = assets.hasTexture(assetName) ? assets.getTexture(assetName) : rt::Texture();
    return texture.slices() ? rt::make<rt::NineSlice>(texture) : nullptr;
}

}  // namespace game
