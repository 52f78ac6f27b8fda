#include "features/heist/play/HeistPlayPopup.h"

#include "features/heist/HeistManager.h"
#include "features/heist/play/HeistStage.h"
#include "features/heist/popups/HeistBounty.h"
#include "runtime/controls/ScrollContainer.h"
#include "services/bus/HeistNotifications.h"
#include "ui/popups/NamedPopups.h"

namespace game {

using namespace NotificationType;

namespace {

constexpr int ROWS_OF_RARITIES = 3;
constexpr double FOCUS_SECONDS = 0.5, BOUNTY_SCROLL_SECONDS = 1;
constexpr double BACKGROUND_SECONDS = 0.6, BUBBLE_SECONDS = 0.4, FADE_SECONDS = 0.25;

const PopupClasses::Entry ENTRY{HeistPlayPopup::NAME,
                                [](const PopupContext&) { return rt::make<HeistPlayPopup>(); }};

}  // namespace

HeistPlayPopup::HeistPlayPopup()
    : UIBuilderPopup(NAME, Singleton::heistManager().layoutOf("playPopup", "heist_play")),
      _heist(Singleton::heistManager()) {}

void HeistPlayPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("helpButton", _helpButton);
    b.need("bounceButton", _bounceButton);
    b.need("autoPlayButton", _autoPlayButton);
    b.need("bountyScrollContainer", _bountyScrollContainer);
    b.need("numberContainer", _numberContainer);
    b.need("bottomContainer", _bottomContainer);
    b.need("rewardPosition", _rewardPosition);
    b.need("vaultBackgroundContainer", _vaultBackgroundContainer);
    b.need("vaultBackgroundGoldenContainer", _vaultBackgroundGoldenContainer);
    b.need("goldenVaultAreaOff", _goldenVaultAreaOff);
    b.need("vossbergChanceText", _vossbergChanceText);
    b.need("rarityRowsLayout", _rarityRowsLayout);
    b.need("interferenceContainer", _interferenceContainer);
    b.need("griskContainer", _griskContainer);
    b.need("dialogueTooltipsContainer", _dialogueTooltipsContainer);
    b.need("tooltipText", _tooltipText);
    b.maybe("cellarTitle", _cellarTitle);
}

void HeistPlayPopup::init() {
    UIBuilderPopup::init();
    bus().send(HEIST_PLAY_POPUP_SHOW);
    _stage = &_bottomContainer->add<HeistStage>(_heist, *_rewardPosition);
    _vossbergChanceText->setVisible(false);
    _vaultBackgroundGoldenContainer->setAlpha(_heist.isGoldenVault() ? 1 : 0);
    _vaultBackgroundGoldenContainer->setVisible(_heist.isGoldenVault());
    _dialogueTooltipsContainer->setScale(0);
    for (int i = 0; i < ROWS_OF_RARITIES; ++i)
        _rarities.push_back(&_rarityRowsLayout->add<HeistRarityElement>(_heist));
    fillStrip();
    fillRows(_heist.getCurrentFloorLevel(), Change::AtOnce);
    calculateRarityRewards(Change::AtOnce);
    showBackground();
    _bountyScrollContainer->setOptions({.horizontal = false, .scrollBar = false});
    fillBounty();
    _bounceButton->setVisible(_heist.getCurrentFloorLevel() > 1);
    showAutoplay();
    playLayoutTweens({}, {"board"});
    listen();
    showStateOfRun();
}

void HeistPlayPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    UIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (!_heist.heistStateManager().isOpen()) return closePopUp();  // the run has ended meanwhile
    _stage->begin();
}

void HeistPlayPopup::listen() {
    tap(_helpButton, [] { NamedPopups::display("HeistHelpPopup"); });
    tap(_bounceButton, [this] { leaveWithTheLoot(); });
    tap(_autoPlayButton, [this] { toggleAutoplay(); });
    on(*_stage, HeistStage::NEXT_FLOOR, [this] { onNextFloor(); });
    for (const auto& state :
         {HEIST_SET_PICK_A_DOOR_STATE, HEIST_SET_GOLDEN_STATE_STATE, HEIST_SET_POST_KEEP_PLAYING_STATE,
          HEIST_SET_KEEP_PLAYING_STATE, HEIST_SET_WIN_STATE, HEIST_SET_END_STATE})
        on(bus(), state, [this] { showStateOfRun(); });
    on(bus(), HEIST_BLOCK_BOUNCE, [this] { blockButtons(); });
    on(bus(), HEIST_BOUNTY_UPDATED, [this] { fillBounty(); });
    on(bus(), HEIST_VOSSBERG_CHANCE_UPDATED, [this] { _vossbergChanceText->setVisible(false); });
    on(bus(), HEIST_UPDATE_AUTOPLAY_BUTTON, [this] { showAutoplay(); });
    on(bus(), HEIST_TOP_BAR, [this](bool shown) { showCounters(shown); });
}

// During Vossberg's offer, the currency counters are shown and the player cannot leave with the loot.
void HeistPlayPopup::showCounters(bool shown) {
    _bounceButton->setEnabled(!shown);
    if (_cellarTitle) _cellarTitle->setVisible(!shown);
    shown ? _counters.show(*this, "heist") : _counters.remove();
}

// ---- buttons ----

void HeistPlayPopup::showStateOfRun() {
    _heist.heistStateManager().awaitsPick() ? allowButtons() : blockButtons();
    showAutoplay();
}

void HeistPlayPopup::allowButtons() {
    _bounceButton->setTouchable(true);
    checkHint();
}

void HeistPlayPopup::blockButtons() {
    _bounceButton->setTouchable(false);
    hideHint();
}

void HeistPlayPopup::leaveWithTheLoot() {
    _heist.autoPlay = false;
    showAutoplay();
    if (_heist.heistStateManager().awaitsPick()) NamedPopups::display("HeistAreYouSureWinPopup");
}

void HeistPlayPopup::toggleAutoplay() {
    _heist.autoPlay = !_heist.autoPlay;
    if (_heist.autoPlay) _stage->chooseRandomDoor();
    showAutoplay();
}

void HeistPlayPopup::showAutoplay() {
    for (const char* name : {"heist_autoplay", "play_text", "btn_scale3_positive"})
        part(*_autoPlayButton, name).setVisible(!_heist.autoPlay);
    for (const char* name : {"heist_stop", "stop_text", "btn_scale3_negative"})
        part(*_autoPlayButton, name).setVisible(_heist.autoPlay);
}

// ---- floors ----

void HeistPlayPopup::fillStrip() {
    const auto config = _heist.heistConfigVO();
    _numberContainer->setOptions({.vertical = false, .scrollBar = false, .byHand = false});
    _numberContainer->setTouchable(false);
    rt::Group& strip = _numberContainer->content();
    strip.add<HeistFloorElement>(_heist).turnOff();
    for (int floor = 1; floor <= config->maxVaults; ++floor)
        _floors.push_back(&strip.add<HeistFloorElement>(_heist, floor));
    for (int i = 0; i < config->floorDisplayed; ++i) strip.add<HeistFloorElement>(_heist).turnOff();
    showFloor(_heist.getCurrentFloorLevel());
}

// Golden floors keep their colour.
void HeistPlayPopup::showFloor(int current) {
    const auto config = _heist.heistConfigVO();
    for (HeistFloorElement* plate : _floors) {
        if (std::ranges::count(config->goldenVaults, plate->floor()))
            plate->setGoldenVault();
        else
            plate->floor() == current ? plate->setCurrentVault() : plate->setUnCurrentVault();
    }
    focusOnFloorNumber(current);
}

void HeistPlayPopup::focusOnFloorNumber(int floor) {
    const rt::Group& strip = _numberContainer->content();
    const float step = strip.childAt(0).width() + strip.arrangement().gap;
    _numberContainer->scrollTo({step * float(floor - 1), 0}, FOCUS_SECONDS);
}

// The golden background lies over the plain one, and fades in or out.
void HeistPlayPopup::showBackground() {
    const bool golden = _heist.isGoldenVault();
    _goldenVaultAreaOff->setVisible(!golden);
    (golden ? _vaultBackgroundGoldenContainer : _vaultBackgroundContainer)->setVisible(true);
    tween(*_vaultBackgroundGoldenContainer, BACKGROUND_SECONDS).alpha(golden ? 1 : 0).then([this, golden] {
        (golden ? _vaultBackgroundContainer : _vaultBackgroundGoldenContainer)->setVisible(false);
    });
}

void HeistPlayPopup::onNextFloor() {
    showFloor(_heist.getCurrentFloorLevel());
    showBackground();
    calculateRarityRewards(Change::Animated);
    _bounceButton->setVisible(true);
}

// ---- what the golden floors hold ----

void HeistPlayPopup::fillRows(int fromFloor, Change change) {
    const auto config = _heist.heistConfigVO();
    std::size_t row = 0;
    for (const int vault : config->goldenVaults)
        if (vault >= fromFloor && vault <= config->maxVaults && row < _rarities.size())
            _rarities[row++]->setVisual(vault, change);
    while (_rarities.size() > row) {
        _rarities.back()->dispose();
        _rarities.pop_back();
    }
}

// A golden floor keeps its row in `_rarities` for some floors after the player has passed that floor. Once
// the player is on the last golden floor, passed floors have no row.
void HeistPlayPopup::calculateRarityRewards(Change change) {
    const auto config = _heist.heistConfigVO();
    const auto& golden = config->goldenVaults;
    if (_rarities.empty() || golden.empty()) return;

    const int floor = _heist.getCurrentFloorLevel();
    int from = floor;
    if (const auto next = std::ranges::find_if(golden, [=](int vault) { return vault > floor; });
        next != golden.end()) {
        if (next + 1 == golden.end())
            from = 0;
        else if (next == golden.begin())
            from = std::max(floor - next[1], 1);
        else
            from = floor - (next[1] - next[0]);
    }
    if (_rarities.front()->vaultFloor() < from) {
        if (change == Change::Animated) {
            tween(*_interferenceContainer, FADE_SECONDS).alpha(0.3f);
            tween(*_interferenceContainer, FADE_SECONDS).alpha(0).delay(FADE_SECONDS + 0.5);
        }
        fillRows(from, change);
    }
    const bool hasPassedTheFirst = floor == golden.front() + 1;
    if (hasPassedTheFirst && !_rarities.empty() && _rarities.front()->vaultFloor() == golden.front())
        _rarities.front()->setVisual(golden.front(), change);
}

// ---- the loot ----

void HeistPlayPopup::fillBounty() {
    rt::Group& tiles = _bountyScrollContainer->content();
    tiles.removeChildren();
    const float gap = tiles.arrangement().gap;
    const float width = (_bountyScrollContainer->width() - 5 * gap) / HeistBounty::TILES_IN_A_ROW - 0.1f;
    float scrollY = 0;
    for (int i = 0; const RewardDef& reward : _heist.currentBounty()) {
        const auto& tile = HeistBounty::addTile(tiles, reward, "heist_reward_element", width);
        if (reward.name == _heist.lastReward)
            scrollY = (tile.height() + gap) * float(i / HeistBounty::TILES_IN_A_ROW);
        ++i;
    }
    tiles.invalidate();
    _bountyScrollContainer->scrollTo({0, std::min(scrollY, _bountyScrollContainer->maxScrollPosition().y)},
                                     BOUNTY_SCROLL_SECONDS);
}

// ---- hints ----

void HeistPlayPopup::checkHint() {
    if (_heist.autoPlay) return;
    const std::string key = _heist.getTooltipKey(std::exchange(_isFirstHint, false));
    key.empty() ? hideHint() : showHint(key);
}

void HeistPlayPopup::showHint(std::string_view key) {
    const double shown = _heist.heistConfigVO()->tooltipDuration;
    _hint.end();
    _tooltipText->setText(localized(key));
    fadeScreenTo(Screen::Character);
    _hint.tween(*_dialogueTooltipsContainer, BUBBLE_SECONDS).scale(1).ease(rt::ease::BackOut);
    _hint.after(shown, [this] {
        _hint.tween(*_dialogueTooltipsContainer, BUBBLE_SECONDS).scale(0).ease(rt::ease::BackIn);
    });
    _hint.after(shown + 2 * BUBBLE_SECONDS, [this] { fadeScreenTo(Screen::Rarities); });
}

void HeistPlayPopup::hideHint() {
    _hint.end();
    _dialogueTooltipsContainer->setScale(0);
    if (_griskContainer->alpha() > 0) fadeScreenTo(Screen::Rarities);
}

void HeistPlayPopup::fadeScreenTo(Screen screen) {
    const float character = screen == Screen::Character ? 1 : 0;
    tween(*_rarityRowsLayout, FADE_SECONDS).alpha(1 - character);
    tween(*_griskContainer, FADE_SECONDS).alpha(character);
    tween(*_interferenceContainer, FADE_SECONDS).alpha(character);
    if (screen == Screen::Rarities) calculateRarityRewards(Change::AtOnce);
}

}  // namespace game
