#include "features/events/race/popups/RaceEventToolsPopup.h"

#include "features/events/race/RaceEventSetup.h"
#include "features/events/race/TimeBotCreator.h"
#include "runtime/controls/PickerList.h"
#include "ui/developer/DateTimeSpinner.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/screens/LayoutUtils.h"

#include <charconv>

namespace game {

using namespace PlumageUIUtil;

namespace {

constexpr float ROW_GAP = 20;

// None if the text does not begin with a number.
std::optional<int> numberIn(std::string_view text) {
    int number = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    return result.ec == std::errc() ? std::optional(number) : std::nullopt;
}

std::string percent(double share) {
    return rt::numberToText(std::round(share * 1000) / 10) + "%";
}

}  // namespace

RaceEventToolsPopup::RaceEventToolsPopup(RaceEventPersistence& race, int amountOfLevels)
    : BasePopupDev({0.9f * LayoutUtils::stageWidth(), 0.9f * LayoutUtils::stageHeight()}), _race(race),
      _amountOfLevels(std::max(1, amountOfLevels)) {}

void RaceEventToolsPopup::build() {
    BasePopupDev::build();
    setName("RaceEventToolsPopup");
    _list = &addChild(scrollContainerWithVerticalLayout(ROW_GAP));
    _list->setPosition(GAP, GAP);
    _list->setSize(width() - 2 * GAP, height() - 2 * GAP);

    labelWithText("Race Event Tools", _list);
    labelWithText("FTUE Shown: ", _list);
    createAndAddToggleSwitch(
        scope(), _race.getTutorialSeen(), [this](bool seen) { _race.setTutorialSeen(seen); }, _list);
    labelWithText("Intro popup Seen: ", _list);
    createAndAddToggleSwitch(
        scope(), _race.getIntroSeen(), [this](bool seen) { _race.setIntroSeen(seen); }, _list);
    addRound();
    addSeparator();
    addLevels();
    addSeparator();
    addTimes();
    addSeparator();
    labelWithText("WinStreak: ", _list);
    createAndAddNumericStepper(scope(), {0, 9999, 1}, _race.getUserWinStreak(), *_list,
                               [this](double streak) { _race.setUserWinStreak(int(streak)); })
        ->setName("winStreak");
    labelWithText("Difficulty: ", _list);
    createAndAddNumericStepper(scope(), {-9999, 9999, 1}, _race.getUserDifficultyModifier(), *_list,
                               [this](double tier) { _race.setUserDifficultyModifier(int(tier)); })
        ->setName("difficulty");
    addSeparator();
    for (int i = 0; i < int(_race.getBots().size()); ++i) addBot(i);
    buttonWithLabelAndCallback(
        scope(), "Close", [this] { closePopUp(); }, _list);
}

void RaceEventToolsPopup::addSeparator() {
    labelWithText(std::string(37, '-'), _list);
}

void RaceEventToolsPopup::addRound() {
    labelWithText("Round active: ", _list);
    createAndAddToggleSwitch(
        scope(), _race.isRoundActive(),
        [this](bool active) {
            RaceRoundInfo round = _race.getRaceRoundInfo();
            round.active = active;
            _race.setRaceRoundInfo(round, _race.getRoundNumber() + 1);
        },
        _list)
        ->setName("roundActive");
    buttonWithLabelAndCallback(
        scope(), "Play Last Round", [this] { endInstanceAt(double(DEVICE_TIME.getTime())); }, _list);
}

void RaceEventToolsPopup::endInstanceAt(double time) {
    if (!_race.isInProgress()) return;
    if (const auto instance = RaceEventSetup().getInstanceFinder().getActiveEventInstance())
        RaceEventLiveConfigVO::endInstanceAt(instance->id, time);
}

// ---- the player's progress ----

void RaceEventToolsPopup::addLevels() {
    labelWithText("Max levels: " + std::to_string(_amountOfLevels), _list);
    labelWithText("User Levels Beaten:", _list);
    auto& row = _list->content().addChild(layoutGroupWithLayout(rt::Arrangement::Horizontal));
    const auto button = [this, &row](std::string_view label, std::function<int(int)> levelsAfter) {
        row.addChild(buttonWithLabelAndCallback(scope(), label, [this, levelsAfter] {
            setLevelsBeaten(levelsAfter(_race.getUserLevelsBeaten()));
        }));
    };
    button("0", [](int) { return 0; });
    button("-1", [](int levels) { return levels - 1; });
    _levels = &row.addChild(textInput({0, 0, 100, 50}));
    _levels->setName("levelsBeaten");
    on(*_levels, rt::FOCUS_OUT, [this] { setLevelsBeaten(numberIn(_levels->text()).value_or(0)); });
    button("+1", [](int levels) { return levels + 1; });
    button("Max", [this](int) { return _amountOfLevels; });
    _percentage = labelWithText("", _list).get();
    _levels->setText(std::to_string(_race.getUserLevelsBeaten()));
    showPercentage();
}

void RaceEventToolsPopup::showPercentage() {
    _percentage->setText("Player Percentage: " +
                         percent(double(_race.getUserLevelsBeaten()) / _amountOfLevels));
}

void RaceEventToolsPopup::setLevelsBeaten(int levels) {
    _race.setUserLevelsBeaten(std::clamp(levels, 0, _amountOfLevels));
    _levels->setText(std::to_string(_race.getUserLevelsBeaten()));
    showPercentage();
}

void RaceEventToolsPopup::addTimes() {
    const auto start = rt::Milliseconds(_race.getRaceRoundInfo().startTime);
    labelWithText("Round start time: " + std::to_string(start) + " \n " + DateTimeSpinner::textOf(start),
                  _list);
    labelWithText("Round End time:", _list);
    const auto instance = RaceEventSetup().getInstanceFinder().getActiveEventInstance();
    auto& end =
        _list->content().add<DateTimeSpinner>(start, instance ? rt::Milliseconds(instance->endTime) : start);
    on(end, rt::CHANGE, [this, &end] { endInstanceAt(double(end.value())); });
}

// ---- the bots ----

void RaceEventToolsPopup::addBot(int index) {
    const RaceBotVO bot = _race.getBots()[index];
    const std::string id = std::to_string(index + 1);
    labelWithText("Bot ID: " + id, _list);
    labelWithText("Progression: " + percent(bot.progression), _list);
    labelWithText("Duration: ", _list);
    auto& duration = _list->content().addChild(textInput({0, 0, 200, 50}));
    duration.setName("duration" + id);
    duration.setText(std::to_string(bot.duration));
    on(duration, rt::FOCUS_OUT, [this, index, &duration] {
        if (const auto typed = numberIn(duration.text()))
            editBot(index, [typed](RaceBotVO& edited) {
                edited.duration = std::max(int(TimeBotCreator::LEAST_DURATION), *typed);
            });
        if (index < int(_race.getBots().size()))
            duration.setText(std::to_string(_race.getBots()[index].duration));
    });

    std::vector<std::string> strategies;
    for (const RaceEventStrategyVO& strategy : raceStrategies()->strategies)
        strategies.push_back(strategy.name);
    labelWithText("Strategy: ", _list);
    auto& picker = _list->content().add<rt::PickerList>();
    picker.setItems(strategies);
    picker.setName("strategy" + id);
    picker.setSelectedItem(bot.strategy);
    on(picker, rt::CHANGE, [this, index, &picker] {
        editBot(index, [&picker](RaceBotVO& edited) { edited.strategy = picker.selectedItem(); });
    });
}

// The round may have been cleared since this popup opened.
void RaceEventToolsPopup::editBot(int index, const std::function<void(RaceBotVO&)>& change) {
    std::vector<RaceBotVO> bots = _race.getBots();
    if (index >= int(bots.size())) return;
    change(bots[index]);
    _race.saveBots(bots);
}

}  // namespace game
