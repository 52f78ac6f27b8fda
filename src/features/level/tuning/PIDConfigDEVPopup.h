#pragma once
#include "features/level/tuning/PIDConfigVO.h"
#include "ui/developer/BaseLoader.h"
#include "ui/developer/FormPopup.h"

namespace game {

// Edits the tuning of one level. The game uses every change at once. After a file has been loaded, the popup
// edits only that file.
class PIDConfigDEVPopup : public FormPopup {
public:
    static constexpr rt::Name NAME = "PIDConfigDEVPopup";
    PIDConfigDEVPopup(PIDConfigVO pidConfig, int levelId)
        : FormPopup("PID Config", {960, 1560}, 460), _pidConfig(std::move(pidConfig)), _levelId(levelId) {}

private:
    void build() override;
    void buildPanel();
    void addSwitch(std::string_view label, bool PIDConfigVO::*);
    void addNumber(std::string_view label, double shown, std::function<void(double)> write);
    void addSeparator() { addText(std::string(35, '-')); }

    const PIDLevelDef& tuning() const { return *_pidConfig.getLevel(_levelId, true); }
    void applyDifficulty(std::string name);
    void save();
    void onLoaded(const rt::Value& document);

    PIDConfigVO _pidConfig;
    const int _levelId;
    bool _isTheGames = true;
    const rt::Ref<BaseLoader> _pidConfigLoader = rt::make<BaseLoader>();
    rt::Scope _panel{*this};
};

}  // namespace game
