// A campaign on the screen, as if the server had offered it.
#pragma once
#include "data/formats/Json.h"
#include "features/promotions/CRMManager.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/display/Quad.h"
#include "services/Singleton.h"

#include <cmath>

namespace test {

// Offers the game a campaign with no server behind it. A Campaign carries a parsed JSON record and
// a popup that is one plain quad, and showCampaign hands it to the CRM manager. The test keeps the
// returned campaign and reads from it what the game did: how often it was completed, which
// redeemer it was given, how often its popup was rearmed.
class PlainPopup : public game::gs::Popup {
public:
    bool isLoaded() const override { return true; }
    bool hasDisplayObject() const override { return true; }
    rt::Container& displayObject() const override { return *_box; }
    const rt::Value& data() const override { return _none; }
    game::gs::FileCache assets() const override { return {}; }
    std::optional<std::string> getText(std::string_view) const override { return {}; }
    void removeAsset(std::string_view) override {}
    void swapAsset(std::string_view) override {}
    void rearm() override { ++rearmed; }
    void dispose() override {}

    // The box holds no real buttons, so the listener learns which one was meant from the "id"
    // member alone.
    void click(const char* button) {
        send(game::gs::PopupEvent::BUTTON_CLICK, {rt::Value::object({{"id", button}})});
    }

    int rearmed = 0;

private:
    void build() override {
        Popup::build();
        _box->setName("campaignPopup");
        _box->add<rt::Quad>(400.f, 300.f);
    }

    rt::Value _none;
    const rt::Ref<rt::Container> _box = rt::make<rt::Container>();
};

struct Campaign : game::gs::CustomerRelationshipEvent {
    // The clock counts milliseconds, so 60 seconds left puts the end 60,000 after now. The default
    // NAN carries through the sum and makes the end NAN as well, which stands for no end.
    Campaign(std::string type, std::string_view data, double secondsLeft = NAN)
        : kind(std::move(type)), record(rt::parseJson(data)), end(double(rt::now()) + secondsLeft * 1000) {}

    // Each call uses up one turn. With `left` at 1 the first call returns true and the second
    // false; a test that wants the campaign offered again must raise `left`.
    bool hasNext() override { return left-- > 0; }
    rt::Value& data() override { return record; }
    rt::Ref<game::gs::Popup> popup() const override { return box; }
    std::string eventId() const override { return id; }
    std::string trigger() const override { return ""; }
    std::string type() const override { return kind; }
    bool isOnceOnly() const override { return onceOnly; }
    double timeLeft() const override { return NAN; }
    double expireAt() const override { return end; }
    void complete() override { ++completed; }
    rt::Value receipt() const override { return rt::Value::object({{"trigger", "t"}, {"id", id}}); }
    void seen() override {}
    // Keeps the callback without calling it, so the test decides when, and whether, the redemption
    // is answered.
    void onRedeemed(Redeemer given) override { redeemer = std::move(given); }

    std::string id = "test", kind;
    rt::Value record;
    double end;
    bool onceOnly = false;
    int left = 1, completed = 0;
    rt::Ref<PlainPopup> box = rt::make<PlainPopup>();
    Redeemer redeemer;
};

inline rt::Ref<Campaign> showCampaign(std::string type = "deep_link", std::string_view data = "{}",
                                      double secondsLeft = NAN) {
    const auto campaign = rt::make<Campaign>(std::move(type), data, secondsLeft);
    game::Singleton::crmManager().checkNextEvent(campaign);
    return campaign;
}

// Starts a sale whose popup the player has already seen and closed.
inline void startASale(double seconds,
                       std::string_view data = R"({"package": "com.vantor.hollowmere.starter_pack"})") {
    showCampaign("sale", data, seconds);
    game::Singleton::crmManager().forceClose();
}

}  // namespace test
