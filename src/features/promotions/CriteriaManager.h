#pragma once
#include "features/promotions/criteria/CriteriaObject.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct CriteriaTypes {
    using Text = std::string_view;
    // The types of objects
    static constexpr Text OFFERS = "offers", ADS = "ads", SESSION_FLOW = "sessionFlow", FEATURES = "features";
    // The keys of these objects; an advert's key is its zone
    static constexpr Text DAILY_BONUS = "dailyBonus", DAILY_LOGIN = "dailyLogin", MYSTERY_BOX = "mysteryBox";
    static constexpr Text LAST_COMPONENT = "lastComponent", PREGAME_OFFER = "pregameOffer";
    static constexpr Text ZIVUZODEDU = "zivuzodedu", HEART_BACK = "heartBack";
    static constexpr Text VESSAS_SAVINGS = "vessasSavings", FIRST_TIME_WIN = "firstTryWin";
    static constexpr Text DESPERATE_BUY = "desperateBuy", LAST_RESORT = "lastResort";
    static constexpr Text NOTICEBOARD = "noticeboard", KEEP_PLAYING_LOOP = "keepPlayingLoop";
};

// The document "CriteriaObjectsConfig". It holds only definitions. The checkers made from them listen on the
// bus, so there must be only one set of them, in CriteriaManager.
struct CriteriaObjectsConfigVO {
    static Config<CriteriaObjectsConfigVO> get();

    bool active = false;
    rt::Value criteriaObjects;  // type -> key -> definition

    static const rt::FieldList& fields();
};

// Tells whether something may show now, and with which extra data; CriteriaObject.h explains the rules. The
// rules are read once, at the first question.
class CriteriaManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CriteriaManager";
    using Text = std::string_view;
    using Objects = std::map<std::string, CriteriaObject, std::less<>>;

    // The extra data of the first group that passes, else null. Test it with `toBool`: an empty record means
    // yes.
    rt::Value isValidCriteria(Text objectType, Text objectKey) const;
    bool hasObject(Text objectType, Text objectKey) const { return find(objectType, objectKey); }

    bool active() const { return _active; }
    std::map<std::string, Objects, std::less<>>& criteriaObjects() { return _criteriaObjects; }
    void read(const CriteriaObjectsConfigVO&);  // replaces the current rules

private:
    void build() override { read(*CriteriaObjectsConfigVO::get()); }
    const CriteriaObject* find(Text objectType, Text objectKey) const;

    bool _active = false;
    std::map<std::string, Objects, std::less<>> _criteriaObjects;
};

}  // namespace game
