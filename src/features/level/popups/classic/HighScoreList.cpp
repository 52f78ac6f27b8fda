#include "features/level/popups/classic/HighScoreList.h"

#include "data/Log.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/VantorIdentityManager.h"
#include "features/social/pictures/SocialMugshotFetcher.h"
#include "features/store/SubscriptionManager.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"

namespace game {

namespace {

constexpr float ITEM_SCALE = 1.2f;

class HighScoreItemFactory : public IScrollItemFactory {
    rt::Ref<rt::DisplayObject> createScrollItem(std::string_view instanceName) override {
        const auto item = rt::make<HighScoreItem>();
        item->setName(instanceName);
        item->setScale(ITEM_SCALE);
        return item;
    }
};

HighScoreEntry rival(const LevelDef& level, std::string name, std::size_t star, double lead,
                     std::string asset) {
    const int threshold = star < level.scores.size() ? level.scores[star] : 0;
    return {.name = std::move(name), .score = int(threshold + threshold * lead), .asset = std::move(asset)};
}

}  // namespace

void HighScoreItem::bind(rt::Binder& b) {
    b.need("portrait", _portrait);
    b.need("portraitBackground", _portraitBackground);
    b.need("crownVip", _crownVip);
    b.need("pinthing", _pinthing);
    b.need("friend_name", _friend_name);
    b.need("friend_score", _friend_score);
    b.need("scorerank", _scorerank);
    b.need("heart_send", _heart_send);
}

void HighScoreItem::init(const HighScoreEntry& entry, int rank) {
    constexpr auto KEEP = rt::Image::Fit::KeepSize;
    _heart_send->setVisible(false);
    if (rank != 1) _pinthing->setTexture(texture("level_scores_scrollview_rank_2"), KEEP);
    _friend_name->setText(entry.name);
    _friend_score->setText(std::to_string(entry.score.value_or(0)));
    _scorerank->setText(std::to_string(rank));
    _crownVip->setVisible(entry.vip);
    if (entry.vip) _portraitBackground->setTexture(texture("vip_frame_picture"), KEEP);
    if (!entry.asset.empty()) return _portrait->setTexture(texture(entry.asset), KEEP);
    auto& pictures = SocialMugshotFetcher::instance();
    const auto show = guarded([this](const rt::Texture& picture) { _portrait->setTexture(picture, KEEP); });
    entry.photoUrl.empty() ? pictures.fetchMugshotById(entry.id, show)
                           : pictures.fetchMugshot(entry.photoUrl, show);
}

HighScoreList::HighScoreList(const LevelDef& level, int scoreJustMade)
    : ScrollingContainer(
          std::make_unique<HighScoreItemFactory>(),
          {.kind = rt::Arrangement::Horizontal, .gap = 10, .padding = {.left = 10, .top = 20, .right = 1}}),
      _rivals{rival(level, "Zelvin", 2, 0.25, "fb_portrait_zelvin"),
              rival(level, "Wenna", 2, 0.1, "fb_portrait_wenna"),
              rival(level, "Rasko", 1, 0.25, "fb_portrait_rasko"),
              rival(level, "Bibbo", 0, 0.25, "fb_portrait_bibbo")},
      _level(level.numericId), _scoreJustMade(scoreJustMade) {}

void HighScoreList::build() {
    ScrollingContainer::build();
    setOptions({.vertical = false, .scrollBar = false});
    SocialDataManager::instance().friends().getFriendsScoresByLevel(
        _level, guarded([this](const std::vector<FriendScore>& friends) {
            std::vector<HighScoreEntry> entries;
            for (const auto& [id, name, photoUrl, score, vip] : friends)
                entries.push_back({id, name, score, photoUrl, "", vip});
            show(entries.empty() ? _rivals : std::move(entries));
        }));
}

HighScoreEntry HighScoreList::ownEntry() const {
    const SocialProfile& me = SocialDataManager::instance().me().profile();
    HighScoreEntry own{.id = me.fbUid, .name = me.firstName};
    if (!Singleton::socialInterface().isFacebookConnected()) {
        own.name = Singleton::textManager().getText("you_label");
        if (VantorIdentityManager::instance().connected())
            own.photoUrl = VantorIdentityManager::instance().displayImage();
        else
            own.asset = "fb_portrait_orlo";
    }
    const int best = Singleton::user().getLevelScore(_level);
    own.score = best != 0 ? best : _scoreJustMade;
    own.vip = Singleton::subscriptionManager().isSubscriptionActive();
    return own;
}

void HighScoreList::show(std::vector<HighScoreEntry> entries) {
    entries.push_back(ownEntry());
    for (HighScoreEntry& entry : entries)
        if (!entry.score) entry.score = 300 + rt::runtime().random().below(1000);
    std::ranges::stable_sort(entries, std::greater(), &HighScoreEntry::score);
    for (int rank = 1; rank <= std::min(LAST_RANK, int(entries.size())); ++rank) {
        const HighScoreEntry& entry = entries[std::size_t(rank - 1)];
        if (entry.name == "Facebook User")
            rt::getLogger("HighScoreList").info("[LevelCompletePopup] un-named facebook user found");
        else
            static_cast<HighScoreItem*>(addScrollItem("inviteItem_" + std::to_string(rank)))
                ->init(entry, rank);
    }
}

}  // namespace game
