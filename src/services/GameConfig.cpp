#include "services/GameConfig.h"

#include "board/definitions/LevelDef.h"
#include "services/assets/DLCManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/GameConfigVO.h"
#include "services/player/User.h"
#include "services/texts/LocalizationUtil.h"

#include <cctype>

namespace game {
namespace {

constexpr double GAME_STAGE_WIDTH = 640;
constexpr double GAME_STAGE_HEIGHT = 960;
constexpr double GAME_STAGE_HEIGHT_IPAD = 1024;

void take(std::string& setting, const rt::Value& given) {
    if (given.toBool()) setting = given.toString();
}

}  // namespace

void GameConfig::loadConfigWithDescriptor(const rt::Value& app) {
    descriptor = app;
    take(VERSION, app["versionNumber"]);
    LevelDef::runningVersion = VERSION;
    take(APP_ID, platformSettings()["appId"]);
    take(ITUNES_APP_ID, platformSettings()["iTunesAppId"]);
    take(VENDOR, platformSettings()["vendor"]);
    for (char& letter : VENDOR) letter = char(std::toupper(static_cast<unsigned char>(letter)));
}

void GameConfig::init() {
    take(VANTOR_ASSET_URL, LAUNCHVARS["file_json_path"]);
    language = LocalizationUtil::mapLanguageAndLocale();

    const rt::Value& social = descriptor["social"][descriptor["environment"].toString(DefineFlag::LIVE)];
    take(FB_APP_ID, social["appId"]);
    take(FB_APP_NS, social["namespace"]);
    take(FB_APP_PACKAGE, social["package"]);
    take(FB_APP_URL, social["appUrl"]);
    take(FB_OG_URL, social["openGraphUrl"]);
    take(FB_APP_ASSET_URL, social["assetUrl"]);
    take(FB_APP_NS, LAUNCHVARS["fb_app_ns"]);
}

int GameConfig::maxEpisodes() {
    if (_maxEpisodes == 0) _maxEpisodes = BootstrapConfig::getGameConfig()->maxEmbeddedEpisode;
    return _maxEpisodes;
}

void GameConfig::reCalculateMaxEpisodes() {
    const Config<GameConfigVO> config = BootstrapConfig::getGameConfig();
    int last = config->maxEmbeddedEpisode;
    while (last < config->maxOTAEpisodes && Singleton::dlcManager().isWorldLoaded(last + 1)) ++last;

    const bool hasMore = config->maxOTAEpisodes > config->maxEmbeddedEpisode
                             ? last > config->maxEmbeddedEpisode
                             : Singleton::user().currentMaxEpisode() < last;
    if (!hasMore) return;
    _maxEpisodes = last;  // if EpisodesConfig lists fewer worlds, LevelDictionary adds the others
    Singleton::user().setMaxLevel(last);
}

StageSize GameConfig::getWrenlightStageSize(int width, int height) {
    const double shorter = std::max(1, std::min(width, height));
    const double longer = std::max({1, width, height});
    const bool isPhone = shorter / longer <= GAME_STAGE_WIDTH / GAME_STAGE_HEIGHT;
    const double scale = isPhone ? GAME_STAGE_WIDTH / shorter : GAME_STAGE_HEIGHT_IPAD / longer;

    const int across = int(std::lround(shorter * scale));
    const int along = int(std::lround(longer * scale));
    return width > height ? StageSize{along, across} : StageSize{across, along};
}

}  // namespace game
