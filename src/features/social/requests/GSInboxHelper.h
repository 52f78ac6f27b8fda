#pragma once
#include "services/gs/social/Inbox.h"

namespace game {

std::string joined(const std::vector<std::string>& ids);  // "a,b"

// All gifts between players go through here. Each gift that is sent or claimed leaves a line in the log
// "audit.gift".
class GSInboxHelper : public rt::Object {
public:
    static constexpr rt::Name NAME = "GSInboxHelper";
    static GSInboxHelper& instance();

    void send(const std::vector<std::string>& recipients, std::string_view type, std::string_view subject,
              const rt::Value& data, gs::Inbox::Delivered = {});
    void claimGift(std::string_view type, std::string_view sender, int balanceBefore, int balanceAfter);
};

}  // namespace game
