// content/art into texture pages, scene by scene.
#include "Steps.h"
#include "art/Pages.h"
#include "art/Svg.h"
#include "core/Parallel.h"

#include <sstream>

namespace pack {
namespace {

constexpr int DEEPEST_EMBEDDING = 8;
constexpr int SERVER_PICTURE = 128;  // pixels, each way

struct Drawing {
    Source source;  // with the drawings that it shows written out
    ArtSettings settings;
    std::vector<std::string> aliases;
};

// Reads all of content/art, and checks what one file says of another.
class Gallery {
public:
    explicit Gallery(Job&);

    const std::map<std::string, std::vector<Drawing>>& scenes() const { return _scenes; }
    const Drawing* find(std::string_view textureName) const;

private:
    void add(const Source&);
    void applySettings(const Source&);
    void addAliases(const Source&, const rt::Value& aliases);
    pugi::xml_document withEmbedded(const Source&, int depth) const;
    void embed(const Source&, pugi::xml_node image, int depth) const;

    std::vector<Source> _sources;
    UniqueNames _textureNames;
    std::map<std::string, std::vector<Drawing>> _scenes;
};

std::string_view linkOf(pugi::xml_node image) {
    return image.attribute("href").as_string(image.attribute("xlink:href").value());
}

bool isBelow(const fs::path& file, const fs::path& folder) {
    return file.string().starts_with(folder.string() + '/');
}

Gallery::Gallery(Job& job) : _sources(job.sources("art", ".svg")) {
    for (const Source& source : _sources) job.attempt([&] { add(source); });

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

void Gallery::add(const Source& source) {
    if (source.scene.empty()) source.fail(1, "a drawing belongs into the folder of its scene");
    _textureNames.claim(source.name(), source);
    Drawing drawing{source};
    if (source.text.find("<image") != std::string::npos) {
        std::ostringstream text;
        withEmbedded(source, 0).save(text, "", pugi::format_raw);
        drawing.source.text = text.str();
    }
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

pugi::xml_document Gallery::withEmbedded(const Source& source, int depth) const {
    pugi::xml_document document = source.xml();
    for (const pugi::xpath_node& image : document.select_nodes("//image"))
        if (linkOf(image.node()).ends_with(".svg")) embed(source, image.node(), depth);
    return document;
}

// Turns <image href="coin.svg" .../> into a group around that drawing, which thus stays sharp at any size.
void Gallery::embed(const Source& source, pugi::xml_node image, int depth) const {
    const std::string link(linkOf(image));
    const auto shown = std::ranges::find(_sources, fs::path(link).stem().string(), &Source::name);
    if (shown == _sources.end()) source.fail(source.lineOf(link), link + " is no drawing of content/art");
    if (depth == DEEPEST_EMBEDDING) source.fail(source.lineOf(link), link + " shows this drawing in turn");

    image.set_name("g");
    image.remove_attribute("href");
    image.remove_attribute("xlink:href");
    pugi::xml_node inner = image.append_copy(withEmbedded(*shown, depth + 1).document_element());
    inner.remove_attribute("data-slice");
    for (const char* place : {"x", "y", "width", "height", "preserveAspectRatio"}) {
        inner.remove_attribute(place);
        inner.append_copy(image.attribute(place));
        image.remove_attribute(place);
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
