// What a campaign promises, and how the player gets it
//
// A campaign's "data" come from the server. Before the popup opens, `isValid` checks that the game knows the
// goods and levels in them, and that the player has room for the gifts.
#pragma once
#include "features/rewards/RewardDef.h"
#include "features/store/AbstractStoreObject.h"

namespace game::CampaignActions {

struct Taken {  // what the player has accepted
    std::string campaignId;
    bool isOnceOnly = false;  // each player can accept it only once
    rt::Value data;
};

bool isValid(std::string_view type, const Taken&);
bool isAGift(const rt::Value& data);

// A gift that the player has seen is theirs, even if something closes its popup, because the server would not
// offer it again for days. So it is saved with the player until it is carried out.
struct OwedGift {
    Taken gift;
    rt::Value receipt;  // completes its campaign
};
void owe(const Taken& gift, const rt::Value& receipt);
std::vector<OwedGift> owedGifts();

// Grants the campaign's gifts, sells its booster, or follows its link. Returns the rewards that the caller
// should show. For a booster, `finish` runs when the purchase has ended, and gets false if the player did not
// buy the booster. In all other cases `finish` runs at once and gets true.
Rewards carryOut(const Taken&, rt::Function<void(bool done)> finish);

// The catalogue's item at the campaign's price. No value if the game does not sell this item.
std::optional<CurrencyStoreObject> itemOf(const rt::Value& sale);
// When the callback reports a payment, the goods have already been given. If the payment comes only later,
// such as after a restart, `receipt` completes the campaign.
void sell(const rt::Value& sale, const rt::Value& receipt,
          rt::Function<void(PaymentOutcome, const Rewards& goods)>);

// The items of a promo code. No value if the player has used the code before.
std::optional<Rewards> redeem(const rt::Value& promo);

rt::Value search(std::string_view name, const rt::Value& data);  // first member of that name, at any depth

}  // namespace game::CampaignActions
