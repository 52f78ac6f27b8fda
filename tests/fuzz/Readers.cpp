#include "fuzz/Readers.h"

#include "board/ai/AIBatch.h"
#include "board/definitions/LevelDef.h"
#include "data/DataUtils.h"
#include "data/OverlayUtils.h"
#include "data/StringUtil.h"
#include "data/formats/Amf3.h"
#include "data/formats/AssetBundle.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "features/level/round/BoardService.h"
#include "features/promotions/campaigns/CampaignActions.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/layout/LayoutBuilder.h"
#include "runtime/net/Http.h"
#include "runtime/net/Sockets.h"
#include "runtime/rig/Armature.h"
#include "runtime/sound/Mixer.h"
#include "runtime/text/FontFace.h"
#include "runtime/text/Fonts.h"
#include "runtime/text/GlyphPages.h"
#include "runtime/text/TextField.h"
#include "server/Front.h"
#include "services/Singleton.h"
#include "services/assets/BitmapFont.h"
#include "services/assets/Pictures.h"
#include "services/assets/RawAssets.h"
#include "services/assets/TextureAtlas.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "services/gs/crm/CustomerRelationshipManager.h"
#include "services/gs/eval/Evaluator.h"
#include "services/gs/expr/ExpressionEvaluator.h"
#include "services/gs/live/CacheManager.h"
#include "services/gs/popup/PopupFactory.h"
#include "services/gs/quests/Achievements.h"
#include "services/gs/quests/QuestManager.h"
#include "services/gs/recurrence/Recurrence.h"
#include "services/gs/social/IdentityManager.h"
#include "services/gs/state/Wallet.h"
#include "support/ShippedLevels.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/screens/Layout.h"

#include <filesystem>
#include <fstream>
#include <pugixml.hpp>
#include <sstream>

namespace fuzz {
namespace {

using Examples = std::vector<std::string>;

rt::Texture clearTexture(int size) {
    return rt::Texture::lazy(size, size, 1, [size] { return rt::Bitmap(size, size); });
}

void show(rt::Ref<rt::DisplayObject> object) {
    rt::runtime().stage().addChild(object);
    rt::runtime().run(0.1);
    rt::runtime().paint();
    rt::runtime().stage().removeChildren();
}

// ---- examples ----

Examples documents() {
    return filesIn("content/config", ".json");
}

Examples packedDocuments() {
    Examples examples = documents();
    for (std::string& example : examples) example = rt::writeAmf3(rt::parseJson(example));
    return examples;
}

// Each file is read alone, so presets that are "like" a preset of another file are left out.
Examples presetGroups() {
    Examples examples = filesIn("content/particles", ".json");
    for (std::string& example : examples) {
        const rt::Value all = rt::parseJson(example);
        rt::Value group = rt::Value::object();
        for (const auto& [name, preset] : all.members())
            if (!preset.has("like") || group.has(preset["like"].text())) group.set(name, preset);
        example = rt::toJson(group);
    }
    return examples;
}

Examples pictures() {
    Examples examples = filesIn("tests/services/assets/pictures");
    examples.push_back(filesIn("tests/services/assets/clips").at(0));
    return examples;
}

Examples sounds() {
    Examples examples;
    for (const std::string& bundle : filesIn("package/zlib", "-board.zlib"))
        for (const rt::UnpackedMember& member : rt::readAssetBundle(bundle, "bundle"))
            examples.emplace_back(member.bytes.view());
    return examples;
}

// Not compressed, because nearly every change to a compressed bundle would only make its checksum fail.
Examples bundles() {
    const std::vector<rt::BundleMember> members{
        {"png", "page-0-s2", filesIn("tests/services/assets/pictures", ".png").at(0)},
        {"otf", "font", "OTTO" + std::string(1, 0) + "\2" + std::string(38, 0)},
        {"xml", "page-0", R"(<TextureAtlas imagePath="page-0.png"/>)"},
        {"JSON", "settings", rt::Value::object({{"size", 3}})},
        {"zobj", "levels", rt::compress("[1, 2]")},
        {"zlib", "inner", rt::writeAssetBundle({{"txt", "note", "hello"}})},
    };
    return {rt::uncompress(rt::writeAssetBundle(members))};
}

Examples paintedFonts() {
    return {R"(<font><info size="10"/><common base="8"/><chars>
        <char id="72" x="0" y="0" width="6" height="8" xoffset="0" yoffset="0" xadvance="7"/>
        <char id="65" x="8" y="0" width="6" height="8" xoffset="1" yoffset="0" xadvance="7"/></chars>
        <kernings><kerning first="72" second="65" amount="-1"/></kernings></font>)"};
}

// Removes the underscores that bind a layout's parts to the fields of a popup, as there is no popup here.
std::string withoutBoundNames(std::string json) {
    for (std::size_t at; (at = json.find("\"_")) != json.npos;) json.erase(at + 1, 1);
    return json;
}

Examples layouts() {
    Examples examples = filesIn("content/layouts", ".json");
    std::erase_if(examples, [](const std::string& example) { return !rt::parseJson(example).has("layout"); });
    for (std::string& example : examples) example = withoutBoundNames(example);
    return examples;
}

Examples levels() {
    Examples examples;
    for (const auto& [id, level] : test::shippedLevels()) examples.push_back(rt::toJson(level));
    return examples;
}

Examples rigs() {
    Examples examples = filesIn("package/animations", ".zobj");
    for (std::string& example : examples) example = rt::toJson(rt::readAmf3(rt::uncompress(example)));
    return examples;
}

// ---- readers ----

pugi::xml_document parseXml(const std::string& bytes) {
    pugi::xml_document document;
    if (!document.load_buffer(bytes.data(), bytes.size())) throw rt::LoadError("no XML");
    return document;
}

void useJson(const std::string& bytes) {
    const rt::Value document = rt::parseJson(bytes);
    rt::require(rt::parseJson(rt::toJson(document)) == document,
                "a document changes when it is written and read");
}

void useAmf3(const std::string& bytes) {
    for (const rt::Value& value : rt::readAmf3Sequence(bytes)) rt::writeAmf3(value);
}

void useBundle(const std::string& bytes) {
    game::processRawAsset({"bundle.zlib", "bundle", "zlib", rt::compress(bytes)});
}

void usePicture(const std::string& bytes) {
    game::clipOf(game::decodeClip(bytes, "picture"));
}

void useFont(const std::string& bytes) {
    rt::Fonts fonts;
    fonts.add("font", bytes);
    constexpr std::string_view TEXT = "Juice & fizz, 1234567890";
    std::vector<rt::ShapedGlyph> glyphs;
    fonts.face("font").shape(TEXT, 0, TEXT.size(), glyphs);
    for (const rt::ShapedGlyph& glyph : glyphs)
        fonts.glyphPages().picture({glyph.face, glyph.index, 40, 8, 2});
}

void usePaintedFont(const std::string& bytes) {
    rt::runtime().fonts().add("painted",
                              game::readBitmapFont(clearTexture(64), parseXml(bytes).document_element()));
    show(rt::make<rt::TextField>(200, 100, "HA AH?", rt::TextFormat{.font = "painted"}));
}

void useSound(const std::string& bytes) {
    rt::Mixer mixer;
    mixer.start(1, rt::Sound::fromMp3(rt::SharedBytes(bytes), "sound"), {.looping = true});
    std::vector<rt::StereoSample> heard(rt::SAMPLE_RATE);
    mixer.render(heard);
    for (const auto [left, right] : heard)
        rt::require(std::abs(left) <= 1 && std::abs(right) <= 1, "a sound clips");
}

void useAtlas(const std::string& bytes) {
    const game::TextureAtlas atlas(clearTexture(rt::MAX_TEXTURE_SIZE), parseXml(bytes).document_element());
    std::vector<std::string> names;
    atlas.addNamesTo(names, "");
    for (const std::string& name : names)
        rt::require(std::isfinite(atlas.findRegion(name)->width()), "a region has no size");
}

void useScreen(const std::string& bytes) {
    game::Layout layout = game::Layout::read(parseXml(bytes).document_element());
    layout.scaleLayout(640, 1136);
    layout.centerLayout();
}

void useLevel(const std::string& bytes) {
    const game::LevelDef level = game::readLevel(rt::parseJson(bytes));
    game::AIBatch{.level = game::BoardService::instance().planOf(level), .games = 1}.play();
}

// Plays one level with these definitions of the pieces.
void usePieces(const std::string& bytes) {
    const rt::Value level = test::shippedLevel(119);
    const auto config = std::make_shared<game::BoardConfig>(
        rt::parseJson(bytes), game::BootstrapConfig::getConfig("GameBoardConfig"), game::BoardFeatures{});
    game::AIBatch{.level = game::LevelPlan::of(game::readLevel(level), config), .games = 1}.play();
}

void useLayout(const std::string& bytes) {
    struct : rt::LayoutSource {
        rt::Texture texture(std::string_view) override { return picture; }
        std::vector<rt::Texture> textures(std::string_view) override { return {picture, picture}; }
        rt::Value style(std::string_view name) override {
            const rt::Value& style = game::BootstrapConfig::getLayout("styles")[name];
            return style.isAbsent() ? style : rt::parseJson(withoutBoundNames(rt::toJson(style)));
        }
        void localize(rt::DisplayObject&, std::string_view) override {}
        rt::Texture picture = clearTexture(64);
    } source;
    show(rt::buildLayout(rt::parseJson(bytes), source));
}

void useRig(const std::string& bytes) {
    const rt::Texture picture = clearTexture(64);
    for (const rt::ArmatureData& data : rt::readRecord<rt::SkeletonData>(rt::parseJson(bytes)).armatures) {
        const auto armature = rt::make<rt::Armature>(std::make_shared<rt::ArmatureData>(data),
                                                     [&](std::string_view) { return picture; });
        for (const rt::StateData& state : data.states) {
            armature->gotoAndPlay(state.name);
            for (const double seconds : {0.016, 0.3, 2.5}) armature->advance(seconds);
        }
        show(armature);
    }
}

void usePresets(const std::string& bytes) {
    const rt::Value presets = rt::parseJson(bytes);
    rt::Value names = rt::Value::array();
    for (const auto& [name, settings] : presets.members()) names.add(name);
    const auto effects = rt::make<game::ParticleEffects>();
    effects->readPresets(
        rt::Value::object({{"fileName", "presets"}, {"names", names}, {"settings", presets}}));

    const auto field = rt::make<game::ParticleField>();
    field->run(game::ParticleField::POPUP);
    effects->executePresetEffects(*field, {320, 400}, effects->getPresetKeys());
    show(field);
}

// ---- what the server sends ----

constexpr const char* A_STATE =
    R"({"levels": {"1": {"score": 900}}, "list": [1, {"a": 2}, [3]], "name": "Ada"})";

Examples deltas() {
    return {
        R"([["levels.1.score", 5], ["list[1].a"], ["list[2]"], ["list<<", {"b": []}], ["new[3][1].key", null]])"};
}

Examples overlays() {
    return {R"({"-": ["name"], "=levels": {}, "list": {"0": 7, "1": {"a": 3}, "=2": {}, "+": [4], "-": 3}})"};
}

Examples replies() {
    return {
        R"({"s": true, "v": "7", "sc": true, "u": [["levels.2.score", 5]],
        "r": {"r": {"a": "1", "aa": {"1": {}}, "pa": {}, "ag": ["g"], "id": "1", "eid": "a@b.c", "n": "Ada"}},
        "_": {"i": {"d": {"clientId": "c1", "cohort": {"x": 1}, "installTs": 5}, "v": 1}, "l": {"s": 2},
              "e": {"q": [{"s": 3, "t": "GIFT", "d": {}}]},
              "c": {"v": 4, "l": ["a"], "c": {"logging": {".default": 0}, "logging_filter": {}, "__gs": {
                  "cache": {"enabled": true, "maxUsage": 9}, "ddos": [{"maxCount": 2, "period": 9, "penalty": 9}]}}}}})",
        R"({"s": true, "u": {"wallet": {"coins": {"soft": 5}}, "coinsBalance": 7}, "r": {"r": {"error": 3}},
        "_": {"c": {"d": [["a.b", 1]], "b": 0, "v": 2}}})"};
}

Examples conditions() {
    return {R"(([levels.1.score] + 2) * -1.5 <= list.length || name != "Ada" && list.[0 + 1].a)",
            "$1for each (levels, &&, {$2for each (list, +, {index / 2})$2 > value.score - key})$1"};
}

Examples recurrenceRules() {
    return {
        R"({"start": "2020/01/31 02:00:00", "until": "2021/03/01 00:00:00", "freq": "monthly", "interval": 2,
        "byDay": ["MO", "-1SU"], "byHour": [0, 23], "bySetPos": [1, -2], "wkst": "SU", "duration": "1:2:3:4:5:6"})",
        R"({"start": "2020/02/29 23:59:59", "count": 40, "freq": "YEARLY", "byMonth": [2], "byWeekNo": [53, -1],
        "byYearDay": [366, -9], "byMonthDay": [31, -31], "byMinute": [5], "bySecond": [59], "duration": "90"})"};
}

Examples questsAndAchievements() {
    return {R"({"__gs": {"quests": {
        "a": {"unlock": {"contains": {"levels": "1"}}, "subquests": ["b"], "vars": {"expiresAt": {"value": "ts"}},
              "completion": {"x": {"eval": "list[0]", "target": 1, "progress": "2"}}, "manualcomplete": "true",
              "rewards": {"r": {"source": "list[1]", "value": 2}}, "rewardsVersion": 1},
        "b": {"unlock": {"eval": "installed"}, "expiration": {"eval": "a.state"}, "xPromoGameId": "g",
              "recurrence": {"start": "2027/01/01 00:00:00", "freq": "daily", "count": 30, "duration": "1:0:0:0"}}}},
        "achievements": {"tasks": {"a": {"id": "a", "parentId": "none", "sortingId": 1, "type": "xpromo"}},
                         "rewards": [1]}})"};
}

void useCondition(const std::string& bytes) {
    game::gs::eval::DefaultEvaluator(bytes, rt::parseJson(A_STATE)).evaluateBoolean();
}

void useRecurrenceRule(const std::string& bytes) {
    using namespace game::gs::recurrence;
    const RecurrencePattern pattern(rt::parseJson(bytes));
    Recurrence::inRecurrence(pattern.getStart(), Recurrence::getDates(pattern), "America/Los_Angeles",
                             pattern.getDuration().value_or(Duration()));
}

void useQuestsAndAchievements(const std::string& bytes) {
    const rt::Value config = rt::parseJson(bytes);
    const auto client = rt::make<game::GS>();
    client->init(
        rt::parseJson(R"({"version": 1, "gameId": "g", "appVersion": "1", "osVersion": "1", "store": "s",
        "deviceIdentifier": "d", "locale": "en",
        "syncOps": {"_ua": {"class": "com.vantor.gs.achievements.UpdateAchievementsOp"}},
        "di": {"com.vantor.gs.persist.Persistence": "com.vantor.gs.persist.NullPersistence",
               "com.vantor.gs.backend.Backend": "com.vantor.gs.backend.NullBackend"}})")
            .set("state0", rt::parseJson(A_STATE)),
        [](bool) {});
    rt::runtime().run(0.1);
    auto& quests = client->services().get<game::gs::QuestManager>();
    client->setConfig(config);
    for (const auto& [id, definition] : config["__gs"]["quests"].members()) {
        quests.runChecks();
        quests.activateQuest(id);
        rt::runtime().run(0.1);
        client->setConfig(config);
        quests.getProgress(id);
        quests.runChecks();
        quests.completeManualQuest(id);
        quests.getReward(id);
        quests.resetQuest(id);
    }
    auto& achievements = client->services().get<game::gs::Achievements>();
    const rt::Value shown = achievements.fetchAchievements();
    for (const rt::Value& task : shown["locked"].elements())
        achievements.unlockAchievement(task["id"].text());
    achievements.openChest(game::gs::Achievements::Chest::Uncharged);
}

Examples popups() {
    Examples examples{
        R"({"type": "interactive", "url": "a.moviq", "id": "a", "activeHeight": 90, "inactiveWidth": 60,
        "inactiveHeight": 50, "activateType": "time", "activateTime": 9, "deactivateTime": 50,
        "deactivateBtn": {"url": "b.png", "x": 9}})",
        R"({"width": 90, "height": 90, "assets": [{"type": "img", "url": "a.moviq",
        "moviq": {"delay": 9, "frameRate": 40, "int": 10, "prob": 0.5}}, {"type": "text", "text": "Hi", "width": 60,
        "height": 40, "rotation": 20, "textbox": {"border": {"width": 2}, "background": 7, "ellipseWidth": 9},
        "format": {"italic": true, "underline": true, "bold": true, "size": 20}, "outline": {"inner": true},
        "shadow": {"distance": 5, "angle": 90, "knockout": true, "blurX": 9}}]})"};
    const rt::Value shipped = rt::parseJson(filesIn("package/server", "popups.json").at(0));
    for (const auto& [name, popup] : shipped.members()) examples.push_back(rt::toJson(popup));
    return examples;
}

// The server has every picture and every clip that the popup requests.
void usePopup(const std::string& bytes) {
    const rt::Value campaign = rt::Value::object({{"popup", rt::parseJson(bytes)}});
    rt::runtime().get<rt::Http>().route("", [](const rt::HttpRequest& request) {
        static const std::string CLIP = filesIn("tests/services/assets/clips").at(0),
                                 PICTURE = rt::Bitmap(40, 30).toPng();
        return [isClip = game::gs::isClipFile(request.url)] {
            return rt::HttpResponse{.status = 200, .body = isClip ? CLIP : PICTURE};
        };
    });
    const auto client = rt::make<game::GS>();
    client->init(
        rt::parseJson(R"({"version": 2, "gameId": "g", "appVersion": "1", "osVersion": "1", "store": "s",
        "deviceIdentifier": "d", "locale": "en",
        "di": {"com.vantor.gs.persist.Persistence": "com.vantor.gs.persist.NullPersistence",
               "com.vantor.gs.backend.Backend": "com.vantor.gs.backend.NullBackend"}})"),
        [](bool) {});
    const auto factory =
        game::gs::PopupFactory::create(client->services().get<game::gs::SystemServices>(), client->cache());
    factory->updateFileCache(factory->getFilesForEvent(campaign));
    rt::runtime().run(0.1);
    const rt::Ref<game::gs::Popup> popup = factory->buildPopup(campaign);
    if (!popup) return;
    for (const rt::Value& asset : campaign["popup"]["assets"].elements()) {
        popup->swapAsset(asset["id"].toString());
        popup->getText(asset["swapId"].toString());
    }
    rt::runtime().stage().addChild(popup->displayObject());
    rt::runtime().run(0.2);
    rt::runtime().paint();
    rt::runtime().stage().removeChildren();
}

Examples campaigns() {
    return {R"({"user": {"total": {"a": 2}, "cooldowns": {"a": 5}, "completes": {}}, "events": {
        "a": {"type": "deep_link", "runTime": 9000, "limits": {"total": 9, "triggers": {"t": 5}}, "cooldown": 1,
              "clientLimitations": ["promosSeen.total.a > 1"], "linkedTrigger": "u", "actionIds": [1],
              "overrides": {"t": [["data.amount", 7]]}, "popup": {"width": 9, "height": 9},
              "data": {"type": "gift_items", "subtype": "coins", "link": "https://a.b/?c={{event.data.amount}}"}},
        "b": {"type": "more_sales", "delay": {"u": 0}, "popup": {"width": 9, "height": 9},
              "data": {"buy_1": {"package": "com.vantor.hollowmere.coins_1", "items": [{"id": "coins"}]}}}},
        "triggers": {"t": {"type": "seq", "events": ["a", "b"]}, "u": {"type": "wat", "events": ["b"]},
                     "v": {"type": "rand", "events": [{"id": "b", "weight": 3}]}},
        "analytics": {"x": 1}, "analyticsEvents": []})"};
}

void useCampaigns(const std::string& bytes) {
    rt::parseJson(bytes);
    rt::runtime().get<rt::Http>().route("https://campaigns.example/", [bytes](const rt::HttpRequest&) {
        return [bytes] { return rt::HttpResponse{.status = 200, .body = bytes}; };
    });
    const auto client = rt::make<game::GS>();
    client->init(
        rt::parseJson(R"({"version": 2, "gameId": "g", "appVersion": "1", "osVersion": "1", "store": "s",
        "deviceIdentifier": "d", "locale": "en", "crm": {"url": "https://campaigns.example"},
        "di": {"com.vantor.gs.persist.Persistence": "com.vantor.gs.persist.NullPersistence"}})")
            .set("state0", rt::parseJson(A_STATE)),
        [](bool) {});
    rt::runtime().run(0.5);
    auto& crm = client->services().get<game::gs::CustomerRelationshipManager>();
    for (const std::string& trigger : crm.getAvailableTriggers()) {
        const auto event = crm.checkForEvent(trigger);
        for (int shown = 0; event && event->hasNext() && shown < 10; ++shown) {
            game::CampaignActions::isValid(event->type(),
                                           {event->eventId(), event->isOnceOnly(), event->data()});
            rt::runtime().stage().addChild(event->popup()->displayObject());
            event->popup()->send(game::gs::PopupEvent::BUTTON_CLICK, {rt::Value::object({{"id", "buy_1"}})});
            event->complete();
        }
    }
    rt::runtime().run(0.1);
    rt::runtime().stage().removeChildren();
}

void useDelta(const std::string& bytes) {
    const rt::Value before = rt::parseJson(A_STATE);
    rt::DataUtils::getDelta(before, rt::DataUtils::applyDelta(before, rt::parseJson(bytes)));
}

void useOverlay(const std::string& bytes) {
    const rt::Value before = rt::parseJson(A_STATE);
    rt::OverlayUtils::constructOverlay(before, rt::OverlayUtils::apply(before, rt::parseJson(bytes)));
}

Examples expressions() {
    return {R"(events["pie"].score + 0x10 * -2.5e1f)",
            "sum(for x in levels : defined(x.stars[0]) ? x ** 2 : ::a % 7)",
            R"(!(len("a\u00e9") >= dayOf("week")) || null == undefined)"};
}

void useExpression(const std::string& bytes) {
    game::gs::ExpressionEvaluator(std::string_view(bytes))
        .evaluate(rt::parseJson(R"({"a": 3, "levels": [1, {"stars": [2]}, "x"]})"));
}

// A client gets these bytes as the response to every request.
void useReply(const std::string& bytes) {
    rt::runtime().get<rt::Http>().route(std::string(game::GS::HOME), [bytes](const rt::HttpRequest&) {
        return [bytes] { return rt::HttpResponse{.status = 200, .body = bytes}; };
    });
    const auto client = rt::make<game::GS>();
    client->init(
        rt::parseJson(R"({"version": 2, "gameId": "g", "appVersion": "1", "osVersion": "1", "store": "s",
        "deviceIdentifier": "d", "locale": "en", "sm": {"update": 1},
        "di": {"com.vantor.gs.persist.Persistence": "com.vantor.gs.persist.NullPersistence"}})"),
        [](bool) {});
    client->cache();
    client->edit({"list"}, rt::parseJson(A_STATE));
    client->identityManager().sync([](const rt::Value&) {}, [](const game::APIError&) {});
    client->displayManager().refreshDisplay([](const rt::Value&) {}, [](const game::APIError&) {});
    rt::runtime().run(0.25);
    client->wallet().adoptRecoveredCoins(client->state());
}

// What strangers send to the server.
Examples httpRequests() {
    const auto post = [](const std::string& path, const std::string& body, const std::string& headers = "") {
        return "POST /" + path + " HTTP/1.1\r\nHost: pier\r\nX-GS-DeviceId: ada\r\n" + headers +
               "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    };
    return {"GET /terms?l=en&a=%20+ HTTP/1.1\r\nHost: pier\r\nRange: bytes=0-1,5-,-7\r\nIf-Range: \"a\"\r\n"
            "Accept-Encoding: gzip, br;q=0.5\r\nCookie: a=b; c=\"d\"\r\n\r\nHEAD /privacy HTTP/1.0\r\n\r\n",
            "POST /gs/game/nop HTTP/1.1\r\nHost: pier\r\nX-GS-DeviceId: ada\r\nTransfer-Encoding: chunked\r\n"
            "Expect: 100-continue\r\n\r\n2;a=b\r\n{}\r\n0\r\nA: b\r\n\r\n",
            post("gs/game/dsu", rt::gzip(R"({"s": "fb7", "u": {"levels": {"4": {"score": 9}}}})"),
                 "Content-Encoding: gzip\r\n"),
            post("gs/game/aOp", R"({"n": "id.setDisplay", "p": {"n": "Ada", "d": {}},
                 "_": {"h": {"version": {"app": "1"}}, "i": {"force": true}, "c": {"a": 1}, "e": {"a": 1},
                       "l": {"s": 0, "e": [{"t": 1, "l": 2, "n": "a", "f": "b"}]}}})"),
            post("analytics/process_queue.php", "events[1][2]=event_cd=A%26json_val={}"),
            post("chat/connect", R"({"d": "1", "l": 0})")};
}

void useHttpRequest(const std::string& bytes) {
    constexpr int TURNS = 20;
    server::Server core(server::Database::IN_MEMORY, server::Content("package/server"));
    server::Front front(core, server::listenOn("127.0.0.1", 0));
    rt::TcpConnection stranger("127.0.0.1", std::uint16_t(front.port()));
    stranger.write(bytes);
    for (int turn = 0; turn < TURNS && stranger.isOpen(); ++turn) {
        stranger.exchange();
        front.turn(std::chrono::milliseconds(0));
    }
}

// ---- what players ask the server for, in turns ----

constexpr server::Milliseconds A_DAY_OF_CONTESTS = 1'798'600'000'000;

rt::Value ask(server::Server& core, const char* player, const std::string& request, const rt::Value& body) {
    const auto answer = core.handle(
        {"POST", "gs/game/" + request, {}, {{"x-gs-deviceid", player}}, rt::toJson(body)}, A_DAY_OF_CONTESTS);
    return rt::tryParseJson(answer.body).value_or(rt::Value());
}

Examples operations() {
    server::Server core(server::Database::IN_MEMORY, server::Content("package/server"));
    const auto idIn = [&](const char* operation, const char* list) {
        const rt::Value events =
            ask(core, "ada", "aOp", rt::Value::object({{"n", operation}}))["r"]["r"][list];
        return events.members()[0].key;
    };
    const std::string clan =
        ask(core, "ada", "aOp",
            rt::parseJson(R"({"n": "clan.create", "p": {"data": {"name": "Pier"}}})"))["r"]["r"]["id"]
            .toString();
    const std::string_view steps = R"([
        {"n": "clan.create", "p": {"data": {"name": "Pier", "joinPermission": 0, "data": {"a": 1}}}},
        {"n": "clan.join", "p": {"id": "%v0", "data": {"a": 1}}},
        {"n": "clan.promote", "p": {"id": "%v0", "player": "2", "rank": 2}},
        {"n": "gift.request", "p": {"gid": "%v0", "type": "life", "p": {}}},
        {"n": "clan.updateData", "p": {"id": "%v0", "delta": [["b[1].c", 2], ["a"]]}},
        {"n": "gift.list", "p": {"gid": "%v0"}},
        {"n": "clan.search", "p": {"filters": [["name", "Pi"]], "ordering": ["-name"], "offset": 0, "size": 9}},
        {"n": "clan.user"},
        {"n": "clan.ban", "p": {"id": "%v0", "player": "2", "duration": 1000}},
        {"n": "trading.putItem", "p": {"itemId": "a", "itemTypeId": "b"}},
        {"n": "trading.claimItem", "p": {"itemId": "a"}},
        {"n": "trading.getItems", "p": {"friends": ["1", "2"]}},
        {"n": "_sm", "p": {"type": "life", "target": ["1", "2", "70001"], "subject": "a"}},
        {"n": "_rm", "p": {"max": 9, "offset": 0, "clear": false}},
        {"n": "GetFriendsMapDataOp", "p": {"friends": ["1", "2", "70001"]}},
        {"n": "id.setDisplay", "p": {"n": "Bo", "i": "a", "d": {"selectedAvatar": 1}}},
        {"n": "ldrbd.update", "p": {"leaderboardId": "%v1", "score": 9}},
        {"n": "ldrbd.fetchTop", "p": {"leaderboardsIds": ["%v1"], "size": 9, "offset": 0}},
        {"n": "pvp.updateScore", "p": {"eventId": "%v2", "clientScore": 9}},
        {"n": "pvp.getGroup", "p": {"eventId": "%v2", "join": true}},
        {"n": "rating.vote", "p": {"sid": "a", "type": "b"}},
        {"n": "rating.getVotes", "p": {"sids": ["a"]}},
        {"n": "id.sendAuthCode", "p": {"e": "ada@pier.example"}},
        {"n": "promocode.redeem", "p": {"code": "PIER"}}])";
    return {rt::StringUtil::replace(steps, clan, idIn("ldrbd.getBoards", "leaderboards"),
                                    idIn("pvp.getEvents", "events"))};
}

void useOperations(const std::string& steps) {
    server::Server core(server::Database::IN_MEMORY, server::Content("package/server"));
    constexpr const char* PLAYERS[] = {"ada", "bo"};
    ask(core, "ada", "dsu", rt::parseJson(R"({"s": "fb1", "u": {"levels": {"4": {"score": 9}}}})"));
    ask(core, "bo", "dsu", rt::parseJson(R"({"s": "fb2", "u": {}})"));
    const rt::Value list = rt::parseJson(steps);
    for (std::size_t i = 0; i < list.size(); ++i) ask(core, PLAYERS[i % 2], "aOp", list[int(i)]);
}

constexpr Reader READERS[] = {
    {"http_request", Form::Bytes, httpRequests, useHttpRequest},
    {"operations", Form::Json, operations, useOperations},
    {"reply", Form::Json, replies, useReply},
    {"delta", Form::Json, deltas, useDelta},
    {"overlay", Form::Json, overlays, useOverlay},
    {"expression", Form::Bytes, expressions, useExpression},
    {"json", Form::Bytes, documents, useJson},
    {"amf3", Form::Bytes, packedDocuments, useAmf3},
    {"bundle", Form::Bytes, bundles, useBundle},
    {"picture", Form::Bytes, pictures, usePicture},
    {"sound", Form::Bytes, sounds, useSound},
    {"font", Form::Bytes, [] { return filesIn("package/fonts", ".otf"); }, useFont},
    {"atlas", Form::Xml, [] { return filesIn("package/spritesheets", ".xml"); }, useAtlas},
    {"screen", Form::Xml, [] { return filesIn("content/screens"); }, useScreen},
    {"level", Form::Json, levels, useLevel},
    {"pieces", Form::Json, [] { return filesIn("content/config", "GameObjectConfig.json"); }, usePieces},
    {"layout", Form::Json, layouts, useLayout},
    {"rig", Form::Json, rigs, useRig},
    {"presets", Form::Json, presetGroups, usePresets},
    {"painted_font", Form::Xml, paintedFonts, usePaintedFont},
    {"condition", Form::Bytes, conditions, useCondition},
    {"recurrence", Form::Json, recurrenceRules, useRecurrenceRule},
    {"quests", Form::Json, questsAndAchievements, useQuestsAndAchievements},
    {"popup", Form::Json, popups, usePopup},
    {"campaigns", Form::Json, campaigns, useCampaigns},
};

}  // namespace

bool Reader::accepts(const std::string& bytes) const {
    try {
        use(bytes);
        return true;
    } catch (const rt::LoadError&) {
        return false;
    }
}

std::span<const Reader> readers() {
    return READERS;
}

std::vector<std::string> filesIn(const std::string& folder, std::string_view ending) {
    std::error_code noSuchFolder;
    std::set<std::string> paths;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, noSuchFolder))
        if (entry.is_regular_file() && entry.path().string().ends_with(ending)) paths.insert(entry.path());

    std::vector<std::string> files;
    for (const std::string& path : paths)
        files.push_back((std::ostringstream() << std::ifstream(path).rdbuf()).str());
    return files;
}

}  // namespace fuzz
