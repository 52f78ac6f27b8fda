#pragma once
#include "features/social/data/AbstractSocialObject.h"

namespace game {

struct SocialProfile {
    std::string fbUid;  // this and the next five as the network tells them
    std::string firstName;
    std::string lastName, birthday, email, gender;
    std::string photoUrl;
    std::string tovrelId;  // the player's id with the game services, which also name those without a network

    static const rt::FieldList& fields();
};

// The player, as the network knows them that they have signed in to.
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
