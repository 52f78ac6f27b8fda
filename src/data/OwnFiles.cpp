#include "data/OwnFiles.h"

#include "data/Log.h"

#include <pwd.h>
#include <stdexcept>
#include <sys/stat.h>
#include <unistd.h>

namespace rt {
namespace {

constexpr uid_t ROOT = 0, NOBODY_KNOWN = uid_t(-1);

std::string nameOf(uid_t user) {
    const passwd* known = getpwuid(user);
    return known ? known->pw_name : std::to_string(user);
}

// On some file systems, such as a memory stick's or a network's, the files that we write belong to another
// user.
uid_t ownerOfNewFilesIn(const std::string& folder) {
    std::string path = folder + "/.ownerXXXXXX";
    const int file = mkstemp(path.data());
    if (file < 0) return NOBODY_KNOWN;
    struct stat status;
    const uid_t owner = fstat(file, &status) == 0 ? status.st_uid : NOBODY_KNOWN;
    close(file);
    unlink(path.c_str());
    return owner;
}

bool isClosed(const std::string& path, int rights) {
    return access(path.c_str(), rights) != 0 && errno == EACCES;
}

}  // namespace

void requireOwnFiles(const std::vector<std::string>& paths) {
    const uid_t user = geteuid();
    uid_t ours = user;
    const std::string folder = " '" + paths[0] + "/'";
    for (const std::string& path : paths) {
        struct stat status;  // follows links; in /tmp the system itself refuses links of other users
        const bool isVisible = stat(path.c_str(), &status) == 0;
        if (!isVisible && errno != EACCES) continue;
        if (!isVisible || (status.st_uid == user && isClosed(path, R_OK)))
            throw std::runtime_error(path + " may not be read; allow it with: chmod -R u+rwX" + folder);

        const uid_t owner = status.st_uid;
        if (owner == user) continue;
        const std::string problem = path + " belongs to " + nameOf(owner);
        if (user == ROOT)
            return getLogger("Files").warn("%s, who can read and change what is kept there", problem.c_str());
        if (owner != ROOT && owner != ours) ours = ownerOfNewFilesIn(paths[0]);
        if ((owner != ROOT && owner != ours) || isClosed(path, R_OK | W_OK))
            throw std::runtime_error(problem +
                                     "; choose another folder, or if this one is yours, take it "
                                     "over with: sudo chown -R " +
                                     nameOf(user) + folder);
    }
}

}  // namespace rt
