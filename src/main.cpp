#include "app/Match.h"
#include "app/Showcase.h"
#include "data/OwnFiles.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/device/HostMachine.h"
#include "services/texts/LocalizationUtil.h"

#include <filesystem>
#include <iostream>

namespace {

constexpr const char* USAGE = R"(usage: ./play [option]...

  --language LOCALE  such as ja-JP; by default that of LANG
  --size WxH         size of the window
  --storage FOLDER   keeps the saved game there
  --platform NAME    android, amazon, ios, desktop or web; by default that of content/app.json
  --server ADDRESS   uses that server instead of the game's own. The player has another saved game on each host,
                     and returns to it; those not in use are in the folder "former". On a new host, the game
                     goes on from the copy on that server, or begins anew
  --open LINK        starts as if that link had opened the game
  --dev              adds the developers' menus, statistics and console (F1)
  --showcase FOLDER  opens no window: the game plays itself for a while and saves pictures there

Escape is the back key. Without a display the game runs its showcase.
)";

struct Request {
    game::LaunchOptions launch;
    rt::RuntimeOptions runtime{.title = "Hollowmere"};
    std::string showcaseFolder;
};

rt::Size readSize(const std::string& text) {
    constexpr int LARGEST = 8192;
    int width = 0, height = 0;
    if (std::sscanf(text.c_str(), "%dx%d", &width, &height) != 2 || std::min(width, height) <= 0 ||
        std::max(width, height) > LARGEST)
        throw std::invalid_argument("\"" + text + "\" is no size such as 640x1136");
    return {float(width), float(height)};
}

void checkLocale(const std::string& locale) {
    using game::SupportedLanguageAndLocale::ALL_LANGUAGE_LOCALE;
    if (locale.empty() || std::ranges::count(ALL_LANGUAGE_LOCALE, locale)) return;
    std::string message = "\"" + locale + "\" is none of the game's locales:";
    for (const std::string_view known : ALL_LANGUAGE_LOCALE) message.append(" ").append(known);
    throw std::invalid_argument(message);
}

Request readRequest(const std::vector<std::string>& arguments) {
    Request request;
    std::string size;
    const std::map<std::string_view, std::string*> options{
        {"--language", &request.launch.language}, {"--size", &size},
        {"--platform", &request.launch.platform}, {"--storage", &request.runtime.storageFolder},
        {"--server", &request.launch.server},     {"--showcase", &request.showcaseFolder},
        {"--open", &request.launch.url}};

    for (auto argument = arguments.begin(); argument != arguments.end(); ++argument) {
        if (*argument == "--dev") {
            request.launch.developer = true;
            continue;
        }
        const auto option = options.find(*argument);
        if (option == options.end())
            throw std::invalid_argument("there is no option " + *argument + "; see --help");
        if (++argument == arguments.end())
            throw std::invalid_argument(std::string(option->first) + " needs a value");
        *option->second = *argument;
    }
    checkLocale(request.launch.language);
    if (!size.empty()) request.runtime.windowSize = readSize(size);
    request.runtime.packageFolder = rt::folderNearProgram("package");
    return request;
}

// Throws if the save belongs to another user or cannot be read. Without this check, the game would take an
// unreadable save for a damaged one, and the player would begin anew.
void requireOwnFilesIn(const std::string& folder) {
    namespace fs = std::filesystem;
    std::vector<std::string> files{folder};
    std::error_code ignored;
    constexpr auto PASSING_BY = fs::directory_options::skip_permission_denied;
    for (const std::string& name : game::HostMachine::savedIn({folder, rt::Folder::Access::ReadOnly})) {
        files.push_back(folder + "/" + name);
        for (const auto& file : fs::recursive_directory_iterator(files.back(), PASSING_BY, ignored))
            files.push_back(file.path());
    }
    rt::requireOwnFiles(files);
}

// The player's save, which only one program at a time may open.
class OpenSave {
public:
    explicit OpenSave(const std::string& folder) : _lock(folder) {
        requireOwnFilesIn(folder);
        if (_lock.isTakenByAnother())
            throw std::runtime_error(
                "the game is running already, and two would overwrite each other's progress; "
                "give this one a --storage folder of its own");
    }

private:
    rt::FolderLock _lock;
};

bool playInWindow(Request request) {
    if (request.runtime.storageFolder.empty())
        request.runtime.storageFolder = rt::userDataFolder("hollowmere");
    const OpenSave save(request.runtime.storageFolder);
    rt::Runtime runtime(request.runtime);
    const rt::Ref<game::Match> match = rt::make<game::Match>(request.launch);
    runtime.loop();
    return match->failure().empty();
}

bool play(Request request) {
    if (request.showcaseFolder.empty()) {
        if (rt::Runtime::hasDisplay()) return playInWindow(std::move(request));
        std::cout << "There is no display here, so the game plays itself off screen." << std::endl;
        request.showcaseFolder =
            (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "showcase").string();
    }
    std::optional<OpenSave> save;  // empty if the showcase uses a save of its own
    if (!request.runtime.storageFolder.empty()) save.emplace(request.runtime.storageFolder);
    game::runShowcase(request.runtime, request.launch, request.showcaseFolder);
    return true;
}

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (std::ranges::count(arguments, "--help")) {
        std::cout << USAGE;
        return EXIT_SUCCESS;
    }
    try {
        return play(readRequest(arguments)) ? EXIT_SUCCESS : EXIT_FAILURE;
    } catch (const std::exception& error) {
        std::cerr << "Hollowmere: " << error.what() << "\n";
        return EXIT_FAILURE;
    }
}
