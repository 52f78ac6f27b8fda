// STAND-IN
#pragma once
#include <functional>
#include <string_view>

namespace rt {
class Texture;
}

namespace game::SocialMugshotFetcher {

// Nobody's picture ever arrives.
inline void fetchMugshotById(std::string_view /*socialId*/, std::string_view /*size*/,
                             const std::function<void(const rt::Texture&)>& /*arrived*/) {}

}  // namespace game::SocialMugshotFetcher
