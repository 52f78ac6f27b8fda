// Events whose art does not come with the game.
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "runtime/files/Folder.h"
#include "services/assets/AssetManager.h"
#include "support/Game.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace game;

namespace {

TEST(EventDownloads, an_event_starts_when_the_whole_of_its_package_is_there_and_keeps_its_art) {
    // The test adds files to the package, so it works on a copy and leaves the shared folder as it
    // was.
    const test::TempFolder package;
    std::filesystem::copy(rt::folderNearProgram("package"), package.path(),
                          std::filesystem::copy_options::recursive);
    rt::Folder sheets(package / "spritesheets", rt::Folder::Access::ReadWrite);
    // Writes an atlas with a single region, both named after the event. `write` returns something
    // that is true on failure, hence the ASSERT_FALSE.
    const auto describe = [&](const std::string& name) {
        const std::string atlas = rt::StringUtil::replace(
            R"(<TextureAtlas imagePath="%v0-0.png"><Region name="%v0" x="0" y="0" width="8" height="8"/></TextureAtlas>)",
            name);
        ASSERT_FALSE(sheets.write(name + "-0.xml", atlas));
    };
    // Borrows the picture of another sheet, since it matters here that the file exists and not
    // what it shows.
    const auto draw = [&](const std::string& name) {
        ASSERT_FALSE(sheets.write(name + "-0.png", *sheets.read("st_bar-0.png")));
    };
    describe("fair");
    draw("fair");
    describe("fair_2");  // its picture has not been downloaded yet

    rt::Value entries;
    // "absent" has no files at all. The last name leads by a detour to the files of "fair", which
    // do exist, and still must not start an event.
    for (const char* name : {"fair", "fair_2", "absent", "../spritesheets/fair"})
        entries.set(name, rt::parseJson(R"({"defaultConfigId": "streak", "startTime": 1, "endTime": 4e12})")
                              .set("noticeImageLg", name)
                              .set("dlcPackageName", rt::Value::array().add(name)));
    test::Game game({.ground = {.packageFolder = package.path()},
                     .documents = {{"EventsConfig", rt::Value::object({{"events", entries}})}}});
    const auto running = [] {
        std::vector<std::string> ids;
        for (const EventDef& event : Singleton::eventManager().getActiveEvents()) ids.push_back(event.id);
        return ids;
    };
    game.toHub(30);
    EXPECT_THAT(running(), testing::ElementsAre("fair"));

    // The picture arrives while the game is running. A trip to a level and back is enough for the
    // event to start, without a restart.
    draw("fair_2");
    game.toLevel(30);
    game.toHub(30);
    EXPECT_THAT(running(), testing::UnorderedElementsAre("fair", "fair_2"));
    EXPECT_TRUE(Singleton::assetManager().hasTexture("fair"));
    // Packages that are incomplete or absent are a normal state and must not be reported as
    // errors.
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

}  // namespace
