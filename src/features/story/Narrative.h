// The Pier Theatre
//
// The town's story is told in seasons. A season has episodes, an episode has scenes, and a scene has parts
// (model/). A part is a line of dialogue. Some parts must be paid for: in regular seasons with pearls, which
// the player gets for won levels, and in a seasonal season with its own tokens, which the player finds on the
// board's pieces and wins in three side quests (seasonal/). NarrativeManager and SeasonalNarrativeManager
// keep the reader's place and pay the prizes.
//
// The hub's page (NarrativeScreen, page/) lists the seasons and opens their covers. A cover starts the story
// player (player/), a puppet theatre in which the cast act their lines. Every payment and prize is saved at
// once, and shown afterwards. While the story is switched off, short scenes between levels take its place
// (vignettes/).
#pragma once
#include "features/story/NarrativeManager.h"
#include "features/story/seasonal/SeasonalNarrativeManager.h"
