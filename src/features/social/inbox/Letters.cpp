#include "features/social/inbox/Letters.h"

#include "data/StringUtil.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/pictures/Portrait.h"
#include "features/social/requests/GameSocialHelper.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/player/LifeManager.h"
#include "services/texts/TextManager.h"
#include "ui/popups/GenericPopup.h"

namespace game::Letters {

namespace {

// The text key of the gift's name.
std::string thingIn(const AbstractMessage& message) {
    return message.giftType == "uranium" ? "quest_uranium" : message.data["booster_name"].toString();
}

constexpr struct {
    std::string_view giftType, text, icon;
} KINDS[] = {{"life", "receive_lives_body", "heart"},
             {"request_life", "request_lives_body", "heart_ask"},
             {"coins", "receive_coins_body", "coin"},
             {"uranium", "receive_item_quantity", "gem"},
             {"booster", "receive_item_quantity", "friend_gift"},
             {"pregame_booster", "receive_item_quantity", "friend_gift"},
             {"unlimited_booster", "generic_gift_key", "friend_gift"},
             {"unlimited_lives", "receive_infinite_lives", "unlimited_lives_icon_reward"}};

const auto* kindOf(const AbstractMessage& message) {
    const auto* kind =
        std::ranges::find(KINDS, message.giftType, [](const auto& each) { return each.giftType; });
    return kind == std::end(KINDS) ? nullptr : kind;
}

}  // namespace

static bool isFromTheGame(const AbstractMessage& message) {
    return message.sender == GameSocialHelper::FROM_ADMIN || message.sender.empty() || message.sender == "0";
}

bool isGift(const AbstractMessage& message) {
    return kindOf(message) != nullptr;
}

bool mustWait(const AbstractMessage& message) {
    LifeManager& lives = Singleton::lifeManager();
    const bool isEndless = lives.infiniteActive(), hasRoom = lives.canSpawnMoreLife() && !isEndless;
    if (message.giftType != GameSocialHelper::RQ_TYPE_LIFE || hasRoom) return false;
    TextManager& texts = Singleton::textManager();
    rt::make<GenericPopup>(
        texts.getText(isEndless ? "lives_unlimited_title" : "social_hearts_full_title"),
        texts.getText(isEndless ? "social_hearts_endless_body" : "social_hearts_full_body"))
        ->displayPopUp();
    return true;
}

bool canBeAnswered(const AbstractMessage& message) {
    const bool isWish = message.giftType == GameSocialHelper::RQ_TYPE_REQUEST_LIFE;
    return !isWish || isFromTheGame(message) || GameSocialHelper::canSendLifeRequest(message.sender);
}

std::size_t count() {
    return std::size_t(std::ranges::count_if(InboxManager::instance().data(),
                                             [](const auto& message) { return canBeAnswered(*message); }));
}

std::string senderOf(const AbstractMessage& message) {
    TextManager& texts = Singleton::textManager();
    if (isFromTheGame(message)) return texts.getText("mail_row_subject_admin");
    const Friend* known = SocialDataManager::instance().friends().getFriends().find(message.sender);
    if (!known) return texts.getText("mail_row_subject_SINGULAR");
    return rt::StringUtil::cleanSpecialChars(firstWordOf(known->name));
}

std::string textOf(const AbstractMessage& message) {
    const auto* kind = kindOf(message);
    if (!kind) return message.body;
    TextManager& texts = Singleton::textManager();
    const std::string thing = thingIn(message);
    return texts.getText(kind->text, message.data["amount"].toInt(1),
                         thing.empty() ? thing : texts.getText(thing));
}

std::string_view iconOf(const AbstractMessage& message) {
    const auto* kind = kindOf(message);
    return kind ? kind->icon : "mail_open";
}

void showPortrait(const AbstractMessage& message, rt::Image& portrait) {
    if (isFromTheGame(message))
        return portrait.setTexture(Singleton::assetManager().getTexture("fb_portrait_orlo"),
                                   rt::Image::Fit::KeepSize);
    Portrait::show(SocialDataManager::instance().friends().getFriend(message.sender), portrait);
}

}  // namespace game::Letters
