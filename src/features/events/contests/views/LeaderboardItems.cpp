#include "features/events/contests/views/LeaderboardItems.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/popups/EventPopup.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/RewardElement.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/social/pictures/Portrait.h"
#include "features/store/SubscriptionManager.h"
#include "runtime/display/FrameClip.h"
#include "services/assets/AssetManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ThemeManager.h"
#include "services/texts/NameText.h"

#include <numbers>

namespace game {

GSLeaderboardItem::GSLeaderboardItem(const EventDef& event, GSUserInfo user, std::string_view layoutName)
    : UIBuilderUIElement(NAME, event.layoutOf(UIBuilderPopup::POPUP_NAME_LEADERBOARD_ITEM, layoutName),
                         Scaling::ToParent),
      _event(event), _user(std::move(user)) {}

std::string AvatarsManager::portraitOf(const GSUserInfo& user) const {
    const auto& [name, photo, asset, data, isNameMadeUp] = user.display;
    if (enabled() && user.isMe) return selectedPortrait();
    if (enabled() && !data["selectedAvatar"].isNothing()) return portraitAt(data["selectedAvatar"].toInt());
    // For a bot the server sends the name of a picture. Some of these pictures are replaced by avatars.
    const rt::Value bots = BootstrapConfig::getConfig(ConfigsNames::AVATARS_GS_BOTS);
    for (const auto& [fragment, avatarId] : bots["replaceAvatarList"].members())
        if (enabled() && asset.find(fragment) != asset.npos)
            return getAvatarAssetIdFromAvatarIdString(avatarId.text());
    return asset.empty() && photo.empty() ? std::string(DEFAULT_PORTRAIT) : asset;
}

void GSLeaderboardItem::showPortrait(rt::Image& portrait, const GSUserInfo& user) {
    const std::string asset = Singleton::avatarsManager().portraitOf(user);
    if (Singleton::assetManager().hasTexture(asset)) return RewardElement::showIcon(portrait, asset);
    Portrait::show({.photoUrl = user.display.imageUrl}, portrait);
}

// Shortens a long name, so that the text does not become too small to read.
void GSLeaderboardItem::showName(rt::TextField& field, const GSUserInfo& user) {
    constexpr float SMALLEST_SHARE = 0.65f;
    std::string name = nameOf(user);
    field.setText(name);
    while (name.size() > 1 && field.shownSize() < SMALLEST_SHARE * field.format().size) {
        while ((name.back() & 0xc0) == 0x80) name.pop_back();
        name.pop_back();
        field.setText(std::string(name).append("…"));
    }
}

std::string GSLeaderboardItem::nameOf(const GSUserInfo& user) {
    if (user.isMe) return localized("you_label");
    const std::string& name = user.display.name;
    if (name.empty() || name.starts_with("vantor")) return localized("event_leaderboard_neighbour");
    return user.hasNameOfTheTownsfolk() ? nameText(name) : name;
}

bool GSLeaderboardItem::wearsTheSubscribersFrame(const GSUserInfo& user) {
    using Subscriber = ThemeManager::Subscriber;
    const bool subscribes = user.isMe
                                ? Singleton::subscriptionManager().isSubscriptionActive()
                                : user.display.data["subscriptionEndTime"].toDouble() > EventClock::now();
    return subscribes && Singleton::themeManager().validateThemeCondition(
                             "leaderboard", user.isMe ? Subscriber::ThePlayer : Subscriber::AFriend);
}

rt::Value GSLeaderboardItem::legendTitleOf(std::string_view eventId) {
    const Quest* quest = Singleton::questManager().getEventQuest(eventId);
    const Requirement* requirement = quest ? quest->requirement() : nullptr;
    const rt::Value titles = BootstrapConfig::getConfig(ConfigsNames::LEGEND_TITLES_CONFIG);
    for (const auto& [key, entry] : titles.members())
        if (requirement && (requirement->objectType() == key || requirement->checkDataType(key)))
            return rt::Value(entry).set("objectType", requirement->objectType());
    return {};
}

void GSLeaderboardItem::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("portrait", _portrait);
    b.need("playerName", _playerName);
    b.maybe("itemBackground", _itemBackground);
    b.maybe("itemBackgroundMe", _itemBackgroundMe);
    b.maybe("ribbonFirst", _ribbonFirst);
    b.maybe("ribbon", _ribbon);
    b.maybe("rank", _rank);
    b.maybe("rewardChest", _rewardChest);
    b.maybe("icon", _icon);
    b.maybe("score", _score);
    b.maybe("boostIcon", _boostIcon);
    b.maybe("header", _header);
    b.maybe("title", _title);
    b.maybe("itemBackgroundVip", _subscriberFrame[0]);
    b.maybe("portraitBackgroundVip", _subscriberFrame[1]);
    b.maybe("vipCrown", _subscriberFrame[2]);
    b.maybe("playerInfoButton", _playerInfoButton);
    b.maybe("rewardsContainerButton", _rewardsContainerButton);
    b.maybe("rewardsContainer", _rewardsContainer);
}

void GSLeaderboardItem::build() {
    UIBuilderUIElement::build();
    if (_itemBackground && _itemBackgroundMe) {
        _itemBackgroundMe->setVisible(_user.isMe);
        _itemBackground->setVisible(!_user.isMe);
    }
    showName(*_playerName, _user);
    showPortrait(*_portrait, _user);
    if (_rank) _rank->setText(std::to_string(_user.rank + 1));
    if (_score) _score->setText(std::to_string(shownScore()));
    showQuest();
    showLegendTitle();
    showTier();
    prepareRewardsFace();
    applyVIPChanges();
    on(bus(), NotificationType::SUBSCRIPTION_STATE_CHANGED, [this] { applyVIPChanges(); });
}

void GSLeaderboardItem::showQuest() {
    const EventDef* origin = Singleton::eventManager().getConfiguredEvent(_user.origin);
    const EventDef& counted = _event.getQuestObject().isObject() || !origin ? _event : *origin;
    const std::string icon = counted.playIcon.empty() ? EventPopup::questIconOf(counted) : counted.playIcon;
    if (_icon && !icon.empty()) RewardElement::showIcon(*_icon, icon);

    const Quest* quest = counted.getQuest();
    const double boostEnd = !_user.isMe ? _user.display.data["boostEndTimes"][_event.id].toDouble()
                            : quest     ? double(quest->boostEndTime())
                                        : 0;
    if (_boostIcon) _boostIcon->setVisible(boostEnd > EventClock::now());
}

void GSLeaderboardItem::showLegendTitle() {
    const rt::Value legend =
        _header && _title ? legendTitleOf(_event.getQuest() ? _event.id : _user.origin) : rt::Value();
    if (legend.isAbsent()) return;
    _title->setText(localized(legend["title"].text()));
    std::string header = legend.has("header") ? localized(legend["header"].text()) : "";
    if (legend["header"] == "event_dizzyoff_legends_4") {
        const rt::Value visuals = BootstrapConfig::getConfig(ConfigsNames::GOAL_VISUAL_CONFIG);
        header.append(" ").append(
            localized(visuals["Drink Collection"]["goalText"][legend["objectType"].text()].text()));
        header.append(" ").append(localized("event_dizzyoff_legends_45"));
    }
    _header->setText(header);
}

void GSLeaderboardItem::showTier() {
    const bool isFirst = _user.rank == 0;
    if (_ribbonFirst) _ribbonFirst->setVisible(isFirst);
    if (_ribbon) _ribbon->setVisible(!isFirst);
    if (_rank) _rank->setVisible(!isFirst);

    const Standings* standings = _event.standings();
    const std::optional<std::size_t> index = isFirst     ? 0
                                             : standings ? standings->tierOf(_user.rank)
                                                         : std::nullopt;
    if (_rewardChest) _rewardChest->setVisible(index.has_value());
    if (!index) return;
    const Tier& tier = tierAt(*index);
    if (_rewardChest) RewardElement::showIcon(*_rewardChest, tier.chest);
    if (!_ribbon || !_rank || tier.ribbon.empty()) return;
    RewardElement::showIcon(*_ribbon, tier.ribbon);
    _rank->setColor(tier.rankColor);
}

void GSLeaderboardItem::applyVIPChanges() {
    const bool isShown = wearsTheSubscribersFrame(_user);
    for (rt::DisplayObject* frame : _subscriberFrame)
        if (frame) frame->setVisible(isShown);
}

// ---- the prizes on the back ----

void GSLeaderboardItem::prepareRewardsFace() {
    if (!_playerInfoButton || !_rewardsContainerButton || !_rewardsContainer) return;
    if (const Standings* standings = _event.standings()) _rewards = standings->getRewardsForRank(_user.rank);
    _rewardsContainerButton->setVisible(false);
    _playerInfoButton->setTouchable(BootstrapConfig::getFeaturesConfig()->checkRewardsUI &&
                                    !_rewards.empty());
    tap(_playerInfoButton, [this] { showFace(_rewardsContainerButton); });
    tap(_rewardsContainerButton, [this] { showFace(_playerInfoButton); });
}

// Creates the prizes only when the player turns the row over, as most rows are never turned.
void GSLeaderboardItem::showFace(const ContainerButton* face) {
    constexpr float WIDTH = 320, SCALE = 0.52f;
    if (!_rewards.empty())
        EventPopup::showPrizes(*_rewardsContainer, std::exchange(_rewards, {}), WIDTH, SCALE);
    for (ContainerButton* side : {_playerInfoButton, _rewardsContainerButton}) side->setVisible(side == face);
}

// ---- the league ----

WeekendLeagueLeaderboardItem::WeekendLeagueLeaderboardItem(const EventDef& event, const GSUserInfo& user)
    : GSLeaderboardItem(event, user,
                        user.weekendLeagueDisqualified   ? "weekend_league_leaderboard_item_eliminated"
                        : user.weekendLeagueInDangerZone ? "weekend_league_leaderboard_item_danger"
                                                         : "weekend_league_leaderboard_item") {}

void WeekendLeagueLeaderboardItem::showTier() {
    if (!_sprite) return;
    if (rt::DisplayObject* frame = _sprite->find("safeFrame")) frame->setVisible(_user.rank != 0);
    if (rt::DisplayObject* frame = _sprite->find("firstPlaceFrame")) frame->setVisible(_user.rank == 0);
    if (auto* frame = _sprite->find<rt::Image>("frameImage"))
        RewardElement::showIcon(*frame,
                                _user.isMe ? "playerFramePink_wleagues" : "playerFrameGreen_wleagues");
    if (auto* plate = _sprite->find<rt::Image>("playerPositionImage"); plate && _user.isMe)
        RewardElement::showIcon(*plate, "playerPosition_wleagues");
}

// ---- a team ----

void TeamLeaderboardItem::showTier() {
    const auto* badges = _sprite->find<rt::Container>("rankStuff");
    if (!badges) return GSLeaderboardItem::showTier();
    const int place = _user.rank + 1, last = int(badges->children().size());
    auto& badge =
        part<rt::Container>(*badges, std::string("rank_").append(std::to_string(std::min(place, last))));
    for (const auto& other : badges->children()) other->setVisible(other.get() == &badge);
    if (place >= last) part<rt::TextField>(badge, "rankText").setText(std::to_string(place));
    part(*_sprite, "goldFrame").setVisible(place == 1);
    if (_rewardChest) _rewardChest->setVisible(place == 1);
    if (place == 1) shine(badge);
}

void TeamLeaderboardItem::shine(rt::Container& badge) {
    constexpr double PAUSE = 5, SPARKLE_AFTER = 4.5;
    constexpr float TURN = 2 * std::numbers::pi_v<float>;
    const rt::Rect medal = badge.children().front()->bounds();
    std::vector<rt::Texture> frames{texture("event_team_golden_badge")};
    for (char frame = '1'; frame <= '5'; ++frame)
        frames.push_back(texture(std::string("event_team_golden_badge").append(1, frame)));
    auto& glint = badge.add<rt::FrameClip>(std::move(frames));
    glint.setSize(medal.width, medal.height);
    glint.setPosition(medal.origin());
    glint.setLoopDelay(PAUSE);
    glint.play();

    auto& sparkle = badge.add<rt::Image>(texture("sparkleVIP"));
    sparkle.alignPivot();
    sparkle.setPosition(medal.origin() + rt::Point{0.7f * medal.width, 0.01f * medal.height});
    sparkle.setScale(0.75f);
    sparkle.setAlpha(0);
    rt::Timeline& twinkle = timeline();
    twinkle.wait(SPARKLE_AFTER);
    twinkle.append(sparkle, 1).alpha(1).scale(1).by(rt::Property::Rotation, TURN).ease(rt::ease::Linear);
    twinkle.append(sparkle, 1).alpha(0).scale(0.75f).by(rt::Property::Rotation, TURN).ease(rt::ease::Linear);
    twinkle.endless();
}

}  // namespace game
