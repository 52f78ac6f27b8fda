#include "services/gs/crm/CampaignEvents.h"

#include "services/gs/core/Logger.h"
#include "services/gs/crm/CustomerRelationshipManager.h"
#include "services/gs/expr/Coercions.h"

#include <cmath>

namespace game::gs {

using rt::Value;
using Text = std::string_view;

namespace {

constexpr Logger LOG = getLogger("com.vantor.gs.crm.DefaultCustomerRelationshipEvent");
constexpr Text PROMO_CODE = "promo_code";

bool leaves(Text button) {
    return button == "cancel" || button == "close";
}

Value redeemFields() {
    return Value::object({{"level_cd", 1}, {"item_id", "redeem"}, {"item_type", "redeem:code"}});
}

bool areValid(const Value& items) {
    return items.isArray() && std::ranges::all_of(items.elements(), [](const Value& item) {
               return Coercions::isInteger(item["amount"]) && !item["subtype"].isNothing();
           });
}

}  // namespace

// ---- reports ----

double CampaignEvent::timeLeft() const {
    return _system ? std::floor((expireAt() - double(_system->epochMilliseconds())) / 1000 + 0.5) : NAN;
}

void CampaignEvent::watch(Campaign& campaign) {
    if (!campaign.popup->hasDisplayObject()) return;
    once(campaign.popup->displayObject(), rt::ADDED_TO_STAGE,
         [this, &campaign] { reportSighting(campaign); });
}

// Each report gets a new id, which is also added to the campaign's link. So a visit to the linked web page
// can be traced back to the report, and thus to the player.
void CampaignEvent::reportSighting(Campaign& campaign) {
    const std::string clickId =
        std::to_string(_system->epochMilliseconds()) + "-" + _system->randomString(16);
    _analytics = Value::object({{"click_id", clickId}});
    if (const std::string link = campaign.data["link"].toString(); !link.empty())
        campaign.data.set("link", link + (link.find('?') == link.npos ? "?" : "&") + "click_id=" + clickId);
    _manager->markSeen(_trigger, campaign.id, _analytics);
}

void CampaignEvent::reportClick(const Campaign& campaign, const std::string& button) {
    if (campaign.type().starts_with("more_") && !leaves(button)) {
        const Value& own = campaign.data[button]["analytics"];
        _analytics = (own.isObject() ? Value(own) : Value::object()).set("click_id", _analytics["click_id"]);
    }
    _manager->fireAnalytics(
        "CRM_PROMO_CLICKED", _trigger, campaign.id,
        Value(_analytics).set("button_id", campaign.type() == "map_badge" ? "open_popup" : button));
}

void CampaignEvent::complete() {
    if (_current) _manager->complete(receipt());
}

Value CampaignEvent::receipt() const {
    if (!_current) return {};
    const Value &record = _current->record, &offered = record["data"];
    Value analytics = _analytics;
    if (type() == "sale") analytics.set("comp_id", "comp_sale");
    if (type() == "deep_link" && offered["type"] == "web_url")
        analytics.set("comp_id", offered["link"] == offered["deeplink"] ? "comp_reeng" : "comp_install");
    return Value::object({{"trigger", _trigger},
                          {"id", _current->id},
                          {"analytics", analytics},
                          {"actionIds", record["actionIds"]}});
}

// ---- a single campaign ----

DefaultCustomerRelationshipEvent::DefaultCustomerRelationshipEvent(
    DefaultCustomerRelationshipManager& manager, SystemServices& system, Text trigger, Campaign campaign)
    : CampaignEvent(manager, system, trigger), _campaign(std::move(campaign)) {
    _current = &_campaign;
}

void DefaultCustomerRelationshipEvent::build() {
    CampaignEvent::build();
    watch(_campaign);
    for (const auto& click : {PopupEvent::BUTTON_CLICK, PopupEvent::TRANSITION_BUTTON_CLICK})
        _clicks.on(*_campaign.popup, click,
                   [this](const PopupEvent& event, rt::Event& delivery) { onClick(event, delivery); });
}

void DefaultCustomerRelationshipEvent::onClick(const PopupEvent& click, rt::Event& delivery) {
    const std::string button = click.id();
    const bool isPromoCode = type() == "deep_link" && _campaign.data["type"] == PROMO_CODE;
    if (isPromoCode) delivery.stop();  // the game gets one click, when the player is done
    if (isPromoCode && !leaves(button) && _redemption != Redemption::Won) {
        redeem();
    } else {
        _clicks.end();
        if (isPromoCode) leavePromoCode();
    }
    reportClick(_campaign, button);
}

void DefaultCustomerRelationshipEvent::redeem() {
    if (_redemption == Redemption::Asking) return;
    _manager->fireAnalytics("APP_ITEMLOAD_START", _trigger, _campaign.id, redeemFields());
    const std::string code = _campaign.popup->getText("code").value_or("");
    _campaign.popup->removeAsset("ok");
    _campaign.popup->swapAsset("loading");
    if (code.empty()) return showOutcome("err_invalid");
    _redemption = Redemption::Asking;
    _manager->redeem(*this, code, [](CustomerRelationshipEvent& event, const Value& answer) {
        static_cast<DefaultCustomerRelationshipEvent&>(event).onAnswer(answer);
    });
}

// The popup may have closed by now. The player gets the items anyway.
void DefaultCustomerRelationshipEvent::onAnswer(const Value& answer) {
    const Value& result = answer["r"];
    std::string outcome = "err_connection";
    if (!answer.has("_error")) {
        const bool valid = areValid(result["items"]);
        if (!valid) LOG.error("Error while validating promo code items");
        outcome = valid ? result["success_state"].toString() : "err_invalid";
        if (outcome == "success" && _redeemer && !_redeemer(result)) outcome = "err_invalid";
        _promoCodeArgs = Value::object({{"id", outcome == "success" ? "ok" : "cancel"},
                                        {"code", result["code"]},
                                        {"group", result["group"]},
                                        {"items", result["items"]}});
    }
    const bool won = outcome == "success";
    _redemption = won ? Redemption::Won : Redemption::Open;
    _manager->fireAnalytics("APP_ITEMLOAD_END", _trigger, _campaign.id,
                            redeemFields().set("response", won ? "y" : "n"));
    showOutcome(outcome);
}

void DefaultCustomerRelationshipEvent::showOutcome(Text message) {
    if (_redemption != Redemption::Won) _campaign.popup->swapAsset("err_action_btn");
    _campaign.popup->removeAsset("message");
    _campaign.popup->swapAsset(message);
}

void DefaultCustomerRelationshipEvent::leavePromoCode() {
    if (_promoCodeArgs.isNothing()) _promoCodeArgs = Value::object({{"id", "cancel"}, {"type", PROMO_CODE}});
    _campaign.data.set("items", _promoCodeArgs["items"]);
    _campaign.popup->send(PopupEvent::BUTTON_CLICK, {_promoCodeArgs});
}

// ---- several campaigns ----

WaterfallCustomerRelationshipEvent::WaterfallCustomerRelationshipEvent(
    DefaultCustomerRelationshipManager& manager, SystemServices& system, PopupFactory& popups, Text trigger,
    std::vector<Campaign> campaigns)
    : CampaignEvent(manager, system, trigger), _campaigns(std::move(campaigns)) {
    std::erase_if(_campaigns, [&](Campaign& campaign) {
        try {
            campaign.popup = popups.buildPopup(campaign.record);
        } catch (const std::runtime_error& error) {
            LOG.warn("Error loading promo %s", campaign.id, error);
        }
        return !campaign.popup;
    });
}

void WaterfallCustomerRelationshipEvent::build() {
    CampaignEvent::build();
    for (Campaign& campaign : _campaigns) {
        watch(campaign);
        once(*campaign.popup, PopupEvent::BUTTON_CLICK,
             [this, &campaign](const PopupEvent& click) { reportClick(campaign, click.id()); });
    }
}

bool WaterfallCustomerRelationshipEvent::hasNext() {
    _current = _next < _campaigns.size() ? &_campaigns[_next++] : nullptr;
    return _current;
}

void WaterfallCustomerRelationshipEvent::seen() {
    if (_current) _manager->markSeen(_trigger, _current->id, _analytics);
}

}  // namespace game::gs
