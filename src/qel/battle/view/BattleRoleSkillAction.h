#pragma once

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/view/PaperScraps.h"

namespace qel {

/// One use of a skill, for as long as it is shown: who plays it, and whom it hits.
class BattleRoleSkillAction {
 public:
  std::string actor;
  int cost = 0;
  // What flies off the fighters whom the skill hits.
  SkillScraps scraps;
  // The skill began with a hero's entrance, and keeps the stage dark.
  bool entrance = false;
  // Fighters who block the skill.
  std::set<std::string, std::less<>> blocking;

  /// Fighters whom the skill hits have the flag "target"; skills may use others, too. Nobody has a flag twice.
  void addFlagForRole(const std::string& role, const std::string& flag) {
    std::vector<std::string>& flags = _targets[role];
    if (std::ranges::find(flags, flag) == flags.end()) flags.push_back(flag);
  }
  void delFlagForRole(std::string_view role, std::string_view flag) {
    const auto found = _targets.find(role);
    if (found == _targets.end()) return;
    std::erase(found->second, flag);
    if (found->second.empty()) _targets.erase(found);
  }
  bool hasFlagWithRole(std::string_view role, std::string_view flag) const {
    const auto found = _targets.find(role);
    return found != _targets.end() && std::ranges::find(found->second, flag) != found->second.end();
  }
  using Targets = std::map<std::string, std::vector<std::string>, std::less<>>;
  const Targets& targets() const { return _targets; }
  Targets takeTargets() { return std::exchange(_targets, {}); }

 private:
  Targets _targets;
};

using BattleSkillActions = std::map<RunId, BattleRoleSkillAction>;

}  // namespace qel
