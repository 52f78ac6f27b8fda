#include "services/device/helpdesk/HelpWindows.h"

#include "data/Record.h"
#include "runtime/clock/TimeSource.h"

namespace game::help {

CustomIssueField BooleanCustomIssueField(std::string key, bool value) {
    return {"b", std::move(key), value ? "true" : "false"};
}

CustomIssueField NumberCustomIssueField(std::string key, double value) {
    return {"n", std::move(key), rt::numberToText(value)};
}

CustomIssueField DateTimeCustomIssueField(std::string key, std::optional<std::int64_t> milliseconds) {
    return {"dt", std::move(key), std::to_string(milliseconds.value_or(rt::now()))};
}

CustomIssueField DropDownCustomIssueField(std::string key, std::string value) {
    return {"dd", std::move(key), std::move(value)};
}

CustomIssueField MultiLineCustomIssueField(std::string key, std::string value) {
    return {"ml", std::move(key), std::move(value)};
}

CustomIssueField SingleLineCustomIssueField(std::string key, std::string value) {
    return {"sl", std::move(key), std::move(value)};
}

rt::Value HelpWindow::getConfig() const {
    WindowConfig config;
    editConfig(config);
    return config.toObj();
}

void ConversationWindow::addTag(std::string tag) {
    if (!std::ranges::count(_tags, tag)) _tags.push_back(std::move(tag));
}

void ConversationWindow::editConfig(WindowConfig& config) const {
    rt::Value fields = rt::Value::object();
    for (const auto& [key, field] : _fields) fields.set(key, field.toObj());
    config.allowContactUs = true;
    config.customData.set(
        "conversationWindow",
        rt::Value::object({{"contactUsBehaviour", int(displayBehaviour)},
                           {"tags", rt::writeRecord(_tags)},
                           {"metadata", rt::writeRecord(_metadata)},
                           {"customIssueFields", fields},
                           {"prefillText", prefillText ? rt::Value(*prefillText) : nullptr}}));
}

void FAQWindow::editConfig(WindowConfig& config) const {
    config.allowContactUs = false;
    if (conversationWindow) conversationWindow->editConfig(config);
}

void FAQSectionWindow::editConfig(WindowConfig& config) const {
    FAQWindow::editConfig(config);
    config.customData.set({"faqSectionWindow", "sectionId"}, _sectionId);
}

void SingleFAQWindow::editConfig(WindowConfig& config) const {
    FAQWindow::editConfig(config);
    config.customData.set({"singleFaqWindow", "faqId"}, _faqId);
}

}  // namespace game::help
