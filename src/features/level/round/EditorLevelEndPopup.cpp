#include "features/level/round/EditorLevelEndPopup.h"

#include "board/session/GameController.h"
#include "data/StringUtil.h"
#include "features/level/round/FullTest.h"
#include "features/level/round/GameAIController.h"

namespace game {
namespace {

constexpr float ONE_GAME_FONT_SIZE = 48;

}  // namespace

EditorLevelEndPopup::EditorLevelEndPopup(std::string_view title, std::string_view body,
                                         rt::Ref<GameAIController> ai)
    : UIBuilderPopup(NAME, "editor_level_end", BackKey::Closes), _title(title),
      _text(rt::StringUtil::trim(body)), _aiController(std::move(ai)) {}

void EditorLevelEndPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("header", _header);
    b.need("body", _body);
    b.need("doneBtn", _doneBtn);
    b.need("outputBtn", _outputBtn);
    b.need("saveBtn", _saveBtn);
}

void EditorLevelEndPopup::init() {
    UIBuilderPopup::init();
    _header->setText(_title);
    _body->setText(_text);
    if (!_aiController) _body->setFontSize(ONE_GAME_FONT_SIZE);
    _outputBtn->setVisible(bool(_aiController));
    _saveBtn->setVisible(bool(_aiController));
    tap(_doneBtn, [this] { onExit(); });
    tap(_outputBtn, [this] {
        _aiController->outputResults();
        leaveSoon();
    });
    tap(_saveBtn, [this] {
        _aiController->saveStarScores();
        leaveSoon();
    });

    if (!FullTest::isRunning()) return;
    FullTest::onResultShown(_title.find("WON") != _title.npos);
    after(3, [this] { onExit(); });
}

void EditorLevelEndPopup::onExit() {
    if (isClosing()) return;
    Singleton::gameController().matchManager().onLevelEnd();
    closeThen([] { bus().send(NotificationType::EXIT_GAME); });
}

void EditorLevelEndPopup::leaveSoon() {
    _aiController->exitGameSoon();
    closePopUp();
}

}  // namespace game
