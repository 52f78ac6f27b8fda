// The downloader
//
// It fetches a bundle's manifest, then the missing files, one request at a time. It keeps a file in dlc/ only
// if its path is in one of the game's folders and its checksum is the one in the manifest. Files whose names
// differ only in the ending (a picture and its coordinates) are kept or refused together, so that a new
// picture never gets old coordinates. A downloaded file is used only while it is in the downloader's list.
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/assets/AssetSources.h"
#include "services/assets/DLC.h"
#include "services/device/phone/Extension.h"

#include <filesystem>

namespace game {
namespace {

using rt::Value;
using namespace DLCErrorCodes;

constexpr std::string_view FOLDERS[] = {"spritesheets", "zlib",  "levels",  "splashscreen", "JSONData",
                                        "animations",   "fonts", "layouts", "maps",         "videos"};

bool isPlainName(std::string_view name) {
    const auto isPlain = [](unsigned char letter) {
        return std::isalnum(letter) || letter == '_' || letter == '-' || letter == '.';
    };
    return !name.empty() && !name.starts_with('.') && std::ranges::all_of(name, isPlain);
}

bool isContentPath(std::string_view path) {
    const std::size_t slash = path.find('/');
    return slash != path.npos && std::ranges::count(FOLDERS, path.substr(0, slash)) > 0 &&
           isPlainName(path.substr(slash + 1));
}

std::string copyOf(std::string_view path) {
    return "dlc/" + std::string(path);
}

std::string absolutePathOf(std::string_view path) {
    return std::filesystem::weakly_canonical(rt::runtime().storage().root()) / copyOf(path);
}

class PretendDownloads : public Extension {
    struct File {
        std::string path, md5;
        std::optional<std::string> fetched;

        std::string_view stem() const { return std::string_view(path).substr(0, path.rfind('.')); }
    };
    struct Bundle {
        int priority = 1;
        bool forced = false;
        std::map<std::string, int> priorities;
        std::vector<File> waiting, inHand;
    };

    Functions functions() override {
        return {
            {"start", does([this](Arguments given) {
                 start(idOf(given[0]), {given[2].toInt(1), given[3].toBool()});
             })},
            {"fetchManifest",
             does([this](Arguments given) { fetchManifest(idOf(given[0]), [](const Value&) {}); })},
            {"setFileDownloadPriority",
             does([this](Arguments given) { prioritise(given.text(0), given.text(1), given[2].toInt()); })},
            {"resolvePath", [this](Arguments given) { return resolve(given.text(0), given[1].toBool()); }},
            {"getDirectoryListing", [this](Arguments given) { return list(given.text(0)); }}};
    }

    static std::string idOf(const Value& given) { return given.toString(DLC::DEFAULT_ID); }

    static std::string addressOf(const std::string& id, std::string_view path) {
        const std::string platform = id.find('/') == id.npos ? "any/" : "";
        return Singleton::gameConfig()
            .descriptor["downloadsUrl"]
            .toString()
            .append(platform)
            .append(id)
            .append("/")
            .append(path);
    }

    // ---- where a file is ----

    // If an earlier version of the game downloaded the file, and this version ships it, the shipped file is
    // used.
    Value resolve(const std::string& path, bool downloadFirst) {
        const Value& fetchedBy = kept()["files"][path];
        const bool shipped = rt::runtime().package().exists(path);
        const bool downloaded = !fetchedBy.isAbsent() && rt::runtime().storage().exists(copyOf(path));
        if (downloaded && (!shipped || (downloadFirst && fetchedBy == Singleton::gameConfig().VERSION)))
            return "file:" + absolutePathOf(path);
        return shipped ? Value(path) : Value();
    }

    Value list(const std::string& folder) {
        std::map<std::string, Value> sources;
        for (const std::string& path : listSources(folder)) sources[path] = path;
        for (const auto& [path, version] : kept()["files"].members())
            if (path.starts_with(folder)) sources[path] = resolve(path, true);
        Value listing = Value::array();
        for (const auto& [path, source] : sources)
            if (source.isText()) listing.add(source);
        return listing;
    }

    // ---- downloading a bundle ----

    void start(const std::string& id, Bundle bundle) {
        if (!isOnline()) return refuseStart(id, NO_WIFI_ERROR, "there is no network");
        if (!_bundles.try_emplace(id, std::move(bundle)).second)
            return refuseStart(id, ALREADY_STARTED_ERROR, "it is under way");
        fetchManifest(id, [this, id](const Value& manifest) {
            if (manifest.isAbsent()) return void(_bundles.erase(id));
            for (const Value& file : manifest["dlc"]["files"].elements())
                _bundles[id].waiting.push_back({file["name"].toString(), file["md5"].toString()});
            takeNext(id);
        });
    }

    void prioritise(const std::string& id, const std::string& path, int priority) {
        if (!_bundles.contains(id)) return refuseStart(id, NOT_STARTED_ERROR, "it is not under way");
        _bundles[id].priorities[path] = priority;
    }

    void refuseStart(const std::string& id, int code, const char* why) {
        tell("onDLCErrorEventReceived", {DLCEvent::EVENT_INIT_ERROR.name.text(), why, code, id, "{}"});
    }

    // `then` gets an absent value if there is no manifest.
    void fetchManifest(const std::string& id, std::function<void(const Value&)> then) {
        request({.url = addressOf(id, "manifest.json")})
            .then([this, id, then](const rt::HttpResponse& response) {
                const auto refuse = [&](int code, const std::string& why) {
                    tell("onDLCFileErrorEventReceived", {DLCFileEvent::EVENT_MANIFEST_ERROR.name.text(),
                                                         "manifest.json", "", why, code, id, "{}"});
                    then({});
                };
                if (!response.ok())
                    return refuse(response.status == 404 ? MANIFEST_MISSING_ERROR : MANIFEST_IO_ERROR,
                                  troubleOf(response));
                const Value manifest = rt::tryParseJson(response.body).value_or(Value());
                if (!manifest["dlc"]["files"].isArray())
                    return refuse(MANIFEST_JSON_ERROR, "it is no list of files");
                tell("onDLCFileEventReceived", {DLCFileEvent::EVENT_MANIFEST_READY.name.text(),
                                                "manifest.json", "", id, response.body});
                then(manifest);
            });
    }

    static std::string troubleOf(const rt::HttpResponse& response) {
        return response.error.empty() ? "the server answered " + std::to_string(response.status)
                                      : response.error;
    }

    // Takes the most urgent file, and the files that have the same name with another ending.
    void takeNext(const std::string& id) {
        Bundle& bundle = _bundles[id];
        if (bundle.waiting.empty()) {
            _bundles.erase(id);
            return tell("onDLCEventReceived", {DLCEvent::EVENT_DLC_FINISHED.name.text(), id, "{}"});
        }
        const File first = std::ranges::min(bundle.waiting, {}, [&](const File& file) {
            return bundle.priorities.contains(file.path) ? bundle.priorities[file.path] : bundle.priority;
        });
        const auto belongs = [&](const File& file) { return file.stem() == first.stem(); };
        bundle.inHand.clear();
        std::ranges::copy_if(bundle.waiting, std::back_inserter(bundle.inHand), belongs);
        std::erase_if(bundle.waiting, belongs);
        later([this, id] { fetch(id, 0); });
    }

    void fetch(const std::string& id, std::size_t index) {
        const Bundle& bundle = _bundles[id];
        if (index == bundle.inHand.size()) return keepFiles(id);
        const File& file = bundle.inHand[index];
        if (!isContentPath(file.path))
            return refuseFile(id, file, METADATA_ERROR, "it lies outside the game's folders");
        if (const auto copy = rt::runtime().storage().read(copyOf(file.path));
            copy && !bundle.forced && rt::md5(*copy) == file.md5)
            return fetch(id, index + 1);

        request({.url = addressOf(id, file.path)}).then([this, id, index](const rt::HttpResponse& response) {
            File& file = _bundles[id].inHand[index];
            if (!response.ok()) return refuseFile(id, file, FILE_NOT_FOUND_ERROR, troubleOf(response));
            if (rt::md5(response.body) != file.md5)
                return refuseFile(id, file, CHECKSUM_ERROR, "its checksum is wrong");
            file.fetched = response.body;
            fetch(id, index + 1);
        });
    }

    // While the files are being written, none of them is in the list, so the game never gets only some of
    // them.
    void keepFiles(const std::string& id) {
        const std::vector<File>& files = _bundles[id].inHand;
        const auto listAs = [&](const Value& version) {
            Value listed = kept()["files"];
            for (const File& file : files) listed.set(file.path, version);
            keep("files", listed);
        };
        if (std::ranges::any_of(files, [](const File& file) { return file.fetched.has_value(); })) listAs({});
        for (const File& file : files) {
            if (!file.fetched) continue;
            if (const std::error_code error = rt::runtime().storage().write(copyOf(file.path), *file.fetched))
                return refuseFile(id, file, NO_SPACE_ERROR, error.message());
        }
        listAs(Singleton::gameConfig().VERSION);
        for (const File& file : files)
            tell("onDLCFileEventReceived", {DLCFileEvent::EVENT_FILE_READY.name.text(), file.path,
                                            absolutePathOf(file.path), id, "{}"});
        takeNext(id);
    }

    void refuseFile(const std::string& id, const File& file, int code, const std::string& why) {
        tell("onDLCFileErrorEventReceived",
             {DLCFileEvent::EVENT_FILE_ERROR.name.text(), file.path, "", why, code, id, "{}"});
        takeNext(id);
    }

    std::map<std::string, Bundle> _bundles;  // bundles that are being downloaded
};

const Extensions::Entry<PretendDownloads> ENTRY{"com.vantor.dlc", "downloads", Form::Bridge, PHONES};

}  // namespace
}  // namespace game
