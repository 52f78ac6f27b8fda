#include "services/device/social/Facebook.h"

#include "data/Log.h"
#include "services/ServicesManager.h"
#include "services/device/social/EmulatedFacebook.h"
#include "services/device/social/NativeFacebook.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Facebook");

struct ChosenFacebook : rt::Object {
    static constexpr rt::Name NAME = "Facebook";

    void build() override {
        try {
            chosen = rt::make<NativeFacebook>(NativeFacebook::openBridge());
        } catch (const std::runtime_error& error) {
            LOG.debug("%s", error.what());
            chosen = rt::make<EmulatedFacebook>();
        }
    }

    rt::Ref<Facebook> chosen;
};

void require(bool holds, const std::string& otherwise) {
    if (!holds) throw ArgumentError(otherwise);
}

std::string upperCase(std::string text) {
    for (char& letter : text) letter = char(std::toupper(std::uint8_t(letter)));
    return text;
}

}  // namespace

Facebook& Facebook::instance() {
    return *Singleton::service<ChosenFacebook>().chosen;
}

void Facebook::loginWithPublishPermissions(const Permissions& permissions, int defaultAudience) {
    require(!permissions.empty(), R"("loginWithPublishPermissions" must receive at least one permission)");
    login({"loginWithPublishPermissions", permissions, defaultAudience});
}

void Facebook::limitedLoginWithPermissions(Text nonce, const Permissions& permissions) {
    require(!nonce.empty(), R"("limitedLoginWithPermissions" requires a valid nonce value)");
    login({"limitedLoginWithPermissions", permissions, nonce});
}

void Facebook::ui(const Value& params, SocialCallback callback) {
    require(!params.isNothing(), R"("params" must not be null)");
    require(params["method"].toBool(), R"("method" is a required parameter)");
    require(params["method"] != "share_open_graph", "share_open_graph method is no longer supported");
    require(!callback || callback.parameters == 2,
            "Invalid callback, should receive two arguments (status:uint, error:Object) instead of " +
                std::to_string(callback.parameters));
    showDialog(params, std::move(callback));
}

void Facebook::api(Text path, ApiArgument first, ApiArgument second, ApiArgument third) {
    const std::string invalid = "Invalid argument passed to Facebook.api(): ";
    require(!path.empty(), R"("path" is a requierd parameter)");
    SocialCallback callback;
    Value method, params;
    for (const ApiArgument* argument : {&first, &second, &third}) {
        if (const auto* function = std::get_if<SocialCallback>(argument)) {
            if (!*function) break;
            require(!callback, invalid + "function Function() {}");
            require(function->parameters == 1,
                    "Invalid callback, should receive one argument (response:Object) instead of " +
                        std::to_string(function->parameters));
            callback = *function;
            continue;
        }
        const Value& value = std::get<Value>(*argument);
        if (!value.toBool()) break;
        Value& place = value.isText() ? method : params;
        require(place.isAbsent() && (value.isText() || value.isObject()), invalid + value.toString());
        place = value;
    }
    if (path.starts_with('/')) path.remove_prefix(1);
    graph(path, callback, params.isAbsent() ? Value::object() : params, upperCase(method.toString("GET")));
}

}  // namespace game
