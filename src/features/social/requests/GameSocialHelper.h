// What players send each other: hearts, wishes for hearts, invitations and shared news
//
// Hearts and wishes go to the friends' inboxes on our server. If the player is connected to the social
// network, its dialog opens first, and the friends also get a request there. Invitations and news always
// need the network. The player may send each friend one heart and one wish a day; the lists leave out friends
// who already got today's.
#pragma once
#include "features/social/network/ISocialLibrary.h"
#include "services/ServicesManager.h"

namespace game {

class TextManager;
class User;

// What a game request may hold besides its recipients.
struct AdditionalParams {
    rt::Value data = {};                        // added to the request's own data
    std::vector<std::string> exclude_ids = {};  // friends that the dialog leaves out
    bool sendGift = false;                      // false: the request asks for a gift
};

class GameSocialHelper : public IService {
public:
    static constexpr rt::Name NAME = "GameSocialHelper";
    using Text = std::string_view;
    using Ids = std::vector<std::string>;
    using Callback = ISocialLibrary::Callback;  // each operation calls success or failure, once

    static constexpr Text RQ_TYPE_INVITE = "invite", RQ_TYPE_LIFE = "life";
    static constexpr Text RQ_TYPE_REQUEST_LIFE = "request_life", RQ_TYPE_BOOSTER = "booster";
    // Gifts that only the game's operators send.
    static constexpr Text RQ_TYPE_COINS = "coins", RQ_TYPE_AUTOACCEPT_COINS = "autoaccept_coins";
    static constexpr Text RQ_TYPE_AUTOACCEPT_SET_COINS = "autoaccept_set_coins", CS_TYPE_URANIUM = "uranium";
    static constexpr Text RQ_TYPE_PREGAME_BOOSTER = "pregame_booster";
    static constexpr Text RQ_TYPE_UNLIMITED_BOOSTER = "unlimited_booster";
    static constexpr Text CS_TYPE_UNLIMITED_LIVES = "unlimited_lives", FROM_ADMIN = "admin";

    static constexpr Text ALLOWED_RQ_TYPES[] = {RQ_TYPE_LIFE, RQ_TYPE_REQUEST_LIFE};  // sent to inboxes
    static constexpr std::size_t MAX_FACEBOOK_REQUESTS = 50;

    static constexpr Text FEED_PASSED_FRIEND_TOPSCORE = "passed_friend_topscore";
    static constexpr Text FEED_PASSED_FRIEND_LIST = "passed_friend_list";
    static constexpr Text FEED_PASSED_FRIEND_MAP = "passed_friend_map";

    static constexpr Text OG_COMPLETE_LEVEL = "completeLevel", OG_COMPLETE_LEVEL_BOSS = "completeLevelBoss";
    static constexpr Text OG_COMPLETE_WORLD = "completeWorld", OG_PASS_MAP = "passMap";
    static constexpr Text OG_PASS_LIST = "passList", OG_GIVE_LIFE = "giveLife";
    static constexpr Text OG_COMBINE_PIECE = "combinePiece";

    static GameSocialHelper& instance() { return Singleton::gameSocialHelper(); }
    void injectDependencies(ServicesManager&) override;

    // ---- friends who may get a heart or a wish now ----
    static bool canUseChannel(Text type, const std::string& friendId, std::int64_t seconds = 0);
    static bool canSendLifeRequest(const std::string& friendId);
    static bool canSendRequestLifeRequest(const std::string& friendId);
    static bool hasFriendsToSend();
    static bool hasFriendsToAsk();
    static Ids requestExcludedFriends(Text type);

    // ---- sending ----
    void sendLife(const Ids&, Callback success = {}, Callback failure = {});
    void requestLife(const Ids&, Callback success = {}, Callback failure = {});
    void sendInvite(const Ids&, Callback success = {}, Callback failure = {});
    void sendBooster(const Ids&, Callback success = {}, Callback failure = {});
    void sendGameRequest(Text type, Ids users, const AdditionalParams& = {}, Callback success = {},
                         Callback failure = {});
    std::string sendMessageSubject(Text type) const;
    const Ids& pendingRequestRecipients(Text type) const;  // empty unless the dialog is open

    // ---- sharing ----
    using Replacements = std::vector<std::pair<std::string, std::string>>;
    void publishFeed(Text type, const std::string& target = {}, const Replacements& = {},
                     Callback success = {}, Callback failure = {});

    enum class Explicit { No, Yes };  // Yes: the player has pressed a button for it
    using Params = std::vector<std::pair<std::string, std::string>>;
    void publishAction(Text type, const Params& = {}, Explicit = Explicit::No, Callback success = {},
                       Callback failure = {});
    void shareAction(Text type, const Params& = {}, Callback success = {}, Callback failure = {});

private:
    bool isReady(const Callback& failure) const;
    bool mayPublish(const Callback& failure) const;
    void sendThroughTheInbox(Text type, const Ids&, const Callback& success, const Callback& failure);
    rt::Value requestFor(Text type, const Ids& users, const AdditionalParams&) const;
    void onRequestSent(Text type, const rt::Value& request, const AdditionalParams&, const rt::Value& result);

    User* _user = nullptr;
    TextManager* _texts = nullptr;
    std::map<std::string, Ids, std::less<>> _pendingRequestRecipients;
};

}  // namespace game
