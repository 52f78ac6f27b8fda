#include "services/assets/Pictures.h"

#include "data/formats/CompressedTexture.h"
#include "runtime/paint/TexturePage.h"
#include "services/assets/Checksums.h"
#include "services/assets/PictureFiles.h"
#include "services/assets/WebP.h"

#include <csetjmp>
#include <cstdio>
#include <gif_lib.h>
#include <jpeglib.h>
#include <png.h>
#include <webp/decode.h>
#include <webp/demux.h>

namespace game {
namespace {

constexpr std::string_view WEBP = "RIFF";
// The limit for all frames of a clip together.
constexpr std::size_t MOST_CLIP_PIXELS = 2 * rt::MAX_TEXTURE_SIZE * rt::MAX_TEXTURE_SIZE;
constexpr int SHORTEST_MS = 16;
constexpr long LONGEST_STILL = 600;  // frames

enum class Wanted { Size, Pixels };

// The file that a decoder reads. The decoder calls `begin` when it knows the size, and fills the bitmap only
// if that returns true.
struct Decoding {
    std::string_view bytes;
    const std::string& sourceName;
    Wanted wanted;
    rt::Bitmap bitmap;

    const std::uint8_t* data() const { return reinterpret_cast<const std::uint8_t*>(bytes.data()); }
    std::uint8_t* row(int y) { return &bitmap.at(0, y).r; }

    bool begin(long width, long height) {
        if (std::min(width, height) < 1 || std::max(width, height) > rt::MAX_TEXTURE_SIZE)
            fail("no texture can be " + std::to_string(width) + " x " + std::to_string(height) + " pixels");
        bitmap.width = int(width);
        bitmap.height = int(height);
        if (wanted == Wanted::Pixels) bitmap.pixels.resize(std::size_t(width * height));
        return wanted == Wanted::Pixels;
    }

    [[noreturn]] void fail(const std::string& what) const { throw rt::LoadError(sourceName + ": " + what); }
};

void decodePng(Decoding& picture) {
    png_image png{.version = PNG_IMAGE_VERSION};
    const std::unique_ptr<png_image, void (*)(png_image*)> cleanUp(&png, png_image_free);
    if (!png_image_begin_read_from_memory(&png, picture.data(), picture.bytes.size()))
        picture.fail(png.message);
    if (!picture.begin(png.width, png.height)) return;
    png.format = PNG_FORMAT_RGBA;
    if (!png_image_finish_read(&png, nullptr, picture.row(0), 0, nullptr)) picture.fail(png.message);
}

// The library reports errors by a long jump, so no object with a destructor may be created while it runs.
struct JpegReader : jpeg_decompress_struct {
    static constexpr int MOST_SCANS = 100;  // real pictures have about ten; each costs a pass over all pixels

    JpegReader() : jpeg_decompress_struct{} {
        err = jpeg_std_error(&errors);
        errors.error_exit = leave;
        errors.emit_message = [](j_common_ptr reader, int level) {
            if (level < 0 || of(reader).input_scan_number > MOST_SCANS) leave(reader);
        };
    }
    ~JpegReader() { jpeg_destroy_decompress(this); }

    static JpegReader& of(j_common_ptr reader) { return *reinterpret_cast<JpegReader*>(reader); }
    [[noreturn]] static void leave(j_common_ptr reader) {
        reader->err->format_message(reader, of(reader).message);
        std::longjmp(of(reader).exit, 1);
    }

    jpeg_error_mgr errors{};
    std::jmp_buf exit{};
    char message[JMSG_LENGTH_MAX] = {};
};

void decodeJpeg(Decoding& picture) {
    const auto jpeg = std::make_unique<JpegReader>();
    if (setjmp(jpeg->exit)) picture.fail(jpeg->message);
    jpeg_create_decompress(jpeg.get());
    jpeg_mem_src(jpeg.get(), picture.data(), picture.bytes.size());
    jpeg_read_header(jpeg.get(), TRUE);
    if (!picture.begin(jpeg->image_width, jpeg->image_height)) return;
    jpeg->out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(jpeg.get());
    for (int y = 0; y < picture.bitmap.height; ++y) {
        JSAMPROW row = picture.row(y);
        jpeg_read_scanlines(jpeg.get(), &row, 1);
    }
}

void decodeWebP(Decoding& picture) {
    int width = 0, height = 0;
    if (!WebPGetInfo(picture.data(), picture.bytes.size(), &width, &height))
        picture.fail("damaged WebP header");
    if (!picture.begin(width, height)) return;
    const int stride = width * int(sizeof(rt::Pixel));
    if (!WebPDecodeRGBAInto(picture.data(), picture.bytes.size(), picture.row(0), stride * height, stride))
        picture.fail("damaged WebP data");
}

int readGifBytes(GifFileType* gif, GifByteType* target, int wanted) {
    auto& rest = *static_cast<std::string_view*>(gif->UserData);
    const std::size_t count = rest.copy(reinterpret_cast<char*>(target), std::size_t(wanted));
    rest.remove_prefix(count);
    return int(count);
}

// Reads the file up to the pixels of the first frame, and returns the index of its transparent colour.
std::optional<int> findFirstGifFrame(GifFileType* gif) {
    GraphicsControlBlock control{.TransparentColor = NO_TRANSPARENT_COLOR};
    GifRecordType record{};
    while (DGifGetRecordType(gif, &record) && record == EXTENSION_RECORD_TYPE) {
        int code = 0;
        GifByteType* block = nullptr;
        if (!DGifGetExtension(gif, &code, &block)) return std::nullopt;
        if (block && code == GRAPHICS_EXT_FUNC_CODE) DGifExtensionToGCB(block[0], block + 1, &control);
        while (block)
            if (!DGifGetExtensionNext(gif, &block)) return std::nullopt;
    }
    if (record != IMAGE_DESC_RECORD_TYPE || !DGifGetImageDesc(gif)) return std::nullopt;
    return control.TransparentColor;
}

std::vector<int> gifRowOrder(int height, bool interlaced) {
    const auto passOf = [](int y) { return y % 8 == 0 ? 0 : y % 4 == 0 ? 1 : y % 2 == 0 ? 2 : 3; };
    std::vector<int> rows;
    for (int y = 0; y < height; ++y) rows.push_back(y);
    if (interlaced) std::ranges::stable_sort(rows, {}, passOf);
    return rows;
}

void decodeGif(Decoding& picture) {
    std::string_view rest = picture.bytes;
    int error = 0;
    const auto close = [&error](GifFileType* gif) { DGifCloseFile(gif, &error); };
    const std::unique_ptr<GifFileType, decltype(close)> gif(DGifOpen(&rest, readGifBytes, &error), close);
    const auto clear = gif ? findFirstGifFrame(gif.get()) : std::nullopt;
    if (!clear) picture.fail("damaged GIF header");
    if (!picture.begin(gif->Image.Width, gif->Image.Height)) return;

    const ColorMapObject* colors = gif->Image.ColorMap ? gif->Image.ColorMap : gif->SColorMap;
    std::vector<GifPixelType> line(std::size_t(picture.bitmap.width));
    for (const int y : gifRowOrder(picture.bitmap.height, gif->Image.Interlace)) {
        if (!colors || !DGifGetLine(gif.get(), line.data(), int(line.size())))
            picture.fail("damaged GIF data");
        for (int x = 0; x < picture.bitmap.width; ++x) {
            if (line[x] == *clear || line[x] >= colors->ColorCount) continue;
            const GifColorType color = colors->Colors[line[x]];
            picture.bitmap.at(x, y) = {color.Red, color.Green, color.Blue, 255};
        }
    }
}

void decodeCompressedTexture(Decoding& picture) {
    const rt::CompressedTexture texture = rt::readCompressedTexture(picture.bytes, picture.sourceName);
    if (!picture.begin(texture.width, texture.height)) return;
    for (int y = 0; y < texture.height; y += 4) {
        for (int x = 0; x < texture.width; x += 4) {
            const rt::BlockPixels block = texture.block(x / 4, y / 4);
            for (int n = 0; n < 16; ++n) {
                if (x + n / 4 >= texture.width || y + n % 4 >= texture.height) continue;
                const std::uint32_t color = block[n];
                picture.bitmap.at(x + n / 4, y + n % 4) = {std::uint8_t(color >> 16),
                                                           std::uint8_t(color >> 8), std::uint8_t(color),
                                                           std::uint8_t(color >> 24)};
            }
        }
    }
}

constexpr std::pair<std::string_view, void (*)(Decoding&)> DECODERS[] = {
    {"\x89PNG", decodePng},
    {"\xff\xd8", decodeJpeg},
    {WEBP, decodeWebP},
    {"GIF8", decodeGif},
    {"\xabKTX", decodeCompressedTexture},
};

rt::Bitmap decode(std::string_view bytes, const std::string& sourceName, Wanted wanted) {
    Decoding picture{bytes, sourceName, wanted};
    for (const auto& [signature, decoder] : DECODERS) {
        if (!bytes.starts_with(signature)) continue;
        decoder(picture);
        return std::move(picture.bitmap);
    }
    picture.fail("does not begin like a PNG, JPEG, WebP, GIF or KTX picture");
}

// A texture keeps its file's bytes instead of its pixels, so after the graphics context is lost, only the
// visible pictures are decoded again.
struct PixelSource {
    rt::FileBytes bytes;
    std::string sourceName;
    bool wasShown = false;

    rt::Bitmap operator()() try {
        const bool isWebP = bytes.view().starts_with(WEBP);
        rt::Bitmap pixels = isWebP ? decodeOnThePhone() : decodePicture(bytes, sourceName);
        bytes.lookAway();
        wasShown = true;
        return pixels;
    } catch (const rt::LoadError& error) {
        throw rt::LoadError((wasShown ? "Texture restoration failed: " : "") + std::string(error.what()));
    }

    rt::Bitmap decodeOnThePhone() const try { return DecodeWebP(bytes); } catch (const rt::LoadError& error) {
        throw rt::LoadError(sourceName + ": " + error.what());
    }
};

}  // namespace

rt::Bitmap decodePicture(std::string_view bytes, const std::string& sourceName) {
    rt::Bitmap bitmap = decode(bytes, sourceName, Wanted::Pixels);
    bitmap.premultiply();
    return bitmap;
}

rt::Texture textureOfPicture(std::string bytes, float scale, const std::string& sourceName) {
    return textureOfFile(std::move(bytes), scale, sourceName);
}

rt::Texture textureOfFile(rt::FileBytes bytes, float scale, const std::string& sourceName) {
    const bool isWebP = bytes.view().starts_with(WEBP);
    if (isWebP && !WebP::instance().contextAvailable())
        return rt::Texture::fromBitmap(DecodeWebP(bytes), scale);
    checkPngChunks(bytes, sourceName);
    const rt::Bitmap size = decode(bytes, sourceName, Wanted::Size);
    bytes.lookAway();
    rt::Texture texture =
        rt::Texture::lazy(size.width, size.height, scale, PixelSource{std::move(bytes), sourceName});
    if (!isWebP) texture.page().allowLoadingAhead();
    return texture;
}

DecodedClip decodeClip(std::string bytes, const std::string& sourceName) {
    Decoding file{bytes, sourceName, Wanted::Size};
    WebPBitstreamFeatures features;
    // WebPGetFeatures returns 0 for success.
    const bool isWebP = bytes.starts_with(WEBP) && !WebPGetFeatures(file.data(), bytes.size(), &features);
    if (!isWebP || !features.has_animation) {
        // This call only finds damage: the texture decodes the bytes again when it is first drawn.
        decodePicture(bytes, sourceName);
        return {std::move(bytes), sourceName, {}};
    }

    file.begin(features.width, features.height);
    WebPAnimDecoderOptions options;
    WebPAnimDecoderOptionsInit(&options);
    options.color_mode = MODE_rgbA;  // premultiplied
    const WebPData data{file.data(), bytes.size()};
    const std::unique_ptr<WebPAnimDecoder, decltype(&WebPAnimDecoderDelete)> decoder(
        WebPAnimDecoderNew(&data, &options), WebPAnimDecoderDelete);
    WebPAnimInfo info;
    if (!decoder || !WebPAnimDecoderGetInfo(decoder.get(), &info)) file.fail("damaged clip");
    const std::size_t pixels = std::size_t(info.canvas_width) * info.canvas_height;
    if (pixels * info.frame_count > MOST_CLIP_PIXELS) file.fail("the clip is too long for its size");

    DecodedClip clip{{}, sourceName, {}};
    int endMs = 0;
    while (WebPAnimDecoderHasMoreFrames(decoder.get())) {
        const int beginMs = endMs;
        std::uint8_t* canvas = nullptr;
        if (!WebPAnimDecoderGetNext(decoder.get(), &canvas, &endMs)) file.fail("damaged clip data");
        rt::Bitmap frame(int(info.canvas_width), int(info.canvas_height));
        std::copy_n(canvas, pixels * sizeof(rt::Pixel), &frame.pixels[0].r);
        clip.stills.push_back({frame.toPng(), std::max(endMs - beginMs, SHORTEST_MS)});
    }
    if (clip.stills.empty()) file.fail("the clip shows nothing");
    return clip;
}

// A clip has a fixed frame rate, so a frame that is shown for longer is repeated.
Clip clipOf(DecodedClip decoded) {
    if (decoded.stills.empty()) return {{textureOfPicture(std::move(decoded.bytes), 1, decoded.sourceName)}};
    const int frameMs =
        std::ranges::min_element(decoded.stills, {}, &DecodedClip::Still::milliseconds)->milliseconds;
    Clip clip{{}, 1000 / float(frameMs)};
    for (auto& [png, ms] : decoded.stills)
        clip.frames.insert(clip.frames.end(), std::min(std::lround(ms / double(frameMs)), LONGEST_STILL),
                           textureOfPicture(std::move(png), 1, decoded.sourceName));
    return clip;
}

}  // namespace game
