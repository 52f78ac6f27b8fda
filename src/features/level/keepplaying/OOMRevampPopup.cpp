#include "features/level/keepplaying/OOMRevampPopup.h"

#include "board/definitions/GameObjectType.h"
#include "board/session/GameController.h"
#include "features/level/keepplaying/AreYouSureRevampPopup.h"
#include "features/level/popups/shared/GoalPieces.h"
#include "features/rewards/FirstTryWinConfigVO.h"
#include "features/rewards/RewardElement.h"
#include "features/store/StoreUtils.h"
#include "runtime/controls/Group.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/texts/TextManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"
#include "ui/effects/armatures/SkelrigElement.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/PopupClasses.h"

namespace game {

namespace {

constexpr float SCALE_BELOW_TOP_BAR = 0.9f;
constexpr float CRATE_SCALE = 0.78f, HELICOPTER_SCALE = 0.925f * CRATE_SCALE, HELICOPTER_HEIGHT = 200;
constexpr float BANKING = 25 * std::numbers::pi_v<float> / 180;
constexpr double FLIGHT_SECONDS = 1, UNPACKING_SECONDS = 0.75;
constexpr double LONGEST_FALL = 1.5;  // after this time the crate counts as landed in any case

// The sign with what is left of the level's goals.
class OrderLeftElement : public RevampElement {
public:
    OrderLeftElement(std::string mode, bool hard)
        : RevampElement("OrderLeftElement", "ordersleft_revamp_element"), _mode(std::move(mode)),
          _hard(hard) {}

private:
    void bind(rt::Binder& b) override {
        b.need("ordersBlue", _ordersBlue);
        b.need("ordersRed", _ordersRed);
        b.maybe("signContainer", _signContainer);
        _pieces.bind(b);
    }
    void build() override {
        RevampElement::build();
        _ordersBlue->setVisible(!_hard);
        _ordersRed->setVisible(_hard);
        _pieces.show(GoalPieces::leftOn(Singleton::gameController().board(), _mode), _signContainer);
    }

    std::string _mode;
    bool _hard;
    GoalPieces _pieces;
    rt::DisplayObject *_ordersBlue = nullptr, *_ordersRed = nullptr, *_signContainer = nullptr;
};

struct InWords {
    std::string_view text;
    int left = 0;
};

// Counts what the sign has no icons for, so that the text can name it: a rival's tiles, flames, the goals of
// a dig, and the goals beyond the third.
std::vector<InWords> leftInWords(std::string_view mode) {
    GameController& game = Singleton::gameController();
    if (mode == "boss_battle")
        return {{"oom_tiles_left", game.objectiveManager()->goalDetails()["tilesLeft"]}};
    if (mode == "kitchen_fire")
        return {{"oom_flames_left",
                 int(std::ranges::count_if(game.board().objects(), [](const GameObject* piece) {
                     return piece->is(GameObjectType::FIRE);
                 }))}};
    if (const GoalPieces::Pieces listed = GoalPieces::leftOn(game.board(), mode))
        return {{"oom_goals_left", int(listed->size()) - GoalPieces::MOST}};
    if (mode != "dig") return {};
    int buried = 0, others = 0;
    for (const LevelRequirementDef& goal : game.board().goals) {
        const bool isTreasure = goal.object_type == GameObjectType::COLLECTIBLE_DIRT ||
                                goal.object_type == GameObjectType::BISCUIT_DIRT;
        (isTreasure ? buried : others) += std::max(goal.left(), 0);
    }
    return {{"oom_treasure_left", buried}, {"oom_pieces_left", others}};
}

// Adds the counts from `leftInWords` to the text. Only two lines fit, so two counts replace the text.
std::string withWhatIsLeft(std::string lines, std::string_view mode) {
    std::vector<InWords> counts = leftInWords(mode);
    std::erase_if(counts, [](const InWords& count) { return count.left <= 0; });
    if (counts.size() > 1) lines.clear();
    for (const auto& [text, left] : counts)
        lines.append(lines.empty() ? "" : "\n").append(Singleton::textManager().getText(text, left));
    return lines;
}

const PopupClasses::Entry ENTRY{OOMRevampPopup::NAME, [](const PopupContext& context) {
                                    return rt::make<OOMRevampPopup>(LevelPopup::levelOf(context));
                                }};

}  // namespace

OOMRevampPopup::OOMRevampPopup(LevelDef level)
    : KeepPlayingPopup(NAME, "OOM_revamp_popup", std::move(level),
                       BootstrapConfig::getFeaturesConfig()->oomDualButton) {}

void OOMRevampPopup::build() {
    KeepPlayingPopup::build();
    _offer = rt::make<ZivuzodeduController>(guarded([this] { onBundleBought(); }));
    if (!_offer->isValid()) return;
    _layoutName = "OOM_revamp_zivuzodedu_popup";
    _useX = false;
}

void OOMRevampPopup::bind(rt::Binder& b) {
    KeepPlayingPopup::bind(b);
    b.need("backgroundImage", _backgroundImage);
    b.need("headerBoundsImage", _headerBoundsImage);
    b.need("bubblesContainer", _bubblesContainer);
    b.need("starsReference", _starsReference);
    b.need("rewardsReference", _rewardsReference);
    b.need("signContainer", _signContainer);
    b.need("mainText", _mainText);
    b.need("costText", _priceTexts[0]);
    b.need("costShadowText", _priceTexts[1]);
    b.need("boardGiveUp", _boardGiveUp);
    b.maybe("giveUpButton2", _giveUpButton2);
    for (const auto& [size, header] : {std::pair{std::string("Big"), &_big}, {"Small", &_small}}) {
        b.maybe("headerBack" + size, header->back);
        b.maybe("raskoPosition" + size, header->raskoPosition);
        b.maybe("firePosition" + size, header->firePosition);
    }
    if (!_offer->isValid()) return;
    b.need("armaturePlaceHolder", _armaturePlaceHolder);
    b.need("zivuzodeduRewardsContainer", _zivuzodeduRewardsContainer);
    b.need("zivuzodeduButton", _zivuzodeduButton);
    b.need("newCost", _newCost);
    b.need("oldCost", _oldCost);
}

void OOMRevampPopup::init() {
    KeepPlayingPopup::init();
    tap(_giveUpButton2, [this] { onGiveUp(); });
    if (_giveUpButton2) _giveUpButton2->setVisible(!_useX);
    _boardGiveUp->setVisible(false);
    showWhatIsLeft();
    on(bus(), GameLoopEvent::BOARD_READY,
       [this] { showWhatIsLeft(); });  // a rival moves after the player's last move
    addStars(*_starsReference, false);
    addRewards(*_rewardsReference, GamePopupType::OOM);
    addSignContainer();
    setHeader();
    setBackground();
}

void OOMRevampPopup::showWhatIsLeft() {
    _mainText->setText(withWhatIsLeft(textByAttempt("oom_desc_"), _levelDef.mode));
}

void OOMRevampPopup::addSignContainer() {
    _signContainer->add<OrderLeftElement>(_levelDef.mode, _isHard);
}

void OOMRevampPopup::setBackground() {
    showColorScheme(*_backgroundImage);
    _headerBoundsImage->setTexture(texture(_isHard ? HARD_REWARDS_BACKGROUND : NORMAL_REWARDS_BACKGROUND),
                                   rt::Image::Fit::KeepSize);
    _bubblesContainer->setTint(_isHard ? COLOR_HARD : COLOR_NORMAL);
}

void OOMRevampPopup::setHeader() {
    const bool belowTopBar = FirstTryWinConfigVO::get()->showTopHud;
    const Header &shown = belowTopBar ? _small : _big, &unused = belowTopBar ? _big : _small;
    if (belowTopBar) _popup->setScale(_popup->scale() * SCALE_BELOW_TOP_BAR);
    if (unused.back) unused.back->dispose();
    if (!shown.raskoPosition) return;
    shown.raskoPosition
        ->add<SkelrigElement>(SkeletonAnimationName::OOM_RASKO, nullptr, SkelrigElement::Load::Yes)
        .seekAndPlay("OOM_Rasko_Loop");
    if (!shown.firePosition) return;
    shown.firePosition->addChild(addParticleField());
    Singleton::particleEffects().activatePresetEffects(*_particleField, {}, {"m80_fusespark_glow_orange"});
}

void OOMRevampPopup::onGiveUp() {
    if (!beginLeaving()) return;
    closePopUp();
    rt::make<AreYouSureRevampPopup>(_levelDef)->displayPopUp();
}

void OOMRevampPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    _arrival.end();
    _offer->dispose();
    KeepPlayingPopup::closePopUp(std::move(closed), std::move(motion));
}

// ---- the helicopter ----

void OOMRevampPopup::postInit() {
    if (!_offer->isValid()) return;
    _giveUpButton->setY(_giveUpButton->y() + _giveUpButton->height() * 3 / 5);
    showBundle();
    flyIn();
}

void OOMRevampPopup::showBundle() {
    const Rewards goods = _offer->goods();
    const int columns = goods.size() > 8 ? 5 : std::clamp(int(goods.size()), 2, 4);
    rt::Group& group = *_zivuzodeduRewardsContainer;
    group.setArrangement(
        {.kind = rt::Arrangement::Flow, .hAlign = rt::HAlign::Center, .vAlign = rt::VAlign::Center});
    for (const RewardDef& good : goods) {
        auto& icon = group.add<RewardElement>(
            good, RewardElement::Options{.layout = "zivuzodedu_reward_element", .fixedScale = 0.8f});
        icon.scaleToWidth(0.95f * group.width() / float(columns));
        icon.setAlpha(0);
    }
    const CurrencyStoreObject& bundle = _offer->currencyStoreObject();
    _newCost->setText(StoreUtils::GetStoreValue(bundle.sku, bundle.cost()));
    _oldCost->setText(
        StoreUtils::GetStoreFakeValue(bundle.sku, bundle.cost(), _offer->getFakePriceMultiplier()));
    _zivuzodeduButton->setAlpha(0);
    _zivuzodeduButton->useTracking = false;
    tap(_zivuzodeduButton, [this] { _offer->zivuzodeduPurchase(); });
}

void OOMRevampPopup::flyIn() {
    using namespace SkeletonAnimationName;
    _crate =
        &_armaturePlaceHolder->add<SkelrigElement>(OOM_ZIVUZODEDU_CRATE, nullptr, SkelrigElement::Load::Yes);
    _crate->setScale(CRATE_SCALE);
    _crate->seekAndPlay("CrateStatic");
    _helicopter =
        &_armaturePlaceHolder->add<SkelrigElement>(OOM_ZIVUZODEDU, nullptr, SkelrigElement::Load::Yes);
    _helicopter->setScale(HELICOPTER_SCALE);
    _helicopter->setPosition(-HELICOPTER_HEIGHT / 7, -HELICOPTER_HEIGHT);
    _helicopter->seekAndPlay("ZivuzodeduFlying");

    using enum rt::Property;
    const rt::Rect sky = _sprite->localBounds();
    _arrival.lockInput();
    tween(*_armaturePlaceHolder, FLIGHT_SECONDS)
        .from(X, -sky.width)
        .from(Y, sky.height / 3)
        .from(Rotation, BANKING)
        .ease(rt::ease::Linear);
    _arrival.after(FLIGHT_SECONDS, [this] {
        _crate->seekAndPlay("CrateFalling");
        _arrival.on(*_crate, rt::COMPLETE, [this] { onCrateLanded(); });
        _arrival.after(LONGEST_FALL, [this] { onCrateLanded(); });
    });
}

void OOMRevampPopup::onCrateLanded() {
    using enum rt::Property;
    _arrival.end();
    _crate->seekAndPlay("CrateOnTheFloor");
    tween(*_zivuzodeduButton, UNPACKING_SECONDS).from(ScaleX, 0).from(ScaleY, 0).alpha(1);
    rt::Group& group = *_zivuzodeduRewardsContainer;
    group.setArrangement({});  // so that the group does not move the icons while they fly in
    for (int i = 0; i < group.numChildren(); ++i) {
        tween(group.childAt(i), UNPACKING_SECONDS)
            .from(ScaleX, 0)
            .from(ScaleY, 0)
            .from(X, -50)
            .from(Y, group.height() / 2)
            .alpha(1)
            .delay(i * UNPACKING_SECONDS / group.numChildren());
    }
    tween(group, UNPACKING_SECONDS)
        .by(Y, 5)
        .delay(UNPACKING_SECONDS)
        .ease(rt::ease::SineInOut)
        .endless()
        .yoyo();
    const rt::Rect sky = _sprite->localBounds();
    tween(*_helicopter, FLIGHT_SECONDS)
        .position({sky.width * 1.5f, -sky.height / 2})
        .rotation(BANKING)
        .ease(rt::ease::Linear)
        .then([this] { _helicopter->dispose(); });
}

void OOMRevampPopup::onBundleBought() {
    bus().send(NotificationType::ZIVUZODEDU_PURCHASE_SUCCESS);
    closePopUp();
    _keepPlaying->onKeepPlayingCallback();
}

}  // namespace game
