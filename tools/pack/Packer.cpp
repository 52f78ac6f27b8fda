// How content is packed
//
// Each step (Steps.h) reads its sources and divides them into products: all layouts, one world's levels, one
// scene's texture pages. A product is made only when the digest of its sources differs from the one in the
// package's ledger. File dates play no part, so a change of branch makes only what really differs.
//
// Rendering a drawing or a sound is far slower than anything else, so these results are also kept in the
// user's cache folder, by the digest of their source and of the code that renders them (Recipes.h, written by
// the build). A fresh checkout finds nearly everything there.
//
// Files are replaced whole, and only one packer works on a package at a time; the game may run meanwhile.
#include "Packer.h"

#include "Steps.h"
#include "core/Job.h"
#include "core/Parallel.h"
#include "data/Errors.h"

#include <iostream>

namespace pack {

PackResult packContent(const PackOptions& options) {
    if (!fs::is_directory(options.content)) throw rt::LoadError(options.content.string() + ": is no folder");
    Package package(options.package);
    if (options.scale && *options.scale != package.scale()) {
        std::clog << "Packing the drawings at scale " << *options.scale
                  << "; the first time takes a while.\n";
        package.setScale(*options.scale);
    }
    const Cache cache(options.cache);
    Job job(options.content, package, cache);

    inParallel(std::size(STEPS), [&](std::size_t step) { job.attempt([&] { STEPS[step](job); }); });

    if (job.mistakes().empty()) package.removeUnwanted();
    package.saveLedger();
    if (package.productsMade() > 0) cache.forgetUnused();
    return {package.productsMade(), job.mistakes()};
}

}  // namespace pack
