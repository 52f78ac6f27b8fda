#include "features/album/packs/StickerRewardClaimPopup.h"

#include "features/album/StickerManager.h"
#include "features/album/packs/StickerShow.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/Rewarder.h"
#include "runtime/display/Image.h"

namespace game {

static const RewardPopupClasses::Entry ENTRY{Rewarder::REWARD_COLLECTION_STICKER,
                                             [](const RewardDef& sticker, const RewardOccasion&) {
                                                 return rt::make<StickerRewardClaimPopup>(sticker.name);
                                             }};

void StickerRewardClaimPopup::init() {
    UIBuilderPopup::init();
    const StickerDef* sticker = Singleton::stickerManager().getStickerDef(_stickerId);
    if (!sticker) return closePopUp();
    _picture = SceneLease::loadedAtOnce({sticker->atlas()});

    rt::DisplayObject& placeholder = part(*_sprite, "stickerPlaceholder");
    auto& image = placeholder.parent()->add<rt::Image>(texture(_stickerId));
    image.alignPivot();
    image.setScale(placeholder.width() / image.width());
    image.setPosition(placeholder.bounds().center());
    placeholder.dispose();

    const RewardDef reward = StickerManager::rewardOf(*sticker);
    StickerShow::shimmer(image, sticker->isHolo());
    StickerShow::describe(*_sprite, reward);
    const std::string_view tune = StickerShow::soundOf(reward);
    playSound(tune.empty() ? "hm_sfx_star_levelcomplete_sparkle" : tune);
    playLayoutTweens("reveal");
    buttonEvent("stickerButton", [this] { closePopUp(); });
}

}  // namespace game
