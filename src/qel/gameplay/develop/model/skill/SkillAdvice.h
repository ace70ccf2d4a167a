#pragma once

#include <cstdint>
#include <vector>

#include "qel/gameplay/develop/model/skill/Skill.h"

namespace qel {

/// Which of a hero's skills a beginner should look at: those that can be opened, and those that lag far behind when
/// there are plenty of Tricks to teach them.
struct SkillAdvice {
  std::vector<bool> slots;  // a red point each
  bool levelUp = false;     // raising several at once is worth it

  struct Skill {
    SkillLockState lock = SkillLockState::kLock;
    int level = 0;
    std::int64_t gold = 0;  // for the next level
  };
  struct Player {
    int heroLevel = 1, playerLevel = 1;
    std::int64_t points = 0, gold = 0;
    int gap = 0;                    // so far behind the hero is lagging
    std::int64_t pointsToTell = 0;  // nothing is told up to so many
    int lastLevel = 0;              // of the player: later on it is known
  };
  static SkillAdvice of(const std::vector<Skill>& skills, const Player& player);
};

/// How many levels one tap raises, by the player's level: {"12": 5, "30": 10}.
int skillLevelsPerTap(const Value& steps, int playerLevel);

}  // namespace qel
