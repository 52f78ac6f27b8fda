#pragma once
#include "features/social/data/AbstractSocialObject.h"

namespace game {

struct SocialProfile {
    std::string fbUid;  // the player's id on the network
    std::string firstName;
    std::string lastName, birthday, email, gender;
    std::string photoUrl;
    std::string tovrelId;  // the id that the game services give every player, also those without a network

    static const rt::FieldList& fields();
};

// The player's own profile: from the network that they signed in to, or else from the game services.
class Me : public AbstractSocialObject<SocialProfile> {
public:
    static constexpr rt::Name NAME = "Me";
    Me() : AbstractSocialObject("com.fernlight.match.social.data.Me") {}

    const SocialProfile& profile() const { return _data; }

    void populate() override;
    rt::Name className() const override { return NAME; }

private:
    void takeUser(const rt::Value&);
    void takeOwnIdentity();
};

}  // namespace game
