#include "features/social/pictures/SocialMugshotFetcher.h"

#include "data/Log.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/VantorIdentityManager.h"
#include "features/social/pictures/SocialUtil.h"
#include "runtime/net/Http.h"
#include "services/ServicesManager.h"
#include "services/assets/Pictures.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("SocialMugshotFetcher");
constexpr int LARGEST_SIDE = 512;  // pixels; portraits are drawn much smaller

// Players upload these pictures, so some may be damaged. A texture would find that out only when it is drawn,
// so the picture is decoded here once as a test.
rt::Texture portraitOf(const std::string& bytes, const std::string& photoUrl) {
    const rt::Texture picture = textureOfPicture(bytes, 1, photoUrl);
    if (std::max(picture.width(), picture.height()) > LARGEST_SIDE)
        throw rt::LoadError(photoUrl + ": too large for a portrait");
    decodePicture(bytes, photoUrl);
    return picture;
}

}  // namespace

SocialMugshotFetcher& SocialMugshotFetcher::instance() {
    return Singleton::service<SocialMugshotFetcher>();
}

void SocialMugshotFetcher::fetchMugshot(const std::string& photoUrl, Callback callback) {
    if (const auto known = _mugshots.find(photoUrl); known != _mugshots.end()) return callback(known->second);
    if (!SocialUtil::isOnOurServer(photoUrl)) return;
    std::vector<Callback>& waiting = _loaders[photoUrl];
    waiting.push_back(std::move(callback));
    if (waiting.size() > 1) return;
    request({.url = photoUrl}).then([this, photoUrl](const rt::HttpResponse& answer) {
        onLoaded(photoUrl, answer.ok() ? answer.body : "");
    });
}

// A failure is not remembered, so the next request loads the picture again.
void SocialMugshotFetcher::onLoaded(const std::string& photoUrl, const std::string& bytes) {
    const std::vector<Callback> waiting = std::move(_loaders.extract(photoUrl).mapped());
    try {
        const rt::Texture picture = portraitOf(bytes, photoUrl);
        _mugshots[photoUrl] = picture;
        for (const Callback& callback : waiting) callback(picture);
    } catch (const rt::LoadError& error) {
        LOG.info("No picture: %s", error.what());
    }
}

void SocialMugshotFetcher::fetchMugshotById(const std::string& playerId, Callback callback) {
    if (Singleton::socialInterface().isFacebookConnected())
        return fetchMugshot(SocialUtil::photoUrl(playerId), std::move(callback));
    const Friends& friends = SocialDataManager::instance().friends();
    const VantorIdentityManager& own = VantorIdentityManager::instance();
    std::string photoUrl = friends.getFriend(playerId).photoUrl;
    if (photoUrl.empty() && own.userId() == playerId) photoUrl = own.displayImage();
    fetchMugshot(photoUrl, std::move(callback));
}

}  // namespace game
