// The pretend phone
//
// It lies below the seam of ExtensionContext.h and does the least that lets the game run. Each extension is
// one class that registers itself (Extension.h). Whatever they would show is a Question; there is one at a
// time, each is answered once, and ui/phone/PhoneSheet draws them all. What the phone keeps outlives a kill
// and a fresh start of the game, as a real phone's would. Only tests and the developers' screens include this
// folder.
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
    // The first is the main one, and the last what Escape picks. Each is labelled by the text
    // "phone_<choice>" if there is one, else by itself.
    std::vector<std::string> choices;
    std::string picture;               // a texture
    double countdown = 0;              // seconds until the first choice can be picked
    std::optional<std::string> input;  // if given: shows a line to type in, with this text at first
    std::string poster;                // a layout that fills the window and replaces the sheet
};

struct Answer {
    std::string choice, input;
};

// What a test has told the phone to do. It outlives the phone, and so a restart of the game.
struct PhoneScript {
    std::map<std::string, std::deque<Answer>> nextAnswers;
    std::map<std::string, Answer> standingAnswers;
    std::set<std::string, std::less<>> failing, ignored, uninstalled;
    bool tellsTwice = false;
    rt::Value device;  // overrides the device's record; also its safeAreaInset and deviceMemoryRam
    std::optional<std::map<std::string, std::vector<rt::Value>>>
        calls;  // written down only if there is a map

    static PhoneScript& current();
};

class Phone : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "Phone";
    static constexpr rt::Message<> QUESTION_CHANGED{"questionChanged"};
    static constexpr rt::Message<std::string> OPEN_URL{"openUrl"};

    static Phone& instance();

    // ---- what it shows ----
    void ask(Question, rt::Function<void(const Answer&)>);  // answered on a later turn
    void withdraw(std::string_view kind);                   // removes them; they are never answered
    const Question* question() const { return _questions.empty() ? nullptr : &_questions.front().question; }
    void answer(Answer);

    // ---- what happens to it ----
    void openUrl(const std::string& url) { send(OPEN_URL, url); }
    void setLink(bool linked);
    void lowMemory();
    static rt::Value kept(std::string_view name);  // phone/<name>.json
    static void keep(std::string_view name, const rt::Value&);
    static bool hasKept(std::string_view name);

    // ---- for tests ----
    void willAnswer(const std::string& kind, std::string choice,
                    std::string input = {});  // answers the next one without showing it
    void alwaysAnswer(const std::string& kind,
                      std::string choice);  // without a choice, the sheet shows again
    void fail(std::string function) { script().failing.insert(std::move(function)); }
    void ignore(std::string function) {
        script().ignored.insert(std::move(function));
    }  // calls to it are never answered
    void tellTwice() { script().tellsTwice = true; }
    void uninstall(std::string id) { script().uninstalled.insert(std::move(id)); }
    std::vector<rt::Value> calls(const std::string& function) const;  // the plain arguments of each
    static PhoneScript& script() { return PhoneScript::current(); }

private:
    struct Asked {
        Question question;
        rt::Function<void(const Answer&)> answered;
    };

    std::deque<Asked> _questions;
};

}  // namespace game
