#pragma once
#include "services/gs/state/Persistence.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

// More moves for watching a video: decides whether to offer them, and remembers when videos were watched.
class OutOfMovesHelper : public rt::Object, private Persistable {
public:
    static constexpr rt::Name NAME = "OutOfMovesHelper";
    static constexpr std::string_view ZONE = "OOM";
    static int movesForAVideo();

    // The popup, if given, is closed once the video has been watched.
    bool setupAdOpportunityIfAvailableDTEHelper(BaseUIBuilderPopup* = nullptr);
    void onVideo();
    void determineRewardsForAd();  // sets the text of the popup's video button

protected:
    void build() override;
    virtual rt::Value rule(std::string_view property) const;
    virtual bool hasLabel() const { return rule("opportunityMethod").toInt() != 0; }
    virtual void onVideoPaid();
    static void giveMoves();
    void recordImpression();
    void closePopup();

private:
    enum Method { ByFailures = 1, ByProgress = 2 };

    bool ruleHolds() const;
    bool hasRoomUnderCap();
    void timeStampUpdate();
    int impressionsOfThisLevel() const;
    std::string_view defaultKey() const override { return "com.fernlight.match.ui.popup.OutOfMovesHelper"; }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return rt::writeRecord(_OOMImpressionTimestamps); }

    std::map<int, std::vector<std::int64_t>> _OOMImpressionTimestamps;  // by level; seconds, oldest first
    rt::Weak<BaseUIBuilderPopup> _popup;
    PersistenceHandle _handle;
};

// Unused at present. Unlike OutOfMovesHelper, it has the same rules for players who have paid and for those
// who have not, and a video raises the price of the next moves.
class PreFailAdHelper : public OutOfMovesHelper {
public:
    static constexpr rt::Name NAME = "PreFailAdHelper";
    bool setupAdOpportunityIfAvailableDTE(BaseUIBuilderPopup& popup) {
        return setupAdOpportunityIfAvailableDTEHelper(&popup);
    }

private:
    rt::Value rule(std::string_view property) const override;
    bool hasLabel() const override { return !rule("opportunityMethod").isAbsent(); }
    void onVideoPaid() override;
    std::string_view defaultKey() const override { return "com.fernlight.match.ui.popup.PreFailAdHelper"; }
};

}  // namespace game
