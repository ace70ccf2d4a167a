#pragma once

#include <cstdint>
#include <vector>

#include "qel/gameplay/develop/model/skill/Skill.h"

namespace qel {

/// Which of a hero's skills a beginner should look at: those that can be opened, and those that lag far behind while
/// there are plenty of skill points.
struct SkillAdvice {
  // For each skill, whether it gets a red point.
  std::vector<bool> slots;
  // Whether to suggest raising several skills at once.
  bool levelUp = false;

  struct SkillState {
    SkillLockState lock = SkillLockState::kLock;
    int level = 0;
    // The price of the next level.
    std::int64_t gold = 0;
  };
  struct PlayerState {
    int heroLevel = 1, playerLevel = 1;
    std::int64_t points = 0, gold = 0;
    // A skill lags when it is at least this many levels below the hero.
    int gap = 0;
    // With no more skill points than this, lagging skills get no advice.
    std::int64_t enoughPoints = 0;
    // Up to this player level lagging skills get advice.
    int lastPlayerLevel = 0;
  };
  static SkillAdvice of(const std::vector<SkillState>& skills, const PlayerState& player);
};

/// How many levels one tap raises, by the player's level: {"12": 5, "30": 10}.
int skillLevelsPerTap(const Value& steps, int playerLevel);

}  // namespace qel
