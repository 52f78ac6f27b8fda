// The campaigns that the server sends to this player
//
// The game names a trigger, such as "game_launch", and gets a campaign to show, or none. The server has sent
// everything for this choice in advance: all the player's campaigns, which of them each trigger may offer and
// how, and how often the player has seen and completed each. All this is requested again when the game
// returns to the foreground, at most once a minute, and when the player or the language changes. While a
// response or a picture is missing, the client tries again after a minute, and as soon as the network is
// back.
//
// A campaign is offered only if it is valid now (CampaignValidation.cpp) and none of its pictures has failed
// to load. A copy of it is then prepared, and returned with its popup as a CustomerRelationshipEvent.
//
// The server counts how often the player has seen and completed a campaign. The device saves only the
// completions that the server has not confirmed yet. Without them, a one-time offer would appear again if the
// report of its completion was lost.
#pragma once
#include "services/gs/crm/CustomerRelationshipEvent.h"
#include "services/gs/net/AsyncOpManager.h"
#include "services/gs/net/Backend.h"
#include "services/gs/net/HttpManager.h"
#include "services/gs/popup/PopupFactory.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

class DefaultCustomerRelationshipManager : public rt::Object,
                                           public PriorityService,
                                           public Lifecycle,
                                           private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.crm.CustomerRelationshipManager";
    static constexpr std::string_view VERSION = "2";  // of the protocol
    static constexpr rt::Milliseconds CHECK_SPACING = 60'000, CHECK_TIMEOUT = 30'000;
    using Text = std::string_view;

    DefaultCustomerRelationshipManager(Environment&, SystemServices&, Backend&, HttpManager&, StateManager&,
                                       AsyncOpManager&, CacheManager&, Configuration&,
                                       DeviceOnlyPersistence&);

    // ---- for the game ----
    rt::Ref<CustomerRelationshipEvent> checkForEvent(Text trigger);  // null if there is nothing to show
    bool isEventAvailable(Text trigger);  // may use up a campaign's turn and start its timer
    std::vector<std::string> getAvailableTriggers() const;
    // Takes the link with which the game was opened. If it came from a campaign, this is reported. A link
    // with "CRM/RESET/" requests the campaigns again.
    void onDeeplink(const std::string& link);
    void complete(const rt::Value& receipt);  // the player has accepted the offer with this receipt

    void onStartup() override;

    // ---- for the events that `checkForEvent` returns ----
    void markSeen(Text trigger, Text eventId, const rt::Value& analytics);
    void markComplete(Text trigger, Text eventId, const rt::Value& analytics, const rt::Value& actionIds);
    void fireAnalytics(Text type, Text trigger, Text eventId, const rt::Value& clickAnalytics);
    // Gets {r: result}, or a record with "_error".
    using Answered = void (*)(CustomerRelationshipEvent&, const rt::Value& answer);
    void redeem(CustomerRelationshipEvent&, const std::string& code, Answered);  // keeps the event alive

private:
    enum class Purpose { Show, Ask };
    using Offer = rt::Ref<CustomerRelationshipEvent>;
    class Look;

    void build() override;
    Text defaultKey() const override { return "com.vantor.gs.crm.DefaultCustomerRelationshipManager"; }
    void recover(Text, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(Text) override { return _unconfirmed; }

    // ---- requests to the server ----
    enum class Check { IfDue, Forced };
    void init();
    void getInfo(Check, const std::string& extraUrlParams = {});
    void askAgainLater();
    void onInfo(rt::Milliseconds sentAt, const std::string& body);
    void extract(const rt::Value& answer);
    static void mergeAndTakeMax(rt::Value& ours, const rt::Value& theirs);
    void fetchPictures();
    void onStatusChange();
    void report(Text operation, const rt::Value& body, std::function<void()> confirmed = {});
    void reportCompletion(const rt::Value& completion);
    void countCompletion(const rt::Value& completion);

    // ---- choosing a campaign ----
    Offer check(Text trigger, Purpose);
    void takeStep();  // throws an APIError after too many steps
    Offer choose(Text trigger, Purpose);
    Offer chooseByWeight(Text trigger, Purpose);
    Offer chooseNextInTurn(Text trigger, Purpose);
    Offer chooseAll(Text trigger, Purpose);
    Offer buildDefaultCustomerRelationshipEvent(const std::string& eventId, Text trigger, Purpose);
    bool mayBeOffered(const std::string& eventId, Text trigger);  // removes a campaign whose pictures failed

    // ---- CampaignValidation.cpp ----
    bool isEventValid(const std::string& eventId, Text trigger);
    bool isWithinItsLimits(const rt::Value& campaign, Text eventId, Text trigger) const;
    bool passesItsConditions(const rt::Value& campaign);
    rt::Value prepareEvent(const std::string& eventId, Text trigger);
    void startPersonalTimer(Text eventId);
    rt::Value linkRecord(Text eventId, Text trigger, const rt::Value& prepared) const;

    Environment& _environment;
    SystemServices& _system;
    Backend& _backend;
    HttpManager& _http;
    StateManager& _state;
    AsyncOpManager& _operations;
    Configuration& _configuration;
    DeviceOnlyPersistence& _persistence;
    PersistenceHandle _handle;
    const std::string _analyticsCd, _judi;
    const rt::Ref<PopupFactory> _popupFactory;

    std::string _baseUrl;
    bool _listening = false;
    bool _lacksSome = false;  // a response or a picture is missing
    rt::Handle _askingAgain;
    rt::Milliseconds _lastFetchCall = 0, _lastFetchComplete = 0;
    std::vector<std::string> _earlyLinks;

    // As last sent by the server.
    rt::Value _events = rt::Value::object(), _triggers = rt::Value::object(), _analytics;

    // Counts by campaign or by trigger. `_userCooldowns` has the times when campaigns were last seen.
    rt::Value _userTotal = rt::Value::object(), _userSession = rt::Value::object(),
              _userCooldowns = rt::Value::object(), _userTriggers = rt::Value::object(),
              _userCompletes = rt::Value::object(), _userCompletedActions = rt::Value::array(),
              _triggerCounts = rt::Value::object();
    rt::Value _unconfirmed = rt::Value::array();  // completions

    std::vector<std::string> _triggersUnderWay;
    int _stepsLeft = 0;
    std::vector<Offer> _redeeming;
};
using CustomerRelationshipManager = DefaultCustomerRelationshipManager;

}  // namespace game::gs
