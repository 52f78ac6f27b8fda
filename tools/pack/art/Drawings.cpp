// Packs content/art into texture pages, scene by scene.
#include "Steps.h"
#include "art/Embedding.h"
#include "art/Pages.h"
#include "art/Svg.h"
#include "core/Parallel.h"

namespace pack {
namespace {

constexpr int SERVER_PICTURE = 128;  // pixels, each way

struct Drawing {
    Source source;  // its text includes the drawings that it embeds
    ArtSettings settings;
    std::vector<std::string> aliases;
};

// Reads all of content/art, and checks the names by which its files refer to each other.
class Gallery {
public:
    explicit Gallery(Job&);

    const std::map<std::string, std::vector<Drawing>>& scenes() const { return _scenes; }
    const Drawing* find(std::string_view textureName) const;

private:
    void add(const Source&, const Embedding&);
    void applySettings(const Source&);
    void addAliases(const Source&, const rt::Value& aliases);

    UniqueNames _textureNames;
    std::map<std::string, std::vector<Drawing>> _scenes;
};

bool isBelow(const fs::path& file, const fs::path& folder) {
    return file.string().starts_with(folder.string() + '/');
}

Gallery::Gallery(Job& job) {
    const Embedding embedding(job.sources("art", ".svg"));
    for (const Source& source : embedding.drawings()) job.attempt([&] { add(source, embedding); });

    auto settings = job.sources("art", ".json");
    const auto outerFoldersFirst = [](const Source& source) { return source.path.parent_path(); };
    std::ranges::sort(settings, {}, outerFoldersFirst);
    for (const Source& source : settings) job.attempt([&] { applySettings(source); });
}

const Drawing* Gallery::find(std::string_view textureName) const {
    for (const auto& [scene, drawings] : _scenes)
        for (const Drawing& drawing : drawings)
            if (drawing.source.name() == textureName) return &drawing;
    return nullptr;
}

void Gallery::add(const Source& source, const Embedding& embedding) {
    if (source.scene.empty()) source.fail(1, "a drawing belongs into the folder of its scene");
    _textureNames.claim(source.name(), source);
    Drawing drawing{source};
    drawing.source.text = embedding.writtenOut(source);
    _scenes[source.scene].push_back(std::move(drawing));
}

void Gallery::applySettings(const Source& source) {
    const rt::Value document = source.jsonObject();
    for (const auto& [key, value] : document.members()) {
        const bool isFactor = key == "pixelsPerUnit" || key == "sharpness";
        if (isFactor && !(value.toDouble() > 0)) source.failAtKey(key, "must be a number above 0");
        if (!isFactor && key != "trim" && key != "seldom" && key != "aliases")
            source.failAtKey(key, "is no setting of drawings");
    }
    for (auto& [scene, drawings] : _scenes) {
        for (Drawing& drawing : drawings) {
            if (!isBelow(drawing.source.path, source.path.parent_path())) continue;
            ArtSettings& settings = drawing.settings;
            settings.pixelsPerUnit = document["pixelsPerUnit"].toDouble(settings.pixelsPerUnit);
            settings.sharpness = document["sharpness"].toDouble(settings.sharpness);
            settings.trim = document["trim"].toBool(settings.trim);
            settings.seldom = document["seldom"].toBool(settings.seldom);
        }
    }
    addAliases(source, document["aliases"]);
}

void Gallery::addAliases(const Source& source, const rt::Value& aliases) {
    if (aliases.empty()) return;
    std::map<std::string, Drawing*> byName;
    for (auto& [scene, drawings] : _scenes)
        for (Drawing& drawing : drawings) byName[drawing.source.name()] = &drawing;

    for (const auto& [alias, original] : aliases.members()) {
        const auto found = byName.find(original.toString());
        if (found == byName.end()) source.failAtKey(alias, "stands for a drawing that does not exist");
        _textureNames.claim(alias, source, source.lineOf('"' + alias + '"'));
        found->second->aliases.push_back(alias);
    }
}

Digest digestOf(const std::vector<Drawing>& drawings) {
    Digest digest;
    for (const auto& [source, settings, aliases] : drawings) {
        digest.add(source.name()).add(source.text);
        digest.add(settings.pixelsPerUnit).add(settings.sharpness).add(settings.trim).add(settings.seldom);
        for (const std::string& alias : aliases) digest.add(alias);
    }
    return digest;
}

std::vector<Sprite> render(Job& job, const std::vector<Drawing>& drawings) {
    std::vector<Sprite> sprites(drawings.size());
    inParallel(drawings.size(), [&](std::size_t i) {
        const Drawing& drawing = drawings[i];
        const bool rendered = job.attempt(
            [&] { sprites[i] = renderSprite(job, drawing.source, drawing.source.name(), drawing.settings); });
        if (!rendered) Job::giveUp();
        if (drawing.settings.seldom) sprites[i].shelf = drawing.source.path.parent_path().generic_string();
        sprites[i].names.insert(sprites[i].names.end(), drawing.aliases.begin(), drawing.aliases.end());
    });
    return sprites;
}

// The server shows some of the drawings too: server/pictures.json says which, and by what name.
void makeServerPictures(Job& job, const Gallery& gallery) {
    const auto list = job.source("server/pictures.json");
    if (!list) return;
    const rt::Value pictures = list->jsonObject();
    for (const auto& [name, textureName] : pictures.members()) {
        const Drawing* drawing = gallery.find(textureName.text());
        if (!drawing) list->failAtKey(name, "shows a drawing that does not exist");
        const Source& source = drawing->source;
        const std::string path = "server/pictures/" + name + ".png";
        job.make(path, Digest(source.text), [&]() -> PackedFiles {
            return {{path,
                     renderSvg(job.cache(), source.text, SERVER_PICTURE, SERVER_PICTURE, source.path).png()}};
        });
    }
}

}  // namespace

void packArt(Job& job) {
    job.make("artScale", Digest().add(job.scale()), [&]() -> PackedFiles {
        return {{"art.scale", rt::numberToText(job.scale())}};
    });
    const Gallery gallery(job);
    job.attempt([&] { makeServerPictures(job, gallery); });
    inParallel(gallery.scenes().size(), [&](std::size_t i) {
        const auto& [scene, drawings] = *std::next(gallery.scenes().begin(), i);
        job.make("art/" + scene, digestOf(drawings).add(job.scale()),
                 [&] { return makePages(scene, render(job, drawings)); });
    });
}

}  // namespace pack
