#pragma once

#include "runtime/navigation/Screen.h"

namespace rt {
class Check;
class Header;
class Label;
class ScrollContainer;
class TextInput;
class VirtualList;
}  // namespace rt

namespace game {

// A header with a title and buttons, and a list or other content below it. "Back" sends COMPLETE.
class BaseConfigScreen : public rt::Screen {
protected:
    struct HeaderButtons {
        bool back = true, save = true, load = true;
    };
    struct Row {
        std::string label;
        bool enabled = true;
    };

    explicit BaseConfigScreen(HeaderButtons buttons) : _buttons(buttons) {}

    void build() override;
    void layout(rt::Size) override;
    void setTitle(std::string_view);
    void initializeAndBuildList(std::string_view title, std::vector<Row>);
    rt::Rect bodyArea() const;

    virtual void onListChange(const std::string& /*label*/) {}
    virtual void parseFile(const rt::Value& /*data*/) {}  // may throw a LoadError
    virtual rt::Value buildDataForSave() const { return rt::Value::object(); }

private:
    void save();
    void load();

    HeaderButtons _buttons;
    std::vector<Row> _rows;
    rt::Header* _header = nullptr;
    rt::VirtualList* _list = nullptr;
};

class MainConfigScreen : public BaseConfigScreen {
public:
    static constexpr rt::Message<> EDIT_GAME_OBJECT_CONFIG{"editGameObjectConfig"};
    MainConfigScreen() : BaseConfigScreen({.back = false, .save = false, .load = false}) {}

private:
    void initialize() override;
    void onListChange(const std::string&) override { send(EDIT_GAME_OBJECT_CONFIG); }
};

class GameObjectConfigScreen : public BaseConfigScreen {
public:
    static constexpr rt::Message<std::string> EDIT_GAME_OBJECT{"editGameObject"};  // the piece's key
    GameObjectConfigScreen() : BaseConfigScreen({.back = true}) {}

private:
    void initialize() override;
    void onListChange(const std::string& key) override { send(EDIT_GAME_OBJECT, key); }
    void parseFile(const rt::Value&) override;
    rt::Value buildDataForSave() const override;
};

// Applies every change to the live configuration at once, unless no board could be built with it.
class EditGameObjectScreen : public BaseConfigScreen {
public:
    explicit EditGameObjectScreen(std::string key)
        : BaseConfigScreen({.load = false}), _key(std::move(key)) {}

private:
    void initialize() override;
    void layout(rt::Size) override;
    rt::Value buildDataForSave() const override;
    void addFlagBoxes();
    void onFieldChange();
    void onFlagChange(unsigned bit, bool isSet);
    unsigned flags() const { return unsigned(_definition["flags"].toInt64()); }

    std::string _key;
    rt::Value _definition;
    rt::ScrollContainer* _form = nullptr;
    rt::OrderedMap<rt::TextInput*> _inputs;
    std::vector<rt::Check*> _flagBoxes;
    rt::Label* _fault = nullptr;
};

}  // namespace game
