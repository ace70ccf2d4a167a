#pragma once

#include <cstdint>
#include <vector>

#include "qel/gameplay/develop/model/skill/Skill.h"

namespace qel {

/// Which of a hero's skills a beginner should look at: those that can be opened, and those that lag far behind when
/// there are plenty of Tricks to teach them.
struct SkillAdvice {
  // A red point each.
  std::vector<bool> slots;
  // Raising several at once is worth it.
  bool levelUp = false;

  struct Skill {
    SkillLockState lock = SkillLockState::kLock;
    int level = 0;
    // For the next level.
    std::int64_t gold = 0;
  };
  struct Player {
    int heroLevel = 1, playerLevel = 1;
    std::int64_t points = 0, gold = 0;
    // So far behind the hero is lagging.
    int gap = 0;
    // Nothing is told up to so many.
    std::int64_t pointsToTell = 0;
    // Of the player: later on it is known.
    int lastLevel = 0;
  };
  static SkillAdvice of(const std::vector<Skill>& skills, const Player& player);
};

/// How many levels one tap raises, by the player's level: {"12": 5, "30": 10}.
int skillLevelsPerTap(const Value& steps, int playerLevel);

}  // namespace qel
