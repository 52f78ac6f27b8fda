#include "Packer.h"
#include "Print.h"
#include "art/CompressedPicture.h"
#include "data/Errors.h"
#include "data/Value.h"

#include <SDL.h>
#include <iostream>

namespace {

constexpr const char* USAGE = R"(Packs content/ into package/; content/README.md has the formats.

  --content FOLDER   the sources (content)
  --package FOLDER   what the game loads (package)
  --cache FOLDER     rendered drawings and sounds (in the user's cache folder)
  --scale N|screen   texture pixels for each stage pixel, 0.25 to 4; the package keeps it for later runs.
                     The environment's PACK_SCALE says the same to a build
  --print FILE       shows a packed file as text, and packs nothing
  --compress FILE    writes a PNG as a compressed texture, an .atf beside it, and packs nothing
)";

// Only 1, 1.5 or 2, because all drawings are rendered anew for each scale.
double scaleForScreen() {
    constexpr double STAGE_HEIGHT = 1136;
    constexpr double WINDOW_SHARE = 0.9;
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return 1;
    SDL_DisplayMode screen{};
    if (SDL_Init(SDL_INIT_VIDEO) == 0) SDL_GetDesktopDisplayMode(0, &screen);
    SDL_Quit();
    return std::clamp(std::ceil(2 * WINDOW_SHARE * screen.h / STAGE_HEIGHT) / 2, 1.0, 2.0);
}

double readScale(const std::string& text) {
    const double scale = text == "screen" ? scaleForScreen() : rt::textToNumber(text);
    if (!(scale >= 0.25 && scale <= 4))
        throw rt::LoadError("--scale " + text + ": expected 0.25 to 4, or screen");
    return scale;
}

int run(const std::vector<std::string>& arguments) {
    pack::PackOptions options;
    if (const char* scale = std::getenv("PACK_SCALE")) options.scale = readScale(scale);
    for (std::size_t i = 0; i < arguments.size(); i += 2) {
        const std::string option = i + 1 < arguments.size() ? arguments[i] : "";
        if (option == "--content") {
            options.content = arguments[i + 1];
        } else if (option == "--package") {
            options.package = arguments[i + 1];
        } else if (option == "--cache") {
            options.cache = arguments[i + 1];
        } else if (option == "--scale") {
            options.scale = readScale(arguments[i + 1]);
        } else if (option == "--print") {
            std::cout << pack::packedFileAsText(arguments[i + 1]);
            return EXIT_SUCCESS;
        } else if (option == "--compress") {
            pack::compressPicture(arguments[i + 1]);
            return EXIT_SUCCESS;
        } else {
            std::cout << USAGE;
            return arguments[i] == "--help" ? EXIT_SUCCESS : EXIT_FAILURE;
        }
    }
    const pack::PackResult result = pack::packContent(options);
    for (const std::string& mistake : result.mistakes) std::cerr << mistake << '\n';
    return result.mistakes.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return run({arguments + 1, arguments + count});
    } catch (const std::runtime_error& error) {
        std::cerr << error.what() << '\n';
        return EXIT_FAILURE;
    }
}

// The font libraries that librsvg uses keep their tables until the process ends, which is no leak.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libpango\nleak:librsvg\n";
}
