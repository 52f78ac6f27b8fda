// The drive to another world
//
// A strip of road between two curtains covers the stage, and Orlo's van bobs along it while trees and fence
// posts stream towards the horizon. When the drive ends, the scene gives way to clouds, the clouds part, and
// the world's name fades in and out. The overlay loads only its own pictures, and ends by itself.
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

class MapNameElement : public UIBuilderUIElement {
public:
    MapNameElement() : UIBuilderUIElement("MapNameElement", "map_name_introduction_layout") {}
    rt::TextField& episodeText() const { return *_episodeText; }

private:
    void bind(rt::Binder& b) override {
        UIBuilderUIElement::bind(b);
        b.need("episodeText", _episodeText);
    }

    rt::TextField* _episodeText = nullptr;
};

class LoadOverlay : public rt::Object {
public:
    static constexpr rt::Name NAME = "LoadOverlay";
    static constexpr double DRIVE_SECONDS = 3;
    static LoadOverlay& instance();

    void loadActive(int episode);  // ignored while it is active
    void loadInactive();
    void forceRemoveText();  // does not send "loadOverlayCompleted"

    bool active() const { return _active; }
    bool displayMapName = true;  // set it to false to skip the world's name once

private:
    void partClouds();
    void prepareTitle();
    void showTitleWhenClear();

    bool _active = false;
    int _episode = 0;
    rt::Weak<rt::Container> _scene;
    rt::Ref<MapNameElement> _title;
    rt::Scope _drive{*this}, _titleSequence{*this};
};

}  // namespace game
