#include "documents/ServerPopups.h"

#include "data/formats/Json.h"

namespace pack {
namespace {

using rt::Value;

constexpr const char* SERVER = "https://hollowmere.example/files/";

void completeAddresses(const Source& source, Value& asset) {
    for (const char* key : {"url", "overUrl", "hitUrl"}) {
        const std::string file = asset[key].toString();
        if (file.empty() || file.find("://") != file.npos) continue;
        const fs::path place = source.path.parent_path() / "files" / file;
        fs::path drawing = place;
        drawing.extension() == ".moviq" ? drawing += ".svg" : drawing.replace_extension(".svg");
        if (!fs::exists(place) && !fs::exists(drawing))
            source.fail(source.lineOf('"' + file + '"'), file + " is no file or drawing of server/files");
        asset.set(key, SERVER + file);
    }
}

Value withStyle(const Source& source, const Value& asset, const Value& styles) {
    if (!asset.has("style")) return asset;
    Value whole = styles[asset["style"].text()];
    if (!whole.isObject())
        source.fail(source.lineOf("\"style\": \"" + asset["style"].toString() + '"'),
                    "there is no such style");
    for (const auto& [key, value] : asset.members())
        if (key != "style") whole.set(key, value);
    return whole;
}

void takeText(const Source& source, Value& asset, const Value& texts) {
    const std::string key = asset["localizeKey"].toString();
    if (key.empty()) return;
    if (!texts.has(key)) source.fail(source.lineOf('"' + key + '"'), "there is no such text");
    asset.set("text", texts[key]).remove("localizeKey");
}

}  // namespace

std::string popupsWrittenOut(const Source& source, const Value& texts) {
    const Value document = source.jsonObject();
    Value written = Value::object();
    for (const auto& [name, popup] : document.members()) {
        if (name == "styles") continue;
        Value assets = Value::array();
        for (const Value& asset : popup["assets"].elements()) {
            Value whole = withStyle(source, asset, document["styles"]);
            completeAddresses(source, whole);
            takeText(source, whole, texts);
            assets.add(whole);
        }
        Value whole = popup;
        if (!assets.empty()) whole.set("assets", assets);
        if (popup["deactivateBtn"].isObject()) {
            Value button = withStyle(source, popup["deactivateBtn"], document["styles"]);
            completeAddresses(source, button);
            whole.set("deactivateBtn", button);
        }
        completeAddresses(source, whole);
        written.set(name, whole);
    }
    return rt::toJson(written);
}

}  // namespace pack
