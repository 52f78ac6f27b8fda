#include "art/MovingDrawing.h"

#include "art/Svg.h"
#include "core/Parallel.h"

#include <cmath>
#include <memory>
#include <sstream>
#include <webp/encode.h>
#include <webp/mux.h>

namespace pack {
namespace {

constexpr std::string_view PREFIX = "frames-";
constexpr int QUALITY = 90;

struct Key {
    int frame;
    std::string value;
};

std::vector<Key> keysOf(const Source& drawing, const std::string& text) {
    std::vector<Key> keys;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, ';');) {
        Key key{};
        std::istringstream words(part);
        words >> key.frame >> std::ws;
        std::getline(words, key.value);
        if (key.value.empty() || (!keys.empty() && key.frame <= keys.back().frame))
            drawing.fail(drawing.lineOf(text), "frames and their values must come in order: " + part);
        keys.push_back(std::move(key));
    }
    return keys;
}

// Interpolates the numbers in two texts, which must otherwise be the same.
std::string between(const std::string& from, const std::string& to, double share) {
    std::ostringstream mixed;
    const char *a = from.c_str(), *b = to.c_str();
    while (*a && *b) {
        char *endA = nullptr, *endB = nullptr;
        const double first = std::strtod(a, &endA), second = std::strtod(b, &endB);
        if (endA != a && endB != b) {
            mixed << (*a == ' ' ? " " : "") << first + (second - first) * share;
            a = endA;
            b = endB;
        } else {
            mixed << *a++;
            ++b;
        }
    }
    return mixed.str();
}

std::string valueAt(const std::vector<Key>& keys, int frame) {
    const auto next = std::ranges::find_if(keys, [&](const Key& key) { return key.frame > frame; });
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const Key& last = *std::prev(next);
    const double share = double(frame - last.frame) / (next->frame - last.frame);
    return between(last.value, next->value, (1 - std::cos(share * M_PI)) / 2);
}

std::string frameOf(const Source& drawing, int frame) {
    pugi::xml_document document = drawing.xml();
    for (const pugi::xpath_node& found : document.select_nodes("//*[@*[starts-with(name(), 'frames-')]]")) {
        pugi::xml_node node = found.node();
        std::vector<pugi::xml_attribute> moving;
        for (const pugi::xml_attribute attribute : node.attributes())
            if (std::string_view(attribute.name()).starts_with(PREFIX)) moving.push_back(attribute);
        for (const pugi::xml_attribute attribute : moving) {
            const std::string name(std::string_view(attribute.name()).substr(PREFIX.size()));
            const std::vector<Key> keys = keysOf(drawing, attribute.value());
            if (keys.empty())
                drawing.fail(drawing.lineAt(node.offset_debug()),
                             std::string(attribute.name()) + " names no frame");
            const std::string value = valueAt(keys, frame);
            node.remove_attribute(name.c_str());
            node.append_attribute(name.c_str()) = value.c_str();
            node.remove_attribute(attribute);
        }
    }
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    return text.str();
}

std::string encode(const Source& drawing, const std::vector<Picture>& frames, double fps) {
    WebPAnimEncoderOptions options;
    WebPConfig config;
    WebPAnimEncoderOptionsInit(&options);
    WebPConfigInit(&config);
    config.quality = QUALITY;
    const std::unique_ptr<WebPAnimEncoder, decltype(&WebPAnimEncoderDelete)> encoder(
        WebPAnimEncoderNew(frames[0].width, frames[0].height, &options), WebPAnimEncoderDelete);
    const auto timeOf = [fps](std::size_t frame) { return int(std::lround(1000 * double(frame) / fps)); };

    bool good = bool(encoder);
    for (std::size_t i = 0; good && i < frames.size(); ++i) {
        std::vector<std::uint32_t> straight = frames[i].straightPixels();
        WebPPicture picture;
        WebPPictureInit(&picture);
        picture.use_argb = 1;
        picture.width = frames[i].width;
        picture.height = frames[i].height;
        picture.argb = straight.data();
        picture.argb_stride = frames[i].width;
        good = WebPAnimEncoderAdd(encoder.get(), &picture, timeOf(i), &config);
        WebPPictureFree(&picture);
    }
    WebPData data;
    WebPDataInit(&data);
    good = good && WebPAnimEncoderAdd(encoder.get(), nullptr, timeOf(frames.size()), nullptr) &&
           WebPAnimEncoderAssemble(encoder.get(), &data);
    if (!good) drawing.fail(1, "cannot be written as a clip");
    std::string bytes(reinterpret_cast<const char*>(data.bytes), data.size);
    WebPDataClear(&data);
    return bytes;
}

}  // namespace

std::string renderMovingDrawing(const Cache& cache, const Source& drawing, int width, int height) {
    const pugi::xml_document document = drawing.xml();
    const pugi::xml_node root = document.document_element();
    const int frames = root.attribute("data-frames").as_int();
    const double fps = root.attribute("data-fps").as_double();
    if (frames < 2 || fps <= 0) drawing.fail(1, "what moves needs data-frames and data-fps");

    std::vector<Picture> pictures;
    pictures.resize(std::size_t(frames));
    inParallel(pictures.size(), [&](std::size_t i) {
        pictures[i] = renderSvg(cache, frameOf(drawing, int(i)), width, height, drawing.path);
    });
    return encode(drawing, pictures, fps);
}

}  // namespace pack
