#pragma once
#include "runtime/layout/LayoutBuilder.h"

namespace game {

// Builds display objects from the game's layouts, with its textures, styles, texts and fonts. See
// content/layouts/README.md.
namespace UIBuilder {

// If a layout is missing or wrong, that is logged and reported, and the result is empty.
rt::Ref<rt::LayoutRoot> load(std::string_view layoutName, const rt::Binder& = {});

// A plain column of the texts and buttons that a binder needs, so that a popup works without its layout.
rt::Ref<rt::LayoutRoot> standInFor(const rt::Binder&);

void applyControlTheme();  // gives the runtime's controls the game's drawings and fonts

}  // namespace UIBuilder

// Sets the words of a layout's text, in the font of the player's language.
struct DefaultLocalizationHandler {
    static void localize(rt::DisplayObject&, std::string_view text);
};

}  // namespace game
