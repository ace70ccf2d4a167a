#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/core/FightAttributes.h"
#include "qel/battle/core/Rage.h"

/// All that a battle starts from, as plain data: with the seeds and the inputs it gives the same battle everywhere. The
/// builders of `extensions` make it from the players' data and the tables.
namespace qel {

/// A skill at its level. `proto` names its definition, `args` are that definition's numbers.
struct SkillData {
  std::string id;
  std::string proto;
  SkillKind kind = SkillKind::Regular;
  int level = 1;
  // Of a card, in energy.
  double cost = 0;
  Value args;
  FIELDS(id, proto, kind, level, cost, args)
};

/// How the computer times its taps, as weights.
struct ComboChance {
  int bad = 1, good = 2, perfect = 1;
  FIELDS(bad, good, perfect)
};

struct UnitData {
  // Within the battle
  std::string id;
  // The hero
  std::string proto;
  std::string name, model, trait, sect;
  // The form it enters in; skills have entries for some.
  std::string figureState;
  // 1 is male
  int gender = 0;
  int level = 1, star = 0, quality = 0, rarity = 0;
  double combat = 0;
  // hp 0 is full health.
  double hp = 0, hpMax = 0;
  double unDeadRate = 0;
  double rp = 0, rpMax = rules::kMaxRage, rageRate = 1;
  RageRules rageRules;
  double breakEnergy = rules::kBreakCost;
  std::vector<std::string> tags;
  // By place, 1 for one that is made.
  std::vector<int> potentialBreaks;
  std::map<std::string, double> custom;
  std::vector<std::string> aiRules;
  ComboChance comboChance;
  FightValues values;
  std::vector<SkillData> skills;

  template <class F>
  void fields(F& f) {
    f("id", id), f("proto", proto), f("name", name), f("model", model), f("trait", trait), f("sect", sect);
    f("gender", gender), f("level", level), f("star", star), f("quality", quality), f("rarity", rarity);
    f("figureState", figureState);
    f("combat", combat), f("hp", hp), f("hpMax", hpMax), f("unDeadRate", unDeadRate);
    f("rp", rp), f("rpMax", rpMax), f("rageRate", rageRate), f("rageRules", rageRules), f("breakEnergy", breakEnergy);
    f("tags", tags), f("potentialBreaks", potentialBreaks), f("custom", custom), f("aiRules", aiRules);
    f("aiComboChance", comboChance);
    values.fields(f);
    f("skills", skills);
  }
};

struct WaveMember {
  // Cells in order of preference, 0 for any; none is any.
  std::vector<int> pos;
  UnitData fighter;
  FIELDS(pos, fighter)
};

struct WaveData {
  std::vector<WaveMember> formation;
  // Comes at this battle time at the latest, when there is room; 0 waits for the last one to fall.
  double time = 0;
  Value preShow, postShow, hpTiers;
  double threatening = 0;
  // A number, or {name: "fixed" | "lower_limit" | "upper_limit", value}
  Value energy, rivalEnergy;
  FIELDS(formation, time, preShow, postShow, hpTiers, threatening, energy, rivalEnergy)
};

struct EnergyData {
  double base = rules::kStartEnergy;
  double capacity = rules::kEnergyCapacity;
  double speedRate = 1;
  // When one of its own falls.
  double dieRecover = rules::kEnergyForDeath;
  // When it fells one.
  double killRecover = 0;
  FIELDS(base, capacity, speedRate, dieRecover, killRecover)
};

/// A rule of the computer player, from the table "AI".
struct AIRule {
  std::string id;
  // Holds from that much energy on.
  double energy = 0;
  // Holds when a unique skill is ready.
  bool rageMax = false;
  // Holds from that wave of its own on.
  int army = 0;
  std::vector<std::string> actions;
  std::string targetMode;
  bool costliestFirst = false, inCellOrder = false, uniqueLast = false;
  double interval = 0;
  FIELDS(id, energy, rageMax, army, actions, targetMode, costliestFirst, inCellOrder, uniqueLast, interval)
};

enum class AIKind : std::uint8_t { None, Generic, ComboHuman, Turns };

struct AISetup {
  AIKind kind = AIKind::None;
  // A player's own strategy stands ready until it switches to auto play.
  bool enabled = true;
  std::vector<AIRule> rules;
  std::map<std::string, std::vector<AIRule>> fighterRules;
  double comboProbability = 0;
  int priority = 0;
  FIELDS(kind, enabled, rules, fighterRules, comboProbability, priority)
};

struct PlayerSetup {
  std::string id;
  // Name, head and whatever else the scene shows.
  Value prof;
  double combat = 0;
  EnergyData energy;
  // Recipes fire
  bool combos = true;
  std::vector<std::vector<int>> comboSeqs;
  std::vector<WaveData> waves;
  std::vector<UnitData> substitutes;
  // Passives of the side itself, which no fighter carries.
  std::vector<SkillData> skills;
  // On the field at once; 0 is as many as there are cells.
  int fighterCapacity = 0;
  int refreshChances = 0;
  AISetup ai;
  FIELDS(id, prof, combat, energy, combos, comboSeqs, waves, substitutes, skills, fighterCapacity, refreshChances, ai)
};

/// An end rule of a mode: "TimeOut", "RoundsLimited", "KeyUnitsDied", "SideDeaths", "PlayerDeaths", "OutOfEnergy".
/// Who wins or loses is told by judges, asked in order: "SideA", "SideB", "LargerTeam", "LargerTeam2", "HealthierTeam",
/// with "!" for the opposite side. Without one the first that is behind the rule's side loses.
struct VictoryRule {
  std::string type;
  std::vector<std::string> winner, loser;
  std::string unitTag;
  int count = 1;
  int side = kBattleSideA;
  FIELDS(type, winner, loser, unitTag, count, side)
};

struct EnvironmentData {
  int side = kBattleSideA;
  std::vector<SkillData> skills;
  FIELDS(side, skills)
};

struct BattleSetup {
  std::string configId;
  // or "TurnBased"
  std::string mode = "Preemptive";
  int fieldCapacity = kBFCapacity6;
  double timeLimit = 180000;
  bool breakingEnabled = true;
  int roundLimit = 10;
  double turnPrepareTime = 10000;
  double comboTimeout = rules::kComboBar;
  int maxRevivals = 1;
  bool isPve = false, isMyth = false;
  std::vector<VictoryRule> victory;
  std::vector<EnvironmentData> environments;
  PlayerSetup playerA, playerB;
  FIELDS(configId, mode, fieldCapacity, timeLimit, breakingEnabled, roundLimit, turnPrepareTime, comboTimeout,
         maxRevivals, isPve, isMyth, victory, environments, playerA, playerB)
};

/// The battle draws from `logic`, the computer players from `ai`.
struct BattleSeeds {
  std::int64_t logic = 0;
  std::int64_t ai = 0;
  FIELDS(logic, ai)
};

}  // namespace qel
