#include "features/rewards/RewardRows.h"

namespace game {

void arrangeRewards(rt::Container& box, const Rewards& rewards) {
    constexpr int ONE_ROW = 5;
    const rt::Size room = box.localBounds().size();
    box.removeChildren();
    const int count = int(rewards.size()), rows = count > ONE_ROW ? 2 : 1,
              columns = (count + rows - 1) / rows;
    const rt::Size cell{room.width / float(columns), room.height / float(rows)};
    for (int i = 0; i < count; ++i) {
        auto& element = box.add<RewardElement>(rewards[i], RewardElement::PLAIN_LAYOUT);
        const rt::Rect own = element.localBounds();
        element.setPivot(own.center());
        element.setScale(0.9f * std::min(cell.width / own.width, cell.height / own.height));
        const int row = i / columns, inThisRow = std::min(columns, count - row * columns);
        element.setPosition((float(i % columns) - float(inThisRow - 1) / 2) * cell.width,
                            (float(row) - float(rows - 1) / 2) * cell.height);
    }
}

void RewardStoreElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("image", _image);
    b.need("background", _background);
    b.need("text", _text);
}

void RewardStoreElement::build() {
    constexpr std::pair<std::string_view, rt::Color> COLOR_OF_RARITY[] = {
        {Rewarder::REWARD_R_COMP_COMMON, 0xfff130},
        {Rewarder::REWARD_R_COMP_UNCOMMON, 0xff8649},
        {Rewarder::REWARD_R_COMP_RARE, 0xff3528}};
    UIBuilderUIElement::build();
    RewardElement::showIcon(*_image, _reward.asset);
    for (const auto& [type, color] : COLOR_OF_RARITY)
        if (_reward.type == type) _text->setColor(color);
    _background->setVisible(_chances == Chances::High);
    _text->setVisible(_chances == Chances::High);
    if (_chances == Chances::Usual) setScale(0.7f);
}

}  // namespace game
