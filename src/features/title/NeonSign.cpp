#include "features/title/NeonSign.h"

#include "runtime/Runtime.h"
#include "runtime/display/Image.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {
namespace {

constexpr std::string_view WORDS[] = {"neon_wimble", "neon_blue", "neon_snorkin", "neon_quorrel"};

double between(double low, double high) {
    return rt::runtime().random().between(low, high);
}

}  // namespace

void NeonSign::build() {
    Container::build();
    const auto addPicture = [this](std::string_view texture) {
        auto& picture = add<rt::Image>(Singleton::assetManager().getTexture(std::string(texture) + _suffix));
        picture.setName(texture);
        return &picture;
    };
    addPicture("neon_sign");
    for (std::string_view word : WORDS) _words.push_back(addPicture(word));
    alignPivot();
    flicker();
}

void NeonSign::flicker() {
    for (int word = 0; word < int(_words.size()); ++word) blink(word, int(between(-2, 6)));
    after(between(1, 3), [this] { flicker(); });
}

void NeonSign::blink(int word, int steps) {
    if (steps <= 0) return _words[word]->setVisible(true);
    _words[word]->setVisible(!_words[word]->visible());
    after(between(0.06, 0.12), [this, word, steps] { blink(word, steps - 1); });
}

}  // namespace game
