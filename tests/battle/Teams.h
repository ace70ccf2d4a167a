#pragma once

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// A fighter of level 30 with average attributes, three cards, a unique skill and a regular attack, all plain ones.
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
  const auto factor = [](double k) { return Value::map({{"dmgFactor", Value::list({1, k, 0})}}); };
  for (int card = 1; card <= 3; ++card)
    unit.skills.push_back({"A" + std::to_string(card), "PLAIN_CARD", cardKind(card), 1, card * 1000.0,
                           factor(rules::kCardFactors[card - 1])});
  unit.skills.push_back({"A4", "PLAIN_UNIQUE", SkillKind::Unique, 1, 0, factor(rules::kUniqueFactor)});
  unit.skills.push_back({"N", "PLAIN_ATTACK", SkillKind::Regular, 1, 0, factor(rules::kRegularFactor)});
  return unit;
}

/// A wave with fighters on the cells 1 to `count`. Their ids are the prefix and the cell.
inline WaveData wave(const std::string& prefix, int count, double strength = 1) {
  static constexpr const char* kTraits[] = {"TANK", "TANK", "GANK", "DPS", "DPS", "GANK"};
  WaveData wave;
  for (int cell = 1; cell <= count; ++cell)
    wave.formation.push_back({{cell}, fighter(prefix + std::to_string(cell), kTraits[(cell - 1) % 6], strength)});
  return wave;
}

/// A computer player that begins a combo at 8000 energy and then plays everything it can.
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

/// A fighter with the skills of a hero.
inline UnitData hero(const std::string& id, const std::string& hero, const std::string& trait) {
  UnitData unit = fighter(id, trait);
  unit.proto = hero;
  unit.tags.push_back(hero);
  for (SkillData& skill : unit.skills) {
    if (skill.kind == SkillKind::Regular) continue;
    skill.id = "SK_" + hero + "_" + skill.id;
    skill.proto = skill.id;
  }
  return unit;
}

/// A battle between two teams of the same fighters, at most six, both played by the computer.
inline BattleSetup battleOf(int count = 6, double strengthA = 1, double strengthB = 1) {
  BattleSetup setup;
  setup.playerA.id = "player1";
  setup.playerB.id = "player2";
  setup.playerA.waves = {wave("a", count, strengthA)};
  setup.playerB.waves = {wave("b", count, strengthB)};
  setup.playerA.ai = setup.playerB.ai = computer();
  return setup;
}

/// A battle between two teams of heroes who heal, control and change rage.
inline BattleSetup battleOfHeroes() {
  BattleSetup setup = battleOf();
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB}) {
    const std::string side = player == &setup.playerA ? "a" : "b";
    static constexpr const char* kTeam[][2] = {{"H014", "TANK"}, {"H011", "TANK"}, {"H023", "GANK"},
                                               {"H015", "DPS"},  {"H049", "DPS"},  {"H009", "GANK"}};
    for (int i = 0; i < 6; ++i)
      player->waves[0].formation[i].fighter = hero(side + std::to_string(i + 1), kTeam[i][0], kTeam[i][1]);
    for (WaveMember& member : player->waves[0].formation)
      member.fighter.hp = 0.8 * member.fighter.hpMax;  // below the maximum, so that healing has an effect
  }
  return setup;
}

/// A battle in which three heroes of side A come later as substitutes, with their debut skills, and side B comes in
/// waves.
inline BattleSetup battleInWaves() {
  BattleSetup setup = battleOfHeroes();
  std::vector<WaveMember>& front = setup.playerA.waves[0].formation;
  for (int i = 0; i < 3; ++i) {
    UnitData waiting = front.back().fighter;
    front.pop_back();
    waiting.skills.push_back({"SK_" + waiting.proto + "_Debut", "SK_" + waiting.proto + "_A4_Debut", SkillKind::Debut});
    setup.playerA.substitutes.push_back(std::move(waiting));
  }
  setup.playerB.waves = {wave("b", 3, 0.7), wave("c", 3, 0.7), wave("d", 2, 0.9)};
  return setup;
}

}  // namespace qel
