/*
 * Decides which skills get a red point, and how many levels one tap raises. Advice on levels is
 * all or nothing: unless the limits on player level and points hold, at least three skills lag and
 * one of them is affordable, only skills that can be opened are marked.
 */
#include "qel/gameplay/develop/model/skill/SkillAdvice.h"

#include <algorithm>

namespace qel {

SkillAdvice SkillAdvice::of(const std::vector<SkillState>& skills, const PlayerState& player) {
  constexpr int kEnoughLagging = 3;
  const auto lags = [&](const SkillState& skill) {
    return skill.lock == SkillLockState::kUnLock && skill.level < player.heroLevel &&
           skill.level <= player.heroLevel - player.gap;
  };
  const auto isAdvised = [&](const SkillState& skill) { return lags(skill) && skill.gold <= player.gold; };

  SkillAdvice advice;
  advice.levelUp = player.playerLevel <= player.lastPlayerLevel && player.points > player.enoughPoints &&
                   std::ranges::count_if(skills, lags) >= kEnoughLagging && std::ranges::any_of(skills, isAdvised);
  for (const SkillState& skill : skills)
    advice.slots.push_back(skill.lock == SkillLockState::kCanUnLock || (advice.levelUp && isAdvised(skill)));
  return advice;
}

int skillLevelsPerTap(const Value& steps, int playerLevel) {
  std::int64_t reached = 0, levels = 1;
  for (const auto& [level, count] : steps.members()) {
    const std::int64_t from = Value(level).integer();
    // Keeps the highest key reached, whatever the order of the entries: with {"12": 5, "30": 10},
    // level 20 gives 5 and level 11 gives 1.
    if (from > playerLevel || from < reached) continue;
    reached = from;
    levels = count.integer(1);
  }
  return static_cast<int>(levels);
}

}  // namespace qel
