#include "services/device/phone/Phone.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "services/ServicesManager.h"
#include "services/device/HostMachine.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Phone");
// In each file, this member holds the name under which the file was saved. If the file has been renamed since
// then, or copied over another one, `kept` notices the difference and ignores the file.
constexpr std::string_view OWN_NAME = "record";

std::string fileOf(std::string_view name) {
    return "phone/" + std::string(name) + ".json";
}

std::optional<Answer> scriptedAnswerTo(const std::string& kind) {
    PhoneScript& script = PhoneScript::current();
    if (std::deque<Answer>& next = script.nextAnswers[kind]; !next.empty()) {
        const Answer answer = next.front();
        next.pop_front();
        return answer;
    }
    const auto standing = script.standingAnswers.find(kind);
    return standing == script.standingAnswers.end() ? std::nullopt : std::optional(standing->second);
}

}  // namespace

PhoneScript& PhoneScript::current() {
    static PhoneScript script;
    return script;
}

Phone& Phone::instance() {
    return Singleton::service<Phone>();
}

void Phone::ask(Question question, rt::Function<void(const Answer&)> answered) {
    if (const std::optional<Answer> scripted = scriptedAnswerTo(question.kind)) {
        afterMs(0, [answer = *scripted, answered = std::move(answered)] { answered(answer); });
        return;
    }
    _questions.push_back({std::move(question), std::move(answered)});
    if (_questions.size() == 1) send(QUESTION_CHANGED);
}

void Phone::withdraw(std::string_view kind) {
    const bool shows = question() && question()->kind == kind;
    std::erase_if(_questions, [&](const Asked& asked) { return asked.question.kind == kind; });
    if (shows) send(QUESTION_CHANGED);
}

void Phone::answer(Answer given) {
    if (_questions.empty()) return;
    afterMs(0, [given, answered = std::move(_questions.front().answered)] { answered(given); });
    _questions.pop_front();
    send(QUESTION_CHANGED);
}

void Phone::setLink(bool linked) {
    HostMachine::instance().setNetworkLink(linked);
}

void Phone::lowMemory() {
    rt::runtime().stage().send(rt::LOW_MEMORY);
}

rt::Value Phone::kept(std::string_view name) {
    try {
        const std::string json = rt::runtime().storage().read(fileOf(name)).value_or("{}");
        rt::Value record = rt::parseJson(json, fileOf(name));
        if (record.has(OWN_NAME) && record[OWN_NAME] != name)
            throw rt::LoadError(fileOf(name) + " is a copy of another record");
        record.remove(OWN_NAME);
        return record;
    } catch (const rt::LoadError& error) {
        LOG.warn("%s; the phone begins it anew", error.what());
        return rt::Value::object();
    }
}

void Phone::keep(std::string_view name, const rt::Value& record) {
    const std::string json = rt::toJson(rt::Value(record).set(OWN_NAME, name), rt::JsonLayout::Pretty);
    if (const std::error_code error = rt::runtime().storage().write(fileOf(name), json))
        LOG.warn("%s could not be written: %s", fileOf(name).c_str(), error.message().c_str());
}

bool Phone::hasKept(std::string_view name) {
    return rt::runtime().storage().exists(fileOf(name));
}

void Phone::willAnswer(const std::string& kind, std::string choice, std::string input) {
    script().nextAnswers[kind].push_back({std::move(choice), std::move(input)});
}

void Phone::alwaysAnswer(const std::string& kind, std::string choice) {
    script().standingAnswers.erase(kind);
    if (!choice.empty()) script().standingAnswers[kind] = {std::move(choice)};
}

std::vector<rt::Value> Phone::calls(const std::string& function) const {
    return script().calls ? (*script().calls)[function] : std::vector<rt::Value>();
}

}  // namespace game
