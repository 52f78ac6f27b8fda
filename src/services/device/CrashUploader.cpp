#include "services/device/CrashUploader.h"

#include "services/ServicesManager.h"
#include "services/analytics/Logging.h"
#include "services/device/crashes/Crashlytics.h"
#include "services/player/User.h"

namespace game {
namespace {

void setKey(std::string_view key, std::string_view value) {
    Singleton::service<NativeManager>().crashlytics_setCustomKey(key, value);
}

}  // namespace

CrashUploader& Singleton::crashUploader() {
    return service<CrashUploader>();
}

void CrashUploader::pushScreenId(Text sid) {
    setKey("screenID", sid);
}

void CrashUploader::pushPopupStringId(Text psid) {
    setKey("lastPopup", psid);
}

void CrashUploader::pushClickId(Text psid, Text cid, Text sku) {
    std::string click = "p: " + std::string(psid) + ", c: " + std::string(cid) +
                        ", lvl: " + std::to_string(Singleton::user().currentLevelId());
    if (!sku.empty()) click.append(", sku: ").append(sku);
    setKey("lastClick", click);
}

void CrashUploader::uploadErrorException(Text error) {
    std::string text;
    for (const char letter : error) {
        text += letter == '\t' ? ' ' : letter == '[' ? '(' : letter == ']' ? ')' : letter;
        if (text.ends_with("()")) text.resize(text.size() - 2);
    }
    upload(std::move(text));
}

void CrashUploader::uploadErrorEventException(int errorId, Text event) {
    upload("Uncaught Error Event #" + std::to_string(errorId) + "\n" + std::string(event) + "\n");
}

void CrashUploader::uploadErrorCustomText(Text text) {
    if (!disable) rt::getLogger("CrashUploader").info("%s", std::string(text).c_str());
}

void CrashUploader::upload(std::string text) {
    if (disable) return;
    _lastError = text;
    if (!Singleton::networkAvailable()) return;
    if (const std::size_t lineBreak = text.find('\n'); lineBreak != text.npos) text[lineBreak] = ' ';
    Logging::logToKibana({"ERROR:\n", text});
}

}  // namespace game
