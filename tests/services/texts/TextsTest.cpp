/*
 * Checks how the game picks its language, looks up texts and names in it, and whether the
 * translations in the content folder are complete. Language tests set environment variables or the
 * game configuration first, then initialise and ask for a text, since the choice must stand before
 * the texts are used. The content tests read the JSON files directly and compare them with each
 * other.
 */
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "services/GameConfig.h"
#include "services/config/BootstrapConfig.h"
#include "services/texts/FontsManager.h"
#include "services/texts/LocalizationUtil.h"
#include "services/texts/NameText.h"
#include "services/texts/PlaceText.h"
#include "services/texts/TextManager.h"
#include "support/Ground.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace game;

namespace {

// While this object exists, the player's machine has this language.
class MachineLanguage {
public:
    // Sets the old values aside and removes all four variables, so that only LANG speaks. The
    // values are copied into strings because getenv()'s pointer may not survive the change.
    explicit MachineLanguage(const char* lang) {
        for (const char* name : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
            if (const char* value = std::getenv(name)) _before[name] = value;
            unsetenv(name);
        }
        setenv("LANG", lang, 1);
    }
    ~MachineLanguage() {
        // Removing comes before restoring, so a variable that was unset before, or that a test
        // added meanwhile, does not leak into the next test.
        for (const char* name : {"LANGUAGE", "LC_ALL", "LANG"}) unsetenv(name);
        for (const auto& [name, value] : _before) setenv(name.c_str(), value.c_str(), 1);
    }

private:
    std::map<std::string, std::string> _before;
};

rt::Value textsIn(const std::filesystem::path& file) {
    const rt::Folder folder(file.parent_path(), rt::Folder::Access::ReadOnly);
    return rt::parseJson(folder.read(file.filename().string()).value(), file.string());
}

// Takes "%v" and the one character after it: "%v0 %vc, all %vc" gives %v0 and %vc. Being a set, it
// ignores order and repetition, which a translation may change.
std::set<std::string> placeholdersOf(std::string_view text) {
    std::set<std::string> found;
    for (std::size_t at = text.find("%v"); at != text.npos; at = text.find("%v", at + 1))
        found.emplace(text.substr(at, 3));
    return found;
}

}  // namespace

TEST(Texts, follow_the_machines_language) {
    // The language part picks the locale and the country decides about Europe: pt_PT reads
    // Brazilian texts yet is European, while "de" without a country is not. Italian keeps its
    // locale though this button falls back to English, and languages without texts get en-US.
    const struct {
        const char *lang, *locale, *play;
        bool european;
    } cases[] = {{"de_AT.UTF-8@euro", "de-DE", "Spielen", true}, {"de", "de-DE", "Spielen", false},
                 {"ja_JP.UTF-8", "ja-JP", "プレイ", false},      {"pt_PT", "pt-BR", "Jogar", true},
                 {"es_MX.UTF-8", "es-LA", "Jugar", false},       {"it_IT", "it-IT", "Play", true},
                 {"zh-Hant-TW", "en-US", "Play", false},         {"C", "en-US", "Play", false}};
    for (const auto& [lang, locale, play, european] : cases) {
        const MachineLanguage machine(lang);
        // Created after the machine's language and destroyed before it, so the services live
        // entirely within that environment.
        test::Ground ground;
        Singleton::gameConfig().language = LocalizationUtil::mapLanguageAndLocale();
        Singleton::bootstrapConfig().init();

        EXPECT_EQ(Singleton::gameConfig().language, locale);
        EXPECT_EQ(Singleton::textManager().getText("play_button_label"), play) << lang;
        EXPECT_EQ(LocalizationUtil::isEULocale(), european) << lang;
    }
}

TEST(Texts, name_places_as_people_do) {
    test::Ground ground;
    Singleton::bootstrapConfig().init();
    std::vector<std::string> names;
    // 11, 12, 13 and 112 take "th" despite their last digits, because the last two digits decide
    // first; 101 ends in 01 and is "101st".
    for (const int place : {1, 2, 3, 4, 11, 12, 13, 20, 21, 22, 23, 101, 112})
        names.push_back(placeText(place));
    EXPECT_THAT(names, testing::ElementsAre("1st", "2nd", "3rd", "4th", "11th", "12th", "13th", "20th",
                                            "21st", "22nd", "23rd", "101st", "112th"));
}

TEST(Texts, write_the_townsfolks_names_in_the_players_letters) {
    // Russian also has its own letter for the initial, Japanese keeps the Latin one, and a name
    // without a translation comes back unchanged.
    for (const auto& [locale, first, namesake, stranger] : {std::tuple{"de-DE", "Alder", "Pipit S.", "Bo"},
                                                            {"ru-RU", "Олдер", "Пипит У.", "Bo"},
                                                            {"ja-JP", "オルダー", "ピピット S.", "Bo"}}) {
        test::Ground ground;
        Singleton::gameConfig().language = locale;
        Singleton::bootstrapConfig().init();
        EXPECT_EQ(nameText("Alder"), first);
        EXPECT_EQ(nameText("Pipit S."), namesake);
        EXPECT_EQ(nameText("Bo"), stranger);
    }

    // A townsperson without an entry would show in Latin letters among Japanese ones. The "names"
    // are plain texts, while "friends" are records with a name inside.
    const rt::Value texts = textsIn("content/texts/names/ja-JP.json"),
                    townsfolk = textsIn("content/server/townsfolk.json");
    for (const rt::Value& name : townsfolk["names"].elements())
        EXPECT_TRUE(texts.has("name_" + name.toString())) << name.toString();
    for (const rt::Value& neighbour : townsfolk["friends"].elements())
        EXPECT_TRUE(texts.has("name_" + neighbour["name"].toString())) << neighbour["name"].toString();
}

TEST(Texts, what_a_desktop_sets_unasked_does_not_overrule_LANG) {
    const MachineLanguage machine("ja_JP.UTF-8");
    test::Ground ground;
    // Set after `machine`, whose constructor would have removed them; its destructor clears them
    // away again. By the usual rules of the system both would outrank LANG.
    setenv("LANGUAGE", "en_GB:en", 1);
    setenv("LC_ALL", "C.UTF-8", 1);
    EXPECT_EQ(LocalizationUtil::mapLanguageAndLocale(), "ja-JP");
}

TEST(Texts, the_launch_goes_before_the_machine_and_an_override_before_both) {
    const MachineLanguage machine("de_DE");
    test::Ground ground;
    // The machine says German, the launch French and the override Thai; each is added while the
    // weaker ones remain, so the result shows the precedence.
    Singleton::gameConfig().LAUNCHVARS.set("fb_user_locale", "fr_CA");
    EXPECT_EQ(LocalizationUtil::mapLanguageAndLocale(), "fr-FR");
    Singleton::gameConfig().languageOverride = "th-TH";
    EXPECT_EQ(LocalizationUtil::mapLanguageAndLocale(), "th-TH");
}

TEST(Texts, fall_back_to_english_and_a_missing_one_names_itself_once) {
    test::Ground ground;
    const auto texts = rt::make<TextManager>(rt::parseJson(R"({
        "virtual_currency_name": {"en-US": "coins", "de-DE": "Münzen"},
        "offer": {"en-US": "%v0 %vc, all %vc"}, "french": {"fr-FR": "oui"}})"));
    texts->setLocale("de-DE");

    // The offer has no German text and falls back to English, but %vc is still filled with the
    // currency's German name. %v0 takes the argument.
    EXPECT_EQ(texts->getText("offer", 90), "90 Münzen, all Münzen");
    // Neither German nor English exists here, and a text in a third language is not used in their
    // place.
    EXPECT_EQ(texts->getText("french"), "french is missing");
    // Asked for again on purpose: the list of complaints must still hold just one.
    texts->getText("french");
    EXPECT_THAT(ground.complaints(), testing::ElementsAre(testing::HasSubstr("french")));
}

TEST(Texts, every_translation_has_an_english_text_with_the_same_placeholders) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator("content/texts")) {
        if (!entry.is_regular_file()) continue;
        const std::filesystem::path& file = entry.path();
        // The English file of the same folder is the measure. A key that only English has is no
        // error, since lookups fall back to it.
        const rt::Value texts = textsIn(file), english = textsIn(file.parent_path() / "en-US.json");
        for (const auto& [key, text] : texts.members()) {
            EXPECT_TRUE(english.has(key)) << file << ": " << key;
            // A lost or misspelt placeholder would leave out a value or show the raw mark to the
            // player.
            EXPECT_EQ(placeholdersOf(text.text()), placeholdersOf(english[key].text()))
                << file << ": " << key;
        }
    }
}

TEST(Fonts, only_japanese_and_korean_leave_the_packaged_fonts) {
    for (const std::string locale : {"de-DE", "ko-KR"}) {
        test::Ground ground;
        Singleton::gameConfig().language = locale;
        FontsManager::init();
        const std::string font = FontsManager::getFontNameByLanguage(Fonts::contemp_white_86);
        // One check for both directions: German must keep the packaged font, and Korean must get
        // another.
        EXPECT_EQ(font == Fonts::contemp_white_86, locale == "de-DE") << font;
    }
}
