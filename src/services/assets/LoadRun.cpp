#include "services/assets/LoadRun.h"

#include "data/Log.h"
#include "runtime/Runtime.h"
#include "runtime/net/Http.h"
#include "runtime/text/Fonts.h"
#include "services/assets/AssetNames.h"
#include "services/assets/AssetSources.h"
#include "services/assets/BitmapFont.h"
#include "services/assets/PictureFiles.h"

#include <pugixml.hpp>

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Assets");
constexpr double READING_SHARE = 0.8;   // share of an element's progress; the rest is for processing it
constexpr double ELEMENTS_SHARE = 0.9;  // share of the run's progress; the rest is for the atlases
constexpr rt::Milliseconds READING_MS_A_FRAME = 8;
constexpr std::size_t BYTES_A_FRAME = 1 << 20;

std::string extensionOf(const std::string& url, const rt::HttpResponse& response) {
    const std::string extension = getExtensionFromUrl(url);
    const std::string_view type = response.header("Content-Type");
    const bool isMedia = type.find("audio/") != type.npos || type.find("image/") != type.npos;
    return extension.empty() && isMedia ? std::string(type.substr(type.rfind('/') + 1)) : extension;
}

std::string pageNameOf(pugi::xml_attribute file) {
    try {
        return getBasenameFromUrl(file.value());
    } catch (const std::invalid_argument&) {
        return "";
    }
}

}  // namespace

LoadRun::LoadRun(AssetManager& assets, std::vector<QueueEntry> entries, AssetManager::Progress onProgress)
    : _assets(assets), _onProgress(std::move(onProgress)) {
    for (QueueEntry& entry : entries) _elements.push_back({std::move(entry)});
}

void LoadRun::readAll() {
    _started = _elements.size();
    for (std::size_t element = 0; element < _elements.size(); ++element) read(element);
}

void LoadRun::start() {
    if (_elements.empty()) return finish();
    startNext();
}

bool LoadRun::carries(const std::string& source) const {
    return std::ranges::any_of(_elements, [&source](const Element& element) {
        return element.entry.source == source && !element.abandoned;
    });
}

bool LoadRun::isRemote() const {
    return std::ranges::any_of(_elements,
                               [](const Element& element) { return isRemoteSource(element.entry.source); });
}

void LoadRun::abandon(const std::string& name) {
    for (Element& element : _elements) element.abandoned |= element.entry.name == name;
}

void LoadRun::cancel() {
    _cancelled = true;
    endScopes();
}

// ---- the elements ----

bool LoadRun::nextIsRemote() const {
    return _started < _elements.size() && isRemoteSource(_elements[_started].entry.source);
}

void LoadRun::startNext() {
    if (_cancelled) return;
    while (nextIsRemote() && _downloads < std::max(_assets.maxConnections, 1)) download(_started++);
    if (_started < _elements.size() && !nextIsRemote() && !_reading.active())
        _reading = afterMs(0, [this] { readOn(); });
}

// Reads files on this machine for a few milliseconds in each frame. A test's clock stands still while this
// function runs, so there it reads a fixed number of bytes instead, and a load always takes the same number
// of frames.
void LoadRun::readOn() {
    const rt::Milliseconds end = rt::sinceStart() + READING_MS_A_FRAME;
    const bool timeStandsStill = rt::runtime().time().isVirtual();
    _bytesRead = 0;
    do read(_started++);
    while (!_cancelled && _started < _elements.size() && !nextIsRemote() &&
           (timeStandsStill ? _bytesRead < BYTES_A_FRAME : rt::sinceStart() < end));
    startNext();
}

void LoadRun::read(std::size_t element) {
    const std::string& source = _elements[element].entry.source;
    const std::string extension = getExtensionFromUrl(source);
    if (extension == "png" || extension == "atf")
        readPicture(element);
    else if (auto file = openSource(source)) {
        _bytesRead += file->view().size();
        const auto bytes = std::make_shared<const rt::FileBytes>(std::move(*file));
        process(element, extension, bytes);
        // `bytes` is a mapped file, which fonts and sounds keep and read again later. Until then, `lookAway`
        // frees its memory.
        bytes->lookAway();
    } else
        _assets.noteDamage(source, "IO error: " + source + ": cannot be read");
    complete(element);
}

// Pictures are most of the package, so their bytes stay on the disk.
void LoadRun::readPicture(std::size_t element) {
    const Element& picture = _elements[element];
    const std::string& source = picture.entry.source;
    if (picture.abandoned) return;
    try {
        std::optional<rt::FileBytes> file = openSource(source);
        if (!file) throw rt::LoadError(source + ": cannot be read");
        _bytesRead += file->view().size();
        const float scale = *picture.entry.scale;
        store(element, {picture.entry.name, "", textureOfFile(std::move(*file), scale, source)});
    } catch (const rt::LoadError& error) {
        _assets.noteDamage(source, std::string("IO error: ") + error.what());
    }
}

void LoadRun::download(std::size_t element) {
    const std::string url = _elements[element].entry.source;
    rt::HttpTransfer& transfer = request({.url = url});
    ++_downloads;
    transfer.onProgress([this, element](const rt::HttpProgress& progress) {
        if (progress.total > 0)
            report(element, READING_SHARE * double(progress.received) / double(*progress.total));
    });
    transfer.then([this, element, url](const rt::HttpResponse& response) {
        if (response.ok())
            process(element, extensionOf(url, response), response.body);
        else
            LOG.error("IO error: %s: status %d %s", url.c_str(), response.status, response.error.c_str());
        --_downloads;
        complete(element);
        startNext();
    });
}

void LoadRun::process(std::size_t element, std::string extension, rt::SharedBytes bytes) {
    if (_elements[element].abandoned) return;
    const QueueEntry& entry = _elements[element].entry;
    RawFile file{entry.source, entry.name, std::move(extension), std::move(bytes), *entry.scale};
    Unpacked unpacked = processRawAsset(std::move(file));
    for (const std::string& message : unpacked.damage) _assets.noteDamage(entry.source, message);
    for (Asset& asset : unpacked.assets) store(element, std::move(asset));
}

void LoadRun::store(std::size_t element, Asset asset) {
    const std::string& name = asset.name;
    if (!asset.bundle.empty()) _assets.addZlibAsset(asset.bundle, name);

    if (auto* texture = std::get_if<rt::Texture>(&asset.content)) {
        // If there is a window, the picture is decoded soon, so that its first showing delays no frame.
        if (!rt::runtime().options().offScreen) texture->preload();
        return _assets.addTexture(name, *texture);
    }
    if (auto* sound = std::get_if<rt::Sound>(&asset.content)) return _assets.addSound(name, *sound);
    if (auto* object = std::get_if<rt::Value>(&asset.content)) return _assets.addObject(name, *object);
    if (auto* bytes = std::get_if<std::string>(&asset.content))
        return _assets.addByteArray(name, std::move(*bytes));
    if (auto* font = std::get_if<FontFile>(&asset.content))
        return addFont(name, std::move(*font), _elements[element].entry.source);

    const XmlDocument& xml = std::get<XmlDocument>(asset.content);
    if (!xml->child("TextureAtlas") && !xml->child("font")) return _assets.addXml(name, xml);
    _descriptions.push_back({element, asset.bundle, xml});
}

void LoadRun::addFont(const std::string& name, FontFile font, const std::string& source) {
    rt::Fonts& fonts = rt::runtime().fonts();
    try {
        if (!fonts.has(name)) fonts.add(name, std::move(font.bytes));
    } catch (const rt::LoadError& error) {
        _assets.noteDamage(source, "IO error: " + source + ": " + error.what());
    }
}

void LoadRun::complete(std::size_t element) {
    if (_cancelled) return;
    if (++_completed == _elements.size()) finish();
    report(element, 1);
}

void LoadRun::report(std::size_t element, double progress) {
    _elements[element].progress = std::min(progress, 1.0);
    double sum = 0;
    for (const Element& each : _elements) sum += each.progress;
    _onProgress(ELEMENTS_SHARE * sum / double(_elements.size()));
}

// ---- the end ----

void LoadRun::finish() {
    processXmls();
    afterMs(1, [this] {
        _done = true;
        _assets.finishRuns();
    });
}

// Atlases are built first, because a font's picture may be in one.
void LoadRun::processXmls() {
    std::vector<Description> descriptions = std::exchange(_descriptions, {});
    std::erase_if(descriptions,
                  [this](const Description& each) { return _elements[each.element].abandoned; });
    for (const Description& description : descriptions)
        if (description.xml->child("TextureAtlas")) buildAtlas(description);
    for (const Description& description : descriptions)
        if (description.xml->child("font")) buildFont(description);
}

rt::Texture LoadRun::pageOf(const Description& description, const std::string& name, const char* kind) {
    const std::string& source = _elements[description.element].entry.source;
    const rt::Texture page = _assets.getTexture(name, IfMissing::Nothing);
    if (!page)
        _assets.noteDamage(source, "Cannot create " + (kind + (": texture '" + name)) + "' is missing. (" +
                                       source + ")");
    return page;
}

void LoadRun::buildFont(const Description& description) {
    const pugi::xml_node root = description.xml->child("font");
    const pugi::xml_attribute file = root.child("pages").child("page").attribute("file");
    const std::string name = file ? pageNameOf(file) : "null";
    const rt::Texture page = pageOf(description, name, "bitmap font");
    if (!page) return;

    const std::string& source = _elements[description.element].entry.source;
    try {
        _assets.log("Adding bitmap font '" + name + "'");
        rt::runtime().fonts().add(name, readBitmapFont(page, root));
    } catch (const rt::LoadError& error) {
        return _assets.noteDamage(source, "Cannot create bitmap font: " + source + ": " + error.what());
    }
    _assets.removeTexture(name);
    if (_assets.keepFontXmls) _assets.addXml(name, description.xml);
}

void LoadRun::buildAtlas(const Description& description) {
    const QueueEntry& entry = _elements[description.element].entry;
    const pugi::xml_node root = description.xml->child("TextureAtlas");
    const std::string name = pageNameOf(root.attribute("imagePath"));
    const rt::Texture page = pageOf(description, name, "atlas");
    if (!page) return;

    _assets.addTextureAtlas(name, TextureAtlas(page, root));
    _assets.addZlibAsset(description.bundle.empty() ? entry.name : description.bundle, name);
    _assets.removeTexture(name);
    if (_assets.keepAtlasXmls) _assets.addXml(name, description.xml);
}

void LoadRun::reportEnd() {
    // AssetManager::finishRuns calls this function for several runs in one loop. `guarded` catches exceptions
    // of `_onProgress`, so that the loop still reaches the other runs.
    guarded([this] { _onProgress(1); })();
}

}  // namespace game
