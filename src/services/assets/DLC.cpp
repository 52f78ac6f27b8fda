#include "services/assets/DLC.h"

#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/ServicesManager.h"
#include "services/assets/AssetSources.h"
#include "services/gs/core/PlatformUtils.h"

namespace game {
namespace {

using rt::Value;

Value orNull(std::string_view text) {
    return text.empty() ? Value(nullptr) : Value(text);
}

// The backend's client calls the downloader's functions by name, through this table.
using Given = gs::NEXHandler::Arguments;
const gs::NEXHandler::Extension BY_NAME{
    "com.vantor.dlc.DLC",
    {{"start",
      [](Given given) {
          DLC::start(given[0].text(), given[1].text(), given[2].toInt(),
                     given[3].toBool() ? DLC::Update::Force : DLC::Update::IfNeeded);
          return Value();
      }},
     {"fetchManifest",
      [](Given given) {
          DLC::fetchManifest(given[0].text());
          return Value();
      }},
     {"setFileDownloadPriority",
      [](Given given) {
          DLC::setFileDownloadPriority(given[0].text(), given[1].toInt(), given[2].text());
          return Value();
      }},
     {"resolvePath",
      [](Given given) {
          return orNull(DLC::resolvePath(given[0].text(),
                                         given[1].toBool() ? DLC::Prefer::Downloaded : DLC::Prefer::Packaged)
                            .value_or(""));
      }},
     {"getDirectoryListing",
      [](Given given) { return rt::writeRecord(DLC::getDirectoryListing(given[0].text())); }}},
    DLC::instance};

}  // namespace

const rt::FieldList& DLCEvent::fields() {
    static const rt::FieldList list{{"errorMessage", &Event::errorMessage},
                                    {"errorCode", &Event::errorCode},
                                    {"id", &Event::id},
                                    {"data", &Event::data}};
    return list;
}

const rt::FieldList& DLCFileEvent::fields() {
    static const rt::FieldList list{
        Event::fields(),
        {{"relativePath", &FileEvent::relativePath}, {"absolutePath", &FileEvent::absolutePath}}};
    return list;
}

DLC& DLC::instance() {
    return Singleton::service<DLC>();
}

void DLC::start(Text dlcId, Text configJSON, int priority, Update forceUpdate) {
    instance().call("start", {orNull(dlcId), orNull(configJSON), priority, forceUpdate == Update::Force});
}

void DLC::fetchManifest(Text dlcId) {
    instance().call("fetchManifest", {orNull(dlcId)});
}

void DLC::setFileDownloadPriority(Text filename, int priority, Text dlcId) {
    instance().call("setFileDownloadPriority", {dlcId, filename, priority});
}

std::optional<std::string> DLC::resolvePath(Text filename, Prefer dlcPriority) {
    if (!instance().contextAvailable())
        return rt::runtime().package().exists(filename) ? std::optional(std::string(filename)) : std::nullopt;
    const Value found = instance().call("resolvePath", {filename, dlcPriority == Prefer::Downloaded}).value;
    return found.isText() ? std::optional(found.toString()) : std::nullopt;
}

std::vector<std::string> DLC::getDirectoryListing(Text dirName) {
    if (!instance().contextAvailable()) return listSources(dirName);
    const Value listing = instance().call("getDirectoryListing", {dirName}).value;
    std::vector<std::string> sources;
    for (const Value& entry : listing.elements()) sources.push_back(entry.toString());
    return sources;
}

DLC::Methods DLC::nativeMethods() {
    return {{"onDLCEventReceived", eventOf({"id"})},
            {"onDLCErrorEventReceived", eventOf({"errorMessage", "errorCode", "id"})},
            {"onDLCFileEventReceived", eventOf({"relativePath", "absolutePath", "id"})},
            {"onDLCFileErrorEventReceived",
             eventOf({"relativePath", "absolutePath", "errorMessage", "errorCode", "id"})}};
}

// Every callback receives the event's type, these members, and the data as JSON.
DLC::Method DLC::eventOf(std::vector<const char*> members) {
    return told([this, members](const NativeArguments& given) {
        Value event;
        std::size_t next = 1;
        for (const char* member : members) event.set(member, given[next++]);
        sendText(given.text(0), event.set("data", rt::tryParseJson(given.text(next)).value_or(Value())));
    });
}

}  // namespace game
