/*
 * Checks how configuration documents come together: a packaged document takes the backend's
 * changes, then those of a modifier, and is read as a raw value or a typed object. Most tests
 * build test::Services, send deltas with backendSends and read through BootstrapConfig, so the
 * order of storing, sending, enabling and reading matters. The remaining ones run writeLeaves or
 * ConfigBundle::load directly on small documents.
 */
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/config/ConfigsModifier.h"
#include "services/config/DeltaHandlerManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/GameConfigVO.h"
#include "services/config/ServicesConfigVO.h"
#include "support/Allocations.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;

namespace {

// The documents follow each other as AMF3 without a count or separator, and the whole run is
// compressed as one block.
std::string bundleOf(std::initializer_list<const char*> documents) {
    std::string bytes;
    for (const char* json : documents) bytes += rt::writeAmf3(parseJson(json));
    return rt::compress(bytes);
}

// A name that is not in the map reads as nullopt, so a test leaves a file out simply by not
// listing it. The names carry no extension.
ConfigBundle load(const std::map<std::string, std::string>& files, std::string_view locale) {
    const auto read = [&](const std::string& name) {
        return files.contains(name) ? std::optional(files.at(name)) : std::nullopt;
    };
    return ConfigBundle::load(read, locale);
}

}  // namespace

// Objects merge key by key, a null leaves the old value alone, "__del" removes a key and does
// nothing if the key is not there, and "__tuning" puts its content in place of the old value
// instead of merging it.
TEST(Deltas, change_a_document_leaf_by_leaf) {
    // Lists merge by position. A "__del" cuts the list there and drops what follows: [1,2,3,4]
    // with [null,null,"__del",9] gives [1,2]. In the lists of two numbers the first one stays, so
    // [5,1] with [0,9] gives [5,9] and [0,1] with [7,9] gives [0,9], while the single entry of [0]
    // does become 7. An object can address the entries of a list of objects: "1" changes the
    // second one, while "9" lies past the end and "ab" is no position, so both are ignored.
    const struct {
        const char *before, *delta, *after;
    } cases[] = {
        {R"({"a":{"x":1,"y":2}})", R"({"a":{"y":3},"b":4})", R"({"a":{"x":1,"y":3},"b":4})"},
        {R"({"a":{"x":1}})", R"({"a":{"__tuning":{"y":2}},"b":{"__tuning":0}})", R"({"a":{"y":2},"b":0})"},
        {R"({"a":1,"b":2})", R"({"a":"__del","c":"__del","b":null})", R"({"b":2})"},
        {R"({"a":[{},{},{"x":1}]})", R"({"a":[null,null,{"y":2}]})", R"({"a":[{},{},{"x":1,"y":2}]})"},
        {R"({"a":[1]})", R"({"a":[null,2,3]})", R"({"a":[1,2,3]})"},
        {R"({"a":[1,2,3,4]})", R"({"a":[null,null,"__del",9]})", R"({"a":[1,2]})"},
        {R"({"a":[1]})", R"({"a":[null,"__del"]})", R"({"a":[1]})"},
        {R"({"a":[24,9,0]})", R"({"a":[null,null,"__del"]})", R"({"a":[24,9]})"},
        {R"({"a":[5,1],"b":[0,1],"c":[0]})", R"({"a":[0,9],"b":[7,9],"c":[7]})",
         R"({"a":[5,9],"b":[0,9],"c":[7]})"},
        {R"({"a":[1],"b":[1]})", R"({"a":[],"b":{"x":1}})", R"({"a":[],"b":{"x":1}})"},
        {R"([{"x":1},{"x":2}])", R"({"1":{"x":3},"9":1,"ab":{}})", R"([{"x":1},{"x":3}])"}};
    for (const auto& [before, delta, after] : cases) {
        // writeLeaves changes its second argument in place, so each case needs a freshly parsed
        // document.
        Value document = parseJson(before);
        writeLeaves(parseJson(delta), document);
        EXPECT_EQ(rt::toJson(document), after) << delta;
    }
}

TEST(Config, a_document_stays_the_same_until_the_backend_changes_it) {
    test::Services game;
    const auto before = BootstrapConfig::getGameConfig();
    EXPECT_EQ(BootstrapConfig::getGameConfig(), before);

    game.backendSends(R"({"GameConfig": {"maxLives": 7, "initialCoins": 0}, "NewConfig": {"on": true}})");
    EXPECT_EQ(BootstrapConfig::getGameConfig()->maxLives, 7);
    EXPECT_EQ(Singleton::gameConfig().MAX_LIFE, 7);
    // The delta's 0 for initialCoins does not get through to the game's settings, unlike the 7 for
    // maxLives.
    EXPECT_EQ(Singleton::gameConfig().INITIAL_COINS, 90);
    // A change builds a new object. Whoever still holds the earlier one goes on seeing its old
    // values.
    EXPECT_EQ(before->maxLives, 5);
    EXPECT_TRUE(BootstrapConfig::getConfig("NewConfig")["on"].toBool());

    game.backendSends("{}");  // takes all changes back
    EXPECT_EQ(BootstrapConfig::getGameConfig()->maxLives, 5);
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST(Config, reading_a_document_again_allocates_nothing) {
    test::Services game;
    // The list includes a document that does not exist, so looking for a missing name must not
    // allocate on the second try either.
    const auto readAll = [] {
        BootstrapConfig::getFeaturesConfig();
        BootstrapConfig::getGameConfig();
        BootstrapConfig::getEpisodeConfig();
        BootstrapConfig::getConfig(ConfigsNames::GAME_OBJECT_CONFIG);
        BootstrapConfig::getConfig("ADocumentThatIsNotThere");
        BootstrapConfig::getLayout("generic_popup");
    };
    const test::Allocations first;
    readAll();
    // Shows that the counter works and that the first pass really had something to build. Without
    // it, the zero below could pass for the wrong reason.
    ASSERT_GT(first.count(), 0);
    const test::Allocations again;
    readAll();
    EXPECT_EQ(again.count(), 0);
}

TEST(Config, a_missing_or_broken_document_names_itself_and_the_game_goes_on) {
    test::Services game;
    // Without a document the typed object still comes back, filled with its defaults, here 5.
    EXPECT_EQ(BootstrapConfig::getConfig<FeaturesConfigVO>("LostConfig")->maxUraniumStoreItems, 5);
    EXPECT_TRUE(game.complainedOf("LostConfig"));

    // One bad value deep inside costs the whole delta: the valid maxLives of 9 is dropped too, and
    // the packaged 5 is used.
    game.backendSends(R"({"GameConfig": {"maxLives": 9, "caps": {"coins": 3}}})");
    EXPECT_EQ(BootstrapConfig::getGameConfig()->maxLives, 5);
    EXPECT_TRUE(
        game.complainedOf("GameConfig: caps: coins: expected an object, found 3; the packaged document"));

    // Now the packaged document is replaced as well. The result is 0 lives, although both the
    // stored document and the delta say 9, so there is no packaged value left to fall back on.
    Singleton::bootstrapConfig().store("GameConfig", parseJson(R"({"maxLives": 9, "visualCaps": []})"));
    EXPECT_EQ(BootstrapConfig::getGameConfig()->maxLives, 0);
    EXPECT_EQ(BootstrapConfig::getGameConfig()->maxEmbeddedEpisode, 1);
}

TEST(Config, a_test_group_is_reported_once_when_its_document_is_first_read) {
    test::Services game;
    std::vector<Value> events;
    const auto probe = rt::make<test::Probe>();
    probe->on(Singleton::trackingManager(), TrackingManager::RECORDED,
              [&](const Value& e) { events.push_back(e); });

    // The same groups arrive twice and are read twice, yet only one event may result. GameConfig
    // has a group too, but this test never reads that document, so "lives" must not be reported.
    // The group number 2 is reported as the text "2".
    for (int change = 0; change < 2; ++change) {
        game.backendSends(R"({"FeaturesConfig": {"ab": {"ads": 2}}, "GameConfig": {"ab": {"lives": "B"}}})");
        BootstrapConfig::getFeaturesConfig();
    }
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0], parseJson(R"({"event": "ABTEST_GROUP", "test_id": "ads", "group_id": "2"})"));
}

TEST(Config, the_editors_document_replaces_ours_unless_it_is_broken) {
    test::Services game;
    Singleton::bootstrapConfig().loadCustomVO<GameConfigVO>(parseJson(R"({"maxLives": 3})"), "GameConfig");
    // Unlike a broken delta from the backend, a broken custom document throws to its caller, and
    // the one loaded before it stays in force.
    EXPECT_THROW(
        Singleton::bootstrapConfig().loadCustomVO<GameConfigVO>(parseJson(R"({"caps": 1})"), "GameConfig"),
        rt::LoadError);
    EXPECT_EQ(BootstrapConfig::getGameConfig()->maxLives, 3);
}

TEST(Config, services_are_remapped_by_their_names_and_the_quests_by_their_generation) {
    test::Services game;
    game.backendSends(
        R"({"ServicesConfig": {"definitions": {"com.fernlight.match.A": "com.fernlight.match.B"}},
                          "CollectionsConfig": {"questV2": true}})");
    // The package prefix is cut from both names. The second pair comes from questV2 in another
    // document, not from the definitions that were sent.
    EXPECT_THAT(
        ServicesConfigVO::get()->definitions,
        testing::ElementsAre(std::pair("A", "B"), std::pair("GenericQuestManager", "QuestManagerV2")));
}

// Three layers meet in "a": the packaged 1, the backend's 2 and the modifier's 3. The backend's
// "b" survives because the modifier does not mention it. "__override" makes an object replace the
// old one instead of merging with it, so "old" disappears from "part".
TEST(Modifier, wins_over_the_backend_and_stays_on_for_a_player_who_had_it) {
    const auto deltas = [](std::string enabled) {
        return R"({"Tips": {"a": 2, "b": 2}, "ModifierConfig": {"name": "gentle", "enabled": )" + enabled +
               R"(,
            "configsMapper": {"FTUEConfig": "Whole"},
            "configsChanges": {"Tips": {"a": 3, "list": [9], "part": {"__override": 1, "new": 1}},
                               "Whole": {"__override": 1, "only": 1}}}})";
    };
    test::Services game;
    // The second pass sends enabled as false after a restart. The modifier must come on all the
    // same, because the player had it in the first pass.
    for (const char* enabled : {"true", "false"}) {
        Singleton::bootstrapConfig().store("Tips",
                                           parseJson(R"({"a": 1, "list": [1, 2], "part": {"old": 1}})"));
        Singleton::bootstrapConfig().store("Whole", parseJson(R"({"old": 1})"));
        game.backendSends(deltas(enabled));
        // The modifier has arrived with the delta but is not on yet, so the backend's value still
        // shows.
        EXPECT_EQ(BootstrapConfig::getConfig("Tips")["a"], 2);

        Singleton::configsModifier().tryEnable();
        EXPECT_EQ(BootstrapConfig::getConfig("Tips"),
                  parseJson(R"({"a": 3, "b": 2, "list": [9], "part": {"new": 1}})"));
        BootstrapConfig::getConfig("Whole");
        // Deriving the document a second time must give the same result, with neither "old" nor
        // the "__override" mark in it. The mapper then leads from FTUEConfig to this document.
        BootstrapConfig::getConfig("Whole", BootstrapConfig::Derive::Again);
        EXPECT_EQ(*BootstrapConfig::getMappedConfig("FTUEConfig"), parseJson(R"({"only": 1})"));
        game.restart();
    }
}

TEST(Modifier, that_the_player_does_not_have_leaves_nothing_behind) {
    test::Services game;
    Singleton::bootstrapConfig().store("Tips", parseJson(R"({"a": 1})"));
    game.backendSends(R"({"ModifierConfig": {"name": "gentle", "enabled": true}})");
    Singleton::configsModifier().tryEnable();
    // This modifier has another name and no "enabled", so having had "gentle" does not entitle the
    // player to it.
    game.backendSends(R"({"ModifierConfig": {"name": "for others", "configsChanges": {"Tips": {"a": 2}}}})");
    // Reads the document before the modifier is decided on, so a change applied too early and then
    // kept would show in the last check.
    BootstrapConfig::getConfig("Tips");
    Singleton::configsModifier().tryEnable();
    EXPECT_EQ(BootstrapConfig::getConfig("Tips"), parseJson(R"({"a": 1})"));
}

TEST(Modifier, changes_one_entry_of_a_list_by_its_position) {
    test::Services game;
    // Position 1 merges into its entry and keeps "b". Position 2 equals the length of the list, so
    // its value is appended. Position 7 would leave a gap and "x" is no position, so both are
    // ignored.
    Singleton::bootstrapConfig().store("Tips", parseJson(R"({"list": [{"a": 1}, {"a": 2, "b": 2}]})"));
    game.backendSends(R"({"ModifierConfig": {"name": "gentle", "enabled": true,
        "configsChanges": {"Tips": {"list": {"1": {"a": 9}, "2": 3, "7": 1, "x": 1}}}}})");
    Singleton::configsModifier().tryEnable();
    EXPECT_EQ(BootstrapConfig::getConfig("Tips")["list"], parseJson(R"([{"a": 1}, {"a": 9, "b": 2}, 3])"));
}

TEST(Config, an_empty_text_in_the_place_of_a_list_costs_only_that_member) {
    test::Services game;
    game.backendSends(R"({"GameConfig": {"maxLives": 9, "caps": ""}})");
    EXPECT_EQ(BootstrapConfig::getGameConfig()->maxLives, 9);
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST(Modifier, comes_on_late_when_its_delta_does) {
    test::Services game;
    ConfigsModifier& modifier = Singleton::configsModifier();
    modifier.tryEnable();
    // Nothing has arrived yet, so there is nothing to catch up on.
    EXPECT_FALSE(modifier.tryEnableIfDeltaWasDelayed());

    game.backendSends(R"({"ModifierConfig": {"name": "gentle", "enabled": true}})");
    // The arrival of the delta alone does not turn the modifier on; the call below does. It
    // returns true only for the call that made the change, so repeating it gives false.
    EXPECT_FALSE(modifier.isEnabled());
    EXPECT_TRUE(modifier.tryEnableIfDeltaWasDelayed());
    EXPECT_TRUE(modifier.isEnabled());
    EXPECT_FALSE(modifier.tryEnableIfDeltaWasDelayed());
}

TEST(Bundle, keeps_layouts_apart_places_speakers_and_falls_back_to_english) {
    std::map<std::string, std::string> files{
        {"JSONData", bundleOf({R"({"fileName": "shop", "price": 1})",
                               R"({"fileName": "VignetteConfig", "characters": ["vessa", "vessa_capsule"],
                                   "definitions": [{"leftcharacterbody": "sad_vessa_capsule"}]})"})},
        {"Layouts", bundleOf({R"({"fileName": "shop", "layout": {}})"})},
        {"TextConfig_en-US", bundleOf({R"({"hi": {"en-US": "Hi"}})"})},
        {"TextConfig_de-DE", "damaged"}};

    // Both files hold a "shop", and each must land in its own map. "fileName" serves as the key
    // and is taken out of the document.
    const ConfigBundle bundle = load(files, "de-DE");
    EXPECT_EQ(bundle.documents["shop"], parseJson(R"({"price": 1})"));
    EXPECT_EQ(bundle.layouts["shop"]["layoutName"], "shop");
    // The document has become the list of its definitions. "sad_vessa_capsule" contains both
    // character names, and the longer "vessa_capsule" must win over "vessa".
    EXPECT_EQ(bundle.documents["VignetteConfig"][0]["leftcharacterlayout"], "vignette_vessa_capsule");
    // The damaged German file is replaced by the English one, stored under a name without a
    // locale.
    EXPECT_EQ(bundle.documents["TextConfig"]["hi"]["en-US"], "Hi");

    // A layout without a "fileName" has no key to be stored under. Here nothing can step in as it
    // does for texts, so loading fails and names the file.
    files["Layouts"] = bundleOf({"{}"});
    EXPECT_THAT([&] { load(files, "en-US"); }, testing::ThrowsMessage<rt::LoadError>(testing::HasSubstr(
                                                   "in 'Layouts.data' that couldn't be loaded")));
}
