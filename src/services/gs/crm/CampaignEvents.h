// The kinds of events that a trigger can return.
#pragma once
#include "services/gs/crm/CustomerRelationshipEvent.h"
#include "services/gs/popup/PopupFactory.h"

namespace game::gs {

class DefaultCustomerRelationshipManager;

// A campaign that is ready to be offered.
struct Campaign {
    std::string id;
    rt::Value record;
    rt::Ref<Popup> popup;
    rt::Value data = record["data"].isObject() ? record["data"] : rt::Value::object();

    std::string type() const { return record["type"].toString(); }
};

// The base class of all kinds. It refers to one campaign at a time, or to none.
class CampaignEvent : public CustomerRelationshipEvent {
public:
    rt::Value& data() override { return _current ? _current->data : _nothing; }
    rt::Ref<Popup> popup() const override { return _current ? _current->popup : nullptr; }
    std::string eventId() const override { return _current ? _current->id : ""; }
    std::string trigger() const override { return _trigger; }
    std::string type() const override { return _current ? _current->type() : ""; }
    bool isOnceOnly() const override { return _current && _current->record["completes"] == 1; }
    double timeLeft() const override;
    double expireAt() const override { return _current ? _current->record["ts"].toDouble(NAN) : NAN; }
    void complete() override;
    rt::Value receipt() const override;
    void onRedeemed(Redeemer redeemer) override { _redeemer = std::move(redeemer); }

protected:
    CampaignEvent() = default;
    CampaignEvent(DefaultCustomerRelationshipManager& manager, SystemServices& system,
                  std::string_view trigger)
        : _manager(&manager), _system(&system), _trigger(trigger) {}

    void watch(Campaign&);  // reports the campaign as seen when its popup is first shown
    void reportSighting(Campaign&);
    void reportClick(const Campaign&, const std::string& button);

    DefaultCustomerRelationshipManager* const _manager = nullptr;
    SystemServices* const _system = nullptr;
    const std::string _trigger;
    Campaign* _current = nullptr;
    rt::Value _analytics;  // data of the last report that the campaign was seen or clicked
    Redeemer _redeemer;

private:
    rt::Value _nothing;
};

// A single campaign. If it is a promo code, its buttons do not close the popup: they ask the server, until
// the code has been accepted or the player gives up.
class DefaultCustomerRelationshipEvent final : public CampaignEvent {
public:
    DefaultCustomerRelationshipEvent(DefaultCustomerRelationshipManager&, SystemServices&,
                                     std::string_view trigger, Campaign);

    bool hasNext() override { return !std::exchange(_hasNextCalled, true); }
    void seen() override { reportSighting(_campaign); }

private:
    void build() override;
    void onClick(const PopupEvent&, rt::Event&);
    void redeem();
    void onAnswer(const rt::Value& answer);
    void showOutcome(std::string_view message);
    void leavePromoCode();

    Campaign _campaign;
    bool _hasNextCalled = false;
    enum class Redemption { Open, Asking, Won } _redemption = Redemption::Open;
    rt::Value _promoCodeArgs;
    rt::Scope _clicks{*this};
};

// Several campaigns, in order.
class WaterfallCustomerRelationshipEvent final : public CampaignEvent {
public:
    WaterfallCustomerRelationshipEvent(DefaultCustomerRelationshipManager&, SystemServices&, PopupFactory&,
                                       std::string_view trigger, std::vector<Campaign>);

    bool hasNext() override;
    void seen() override;

private:
    void build() override;

    std::vector<Campaign> _campaigns;
    std::size_t _next = 0;
};

// Only tells that there is something to offer.
class ValidationEvent final : public CampaignEvent {
public:
    bool hasNext() override { return false; }
    void seen() override {}
};

}  // namespace game::gs
