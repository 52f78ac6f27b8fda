#pragma once

#include "ui/popups/UIBuilderPopup.h"

namespace game {

class GameAIController;

// The result of a game or batch of games that was started in the editor. Every button leads back there; after
// a batch, the popup can also write the tables, or set the level's star scores from the games that were won.
class EditorLevelEndPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "EditorLevelEndPopup";

    EditorLevelEndPopup(std::string_view title, std::string_view body, rt::Ref<GameAIController> = nullptr);

    void onExit() override;
    void closePopUpFromBackButton() override { onExit(); }

private:
    void bind(rt::Binder&) override;
    void init() override;
    void leaveSoon();

    std::string _title, _text;
    rt::Ref<GameAIController> _aiController;
    rt::TextField *_header = nullptr, *_body = nullptr;
    ContainerButton *_doneBtn = nullptr, *_outputBtn = nullptr, *_saveBtn = nullptr;
};

}  // namespace game
