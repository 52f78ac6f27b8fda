// Turns the lines of a sound into notes. Without a tempo, every word of a track lasts one `step`. With a
// tempo, the words between two bar lines share that bar, and a track repeats until the phrase's chords end.
#include "sound/Score.h"

#include "data/Random.h"
#include "sound/Harmony.h"

#include <cmath>
#include <sstream>

namespace pack {
namespace {

using Word = ScriptLine::Word;

constexpr int DEEPEST_USE = 6;
constexpr std::size_t MOST_NOTES = 20000;
constexpr double LONGEST_SOUND = 300;  // seconds
constexpr Pitch MIDDLE_C = 60;
constexpr double LOUD = 1.35, SOFT = 0.55;

// A word with its place in time: in bars, or in seconds if there is no tempo or the line has a `step`.
struct Slot {
    const Word* word;
    double from, to;
};

// What a phrase hands down to its tracks and to the phrases that it uses.
struct Setting {
    double start = 0;
    double gain = 1, pan = 0, shift = 0;
    std::vector<std::pair<double, Chord>> chords;  // each with the bar at which it begins
    double bars = 0;
    int depth = 0;
};

class Arranger {
public:
    explicit Arranger(const Library& library) : _library(library) {}

    Score arrange(const ScriptBlock& sound) {
        bool loops = false;
        for (const ScriptLine& line : sound.lines) {
            if (line.command == "loudness") _score.loudness = line.onlyNumber(-60, -6);
            if (line.command == "room") _score.room = line.onlyNumber(0, 1);
            if (line.command == "echoes") _score.roomSeconds = line.onlyNumber(0.2, 6);
            if (line.command == "tempo") _beatSeconds = 60 / line.onlyNumber(30, 400);
            if (line.command == "beats") _beats = int(line.onlyNumber(2, 12));
            if (line.command == "swing") _swing = line.onlyNumber(0, 0.25);
            loops |= line.command == "loop";
        }
        const double seconds = addPhrase(sound, {});
        if (loops) _score.loopSeconds = seconds;
        return std::move(_score);
    }

private:
    bool hasTempo() const { return _beatSeconds > 0; }

    // Returns its length in seconds.
    double addPhrase(const ScriptBlock& phrase, Setting setting) {
        constexpr std::string_view NO_TRACKS[] = {"loudness", "room",  "echoes", "tempo",
                                                  "beats",    "swing", "loop",   "chords"};
        for (const ScriptLine& line : phrase.lines)
            if (line.command == "chords") readChords(line, setting);

        double seconds = secondsOf(setting.bars);
        for (const ScriptLine& line : phrase.lines) {
            if (line.command == "play")
                seconds = std::max(seconds, addInTurn(line, setting));
            else if (std::ranges::count(NO_TRACKS, line.command) == 0)
                seconds = std::max(seconds, addTrack(line, setting));
        }
        return seconds;
    }

    void readChords(const ScriptLine& line, Setting& setting) const {
        if (!hasTempo() || line.words.empty()) line.fail("this needs a tempo, and at least one chord");
        const std::vector<Slot> slots = slotsInBars(line);
        setting.chords.clear();
        for (const Slot& slot : slots) {
            const auto chord = Chord::read(slot.word->text);
            if (!chord) line.fail(*slot.word, "is no chord");
            setting.chords.emplace_back(slot.from, *chord);
            setting.bars = slot.to;
        }
    }

    static Setting within(Setting setting, const ScriptLine& line) {
        setting.start += line.number("at", 0, 0, LONGEST_SOUND);
        setting.gain *= line.number("gain", 1, 0, 8);
        setting.pan += line.number("pan", 0, -1, 1);
        setting.shift += line.number("shift", 0, -48, 48);
        if (++setting.depth > DEEPEST_USE) line.fail("phrases play each other in a circle");
        return setting;
    }

    double addInTurn(const ScriptLine& line, const Setting& outer) {
        line.allowOnly({"at", "gain", "pan", "shift"});
        Setting setting = within(outer, line);
        for (const Word& word : line.words) {
            const ScriptBlock* phrase = _library.findPhrase(word.text);
            if (!phrase) line.fail(word, "is no phrase");
            setting.start += addPhrase(*phrase, setting);
        }
        return setting.start - outer.start;
    }

    // ---- time ----

    std::vector<Slot> slotsInBars(const ScriptLine& line) const {
        std::vector<Slot> slots;
        double bar = 0;
        for (auto first = line.words.begin(); first != line.words.end();) {
            const auto last =
                std::find_if(first, line.words.end(), [](const Word& word) { return word.text == "|"; });
            const int count = int(last - first);
            if (count > 0 && count % _beats != 0 && _beats % count != 0)
                line.fail(*first, "begins a bar of " + std::to_string(count) + " words, which fit no beat");
            for (int i = 0; i < count; ++i)
                slots.push_back({&first[i], bar + double(i) / count, bar + double(i + 1) / count});
            bar += count > 0;
            first = last + (last != line.words.end());
        }
        return slots;
    }

    static std::vector<Slot> slotsInSteps(const ScriptLine& line) {
        const double step = line.number("step", 0.1, 0.002, 10);
        std::vector<Slot> slots;
        for (const Word& word : line.words)
            if (word.text != "|")
                slots.push_back({&word, step * double(slots.size()), step * double(slots.size() + 1)});
        return slots;
    }

    // The line's words, with each "-" joined to the word before it, repeated as often as asked or until the
    // chords end.
    std::vector<Slot> slotsOf(const ScriptLine& line, const Setting& setting) const {
        const std::vector<Slot> once =
            hasTempo() && !line.settings.contains("step") ? slotsInBars(line) : slotsInSteps(line);
        if (once.empty()) line.fail("a track needs notes");
        const double length = once.back().to;
        const bool fills = setting.bars > 0 && !line.settings.contains("step");
        const double end = fills ? setting.bars : length * line.number("times", 1, 1, 200);
        std::vector<Slot> slots;
        for (double offset = 0; offset < end - 1e-9; offset += length) {
            for (const auto& [word, from, to] : once) {
                if (offset + from >= end - 1e-9) break;
                if (word->text == "-" && !slots.empty())
                    slots.back().to = offset + to;
                else
                    slots.push_back({word, offset + from, offset + to});
            }
        }
        return slots;
    }

    // Swing lets the second half of every beat begin late.
    double secondsOf(double bars) const {
        double beat = 0;
        const double share = std::modf(bars * _beats + 1e-9, &beat);
        const double swung = share + 2 * _swing * std::min(share, 1 - share);
        return (beat + swung) * _beatSeconds;
    }

    // ---- notes ----

    double addTrack(const ScriptLine& line, const Setting& outer) {
        const Instrument* instrument = _library.findInstrument(line.command);
        if (!instrument) line.fail('"' + line.command + "\" is no instrument");
        line.allowOnly({"at", "gain", "pan", "shift", "step", "times", "low", "strum", "hold", "fade",
                        "climb", "scatter", "spread", "loose", "room"});
        const Setting setting = within(outer, line);
        const std::vector<Slot> slots = slotsOf(line, setting);
        const bool inBars = hasTempo() && !line.settings.contains("step");
        const auto seconds = [&](double place) { return inBars ? secondsOf(place) : place; };

        for (const Slot& slot : slots) {
            const double progress = slot.from / slots.back().to;
            const Note note{.instrument = instrument,
                            .start = setting.start + seconds(slot.from),
                            .length =
                                (seconds(slot.to) - seconds(slot.from)) * line.number("hold", 1, 0.05, 20),
                            .pitch = setting.shift + progress * line.number("climb", 0, -48, 48),
                            .gain = setting.gain * std::pow(line.number("fade", 1, 0.01, 100), progress),
                            .pan = setting.pan,
                            .room = line.number("room", 1, 0, 4)};
            if (slot.word->text != "." && slot.word->text != "-")
                addWord(line, slot, setting, byHand(line, note));
        }
        return setting.start - outer.start + seconds(slots.back().to);
    }

    // Small random differences in time, loudness and pitch, as when a musician plays.
    Note byHand(const ScriptLine& line, Note note) {
        const double loose = line.number("loose", hasTempo() ? 0.006 : 0, 0, 1);
        note.start += _chance.between(0, loose);
        if (loose > 0) note.gain *= _chance.between(0.88, 1.06);
        note.pitch += _chance.between(-1, 1) * line.number("scatter", 0, 0, 24);
        note.pan += _chance.between(-1, 1) * line.number("spread", 0, 0, 1);
        return note;
    }

    // `like.pitch` is added to each pitch of the word.
    void addWord(const ScriptLine& line, const Slot& slot, const Setting& setting, Note like) {
        std::string text = slot.word->text;
        if (text.ends_with('!')) like.gain *= LOUD;
        if (text.ends_with('?')) like.gain *= SOFT;
        if (text.ends_with('!') || text.ends_with('?')) text.pop_back();

        const std::size_t arrow = text.find('>');
        const std::vector<Pitch> pitches = pitchesOf(text.substr(0, arrow), line, slot, setting);
        const double slide =
            arrow == text.npos ? 0 : pitchesOf(text.substr(arrow + 1), line, slot, setting)[0] - pitches[0];
        like.gain /= std::sqrt(double(pitches.size()));
        for (const Pitch pitch : pitches) {
            if (_score.notes.size() == MOST_NOTES || like.start + like.length > LONGEST_SOUND)
                line.fail("the sound is too long");
            Note& note = _score.notes.emplace_back(like);
            note.pitch += pitch;
            note.endPitch = note.pitch + slide;
            like.start += line.number("strum", 0, 0, 0.5);
        }
    }

    static std::vector<Pitch> pitchesOf(const std::string& text, const ScriptLine& line, const Slot& slot,
                                        const Setting& setting) {
        const auto lowest = readPitch(line.text("low", "C4"));
        if (!lowest) line.fail("low takes a note, such as G3");
        if (text == "D" || text == "U") {
            std::vector<Pitch> strings = chordAt(line, slot, setting).voicing(*lowest);
            if (text == "U") std::ranges::reverse(strings);
            return strings;
        }
        std::vector<Pitch> pitches;
        std::istringstream parts(text);
        for (std::string part; std::getline(parts, part, '+');) {
            std::optional<Pitch> pitch = part == "x" ? MIDDLE_C : readPitch(part);
            const bool isBelow = part.starts_with('v');
            if (const int degree = std::atoi(part.c_str() + isBelow); degree > 0)
                pitch = chordAt(line, slot, setting).degree(degree, *lowest);
            if (!pitch) line.fail(*slot.word, "is no note");
            pitches.push_back(*pitch - (isBelow ? 12 : 0));
        }
        if (pitches.empty()) line.fail(*slot.word, "is no note");
        return pitches;
    }

    static const Chord& chordAt(const ScriptLine& line, const Slot& slot, const Setting& setting) {
        if (setting.chords.empty()) line.fail(*slot.word, "needs a line of chords");
        const auto next =
            std::ranges::upper_bound(setting.chords, slot.from + 1e-9, {}, &std::pair<double, Chord>::first);
        return std::prev(next)->second;
    }

    const Library& _library;
    Score _score;
    double _beatSeconds = 0;
    int _beats = 4;
    double _swing = 0;
    rt::Random _chance;
};

}  // namespace

Digest Score::digest() const {
    Digest digest;
    digest.add(loudness).add(room).add(roomSeconds).add(loopSeconds);
    for (const Note& note : notes) {
        digest.add(note.instrument->digest)
            .add(note.start)
            .add(note.length)
            .add(note.pitch)
            .add(note.endPitch);
        digest.add(note.gain).add(note.pan).add(note.room);
    }
    return digest;
}

void Library::add(const Source& source, const std::vector<ScriptBlock>& blocks) {
    for (const ScriptBlock& block : blocks) {
        _names.claim(block.name, source, block.line);
        if (block.kind == "instrument")
            _instruments.emplace(block.name, block);
        else
            _phrases.emplace(block.name, &block);
    }
}

Score Library::scoreOf(const ScriptBlock& sound) const {
    return Arranger(*this).arrange(sound);
}

const Instrument* Library::findInstrument(const std::string& name) const {
    const auto found = _instruments.find(name);
    return found == _instruments.end() ? nullptr : &found->second;
}

const ScriptBlock* Library::findPhrase(const std::string& name) const {
    const auto found = _phrases.find(name);
    return found == _phrases.end() ? nullptr : found->second;
}

}  // namespace pack
