#pragma once
#include "features/story/model/NarrativeEpisode.h"
#include "runtime/clock/TimeSource.h"

#include <compare>
#include <memory>

namespace game {

struct TrackedSeason;

// Indexes, from 0. The later one is the greater.
struct StoryPosition {
    int episode = 0, scene = 0, part = 0;
    auto operator<=>(const StoryPosition&) const = default;
};

// With "narrative.kibanaResetLog" on, logs to the backend that a reader was sent back to the beginning.
void logStoryReset(std::string_view what, int value);

// A season as it is written, and where the reader stands in it. The configuration's own are never changed:
// the managers read in copies.
class NarrativeSeason {
public:
    virtual ~NarrativeSeason() = default;

    int id = 0;
    rt::Milliseconds startTime = 0, endTime = 0;  // 0: none
    std::vector<NarrativeEpisode> episodes;

    bool enabled() const;  // released, and its pictures are on the device
    void setEnabled(bool released) { _released = released; }
    bool isSeasonal() const { return startTime != 0; }
    bool isPlayable() const;  // nothing in it is empty

    // ---- the reader's place ----
    int currentEpisodeId() const { return _currentEpisodeId; }
    void setCurrentEpisodeId(int index);
    NarrativeEpisode* currentEpisode();
    const NarrativeEpisode* currentEpisode() const;
    const NarrativeEpisode* episodeToCome() const;  // the next once the current one is read, if there is one
    StoryPosition position() const;
    void moveTo(StoryPosition);  // all before that place is read, all after it unread
    void reset();

    bool isStarted() const;
    bool isComplete() const;  // the last line shows
    bool isFinished() const;  // and the last episode has paid its prize
    double completePercent() const;
    NarrativePart::Text searchAndReturnFirstMatchByProperty(NarrativeScene::Property,
                                                            Search = Search::FromTheReader) const;

    // ---- what a reset leaves alone ----
    rt::Milliseconds startedAt = 0;
    bool rewardsClaimed = false;  // of the episode at whose end the reader stands
    int timesCompleted() const { return _timesCompleted; }
    void setTimesCompleted(int times) { _timesCompleted = std::max(times, 0); }
    int lastEpisodeClaimed() const { return _lastEpisodeClaimed; }  // one more than that episode's id
    void setLastEpisodeClaimed(int);

    // ---- names ----
    virtual std::string identity() const { return std::to_string(id); }  // what progress and prizes go by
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
    rt::Value mention() const {
        return rt::Value::object({{"id", id}, {"seasonal", isSeasonal()}});
    }  // on the bus

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);

private:
    rt::Value _document;
    bool _released = false;
    mutable bool _assetsConfirmed = false;
    int _currentEpisodeId = 0, _timesCompleted = 0, _lastEpisodeClaimed = 0;
};

// A season that is open for some days only, and is paid for in tokens of its own.
class SeasonalNarrative : public NarrativeSeason {
public:
    static constexpr std::string_view TOKEN_VARIANT = "seasonal_token";

    std::string prefix;  // never used for a second story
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
