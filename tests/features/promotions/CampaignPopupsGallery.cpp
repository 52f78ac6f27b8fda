// The popups that the server hands out with its campaigns, over the home screen.
#include "data/formats/Json.h"
#include "runtime/display/Quad.h"
#include "runtime/files/Folder.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/popup/PopupFactory.h"
#include "support/Gallery.h"

namespace {

using rt::Value;

// It lives as long as it shows.
struct Showing : rt::Container {
    rt::Ref<game::gs::PopupFactory> factory;
    rt::Ref<game::gs::Popup> popup;
};

void show(test::Player& game, const char* name) {
    game.toHub(60);
    const Value popups = rt::parseJson(rt::runtime().package().read("server/popups.json").value());
    const Value campaign = Value::object({{"popup", popups[name]}});
    const rt::Size stage = game.stage().size();
    auto& showing = game.stage().add<Showing>();
    showing.add<rt::Quad>(stage.width, stage.height, rt::Color(0)).setAlpha(0.8f);

    auto& services = game::Singleton::gs().services();
    showing.factory = game::gs::PopupFactory::create(services.get<game::gs::SystemServices>(),
                                                     services.get<game::gs::CacheManager>());
    showing.factory->updateFileCache(showing.factory->getFilesForEvent(campaign));
    game.wait(0.5);
    showing.popup = showing.factory->buildPopup(campaign);
    rt::Container& panel = showing.popup->displayObject();
    panel.setPosition((stage.width - panel.width()) / 2, (stage.height - panel.height()) / 2);
    showing.addChild(panel);
}

test::Exhibit exhibit(const char* name) {
    return {name, [name](test::Player& game) { show(game, name); }, {.settleSeconds = 0.1}};
}

const test::Exhibit POPUPS[] = {exhibit("welcome"),       exhibit("basket"),  exhibit("sofa"),
                                exhibit("tea"),           exhibit("thanks"),  exhibit("starter"),
                                exhibit("starter_badge"), exhibit("savings"), exhibit("savings_badge"),
                                exhibit("promo_code")};

}  // namespace
