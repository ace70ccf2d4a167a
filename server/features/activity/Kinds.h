#pragma once

#include "server/features/activity/Activities.h"

namespace qel {

/// A question a day: some have one right answer, some only want to know.
Activities::Kind questions();
/// A card a day that says what it is good for.
Activities::Kind scratchCards();
/// Stones to break for what creases take.
Activities::Kind potentialTreasure();
/// Who has the most of something when the ranking closes. Scores that were reached pay, and so do the first places;
/// both come by letter.
Activities::Kind rankings(Server& server);

}  // namespace qel
