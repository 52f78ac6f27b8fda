#pragma once

#include "app/editor/forms/EditorPopup.h"

namespace game {

// A few inputs, each for one key of a record. "OK" or the enter key sends their texts as RECORD_EDITED.
class LevelNumbersPopup : public EditorPopup {
public:
    void initData(const rt::Value& record) override;

protected:
    struct Field {
        std::string_view key, label;
    };

    LevelNumbersPopup(std::string_view title, std::vector<Field>);
    void build() override;

private:
    void confirm();

    std::vector<Field> _fields;
    std::vector<rt::TextInput*> _inputs;
};

class NewLevelPopup : public LevelNumbersPopup {
public:
    NewLevelPopup()
        : LevelNumbersPopup("New Level",
                            {{"numericId", "Level:"}, {"width", "Width:"}, {"height", "Height:"}}) {}
};

class RenameLevelPopup : public LevelNumbersPopup {
public:
    RenameLevelPopup() : LevelNumbersPopup("Rename", {{"numericId", "Level:"}}) {}
};

class ValidationPopup : public FormPopup {
public:
    explicit ValidationPopup(std::string errors)
        : FormPopup(errors.empty() ? "Level Validation Passed" : "Level Validation Failed Checks",
                    {1000, 800}),
          _errors(std::move(errors)) {}

private:
    void build() override;

    std::string _errors;
};

}  // namespace game
