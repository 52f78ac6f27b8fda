#pragma once
#include "features/social/data/Friends.h"
#include "features/social/data/Me.h"
#include "features/social/data/SocialDataQueue.h"
#include "features/social/data/SocialDataVO.h"

namespace game {

struct SocialRefresh {
    bool me = false, friends = true;
};

// The player's profile and friends: keeps them up to date, and sends the player's own data to others.
class SocialDataManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "SocialDataManager";
    static constexpr rt::Message<> REFRESHED{"socialDataRefreshed"};  // after a refresh and after setData
    static SocialDataManager& instance();

    Me& me() { return *_me; }
    Friends& friends() { return *_friends; }

    // A call during a refresh starts a second one afterwards. `done` is called before REFRESHED is sent.
    void refresh(SocialRefresh = {}, rt::Action done = nullptr);
    bool isRefreshing() const { return _isRefreshing; }

    // What other players see of this player's game. Change a copy, then call setData.
    SocialDataVO getData() const;
    void setData(const SocialDataVO&);

private:
    void build() override;
    void startNext();
    void onComplete();
    void publish(const SocialDataVO&);

    const rt::Ref<Me> _me = rt::make<Me>();
    const rt::Ref<Friends> _friends = rt::make<Friends>();
    const rt::Ref<SocialDataQueue> _queue = rt::make<SocialDataQueue>();
    std::optional<SocialDataVO> _unanswered;  // sent, but not yet confirmed by the server
    int _published = 0;
    bool _isRefreshing = false;
    std::optional<SocialRefresh> _next;
    std::vector<rt::Action> _waitForThis, _waitForNext;
};

}  // namespace game
