// When a campaign opens, and what becomes of it
//
// The server's campaigns wait in the game-services client (gs/crm/). The game reports a moment (a trigger),
// and CRMManager asks the client for a campaign and shows it. If the player needs an answer now (out of
// coins, the button for promo codes), this happens at once, whatever is open. Most other moments must pass a
// gate, which is open while the player is at home and nothing else is going on. A moment that comes while
// home is loading waits in a queue. A moment that comes only once, such as the game's launch, returns to the
// queue if the player leaves before its campaign shows.
//
// One campaign shows at a time. While its popup is open the game's own popups wait; if one of them opens
// anyway, or the player leaves the page, the campaign closes. A badge on the home page blocks nothing.
//
// When the player closes a campaign, CRMManager opens the next one for the same trigger, or else the first in
// the queue. Then it sends "closeCRMPopup". If the campaign opened because a purchase lacked coins, that
// purchase continues last.
#pragma once
#include "features/promotions/campaigns/CampaignView.h"
#include "features/rewards/RewardDef.h"
#include "features/store/AbstractStoreObject.h"
#include "services/gs/crm/CustomerRelationshipEvent.h"

#include <deque>

namespace game {

class CRMManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CRMManager";
    static constexpr int OOC_THRESHOLD = 25;  // coins; a player with fewer is out of coins
    using Text = std::string_view;
    using Event = rt::Ref<gs::CustomerRelationshipEvent>;

    void init();

    // ---- the moments; a returned bool says whether a campaign has opened ----
    bool gameLaunch();         // also true if the campaign waits for home's popups to close
    bool launchWaits() const;  // the launch campaign is queued or open
    bool outOfCurrency(rt::Action afterItsCampaign = nullptr);
    bool outOfLives();  // true if the player has no hearts, even if no campaign opens
    void coinsStoreClosed();
    void afterRequestLives();
    void clientUpdate();
    void endOfContent();
    void tutorialCompleted();
    void promoCode();
    void onPaidLater(const rt::Value& receipt);  // completes a sale whose payment was confirmed late
    void mapReady();
    void mapSale();

    // ---- what shows ----
    bool hasPopup() const { return isShown() && !isBadge(); }
    bool hasMapBadge() const { return isShown() && isBadge(); }
    bool isThereAnActiveSale() const;
    void forceClose();
    void pressBackKey();  // closes the campaign like forceClose, but accepts a gift
    void hideCRM();       // hides the badge; closes a popup that is not in view yet
    void showCRM();

    // ---- the timed sale, on the home page's badge and in the store ----
    bool isSaleBadgeAvailable() const { return saleBadgeTimeLeft() > 0; }
    int saleBadgeTimeLeft() const;                         // whole seconds
    double expireAt() const;                               // milliseconds since 1970; 0 without a sale
    std::optional<CurrencyStoreObject> timedSale() const;  // the item as the sale offers it
    int currentTimedSaleCoins() const;
    void onSaleBadgeClick();
    void popupClickHandler() { onButton("purchase"); }  // like a tap on the popup's button

    // Shows the next of the campaigns that a trigger offers. False if none is left, if the game cannot give
    // what it promises, or if home already shows the badge of this sale.
    bool checkNextEvent(const Event&, Text trigger = {});

private:
    struct Item {
        Event event;
        std::string type, trigger;
        rt::Ref<CampaignView> view;
    };
    struct TimedSale {
        std::string type, campaignId;
        rt::Value data;
        double expireAt = 0;
        bool hasItsBadge = false;  // whether home has shown the sale's badge since the last arrival
    };
    enum class State { Unknown, MapLoading, LevelLoading, LevelLoaded, MapLoaded };
    enum class Ask { AtTheGate, Anyway };

    bool isShown() const { return _current && _current->view->isInView(); }
    bool isBadge() const { return _current && _current->type == "map_badge"; }

    // ---- triggers ----
    bool canShowPopup(Ask) const;
    bool genericEvent(Text trigger, Ask = Ask::AtTheGate);
    bool checkTrigger(Text trigger);
    void fireAtHome(Text trigger);  // now, or when home has loaded; lost during a level
    void processQueue();
    void onMapLoaded(const rt::Value& promoPlace);
    void giveWhatIsOwed();

    // ---- the item ----
    void addPopup(const Event&, Text trigger);
    void onButton(const std::string& button);
    void onSaleButton(const std::string& button);
    void onActionButton(const std::string& button);
    void finish(const Event&, bool done);
    void endTimedSale(Text campaignId);
    bool redeem(const rt::Value& promo);
    void showOfflinePopup();
    void leave(rt::Action next);
    void close();
    void closeForNext();
    void takeNext(const Event&);
    void showGiven();
    void showAfterTheThanks(const Rewards& goods);
    void runNextCloseCallback();
    void rememberTimedSale(const Event&);

    State _state = State::Unknown;
    std::deque<std::string> _eventQueue;
    std::optional<Item> _current;
    std::vector<Event> _unfinished;  // accepted by the player, but not yet paid for or carried out
    Rewards _given;                  // to be shown when the campaign has closed
    std::optional<TimedSale> _timedSale;
    CampaignView::Place _place;
    bool _makesRoom = true;  // whether the campaign closes when the game opens a popup of its own
    rt::Action _nextCloseCallback;
    rt::Scope _clicks{*this};
};

}  // namespace game
