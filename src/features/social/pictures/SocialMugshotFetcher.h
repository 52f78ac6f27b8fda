#pragma once
#include "runtime/core/Object.h"
#include "runtime/paint/Texture.h"

#include <map>

namespace game {

// Downloads players' pictures. Each is loaded only once, however often it is requested, and stays in memory.
// The callback may run at once, later or never, so show one of our own portraits first.
class SocialMugshotFetcher : public rt::Object {
public:
    static constexpr rt::Name NAME = "SocialMugshotFetcher";
    using Callback = std::function<void(const rt::Texture&)>;
    static SocialMugshotFetcher& instance();

    void fetchMugshot(const std::string& photoUrl, Callback);
    void fetchMugshotById(const std::string& playerId, Callback);  // the player's own, or a friend's

private:
    void onLoaded(const std::string& photoUrl, const std::string& bytes);

    std::map<std::string, rt::Texture> _mugshots;
    std::map<std::string, std::vector<Callback>> _loaders;  // callbacks for the pictures that are loading
};

}  // namespace game
