#pragma once
#include "runtime/layout/LayoutBuilder.h"

namespace game {

// Builds the game's layout documents with its textures, styles, texts and fonts. See
// content/layouts/README.md.
namespace UIBuilder {

// A layout that is missing or wrong is logged and reported; the result is then empty.
rt::Ref<rt::LayoutRoot> load(std::string_view layoutName, const rt::Binder& = {});

// A plain column of the texts and buttons that a binder needs, so that a popup works without its layout.
rt::Ref<rt::LayoutRoot> standInFor(const rt::Binder&);

void applyControlTheme();  // dresses the runtime's controls in the game's drawings and fonts

}  // namespace UIBuilder

// Gives a text of a layout its words and the font of the player's language.
struct DefaultLocalizationHandler {
    static void localize(rt::DisplayObject&, std::string_view text);
};

}  // namespace game
