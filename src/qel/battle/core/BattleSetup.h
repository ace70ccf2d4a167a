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
  // Energy that a card costs.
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
  // Unique within the battle: "a1".
  std::string id;
  // Id of the hero or enemy: "H002".
  std::string proto;
  std::string name, model, trait, sect;
  // The form in which the fighter enters. Some skills do something else in some forms.
  std::string figureState;
  // 1 is male, 0 female.
  int gender = 0;
  int level = 1, star = 0, quality = 0, rarity = 0;
  // The fighter's strength as one number, which screens show as its Power. The battle doesn't use it.
  double combat = 0;
  // hp 0 is full health.
  double hp = 0, hpMax = 0;
  // Chance to survive a deadly hit with 1 hit point, once in a battle.
  double unDeadRate = 0;
  // Rage at the start, full rage, and the factor for all rage that the fighter gets.
  double rp = 0, rpMax = rules::kMaxRage, rageRate = 1;
  RageRules rageRules;
  // Energy that it costs when this fighter interrupts the rival's combo.
  double breakEnergy = rules::kInterruptCost;
  std::vector<std::string> tags;
  // By place: 1 when the potential break is active, else 0.
  std::vector<int> potentialBreaks;
  // Numbers that only skills use, by names that begin with "$".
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
  // Cells in order of preference. 0 stands for any free cell, and so does an empty list.
  std::vector<int> pos;
  UnitData fighter;
  FIELDS(pos, fighter)
};

struct WaveData {
  std::vector<WaveMember> formation;
  // The wave comes when the one before has fallen. With a number above 0 it also comes after so many milliseconds of
  // the fight, if there is room.
  double time = 0;
  // `preShow` and `postShow` tell the battle scene what to show before and after the wave enters. `hpTiers` goes into
  // the record as it is.
  Value preShow, postShow, hpTiers;
  // Above 1 the battle scene warns of the wave.
  double threatening = 0;
  // What the energy of the player and the rival becomes when the wave enters: a number, or {name: "fixed" |
  // "lower_limit" | "upper_limit", value}.
  Value energy, rivalEnergy;
  FIELDS(formation, time, preShow, postShow, hpTiers, threatening, energy, rivalEnergy)
};

struct EnergyData {
  double base = rules::kStartEnergy;
  double capacity = rules::kEnergyCapacity;
  double speedRate = 1;
  // Energy for each own fighter that falls.
  double dieRecover = rules::kEnergyForDeath;
  // Energy for each enemy that the player's fighters kill.
  double killRecover = 0;
  FIELDS(base, capacity, speedRate, dieRecover, killRecover)
};

/// A rule of the computer player, from the table "AI". It applies while `energy`, `rageMax` and `army` all allow it.
struct AIRule {
  std::string id;
  // The player has at least this much energy.
  double energy = 0;
  // When true, some fighter has to be ready for its unique skill.
  bool rageMax = false;
  // At least this many waves of the player have entered.
  int army = 0;
  std::vector<std::string> actions;
  // "RANDOM_PER_ACTION" and "RANDOM_ON_START" choose targets at random. With others the battle chooses.
  std::string targetMode;
  bool costliestFirst = false, inCellOrder = false, uniqueLast = false;
  // When negative, the computer taps at least this many milliseconds before the combo bar closes.
  double interval = 0;
  FIELDS(id, energy, rageMax, army, actions, targetMode, costliestFirst, inCellOrder, uniqueLast, interval)
};

/// Which class of src/qel/battle/ai plays: GenericStrategy, ComboHumanStrategy or TurnStrategy.
enum class AIKind : std::uint8_t { None, Generic, ComboHuman, Turns };

struct AISetup {
  AIKind kind = AIKind::None;
  // False for a person, whose strategy rests until auto play is switched on.
  bool enabled = true;
  std::vector<AIRule> rules;
  // By fighter. A fighter that has rules acts only when these allow it, too.
  std::map<std::string, std::vector<AIRule>> fighterRules;
  // Chance that the computer plays its cards in the order of a combo recipe.
  double comboProbability = 0;
  // Computer players with lower numbers act first.
  int priority = 0;
  FIELDS(kind, enabled, rules, fighterRules, comboProbability, priority)
};

struct PlayerSetup {
  std::string id;
  // The player's name and portrait, for the battle scene.
  Value prof;
  // The strength of the player's team as one number.
  double combat = 0;
  EnergyData energy;
  // Whether combo recipes have an effect for this player.
  bool combos = true;
  // The costs of the recipes that the computer aims at.
  std::vector<std::vector<int>> comboSeqs;
  std::vector<WaveData> waves;
  // Heroes that come onto the field by hero cards.
  std::vector<UnitData> substitutes;
  // Passives of the side itself, which no fighter carries.
  std::vector<SkillData> skills;
  // Most fighters on the field at once; 0 allows as many as there are cells.
  int fighterCapacity = 0;
  // How often the player may exchange the hero cards.
  int refreshChances = 0;
  AISetup ai;
  FIELDS(id, prof, combat, energy, combos, comboSeqs, waves, substitutes, skills, fighterCapacity, refreshChances, ai)
};

/// An end rule of a mode: "TimeOut", "RoundsLimited", "KeyUnitsDied", "SideDeaths", "PlayerDeaths", "OutOfEnergy".
/// `winner` or `loser` lists judges: "SideA", "SideB", "LargerTeam", "LargerTeam2", "HealthierTeam", with "!" for the
/// opposite side. The first judge that can name a side decides; if none can, it's a draw. Without judges `side` loses.
struct VictoryRule {
  std::string type;
  std::vector<std::string> winner, loser;
  // For "KeyUnitsDied": the tag of the fighters whose deaths count.
  std::string unitTag;
  // Number of deaths after which the battle ends.
  int count = 1;
  // The side whose deaths or energy count.
  int side = kBattleSideA;
  FIELDS(type, winner, loser, unitTag, count, side)
};

/// Skills of the stage, which act for `side`.
struct EnvironmentData {
  int side = kBattleSideA;
  std::vector<SkillData> skills;
  FIELDS(side, skills)
};

/// Times are in milliseconds.
struct BattleSetup {
  // Id of a row in the table "BattleConfig".
  std::string configId;
  // "Preemptive", in real time, or "TurnBased".
  std::string mode = "Preemptive";
  int fieldCapacity = kBFCapacity6;
  // From the start of the fight; 0 for no limit. Turn-based battles have `roundLimit` instead.
  double timeLimit = 180000;
  // Whether combos can be interrupted.
  bool breakingEnabled = true;
  int roundLimit = 10;
  double turnPrepareTime = 10000;
  // How long the combo bar stays open for the next tap.
  double comboTimeout = rules::kComboBar;
  // How often a fighter may be revived.
  int maxRevivals = 1;
  // `isPve` is true for a battle against the computer, which some skills ask for; `isMyth` for one on the myth map.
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
