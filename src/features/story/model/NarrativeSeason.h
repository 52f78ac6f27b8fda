#pragma once
#include "features/story/model/NarrativeEpisode.h"
#include "runtime/clock/TimeSource.h"

#include <compare>
#include <memory>

namespace game {

struct TrackedSeason;

// Indexes from 0. Positions are compared by episode, then by scene, then by part.
struct StoryPosition {
    int episode = 0, scene = 0, part = 0;
    auto operator<=>(const StoryPosition&) const = default;
};

// If "narrative.kibanaResetLog" is on, tells the backend that the reader's place was set to the beginning.
void logStoryReset(std::string_view what, int value);

// A season from the configuration, and the reader's position in it. The managers only change copies, never
// the configuration's own seasons.
class NarrativeSeason {
public:
    virtual ~NarrativeSeason() = default;

    int id = 0;
    rt::Milliseconds startTime = 0, endTime = 0;  // 0: none
    std::vector<NarrativeEpisode> episodes;

    bool enabled() const;  // released, and its pictures are on the device
    void setEnabled(bool released) { _released = released; }
    bool isSeasonal() const { return startTime != 0; }
    bool isPlayable() const;  // no episode and no scene is empty

    // ---- the reader's place ----
    int currentEpisodeId() const { return _currentEpisodeId; }
    void setCurrentEpisodeId(int index);
    NarrativeEpisode* currentEpisode();
    const NarrativeEpisode* currentEpisode() const;
    const NarrativeEpisode* episodeToCome() const;  // the current episode; once it is read, the next
    StoryPosition position() const;
    void moveTo(StoryPosition);  // marks everything before that place as read, and the rest as unread
    void reset();

    bool isStarted() const;
    bool isComplete() const;  // the last line is shown
    bool isFinished() const;  // complete, and the last episode has paid its prize
    double completePercent() const;
    NarrativePart::Text searchAndReturnFirstMatchByProperty(NarrativeScene::Property,
                                                            Search = Search::FromTheReader) const;

    // ---- kept by `reset`, except rewardsClaimed ----
    rt::Milliseconds startedAt = 0;
    bool rewardsClaimed = false;  // the current episode is read, and its prize was paid
    int timesCompleted() const { return _timesCompleted; }
    void setTimesCompleted(int times) { _timesCompleted = std::max(times, 0); }
    // The id of the last episode that paid its prize, plus 1; 0 if none has.
    int lastEpisodeClaimed() const { return _lastEpisodeClaimed; }
    void setLastEpisodeClaimed(int);

    // ---- names ----
    virtual std::string identity() const { return std::to_string(id); }  // unique among all seasons
    virtual std::string titleKey() const;
    virtual std::string descriptionKey() const;
    virtual std::string imageKey() const;
    virtual std::string thumbnail() const { return {}; }
    virtual std::string seasonSkin() const { return {}; }

    int getCtaTotalCost() const;
    std::vector<std::string> getAssetsToLoad() const;
    virtual bool hasDownloadedAssets() const;
    const rt::Value& document() const { return _document; }
    TrackedSeason tracked() const;
    // Names the season in messages of the bus.
    rt::Value mention() const { return rt::Value::object({{"id", id}, {"seasonal", isSeasonal()}}); }

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);

private:
    rt::Value _document;
    bool _released = false;
    mutable bool _assetsConfirmed = false;
    int _currentEpisodeId = 0, _timesCompleted = 0, _lastEpisodeClaimed = 0;
};

// A season that is open only for some days, and is paid for with its own tokens.
class SeasonalNarrative : public NarrativeSeason {
public:
    static constexpr std::string_view TOKEN_VARIANT = "seasonal_token";

    std::string prefix;  // never reused for another story
    std::string skin, title, desc, cover;

    bool isOpenAt(rt::Milliseconds time) const { return startTime < time && time < endTime; }
    std::string tokenNameId() const;
    Rewards finalRewards() const { return validatedStoryRewards(_finalRewards); }
    const std::vector<NarrativeEpisode>& getAllStoryBeats() const { return episodes; }

    std::string identity() const override { return prefix; }
    std::string titleKey() const override { return "seasonal_narrative_title_" + title; }
    std::string descriptionKey() const override { return "seasonal_narrative_desc_" + desc; }
    std::string imageKey() const override { return "narrativeCoverSeason_" + cover; }
    std::string thumbnail() const override { return "narrativeCoverSeason_thumbnail_" + cover; }
    std::string seasonSkin() const override { return skin; }
    bool hasDownloadedAssets() const override;

    static const rt::FieldList& fields();

private:
    rt::Value _finalRewards;
};

using SeasonRef = std::shared_ptr<NarrativeSeason>;
using SeasonalRef = std::shared_ptr<SeasonalNarrative>;

}  // namespace game
