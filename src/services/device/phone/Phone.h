// The pretend phone
//
// It replaces the native side of a phone (see ExtensionContext.h), and does the least that lets the game run.
// Each extension is a class that registers itself (Extension.h). Everything that an extension would show is a
// Question. ui/phone/PhoneSheet shows one question at a time, and each is answered at most once. The phone's
// data remain when the game is killed or its saves are deleted, as on a real phone. Only tests, PhoneSheet
// and the developers' screens include this folder.
#pragma once
#include "services/device/ExtensionContext.h"

#include <deque>
#include <map>
#include <set>

namespace game {

class Extension;

struct Question {
    struct Row {
        std::string title, text;
    };

    std::string kind;  // "permission", "help", ...
    std::string title, text;
    std::vector<Row> rows;
    // The first choice is the main one. Escape picks the last choice, except on a poster whose countdown is
    // over: there it picks the first. A button's label is the text "phone_<choice>", or the choice itself if
    // there is no such text.
    std::vector<std::string> choices;
    std::string picture;               // a texture
    double countdown = 0;              // seconds until the first choice can be picked
    std::optional<std::string> input;  // if set, shows a text input with this text
    std::string poster;                // if set, this layout fills the window and replaces the sheet
};

struct Answer {
    std::string choice, input;
};

// What a test wants the phone to do. The script stays the same when the phone and the game restart.
struct PhoneScript {
    std::map<std::string, std::deque<Answer>> nextAnswers;
    std::map<std::string, Answer> standingAnswers;
    std::set<std::string, std::less<>> failing, ignored, uninstalled;
    bool tellsTwice = false;
    rt::Value device;  // overrides members of DeviceInfo, the safeAreaInset and the deviceMemoryRam
    std::optional<std::map<std::string, std::vector<rt::Value>>> calls;  // recorded only if there is a map

    static PhoneScript& current();
};

class Phone : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "Phone";
    static constexpr rt::Message<> QUESTION_CHANGED{"questionChanged"};
    static constexpr rt::Message<std::string> OPEN_URL{"openUrl"};

    static Phone& instance();

    // ---- questions ----
    void ask(Question, rt::Function<void(const Answer&)>);  // the answer comes later, never during this call
    void withdraw(std::string_view kind);                   // removes the questions of this kind, unanswered
    const Question* question() const { return _questions.empty() ? nullptr : &_questions.front().question; }
    void answer(Answer);

    // ---- events from outside, and saved data ----
    void openUrl(const std::string& url) { send(OPEN_URL, url); }
    void setLink(bool linked);
    void lowMemory();
    static rt::Value kept(std::string_view name);  // phone/<name>.json
    static void keep(std::string_view name, const rt::Value&);
    static bool hasKept(std::string_view name);

    // ---- for tests ----
    // Answers the next question of this kind without showing it.
    void willAnswer(const std::string& kind, std::string choice, std::string input = {});
    // Answers all later questions of this kind. If `choice` is empty, they are shown again.
    void alwaysAnswer(const std::string& kind, std::string choice);
    void fail(std::string function) { script().failing.insert(std::move(function)); }
    // Calls to this function succeed, but do nothing.
    void ignore(std::string function) { script().ignored.insert(std::move(function)); }
    void tellTwice() { script().tellsTwice = true; }
    void uninstall(std::string id) { script().uninstalled.insert(std::move(id)); }
    std::vector<rt::Value> calls(const std::string& function) const;  // the plain arguments of each call
    static PhoneScript& script() { return PhoneScript::current(); }

private:
    struct Asked {
        Question question;
        rt::Function<void(const Answer&)> answered;
    };

    std::deque<Asked> _questions;
};

}  // namespace game
