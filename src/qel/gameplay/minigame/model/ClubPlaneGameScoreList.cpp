/*
 * Turns the table of weekly rewards, a map from score to reward, into a sorted list that is then
 * read by position or by exact score. The list doesn't change after the constructor, so the
 * pointers it hands out hold as long as it lives.
 */
#include "qel/gameplay/minigame/model/ClubPlaneGameScoreList.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

ClubPlaneGameScoreList::ClubPlaneGameScoreList(World& world) {
  // The keys are text. One that is no number becomes 0 and so sorts to the front.
  for (const auto& [score, reward] : world.config().constant("Club_PlaneWeekLyReward").members())
    _steps.push_back({reward.text(), parseNumber(score).value_or(0)});
  // Sorted as numbers, because as text "1000" would come before "200".
  std::ranges::sort(_steps, [](const auto& one, const auto& other) { return one.amount < other.amount; });
}

const ClubPlaneGameScore* ClubPlaneGameScoreList::getDataByIndex(std::size_t index) const {
  return index >= 1 && index <= _steps.size() ? &_steps[index - 1] : nullptr;
}

const ClubPlaneGameScore* ClubPlaneGameScoreList::getDataByScore(double score) const {
  // Compares exactly: a score between two steps finds nothing, not the step below.
  const auto found = std::ranges::find_if(_steps, [&](const auto& step) { return step.amount == score; });
  return found == _steps.end() ? nullptr : &*found;
}

}  // namespace qel
