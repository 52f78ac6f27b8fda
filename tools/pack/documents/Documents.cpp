// The steps that check and pack everything but drawings, rigs and sounds.
#include "Steps.h"
#include "core/Job.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "documents/ServerPopups.h"
#include "rigs/Rigs.h"

#include <charconv>

namespace pack {
namespace {

constexpr std::string_view FALLBACK_LOCALE = "en-US";
constexpr int LEVELS_IN_A_WORLD = 20;

PackedFiles compressed(const std::string& path, const std::string& bytes) {
    return {{path, rt::compress(bytes)}};
}

// One record for each file of the folder, back to back, each with its "fileName".
void packRecords(Job& job, const std::string& folder, const std::string& name,
                 const std::function<rt::Value(const Source&)>& recordOf,
                 const std::optional<Source>& generated = {}) {
    auto sources = job.sources(folder, ".json");
    if (generated) sources.push_back(*generated);
    job.make(folder, digestOf(sources), [&] {
        UniqueNames names;
        std::string records;
        job.forEach(sources, [&](const Source& source) {
            names.claim(source.name(), source);
            records += rt::writeAmf3(recordOf(source).set("fileName", source.name()));
        });
        return compressed("JSONData/" + name + ".data", records);
    });
}

rt::Value presetsOf(const Source& source, UniqueNames& presetNames) {
    const rt::Value presets = source.jsonObject();
    rt::Value names = rt::Value::array();
    for (const auto& [name, settings] : presets.members()) {
        if (!settings.isObject()) source.failAtKey(name, "must be an object of emitter settings");
        presetNames.claim(name, source, source.lineOf('"' + name + '"'));
        names.add(name);
    }
    return rt::Value::object({{"names", names}, {"settings", presets}});
}

void addTexts(rt::Value& table, const Source& source, UniqueNames& keys) {
    const rt::Value texts = source.jsonObject();
    const std::string locale = source.name();
    for (const auto& [key, text] : texts.members()) {
        if (!text.isText()) source.failAtKey(key, "must be a text");
        keys.claim(key, source, source.lineOf('"' + key + '"'));
        table.set({key, locale}, text);
    }
}

// {key: {locale: text}}
rt::Value textsIn(Job& job, const std::vector<Source>& sources) {
    rt::Value table = rt::Value::object();
    std::map<std::string, UniqueNames> keys;
    job.forEach(sources, [&](const Source& texts) { addTexts(table, texts, keys[texts.name()]); });
    return table;
}

std::optional<int> levelNumber(std::string_view digits) {
    int number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (end != digits.data() + digits.size() || number < 1) return std::nullopt;
    return number;
}

// 021.json is packed into "episode_2", the file of its world; river_levels.json keeps its own name.
std::string levelFileOf(const Source& source) {
    const std::optional<int> number = levelNumber(source.name());
    return number ? "episode_" + std::to_string((*number - 1) / LEVELS_IN_A_WORLD + 1) : source.name();
}

void addLevels(rt::Value& levels, const Source& source) {
    const std::optional<int> fileNumber = levelNumber(source.name());
    const rt::Value document = source.jsonObject();
    for (const auto& [key, level] : document.members()) {
        const std::optional<int> id = levelNumber(key);
        if (!id || !level.isObject()) source.failAtKey(key, "is no level under its id");
        if (fileNumber && id != fileNumber) source.failAtKey(key, "is not the file's number");
        if (level["numericId"].toInt(*id) != *id) source.failAtKey("numericId", "is not the level's id");
        levels.set(std::to_string(*id), rt::Value(level).set("numericId", *id));
    }
}

}  // namespace

void packDescriptor(Job& job) {
    const auto source = job.source("app.json");
    if (!source) return;
    job.make("app", Digest(source->text), [&]() -> PackedFiles {
        source->jsonObject();
        return {{"app.json", source->text}};
    });
}

void packConfiguration(Job& job) {
    packRecords(job, "config", "JSONData", &Source::jsonObject, characterSheetMap(job));
}

void packLayouts(Job& job) {
    packRecords(job, "layouts", "Layouts", &Source::jsonObject);
}

void packParticles(Job& job) {
    UniqueNames names;
    packRecords(job, "particles", "ParticleSystem",
                [&](const Source& source) { return presetsOf(source, names); });
}

// The game reads one language's file only, so each carries the English texts as well.
void packTexts(Job& job) {
    std::map<std::string, std::vector<Source>> locales;
    for (const Source& source : job.sources("texts", ".json")) locales[source.name()].push_back(source);
    const auto fallback = locales.find(std::string(FALLBACK_LOCALE));
    for (const auto& [locale, sources] : locales) {
        std::vector<Source> used = sources;
        if (fallback != locales.end() && locale != FALLBACK_LOCALE)
            used.insert(used.begin(), fallback->second.begin(), fallback->second.end());
        job.make("texts/" + locale, digestOf(used), [&] {
            return compressed("JSONData/TextConfig_" + locale + ".data", rt::writeAmf3(textsIn(job, used)));
        });
    }
}

void packExtensions(Job& job) {
    const auto sources = job.sources("extensions", ".xml");
    job.make("extensions", digestOf(sources), [&] {
        PackedFiles files;
        job.forEach(sources, [&](const Source& source) {
            source.xml();
            files.push_back({"extensions/" + source.scene + "/META-INF/NEX/extension.xml", source.text});
        });
        return files;
    });
}

void packScreens(Job& job) {
    const auto sources = job.sources("screens", ".xml");
    job.make("screens", digestOf(sources), [&] {
        UniqueNames names;
        PackedFiles files;
        job.forEach(sources, [&](const Source& source) {
            names.claim(source.name(), source);
            source.xml();
            files.push_back({"splashscreen/" + source.name() + ".xml", source.text});
        });
        return files;
    });
}

void packLevels(Job& job) {
    UniqueNames names;
    std::map<std::string, std::vector<Source>> files;
    for (const Source& source : job.sources("levels", ".json")) {
        job.attempt([&] {
            const std::optional<int> number = levelNumber(source.name());
            names.claim(number ? std::to_string(*number) : source.name(), source);
            files[levelFileOf(source)].push_back(source);
        });
    }
    for (const auto& [file, sources] : files) {
        const std::string path = "levels/" + file + ".zobj";
        job.make(path, digestOf(sources), [&] {
            rt::Value levels = rt::Value::object();
            job.forEach(sources, [&](const Source& source) { addLevels(levels, source); });
            return compressed(path, rt::writeAmf3(levels));
        });
    }
}

static void packPopups(Job& job, const Source& popups, const std::string& path) {
    const std::vector<Source> texts = job.sources("texts/campaigns", ".json");
    std::vector<Source> inputs = texts;
    inputs.push_back(popups);
    job.make(path, digestOf(inputs), [&] {
        return PackedFiles{{path, popupsWrittenOut(popups, textsIn(job, texts))}};
    });
}

// Lists the documents that the server can change for all players: configuration, texts and levels.
static void packDocumentNames(Job& job) {
    const std::string path = "server/documents.json";
    rt::Value names = rt::Value::array();
    names.add("TextConfig");
    for (const Source& source : job.sources("config", ".json")) names.add(source.name());
    std::set<std::string> levelFiles;
    for (const Source& source : job.sources("levels", ".json")) levelFiles.insert(levelFileOf(source));
    for (const std::string& file : levelFiles) names.add(file);
    const std::string json = rt::toJson(names);
    job.make(path, Digest(json), [&] { return PackedFiles{{path, json}}; });
}

// Only the popups are converted. The server reads its other files as they are.
void packServer(Job& job) {
    packDocumentNames(job);
    for (const char* extension : {".json", ".xml", ".html", ".png", ".jpg"}) {
        for (const Source& source : job.sources("server", extension)) {
            const std::string from = source.path.generic_string(),
                              path = from.substr(from.rfind("/server/") + 1);
            if (path == "server/popups.json") {
                packPopups(job, source, path);
                continue;
            }
            job.make(path, Digest(source.text), [&] {
                if (path.ends_with(".json")) source.jsonObject();
                return PackedFiles{{path, source.text}};
            });
        }
    }
}

void packFonts(Job& job) {
    const auto source = job.source("fonts.json");
    if (!source) return;
    const rt::Value fonts = source->jsonObject();
    for (const auto& [name, installedAt] : fonts.members()) {
        const auto font = readFile(installedAt.toString());
        if (!font) source->failAtKey(name, "is not installed; tools/setup installs what is missing");
        const std::string path = "fonts/" + name;
        job.make(path, Digest(*font), [&] { return PackedFiles{{path, *font}}; });
    }
}

}  // namespace pack
