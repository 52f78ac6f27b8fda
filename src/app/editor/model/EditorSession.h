#pragma once

#include "app/editor/model/LevelGenerator.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"

namespace game {

class MapEditorScreen;

// What outlasts one visit to the editor, beside the levels themselves.
struct EditorSession : rt::Object {
    static constexpr rt::Name NAME = "EditorSession";
    static EditorSession& get() { return Singleton::service<EditorSession>(); }

    std::string FILE;  // the level file that "Save" writes; empty until one is chosen
    LevelGenerator generator{rt::runtime().random()};
    rt::Weak<MapEditorScreen> screen;
};

}  // namespace game
