// What a campaign's data promise, and how the player gets it
//
// "data" comes from the server. `isValid` checks it before the popup opens, against what the game sells and
// has; whatever it lets through can be carried out.
#pragma once
#include "features/rewards/RewardDef.h"
#include "features/store/AbstractStoreObject.h"

namespace game::CampaignActions {

struct Taken {  // what the player said yes to
    std::string campaignId;
    bool isOnceOnly = false;  // in a player's life
    rt::Value data;
};

bool isValid(std::string_view type, const Taken&);
bool isAGift(const rt::Value& data);

// A gift that the player has seen is owed to them, whatever takes it off the screen: it would not be offered
// again for days. So it is saved with the player until it is carried out.
struct OwedGift {
    Taken gift;
    rt::Value receipt;  // with which its campaign is completed
};
void owe(const Taken& gift, const rt::Value& receipt);
std::vector<OwedGift> owedGifts();

// A gift is granted before anything shows. Returns what was given, to be shown when the campaign has closed.
// `finish` is told whether the player has got it: at once, or after the payment if there is one.
Rewards carryOut(const Taken&, rt::Function<void(bool done)> finish);

// The catalogue's item as the campaign sells it; none if the game does not sell it at all.
std::optional<CurrencyStoreObject> itemOf(const rt::Value& sale);
// If it was paid, the goods have been given. If the callback is gone by then, `receipt` completes the
// campaign.
void sell(const rt::Value& sale, const rt::Value& receipt,
          rt::Function<void(PaymentOutcome, const Rewards& goods)>);

// The items of a promo code, once in a player's life. None if the player has had them.
std::optional<Rewards> redeem(const rt::Value& promo);

rt::Value search(std::string_view name, const rt::Value& data);  // the first of that name, at any depth

}  // namespace game::CampaignActions
