#include "features/album/packs/StickerShow.h"

#include "features/album/AlbumConfig.h"
#include "features/album/StickerManager.h"
#include "features/album/book/StickerElement.h"
#include "features/rewards/Rewarder.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/assets/AssetManager.h"
#include "services/texts/TextManager.h"

namespace game::StickerShow {
namespace {

using Rarities = StickerRarityTypes;

constexpr std::string_view SHEEN_NAME = "holoSheen";

rt::Texture texture(std::string_view name) {
    return Singleton::assetManager().getTexture(name);
}

// Covers a sticker, but is visible only on the sticker's own pixels.
class Sheen : public rt::Container {
public:
    explicit Sheen(rt::Image& sticker) : _sticker(sticker) {}

private:
    void build() override {
        Container::build();
        setName(SHEEN_NAME);
        setTouchable(false);
        const rt::Size size = _sticker.get()->box();
        const auto stencil = rt::make<rt::Image>(_sticker.get()->texture());
        stencil->setBox(size);
        setMask(stencil);
        auto& light = add<rt::Image>(texture("holo_sheen"));
        light.setBox(size);
        light.setX(-size.width);
        tween(light, 1.1).x(size.width).ease(rt::ease::SineInOut).endless().repeatDelay(0.7);
        everyFrame(
            [this](double) { _sticker.with([this](rt::Image& below) { setMatrix(below.matrix()); }); });
        setMatrix(_sticker.get()->matrix());
    }

    rt::Weak<rt::Image> _sticker;
};

}  // namespace

void shimmer(rt::Image& sticker, bool isHolo) {
    if (rt::DisplayObject* before = sticker.parent()->childByName(SHEEN_NAME)) before->dispose();
    if (isHolo) sticker.parent()->add<Sheen>(sticker);
}

std::string_view soundOf(const RewardDef& sticker) {
    if (sticker.rarity == Rarities::HOLO) return "hm_sfx_sticker_holo";
    return sticker.rarity == Rarities::RARE || sticker.rarity == Rarities::SUPER_RARE ? "hm_sfx_sticker_rare"
                                                                                      : "";
}

void describe(rt::Container& layout, const RewardDef& reward) {
    const bool isSticker = reward.type == Rewarder::REWARD_COLLECTION_STICKER;
    const std::string art(StickerElement::artOfRarity(reward.rarity));
    const auto write = [&](std::string_view field, const std::string& key) {
        if (auto* text = layout.find<rt::TextField>(field))
            text->setText(Singleton::textManager().getText(key));
    };
    write("stickerName", isSticker ? StickerDef::normalIdOf(reward.name) + "-name" : "reward_title");
    write("rarityText", isSticker ? "sticker_rarity_" + art : "reward_message");
    if (auto* stars = layout.find<rt::Image>("rarityStars")) {
        stars->setTexture(texture("sticker_stars_" + art), rt::Image::Fit::KeepSize);
        stars->setVisible(isSticker);
    }
}

}  // namespace game::StickerShow
