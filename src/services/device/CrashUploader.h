#pragma once
#include "runtime/core/Object.h"

#include <string>

namespace game {

// Records the player's last steps for crash reports, and sends error texts to the backend's log. Without a
// network the texts are dropped.
class CrashUploader : public rt::Object {
public:
    static constexpr rt::Name NAME = "CrashUploader";
    using Text = std::string_view;

    bool disable = false;  // true: error texts are ignored

    void pushScreenId(Text sid);
    void pushPopupStringId(Text psid);
    void pushClickId(Text psid, Text cid, Text sku = {});

    void uploadErrorException(Text error);
    void uploadErrorEventException(int errorId, Text event);
    void uploadErrorCustomText(Text);  // a note for developers; it stays in the local log

    const std::string& lastError() const { return _lastError; }

private:
    void upload(std::string text);

    std::string _lastError;
};

}  // namespace game
