#include "features/level/screen/BatchDisplay.h"

#include "features/level/round/EditorLevelEndPopup.h"
#include "features/level/round/GameAIController.h"
#include "features/loading/LoaderMeter.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/AssetManager.h"
#include "services/bus/BoardEventType.h"
#include "ui/FLTextField.h"

namespace game {
namespace {

constexpr float TALL_STAGE = 1024;  // on a taller stage, the display uses only the upper left quarter

std::string headingOf(const LevelDef& level) {
    return "AI is playing level " + std::to_string(level.numericId);
}

rt::TextField& addLine(rt::Container& parent, const std::string& text, float size, float y) {
    auto& line = parent.add<FLTextField>(
        280, 80, text, rt::TextFormat{.font = "contemp_white_86", .size = size, .color = 0x0088ff});
    line.alignPivot();
    line.setPosition(0, y);
    return line;
}

}  // namespace

void BatchDisplay::build() {
    Container::build();
    _whileRunning = &add<rt::Container>();
    _meter = &_whileRunning->add<LoaderMeter>();
    _meter->alignPivot();
    _heading = &addLine(*_whileRunning, headingOf(_level), 24, -200);
    _tally = &addLine(*this, "(won 0 of 0)", 20, -150);

    auto& cancel = _whileRunning->add<ContainerButton>();
    cancel.setName("cancelAI");
    cancel.add<rt::Image>(Singleton::assetManager().getTexture("button_close")).alignPivot();
    cancel.setY(200);
    tap(&cancel, [this] { _ai->cancelAI(); });
    place();
    on(bus(), NotificationType::STAGE_RESIZED, [this] { place(); });

    _ai = rt::make<GameAIController>(_level);
    _listening = on(*_ai, BoardEventType::AI_FINISHED_ONE_GAME, [this] { onGameFinished(); });
    _ai->start();
}

void BatchDisplay::place() {
    const rt::Size stage = rt::runtime().stage().size();
    const float share = stage.height > TALL_STAGE ? 0.5f : 1;
    setPosition(stage.width * share / 2, stage.height * share / 2);
    _meter->setScale(1);
    _meter->setScale(std::min(1.f, 0.9f * stage.width * share / _meter->width()));
}

void BatchDisplay::onGameFinished() {
    const int played = _ai->getGameIndex();
    if (played >= _ai->getNumGames()) return showResult();
    _heading->setText(headingOf(_ai->level()));
    _meter->fillTo(float(played) / float(_ai->getNumGames()));
    _tally->setText("(won " + std::to_string(_ai->getAINumWon()) + " of " + std::to_string(played) + ")");
}

void BatchDisplay::showResult() {
    _listening.cancel();
    _whileRunning->setVisible(false);
    const bool ofManyLevels = Singleton::sessionFlags().aiManyBatch;
    rt::make<EditorLevelEndPopup>(ofManyLevels ? "Batch Testing"
                                               : "Level " + std::to_string(_ai->level().numericId),
                                  ofManyLevels ? "Output for CSV" : _ai->getAIResultsString(), _ai)
        ->displayPopUp();
}

}  // namespace game
