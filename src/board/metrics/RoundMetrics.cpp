#include "board/metrics/RoundMetrics.h"

#include "board/session/Board.h"
#include "data/Value.h"

#include <cstdio>

namespace game {
namespace {

using rt::Value;

constexpr std::size_t GOALS_IN_A_REPORT = 4;  // a report lists at least four goals, missing ones as 0

Value listOf(const std::vector<int>& numbers) {
    Value list = Value::array();
    for (const int number : numbers) list.add(number);
    return list;
}

std::string withOneDecimal(double number) {
    char text[32];
    std::snprintf(text, sizeof text, "%.1f", number);
    return text;
}

template <class Measure> std::vector<int> ofEachGoal(const Board& board, Measure measure) {
    std::vector<int> numbers(std::max(board.goals.size(), GOALS_IN_A_REPORT));
    std::ranges::transform(board.goals, numbers.begin(), measure);
    return numbers;
}

bool hasOrders(rt::Name mode) {
    using namespace ObjectiveType;
    return mode == ORDER_FULFILLMENT || mode == CLEAR_TILES || mode == COLLECT_TARGET || mode == DIG;
}

}  // namespace

RoundMetrics::RoundMetrics(Board& board) : _board(board) {
    listenTo(board.bus());
}

void RoundMetrics::onFrame(double seconds) {
    _roundSeconds += seconds;
    _frames.fPSThinkingTracking.onFrame(seconds);
    _frames.fPSMatchingTracking.onFrame(seconds);
    _time.timeThinkingTracking.onFrame(seconds);
    _time.timeMatchingTracking.onFrame(seconds);
}

void RoundMetrics::onRoundStart() {
    _roundSeconds = 0;
    _frames.fPSThinkingTracking.startSampling();
    _time.timeThinkingTracking.startSampling();
}

void RoundMetrics::onMoveCounted() {
    _inMove = _watching = true;
    _frames.fPSThinkingTracking.stopSampling();
    _frames.fPSMatchingTracking.startSampling();
    _time.timeThinkingTracking.stopSampling();
    _time.timeMatchingTracking.startSampling();
    _progression.push_back(0);
    _explosions.push_back(0);
}

void RoundMetrics::onCountExplosion(const GameObject&) {
    if (_inMove) ++_explosions.back();
}

void RoundMetrics::onFinalizeMove() {
    if (!std::exchange(_watching, false)) return;
    _time.timeMatchingTracking.stopSampling();
    _time.timeThinkingTracking.startSampling();
}

void RoundMetrics::onBoardReady() {
    _frames.fPSMatchingTracking.stopSampling();
    _frames.fPSThinkingTracking.startSampling();
    if (std::exchange(_inMove, false)) _progression.back() = completionPercentage();
}

void RoundMetrics::onUndoMove() {
    if (_progression.empty()) return;
    _progression.pop_back();
    _explosions.pop_back();
    _time.timeThinkingTracking.forgetLast();
    _time.timeMatchingTracking.forgetLast();
}

void RoundMetrics::onBeforeFailGame() {
    const auto progress = [this](const auto& goal) { return _board.objectiveManager().goalProgress(goal); };
    _oOMProgress.push_back({ofEachGoal(_board, progress), _board.matchManager().move()});
}

int RoundMetrics::completionPercentage() const {
    if (!hasOrders(_board.level().mode))
        return int(100 * _board.objectiveManager().calculateGoalsRemainingRatio());
    double done = 0, wanted = 0;
    for (const LevelRequirementDef& goal : _board.goals) {
        done += goal.current;
        wanted += goal.value;
    }
    return wanted > 0 ? int(100 * done / wanted) : 100;
}

Value RoundMetrics::report() {
    if (!_progression.empty()) _progression.back() = completionPercentage();
    Value report = Value::object();
    reportCounters(report);
    reportSamples(report);
    reportGoals(report);
    return report;
}

void RoundMetrics::reportCounters(Value& report) const {
    const Board::Tally& tally = _board.tally;
    report.set("stars", _board.getStars()).set("score", _board.score()).set("round_time", _roundSeconds);
    report.set("moves", _board.matchManager().finalMove())
        .set("moves_left", _board.matchManager().finalMovesLeft());
    report.set("combinations", tally.combinations).set("total_matches", tally.totalMatches);
    report.set("total_molotovs", tally.totalMolotovs).set("shuffles", tally.shuffles);
    report.set("match_4", tally.comboTrack.match_4).set("match_5", tally.comboTrack.match_5);
    for (std::size_t type = 0; type < tally.matchCollector.size(); ++type)
        if (tally.matchCollector[type] > 0)
            report.set({"matches", MATCH_TYPE_NAMES[type]}, tally.matchCollector[type]);
}

void RoundMetrics::reportSamples(Value& report) const {
    const auto frames = [&report](const std::string& suffix, const auto& sampler) {
        report.set("avg_fps" + suffix, withOneDecimal(sampler.currentAverage()));
        report.set("min_fps" + suffix, sampler.minimumFrameSample());
    };
    frames("", _frames);
    frames("_thinking", _frames.fPSThinkingTracking);
    frames("_matching", _frames.fPSMatchingTracking);

    const auto times = [&report](const std::string& prefix, const TimeTrackingSampler& sampler) {
        report.set(prefix + "_list", listOf(sampler.times())).set(prefix + "_total", sampler.totalTimes());
        report.set(prefix + "_average", sampler.timesAverage());
    };
    times("time_thinking", _time.timeThinkingTracking);
    times("time_matching", _time.timeMatchingTracking);
}

void RoundMetrics::reportGoals(Value& report) const {
    Value snapshots = Value::array();
    for (const ProgressAtOOM& progress : _oOMProgress) {
        Value snapshot;
        for (std::size_t i = 0; i < progress.goals.size(); ++i)
            snapshot.set(std::string("g").append(std::to_string(i + 1)), progress.goals[i]);
        snapshots.add(snapshot.set("trigger_move", progress.triggerMove));
    }
    report.set("target_goals", listOf(ofEachGoal(_board, &LevelRequirementDef::value)));
    report.set("progress_at_oom", snapshots);
    report.set("progress_curve", listOf(_progression));
    report.set("items_cleared_per_move", listOf(_explosions));
}

}  // namespace game
