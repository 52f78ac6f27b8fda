#include "art/Pages.h"

#include "core/Parallel.h"

#include <map>
#include <sstream>

namespace pack {
namespace {

struct Spot {
    int x = 0, y = 0;
};

// Fills a page from the top: each rectangle goes where its lower edge is highest.
class Skyline {
public:
    Skyline(int width, int height) : _height(height), _filledTo(width, 0), _corners{0} {}

    std::optional<Spot> place(int width, int height) {
        std::optional<Spot> best;
        for (const int x : _corners) {
            if (x + width > int(_filledTo.size())) break;
            if (best && _filledTo[x] >= best->y) continue;
            const int y = *std::max_element(_filledTo.begin() + x, _filledTo.begin() + x + width);
            if (y + height <= _height && (!best || y < best->y)) best = {x, y};
        }
        if (!best) return std::nullopt;
        std::fill_n(_filledTo.begin() + best->x, width, best->y + height);
        _corners.erase(_corners.upper_bound(best->x), _corners.lower_bound(best->x + width));
        _corners.insert(best->x + width);
        return best;
    }

private:
    int _height;
    std::vector<int> _filledTo;
    std::set<int> _corners;
};

struct Placed {
    const Sprite* sprite;
    Spot spot;  // where its kept part lies, inside the border
};

struct Page {
    int width = 0, height = 0;
    std::vector<Placed> placed;
    std::vector<const Sprite*> leftOver;
};

Page fillPage(const std::vector<const Sprite*>& sprites, int pageWidth, int pageHeight) {
    Skyline skyline(pageWidth, pageHeight);
    Page page;
    for (const Sprite* sprite : sprites) {
        const int width = sprite->kept.width + 2 * SPRITE_BORDER;
        const int height = sprite->kept.height + 2 * SPRITE_BORDER;
        const auto spot = skyline.place(width, height);
        if (!spot) {
            page.leftOver.push_back(sprite);
            continue;
        }
        page.placed.push_back({sprite, {spot->x + SPRITE_BORDER, spot->y + SPRITE_BORDER}});
        page.width = std::max(page.width, spot->x + width);
        page.height = std::max(page.height, spot->y + height);
    }
    return page;
}

Page smallestPage(const std::vector<const Sprite*>& sprites, int side) {
    constexpr int WIDTH_STEP = 128;
    Page best = fillPage(sprites, side, side);
    for (int width = side - WIDTH_STEP; width > 0 && best.leftOver.empty(); width -= WIDTH_STEP) {
        Page page = fillPage(sprites, width, side);
        if (!page.leftOver.empty()) break;
        if (page.width * page.height < best.width * best.height) best = std::move(page);
    }
    return best;
}

// Puts small sprites on small pages. To show one sprite, the game must load its whole page, and a small page
// loads quickly and fits into small gaps of the texture memory.
std::vector<Page> layOut(const std::vector<Sprite>& sprites, PageNames names) {
    constexpr int SMALL_PAGE_SIZE = PAGE_SIZE / 2 - 2;  // so that four fit into a layer of PageStore
    std::map<std::pair<std::string, int>, std::vector<const Sprite*>> byShelfAndSide;
    for (const Sprite& sprite : sprites) {
        const int extent = std::max(sprite.kept.width, sprite.kept.height) + 2 * SPRITE_BORDER;
        const bool isSmall = names == PageNames::Numbered && extent <= SMALL_PAGE_SIZE;
        byShelfAndSide[{sprite.shelf, isSmall ? SMALL_PAGE_SIZE : PAGE_SIZE}].push_back(&sprite);
    }
    std::vector<Page> pages;
    for (auto& [kind, waiting] : byShelfAndSide) {
        std::ranges::stable_sort(waiting, std::greater(),
                                 [](const Sprite* sprite) { return sprite->kept.height; });
        while (!waiting.empty()) {
            pages.push_back(smallestPage(waiting, kind.second));
            waiting = pages.back().leftOver;
        }
    }
    return pages;
}

Picture paint(const Page& page) {
    Picture picture(page.width, page.height);
    for (const auto& [sprite, spot] : page.placed) {
        const PixelRect& kept = sprite->kept;
        for (int y = -SPRITE_BORDER; y < kept.height + SPRITE_BORDER; ++y) {
            const int fromY = kept.y + std::clamp(y, 0, kept.height - 1);
            for (int x = -SPRITE_BORDER; x < kept.width + SPRITE_BORDER; ++x) {
                const int fromX = kept.x + std::clamp(x, 0, kept.width - 1);
                picture.at(spot.x + x, spot.y + y) = sprite->picture.at(fromX, fromY);
            }
        }
    }
    return picture;
}

std::string numbers(std::initializer_list<double> list) {
    std::ostringstream text;
    for (const double number : list) text << (text.tellp() > 0 ? " " : "") << number;
    return text.str();
}

void describe(pugi::xml_node region, const std::string& name, const Placed& placed) {
    const Sprite& sprite = *placed.sprite;
    region.append_attribute("name") = name.c_str();
    const std::pair<const char*, int> inPixels[] = {
        {"x", placed.spot.x},
        {"y", placed.spot.y},
        {"width", sprite.kept.width},
        {"height", sprite.kept.height},
        {"trimLeft", sprite.kept.x},
        {"trimTop", sprite.kept.y},
        {"fullWidth", sprite.picture.width},
        {"fullHeight", sprite.picture.height},
    };
    for (const auto& [attribute, value] : inPixels) region.append_attribute(attribute) = value;
    region.append_attribute("scale") = numbers({sprite.picture.width / sprite.width}).c_str();
    if (!sprite.slice) return;
    const auto [left, top, right, bottom] = *sprite.slice;
    region.append_attribute("slice") = numbers({left, top, right, bottom}).c_str();
}

std::string describe(const Page& page, const std::string& imagePath) {
    pugi::xml_document document;
    pugi::xml_node atlas = document.append_child("TextureAtlas");
    atlas.append_attribute("imagePath") = imagePath.c_str();
    for (const Placed& placed : page.placed)
        for (const std::string& name : placed.sprite->names)
            describe(atlas.append_child("Region"), name, placed);
    std::ostringstream text;
    document.save(text, "  ", pugi::format_default | pugi::format_no_declaration);
    return text.str();
}

}  // namespace

PackedFiles makePages(const std::string& scene, const std::vector<Sprite>& sprites, PageNames names) {
    const std::vector<Page> pages = layOut(sprites, names);
    PackedFiles files(2 * pages.size());
    inParallel(pages.size(), [&](std::size_t n) {
        const std::string name =
            names == PageNames::Plain && n == 0 ? scene : scene + "-" + std::to_string(n);
        files[2 * n] = {"spritesheets/" + name + ".png", paint(pages[n]).png()};
        files[2 * n + 1] = {"spritesheets/" + name + ".xml", describe(pages[n], name + ".png")};
    });
    return files;
}

}  // namespace pack
