// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"
#include "services/device/PlatformUtil.h"

#include <map>
#include <optional>

namespace game {

struct CustomIssueField {
    std::string type, key, value;
};
struct SingleLineCustomIssueField : CustomIssueField {
    SingleLineCustomIssueField(std::string_view key, std::string_view text)
        : CustomIssueField{"sl", std::string(key), std::string(text)} {}
};
struct MultiLineCustomIssueField : CustomIssueField {
    MultiLineCustomIssueField(std::string key, std::string text) : CustomIssueField{"ml", key, text} {}
};
struct DropDownCustomIssueField : CustomIssueField {
    DropDownCustomIssueField(std::string key, std::string text) : CustomIssueField{"dd", key, text} {}
};
struct NumberCustomIssueField : CustomIssueField {
    NumberCustomIssueField(std::string key, double number)
        : CustomIssueField{"n", key, rt::numberToText(number)} {}
};
struct BooleanCustomIssueField : CustomIssueField {
    BooleanCustomIssueField(std::string key, bool truth)
        : CustomIssueField{"b", key, truth ? "true" : "false"} {}
};

class ConversationWindow {
public:
    void addCustomIssueField(const CustomIssueField& field) { _fields[field.key] = field; }
    const std::map<std::string, CustomIssueField>& customIssueFields() const { return _fields; }

private:
    std::map<std::string, CustomIssueField> _fields;
};

struct FAQWindow {
    std::optional<ConversationWindow> conversationWindow;
};

// The help desk has no pages of its own, and sends the player to our site.
class Helpshift : public rt::Object {
public:
    static constexpr rt::Name NAME = "Helpshift";
    void initSDK() {}
    void show(const FAQWindow&) { PlatformUtil::sendToCS(); }
};

}  // namespace game
