// News that a player shares on the social network.
#include "data/formats/Json.h"
#include "features/social/FacebookManager.h"
#include "features/social/network/FeedDef.h"
#include "features/social/requests/GameSocialHelper.h"
#include "runtime/net/Http.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/config/BootstrapConfig.h"

namespace game {

using rt::Value;

namespace {

// The network's names for a piece of news: what the player did, and the object that they did it to.
struct Action {
    std::string_view name, parameter, object;
    enum class Query { None, Params } query = Query::Params;
};
constexpr std::pair<std::string_view, Action> ACTIONS[] = {
    {GameSocialHelper::OG_COMPLETE_LEVEL_BOSS, {"defeat", "boss", "boss"}},
    {GameSocialHelper::OG_COMPLETE_LEVEL, {"complete", "level", "level"}},
    {GameSocialHelper::OG_COMPLETE_WORLD, {"complete", "world", "world"}},
    {GameSocialHelper::OG_COMBINE_PIECE, {"combine", "special_piece", "special_piece"}},
    {GameSocialHelper::OG_GIVE_LIFE, {"give", "life", "life", Action::Query::None}},
    {GameSocialHelper::OG_PASS_MAP, {"surpass"}},  // for these two, the caller passes all parameters
    {GameSocialHelper::OG_PASS_LIST, {"beat"}}};

std::string queryOf(const GameSocialHelper::Params& params) {
    std::string query;
    for (const auto& [key, value] : params)
        query.append(query.empty() ? "?" : "&")
            .append(rt::urlEncode(key))
            .append("=")
            .append(rt::urlEncode(value));
    return query;
}

std::pair<std::string, Value> actionFor(std::string_view type, const GameSocialHelper::Params& params) {
    const auto* found = std::ranges::find(ACTIONS, type, &std::pair<std::string_view, Action>::first);
    Value parameters = Value::object();
    if (found == std::end(ACTIONS)) return {std::string(type), parameters};
    const Action& action = found->second;
    if (action.object.empty())
        for (const auto& [key, value] : params) parameters.set(key, value);
    else
        parameters.set(action.parameter, Singleton::gameConfig().FB_OG_URL + std::string(action.object) +
                                             (action.query == Action::Query::Params ? queryOf(params) : ""));
    return {std::string(action.name), parameters};
}

GameSocialHelper::Callback trackedAs(std::string_view what, GameSocialHelper::Callback success) {
    return [what = std::string(what), success = std::move(success)](const Value& result) {
        Singleton::trackingManager().socialShare(what);
        if (success) success(result);
    };
}

std::string filled(std::string text, const GameSocialHelper::Replacements& replacements) {
    for (const auto& [key, value] : replacements)
        if (const std::size_t at = text.find("<" + key + ">"); at != text.npos)
            text.replace(at, key.size() + 2, value);
    return text;
}

}  // namespace

bool GameSocialHelper::mayPublish(const Callback& failure) const {
    if (!isReady(failure)) return false;
    if (FacebookManager::instance().publishPermissions()) return true;
    if (failure) failure(Value::object({{"response", "permissions denied"}}));
    return false;
}

void GameSocialHelper::publishFeed(Text type, const std::string& target, const Replacements& replacements,
                                   Callback success, Callback failure) {
    if (!mayPublish(failure)) return;
    const Value entry = BootstrapConfig::getConfig(ConfigsNames::FEEDS_CONFIG)[type];
    FeedDef feed = rt::readRecord<FeedDef>(entry);
    if (!entry.isObject() || (feed.targeted != 0 && target.empty())) {
        if (failure) failure(nullptr);
        return;
    }
    for (std::string* text : {&feed.name, &feed.caption, &feed.description})
        *text = filled(std::move(*text), replacements);
    Value params = feed.feedParams();
    if (feed.targeted != 0) params.set("to", target);
    params.set("actions", rt::toJson(Value::object({{"link", feed.link}, {"name", feed.action}})));
    FacebookManager::instance().publishFeed(params, trackedAs(type, std::move(success)), std::move(failure));
}

void GameSocialHelper::publishAction(Text type, const Params& params, Explicit isExplicit, Callback success,
                                     Callback failure) {
    if (!mayPublish(failure)) return;
    auto [action, parameters] = actionFor(type, params);
    if (isExplicit == Explicit::Yes)
        parameters.set(
            Singleton::buildConfig().MOBILE_BUILD ? "fb:explicitly_shared" : "fb_explicitly_shared", "true");
    FacebookManager::instance().publishAction(action, parameters, trackedAs(action, std::move(success)),
                                              std::move(failure));
}

void GameSocialHelper::shareAction(Text type, const Params& params, Callback success, Callback failure) {
    if (!mayPublish(failure)) return;
    const auto [action, parameters] = actionFor(type, params);
    FacebookManager::instance().shareAction(action, parameters, trackedAs(action, std::move(success)),
                                            std::move(failure));
}

}  // namespace game
