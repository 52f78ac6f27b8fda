#include "features/social/pictures/Portrait.h"

#include "data/Name.h"
#include "features/social/pictures/SocialMugshotFetcher.h"

namespace game {

std::string firstWordOf(std::string_view name) {
    return std::string(name.substr(0, name.find(' ')));
}

void Portrait::show(const Friend& person, rt::Image& image) {
    const auto arrived = [shown = rt::Weak(image)](const rt::Texture& picture) {
        shown.with([&](rt::Image& portrait) { portrait.setTexture(picture, rt::Image::Fit::KeepSize); });
    };
    SocialMugshotFetcher& pictures = SocialMugshotFetcher::instance();
    if (!person.photoUrl.empty()) return pictures.fetchMugshot(person.photoUrl, arrived);
    if (!person.id.empty()) pictures.fetchMugshotById(person.id, arrived);
}

std::string_view Portrait::frameFor(const Friend& person) {
    constexpr std::string_view FRAMES[] = {"avatar_frame", "avatar_frame_garden", "avatar_frame_rope"};
    if (person.vip) return "vip_frame_picture";
    return FRAMES[rt::Name::hashOf(person.id) % std::size(FRAMES)];
}

}  // namespace game
