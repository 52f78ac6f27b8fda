#include "features/social/data/Me.h"

#include "data/Log.h"
#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/VantorIdentityManager.h"
#include "features/social/pictures/SocialUtil.h"
#include "services/GameConfig.h"
#include "services/gs/core/Utils.h"

namespace game {
namespace {

using rt::Value;

// Returns false if the game services refuse the id, because another one is still connected.
bool connectAs(const std::string& fbUid) {
    const bool isOnAPage = fbUid.empty() && !Singleton::buildConfig().MOBILE_BUILD;
    const std::string id = isOnAPage ? Singleton::gameConfig().LAUNCHVARS["fb_user_id"].toString() : fbUid;
    try {
        Singleton::gs().setSocialId(id.empty() ? "" : std::string(gs::SocialUtils::FACEBOOKID) + id);
        return true;
    } catch (const APIError& refusal) {
        rt::getLogger("Me").warn("Not connected: %s", refusal.what());
        return false;
    }
}

}  // namespace

const rt::FieldList& SocialProfile::fields() {
    static const rt::FieldList list{
        {"fbUid", &SocialProfile::fbUid},       {"firstName", &SocialProfile::firstName},
        {"lastName", &SocialProfile::lastName}, {"birthday", &SocialProfile::birthday},
        {"email", &SocialProfile::email},       {"gender", &SocialProfile::gender},
        {"photoUrl", &SocialProfile::photoUrl}, {"tovrelId", &SocialProfile::tovrelId}};
    return list;
}

void Me::populate() {
    if (!Singleton::socialInterface().isFacebookConnected()) {
        takeOwnIdentity();
        return send(rt::COMPLETE);
    }
    FacebookManager::instance().getUser({"id", "first_name", "last_name", "email", "gender", "birthday"},
                                        guarded([this](const Value& user) {
                                            takeUser(user);
                                            send(rt::COMPLETE);
                                        }),
                                        guarded([this](const Value&) {
                                            connectAs({});
                                            send(rt::COMPLETE);
                                        }));
}

void Me::takeUser(const Value& user) {
    const std::string id = user["id"].toString();
    if (!connectAs(id)) return;
    _data = {.fbUid = id,
             .firstName = user["first_name"].toString(),
             .lastName = user["last_name"].toString(),
             .birthday = user["birthday"].toString(),
             .email = user["email"].toString(),
             .gender = user["gender"].toString(),
             .photoUrl = SocialUtil::photoUrl(id),
             .tovrelId = _data.tovrelId};
    store();
}

void Me::takeOwnIdentity() {
    const auto& identity = VantorIdentityManager::instance();
    _data.firstName = identity.displayName();
    _data.photoUrl = identity.displayImage();
    _data.tovrelId = identity.userId();
    store();
}

}  // namespace game
