#pragma once
#include "runtime/files/Folder.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "support/Ground.h"

#include <filesystem>
#include <list>

namespace test {

// Copies of the storage folder, as the game would leave it if it were killed during a deed or just after it.
struct Kills {
    // Copies the folder whenever goods change. Just before, an unrelated record is saved, as the analytics
    // might do at that moment. While the game is minimised, such a save can write all other changes to the
    // disk as well, even if a purchase is only half done.
    void during(Ground& game, const std::function<void()>& deed) {
        const auto kill = [&] {
            std::filesystem::copy(game.runtime().storage().root(), saves.emplace_back().path(),
                                  std::filesystem::copy_options::recursive);
        };
        const auto saveAndKill = [&] {
            game::Singleton::gs().persist("bystander", 0, int(saves.size()));
            kill();
        };
        const auto probe = rt::make<Probe>();
        probe->on(bus(), game::NotificationType::STORE_BUY, saveAndKill);
        probe->on(bus(), game::NotificationType::CURRENCY_UPDATED, saveAndKill);
        probe->on(bus(), game::NotificationType::BOOSTERS_CHANGE, saveAndKill);
        deed();
        kill();
        game.runtime().step();
        kill();
    }

    std::list<TempFolder> saves;  // the last copy is from one frame after the deed
};

}  // namespace test
