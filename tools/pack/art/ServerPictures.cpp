// Renders the drawings in content/server/files as PNG, but *.moviq.svg as animated WebP. One unit becomes one
// pixel. A drawing may embed others of content/server and content/art, and the figures of the rigs.
#include "Steps.h"
#include "art/Embedding.h"
#include "art/MovingDrawing.h"
#include "art/Svg.h"
#include "core/Job.h"
#include "core/Parallel.h"

#include <sstream>

namespace pack {

static std::string render(const Cache& cache, const Source& drawing, bool moves) {
    const pugi::xml_document document = drawing.xml();
    std::istringstream box(document.document_element().attribute("viewBox").value());
    int x = 0, y = 0, width = 0, height = 0;
    box >> x >> y >> width >> height;
    if (width < 1 || height < 1) drawing.fail(1, "needs a viewBox of whole numbers");
    if (moves) return renderMovingDrawing(cache, drawing, width, height);
    return renderSvg(cache, drawing.text, width, height, drawing.path).png();
}

void packServerPictures(Job& job) {
    const std::vector<Source> drawings = job.sources("server", ".svg");
    if (drawings.empty()) return;
    std::vector<Source> shown = drawings;
    for (const char* folder : {"art", "rigs/figures"})
        for (Source& source : job.sources(folder, ".svg")) shown.push_back(std::move(source));
    const Embedding embedding(std::move(shown));

    inParallel(drawings.size(), [&](std::size_t i) {
        if (drawings[i].scene != "files") return;
        job.attempt([&] {
            Source drawing = drawings[i];
            drawing.text = embedding.writtenOut(drawing);
            const bool moves = drawing.name().ends_with(".moviq");
            const std::string from = drawing.path.parent_path().generic_string() + '/' + drawing.name();
            const std::string path = from.substr(from.rfind("/server/") + 1) + (moves ? "" : ".png");
            job.make(path, Digest(drawing.text), [&] {
                return PackedFiles{{path, render(job.cache(), drawing, moves)}};
            });
        });
    });
}

}  // namespace pack
