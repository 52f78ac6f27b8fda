// A letter in the player's inbox
//
// It carries a gift, or a friend's wish for a heart. Its "giftType" is one of these:
//
//     life                             one heart or more
//     request_life                     accepting it sends the friend a heart
//     coins, uranium                   {amount}
//     booster, pregame_booster         {booster_name, booster_type, amount}
//     unlimited_booster                {booster_name, amount: ms}
//     unlimited_lives                  {amount: ms}
//     autoaccept_coins                 {amount}, added without a tap; below 0, it takes coins away
//     autoaccept_set_coins             {amount}, which becomes the balance, also without a tap
//
// Any other letter can only be read and put away. Accepting a letter removes its saved copy and grants its
// gift in the same turn, so both are saved together and nothing is paid twice.
#pragma once
#include "runtime/core/EventDispatcher.h"

#include <optional>

namespace game {

class AbstractMessage : public rt::EventDispatcher {  // sends COMPLETE when it has been accepted
public:
    virtual void accept() = 0;
    void acceptAndSendBack();        // sends a heart back
    virtual bool waits() const = 0;  // true until the letter has been accepted

    bool isAutomatic() const { return giftType.find("autoaccept_") != std::string::npos; }

    std::string id, sender, type, giftId, giftType, typeIcon, body;
    rt::Value data = rt::Value::object();

protected:
    void process();  // applies the gift

    virtual void addLife();
    virtual void requestLife();
    void sendALifeBack();
    bool _sendBack = false;

private:
    std::optional<int> amount() const;       // empty unless it is a whole number above 0
    std::optional<int> wholeAmount() const;  // for automatic letters, whose amount may also be 0 or less

    void autoAcceptCoins();
    void autoAcceptSetCoins();
    void addCurrency(std::string_view currency, int amount);
    void spendCoins(int amount);
    void claimGift();
    void claimUnlimitedBooster();
    void addUnlimitedLives();
};

}  // namespace game
