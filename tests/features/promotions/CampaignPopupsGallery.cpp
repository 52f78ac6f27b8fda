// The popups that come with the server's campaigns, over the home screen.
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "server/services/Campaigns.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/popup/PopupFactory.h"
#include "support/Campaign.h"
#include "support/Gallery.h"
#include "ui/popups/FLPopUpManager.h"

namespace {

using rt::Value;

// One of the server's campaigns, without its conditions.
struct Offered : test::Campaign {
    using Campaign::Campaign;
    rt::Ref<game::gs::Popup> popup() const override { return real; }

    rt::Ref<game::gs::PopupFactory> factory;
    rt::Ref<game::gs::Popup> real;
};

game::gs::Popup& show(test::Player& game, std::string_view name) {
    game.toHub(60);
    while (game.waitUntil([] { return game::FLPopUpManager::getCurrentPopUp(); }, 3)) {
        game.press(rt::Key::Back);
        game.wait(1);
    }
    auto& services = game::Singleton::gs().services();
    const std::string language = services.get<game::gs::SystemServices>().gameLocale();
    const Value popups = rt::parseJson(rt::runtime().package().read("server/popups.json").value());
    const Value campaign = Value::object({{"popup", server::popupIn(language, popups[name])}});

    const auto offered = rt::make<Offered>(name.ends_with("badge") ? "map_badge" : "deep_link", "{}");
    offered->factory = game::gs::PopupFactory::create(services.get<game::gs::SystemServices>(),
                                                      services.get<game::gs::CacheManager>());
    offered->factory->updateFileCache(offered->factory->getFilesForEvent(campaign));
    game.wait(0.5);
    offered->real = offered->factory->buildPopup(campaign);
    game::Singleton::crmManager().checkNextEvent(offered);
    game.wait(0.3);
    return *offered->real;
}

void showRefusedCode(test::Player& game) {
    game::gs::Popup& popup = show(game, "promo_code");
    popup.removeAsset("ok");
    for (const char* state : {"loading", "err_action_btn"}) popup.swapAsset(state);
    popup.removeAsset("message");
    popup.swapAsset("err_invalid");
}

test::Exhibit exhibit(const char* name) {
    return {name, [name](test::Player& game) { show(game, name); }, {.settleSeconds = 0.1}};
}

const test::Exhibit POPUPS[] = {exhibit("welcome"),
                                exhibit("basket"),
                                exhibit("sofa"),
                                exhibit("tea"),
                                exhibit("thanks"),
                                exhibit("starter"),
                                exhibit("starter_badge"),
                                exhibit("savings"),
                                exhibit("savings_badge"),
                                exhibit("promo_code"),
                                {"promo_code_refused", showRefusedCode, {.settleSeconds = 0.1}}};

}  // namespace
