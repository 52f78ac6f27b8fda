#include "data/OwnFiles.h"

#include "data/Log.h"

#include <pwd.h>
#include <stdexcept>
#include <sys/stat.h>
#include <unistd.h>

namespace rt {

void requireOwnFiles(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) {
        struct stat status;  // of what a link leads to: the system itself follows no stranger's in /tmp
        if (stat(path.c_str(), &status) != 0 || status.st_uid == geteuid()) continue;
        const passwd* owner = getpwuid(status.st_uid);
        const std::string problem =
            path + " belongs to " + (owner ? owner->pw_name : "user " + std::to_string(status.st_uid));
        if (geteuid() != 0)
            throw std::runtime_error(problem + "; choose another folder, or take it over with chown");
        return getLogger("Files").warn("%s, who can read and change what is kept there", problem.c_str());
    }
}

}  // namespace rt
