#pragma once
#include "art/Sprite.h"

namespace pack {

constexpr int PAGE_SIZE = 2048;
constexpr int SPRITE_BORDER = 2;  // repeats a sprite's edge, so that filtering never reaches a neighbour
constexpr int LARGEST_SPRITE = PAGE_SIZE - 2 * SPRITE_BORDER;

enum class PageNames { Numbered, Plain };  // Plain: for sprites that share one page, which gets no number

// Puts the sprites on few and small pages: spritesheets/<scene>-<n>.png, each with its .xml.
PackedFiles makePages(const std::string& scene, const std::vector<Sprite>&, PageNames = PageNames::Numbered);

}  // namespace pack
