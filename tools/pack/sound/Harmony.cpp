#include "sound/Harmony.h"

namespace pack {
namespace {

constexpr int OCTAVE = 12;

// A chord of three notes has its root again as the fourth, an octave higher.
constexpr std::pair<std::string_view, std::array<int, 4>> QUALITIES[] = {
    {"", {0, 4, 7, 12}},     {"m", {0, 3, 7, 12}},   {"7", {0, 4, 7, 10}}, {"maj7", {0, 4, 7, 11}},
    {"m7", {0, 3, 7, 10}},   {"6", {0, 4, 7, 9}},    {"m6", {0, 3, 7, 9}}, {"dim", {0, 3, 6, 9}},
    {"m7b5", {0, 3, 6, 10}}, {"sus", {0, 5, 7, 10}},
};

// Takes the letter and its sharp or flat off the front.
std::optional<int> takeNoteName(std::string_view& text) {
    const std::size_t natural =
        text.empty() || text[0] == '.' ? text.npos : std::string_view("C.D.EF.G.A.B").find(text[0]);
    if (natural == text.npos) return std::nullopt;
    text.remove_prefix(1);
    const int accidental = text.starts_with('#') - text.starts_with('b');
    text.remove_prefix(accidental != 0);
    return int(natural) + accidental;
}

int wrapped(int semitones) {
    return (semitones % OCTAVE + OCTAVE) % OCTAVE;
}

}  // namespace

std::optional<Pitch> readPitch(std::string_view text) {
    const auto note = takeNoteName(text);
    if (!note || text.size() != 1 || !std::isdigit(std::uint8_t(text[0]))) return std::nullopt;
    return *note + OCTAVE * (text[0] - '0' + 1);
}

std::optional<Chord> Chord::read(std::string_view text) {
    const auto root = takeNoteName(text);
    for (const auto& [quality, intervals] : QUALITIES) {
        if (!root || quality != text) continue;
        Chord chord;
        chord._root = *root;
        chord._intervals = intervals;
        return chord;
    }
    return std::nullopt;
}

std::optional<Pitch> Chord::degree(int number, Pitch lowest) const {
    const int octaves = (number - 1) / 7;
    const int step = (number - 1) % 7;
    if (number < 1 || octaves > 2 || step % 2 != 0) return std::nullopt;
    return lowest + wrapped(_root - int(lowest)) + _intervals[step / 2] + OCTAVE * octaves;
}

std::vector<Pitch> Chord::voicing(Pitch lowest) const {
    std::vector<Pitch> notes;
    for (int pitch = int(lowest); notes.size() < 4; ++pitch) {
        const auto isThisNote = [&](int interval) { return wrapped(_root + interval - pitch) == 0; };
        if (std::ranges::any_of(_intervals, isThisNote)) notes.push_back(pitch);
    }
    return notes;
}

}  // namespace pack
