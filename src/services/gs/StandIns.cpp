// The classes of this folder's stand-ins. A real service takes its line into its own file.
#include "runtime/display/Quad.h"
#include "services/gs/core/APIError.h"
#include "services/gs/live/CompanionMessagesNotifier.h"
#include "services/gs/popup/PopupFactory.h"

namespace game::gs {
namespace {

const Injectable<DefaultCompanionMessagesNotifier> COMPANION_MESSAGES{
    "com.vantor.gs.companion.DefaultCompanionMessagesNotifier"};

// A plain box of the right size.
class BarePopup : public Popup {
public:
    explicit BarePopup(rt::Value data) : _data(std::move(data)) {}

    bool isLoaded() const override { return true; }
    bool hasDisplayObject() const override { return true; }
    rt::Container& displayObject() const override { return *_base; }
    const rt::Value& data() const override { return _data; }
    std::optional<std::string> getText(std::string_view) const override { return {}; }
    void removeAsset(std::string_view) override {}
    void swapAsset(std::string_view) override {}
    void rearm() override {}
    void dispose() override { endScopes(); }

private:
    void build() override {
        Popup::build();
        _base->add<rt::Quad>(_data["width"].toFloat(), _data["height"].toFloat(), rt::Color(0x335577));
    }

    const rt::Value _data;
    const rt::Ref<rt::Container> _base = rt::make<rt::Container>();
};

class BarePopupFactory : public PopupFactory {
public:
    Files getFilesForEvent(const rt::Value&) const override { return {}; }
    void updateFileCache(const Files&) override {}
    bool filesValid(const Files&) const override { return true; }
    bool filesLoaded(const Files&) const override { return true; }
    rt::Ref<Popup> buildPopup(const rt::Value& campaign) override {
        if (!campaign["popup"].isObject()) throw APIError("The campaign has no popup");
        return rt::make<BarePopup>(campaign["popup"]);
    }
};

}  // namespace

rt::Ref<PopupFactory> PopupFactory::create(SystemServices&, CacheManager&) {
    return rt::make<BarePopupFactory>();
}

}  // namespace game::gs
