/*
 * Checks the levels of a document and turns levels back into text. checked() refuses a document
 * with a bad record and adds the numeric ids. textOf() first tries to keep the layout of an old
 * file: inOldLayout() cuts the old text into members, rewrites the changed ones and reads the
 * result back to prove that it means the same. If that fails at any step, the text comes from
 * toStableJson().
 */
#include "app/editor/files/LevelFile.h"

#include "board/definitions/LevelDef.h"
#include "board/model/Cell.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "data/formats/StableJson.h"

namespace game::LevelFile {
namespace {

using rt::Value;
using Lines = std::vector<std::string>;

// Exactly two spaces and a quote start a member of the level; lines inside a member are indented
// further.
constexpr std::string_view MEMBER_START = "  \"";

void checkLevel(const std::string& id, const Value& record) {
    // The id must come back unchanged from a number: "7" passes, but "07" becomes "7" and fails.
    // "-3" would survive this, so the sign is checked separately.
    if (std::to_string(Value(id).toInt()) != id || id.starts_with('-') || !record.isObject())
        throw rt::LoadError("this is no level under its number");
    const auto level = rt::readRecord<LevelDef>(record);
    if (level.width < 1 || level.width > MAX_COLUMNS || level.height < 1 || level.height > MAX_ROWS)
        throw rt::LoadError(rt::StringUtil::replace("no board is %v0 by %v1", level.width, level.height));
}

std::string joined(const Lines& parts, std::string_view separator) {
    std::string text;
    // The address tells the first part from the rest, so that no separator precedes it, even if a
    // later part has the same text.
    for (const std::string& part : parts) text.append(&part == parts.data() ? "" : separator).append(part);
    return text;
}

std::string named(std::string_view name, const std::string& text) {
    return rt::toJson(name).append(": ").append(text);
}

std::string onOneLine(const Value& value) {
    // Plain values have to leave here along with empty arrays and objects, because past this line
    // anything but an array gets braces.
    if (value.empty()) return rt::toJson(value);
    Lines parts;
    for (const Value& element : value.elements()) parts.push_back(onOneLine(element));
    for (const auto& [name, member] : value.members()) parts.push_back(named(name, onOneLine(member)));
    return std::string(value.isArray() ? "[" : "{")
        .append(joined(parts, ", "))
        .append(value.isArray() ? "]" : "}");
}

// Puts each entry two spaces deeper than `indent` and the closing sign at `indent` itself. Without
// lines, the result is just the two signs, as in "{}".
std::string block(char opening, const Lines& lines, std::string indent, char closing) {
    std::string text(1, opening);
    const std::string newLine = std::string("\n").append(indent);
    if (!lines.empty())
        text.append(newLine)
            .append("  ")
            .append(joined(lines, std::string(",").append(newLine).append("  ")))
            .append(newLine);
    return text += closing;
}

std::string asPicture(const Value& layer, const std::string& indent) {
    // The highest y comes first, and x rises from left to right. Cells (0,0), (0,1) and (1,1) give
    // a line with (0,1) and (1,1), then a line with (0,0).
    std::map<int, std::map<int, std::string>, std::greater<>> rows;
    for (const auto& [key, object] : layer.members()) {
        // A key that is no cell falls on the default cell, where one object can replace another.
        // inOldLayout() notices such a loss when it reads the text back.
        const Cell cell = Cell::parse(key).value_or(Cell{});
        rows[cell.y][cell.x] = named(key, rt::toJson(object));
    }
    Lines lines;
    for (const auto& [row, cells] : rows) {
        Lines parts;
        for (const auto& [column, text] : cells) parts.push_back(text);
        lines.push_back(joined(parts, ", "));
    }
    return block('{', lines, indent, '}');
}

// Chooses the layout by the member's name: pictures for "objects" and each of the "layers", one
// element to a line for "goals" and "object_db", and a single line for the others.
std::string byHand(std::string_view name, const Value& value) {
    Lines lines;
    if (name == "objects") return asPicture(value, "  ");
    if (name == "layers") {
        for (const auto& [id, layer] : value.members()) lines.push_back(named(id, asPicture(layer, "    ")));
        return block('{', lines, "  ", '}');
    }
    if (name != "goals" && name != "object_db") return onOneLine(value);
    for (const Value& element : value.elements()) lines.push_back(onOneLine(element));
    return block('[', lines, "  ", ']');
}

// The lines of each member, without the comma at the end.
rt::OrderedMap<std::string> membersOf(std::string_view text) {
    rt::OrderedMap<std::string> members;
    std::string name;
    for (const std::string_view line : rt::StringUtil::split(text, '\n')) {
        // Skips the lines that open and close the file, which are not indented.
        if (!line.starts_with(' ')) continue;
        if (line.starts_with(MEMBER_START)) {
            name =
                line.substr(MEMBER_START.size(), line.find('"', MEMBER_START.size()) - MEMBER_START.size());
            // The two leading spaces go, because block() puts them back. The lines that follow
            // keep their indent, as block() does not touch the inside of an entry.
            members[name] = line.substr(2);
        } else {
            members[name].append("\n").append(line);
        }
    }
    for (auto& [member, lines] : members)
        if (lines.ends_with(',')) lines.pop_back();
    return members;
}

// Levels are compared by what readLevel() makes of them, so a mere difference in spelling does not
// count as a change.
Value meaningOf(const Value& record) {
    return readLevel(record).toJSONObject();
}

std::optional<std::string> inOldLayout(const std::string& id, const Value& level,
                                       const std::string& oldText) {
    const std::string opening = std::string("{").append(named(id, "{\n"));
    if (!oldText.starts_with(opening)) return std::nullopt;
    const Value before = meaningOf(rt::parseJson(oldText)[id]), now = meaningOf(level);
    rt::OrderedMap<std::string> members = membersOf(oldText);
    for (const auto& [name, value] : now.members())
        if (value != before[name]) members[name] = named(name, byHand(name, value));

    Lines lines;
    for (const auto& [name, text] : members) lines.push_back(text);
    std::string text = std::string("{").append(named(id, block('{', lines, "", '}'))).append("}\n");
    const Value written = rt::parseJson(text);
    // The text is used only if it holds this one level and reads back as equal to it.
    return written.size() == 1 && meaningOf(written[id]) == now ? std::optional(text) : std::nullopt;
}

}  // namespace

Value checked(const Value& document, const std::string& origin) {
    if (!document.isObject() || document.empty()) throw rt::LoadError(origin + " holds no levels");
    Value levels = document;
    for (const auto& [id, record] : document.members()) {
        try {
            checkLevel(id, record);
        } catch (const rt::LoadError& error) {
            // Adds the place to the message, as in: levels.json: "07": this is no level under its
            // number.
            throw rt::LoadError(rt::StringUtil::replace("%v0: \"%v1\": %v2", origin, id, error.what()));
        }
        levels.set({id, "numericId"}, Value(id).toInt());
    }
    return levels;
}

std::string textOf(const Value& levels, const std::optional<std::string>& oldText) {
    try {
        // Only a single level can keep its layout, since inOldLayout() handles one id.
        if (oldText && levels.size() == 1)
            if (auto text = inOldLayout(levels.members()[0].key, levels.members()[0].value, *oldText))
                return *text;
    } catch (const rt::LoadError&) {
        // The old file was damaged or has another layout, so there is nothing to keep.
    }
    return rt::toStableJson(levels);
}

}  // namespace game::LevelFile
