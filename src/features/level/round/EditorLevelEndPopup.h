#pragma once

#include "ui/popups/UIBuilderPopup.h"

namespace game {

class GameAIController;

// How a tool's game or batch of games went. Every way out of it leads back to the editor; after a batch it
// can also write the tables, or give the level star scores that fit what was won.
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
