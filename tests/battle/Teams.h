#pragma once

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// A fighter of middling growth with three cards, a unique skill and a regular attack.
inline UnitData fighter(const std::string& id, const std::string& trait = "DPS", double strength = 1) {
  UnitData unit;
  unit.id = id;
  unit.proto = "H002";
  unit.trait = trait;
  unit.tags = {trait, "HERO"};
  unit.level = 30;
  const double atk = trait == "TANK" ? 0.82 : trait == "DPS" ? 1.2 : 1;
  const double def = trait == "TANK" ? 1.3 : trait == "DPS" ? 0.9 : 1;
  const double hp = trait == "TANK" ? 1.2 : trait == "DPS" ? 0.95 : 1;
  unit.values.atk = 1197 * atk * strength;
  unit.values.def = 477 * def * strength;
  unit.hpMax = 9573 * hp * strength;
  unit.values.critrate = 0.2;
  unit.values.blockrate = trait == "TANK" ? 0.16 : 0.08;
  unit.rp = 400;
  unit.rageRules = {{"injured", {0, 1000}}, {"afterSkill", {0, 100}}, {"killing", {150}}};
  for (int card = 1; card <= 3; ++card) unit.skills.push_back({"A" + std::to_string(card), "", cardKind(card), 1, card * 1000.0, {}});
  unit.skills.push_back({"A4", "", SkillKind::Unique, 1, 0, {}});
  unit.skills.push_back({"N", "", SkillKind::Regular, 1, 0, {}});
  return unit;
}

inline WaveData wave(const std::string& prefix, int count, double strength = 1) {
  static constexpr const char* kTraits[] = {"TANK", "TANK", "GANK", "DPS", "DPS", "GANK"};
  WaveData wave;
  for (int cell = 1; cell <= count; ++cell)
    wave.formation.push_back({{cell}, fighter(prefix + std::to_string(cell), kTraits[(cell - 1) % 6], strength)});
  return wave;
}

inline AISetup computer(AIKind kind = AIKind::Generic) {
  AISetup ai;
  ai.kind = kind;
  AIRule rule;
  rule.id = "all";
  rule.energy = 8000;
  rule.actions = {"ALTERNATE_SUMMON", "SKILL_NORMAL", "SKILL_UNIQUE", "ENERGY_CLEAR"};
  rule.targetMode = "NO_CHANGE";
  rule.uniqueLast = true;
  rule.interval = -500;
  ai.rules = {rule};
  return ai;
}

/// Two teams of the same six, both played by the computer.
inline BattleSetup battleOf(int count = 6, double strengthA = 1, double strengthB = 1) {
  BattleSetup setup;
  setup.playerA.id = "player1";
  setup.playerB.id = "player2";
  setup.playerA.waves = {wave("a", count, strengthA)};
  setup.playerB.waves = {wave("b", count, strengthB)};
  setup.playerA.ai = setup.playerB.ai = computer();
  return setup;
}

}  // namespace qel
