// The windows that the help desk can open, and the data that they send to it.
#pragma once
#include "data/Value.h"

#include <map>
#include <optional>
#include <vector>

namespace game::help {

struct CustomIssueField {
    std::string type, key, value;

    rt::Value toObj() const { return rt::Value::object({{"type", type}, {"key", key}, {"value", value}}); }
};

CustomIssueField BooleanCustomIssueField(std::string key, bool value = false);
CustomIssueField NumberCustomIssueField(std::string key, double value);
// Without `milliseconds`, the value is the current time.
CustomIssueField DateTimeCustomIssueField(std::string key, std::optional<std::int64_t> milliseconds = {});
CustomIssueField DropDownCustomIssueField(std::string key, std::string value);
CustomIssueField MultiLineCustomIssueField(std::string key, std::string value);
CustomIssueField SingleLineCustomIssueField(std::string key, std::string value);

struct WindowConfig {
    bool allowContactUs = false;
    rt::Value customData = rt::Value::object();

    rt::Value toObj() const {
        return rt::Value::object({{"allowContactUs", allowContactUs}, {"customData", customData}});
    }
};

class HelpWindow {
public:
    virtual ~HelpWindow() = default;
    virtual std::string_view type() const = 0;
    virtual void editConfig(WindowConfig&) const = 0;
    rt::Value getConfig() const;
};

class ConversationWindow : public HelpWindow {
public:
    static constexpr std::string_view TYPE = "wconversation";
    enum DisplayBehaviour {
        DISPLAY_BEHAVIOUR_ALWAYS,
        DISPLAY_BEHAVIOUR_AFTER_VIEWING_FAQS,
        DISPLAY_BEHAVIOUR_AFTER_UNHELPFUL_ANSWER
    };

    DisplayBehaviour displayBehaviour = DISPLAY_BEHAVIOUR_ALWAYS;
    std::optional<std::string> prefillText;

    void addTag(std::string);  // does nothing if the tag exists
    void removeTag(const std::string& tag) { std::erase(_tags, tag); }
    const std::vector<std::string>& tags() const { return _tags; }

    void addMetadata(const std::string& key, std::string value) { _metadata[key] = std::move(value); }
    void removeMetadata(const std::string& key) { _metadata.erase(key); }
    const std::map<std::string, std::string>& getMetadata() const { return _metadata; }

    void addCustomIssueField(const CustomIssueField& field) { _fields[field.key] = field; }
    void removeCustomIssueField(const std::string& key) { _fields.erase(key); }
    const std::map<std::string, CustomIssueField>& customIssueFields() const { return _fields; }

    std::string_view type() const override { return TYPE; }
    void editConfig(WindowConfig&) const override;

private:
    std::vector<std::string> _tags;
    std::map<std::string, std::string> _metadata;
    std::map<std::string, CustomIssueField> _fields;
};

class FAQWindow : public HelpWindow {
public:
    std::optional<ConversationWindow> conversationWindow;  // if given, the player can write to us

    std::string_view type() const override { return "wfaq"; }
    void editConfig(WindowConfig&) const override;
};

class FAQSectionWindow : public FAQWindow {
public:
    explicit FAQSectionWindow(int sectionId) : _sectionId(sectionId) {}
    std::string_view type() const override { return "wfaqs"; }
    void editConfig(WindowConfig&) const override;

private:
    int _sectionId;
};

class SingleFAQWindow : public FAQWindow {
public:
    explicit SingleFAQWindow(int faqId) : _faqId(faqId) {}
    std::string_view type() const override { return "wsfaq"; }
    void editConfig(WindowConfig&) const override;

private:
    int _faqId;
};

}  // namespace game::help
