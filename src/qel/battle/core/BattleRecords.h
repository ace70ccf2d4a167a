#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/core/Rage.h"

/// The events of battle records: a format shared by the simulation, the scene that plays it, the server and stored
/// replays. `act` is the run of a skill action that caused an event, 0 when none did.
namespace qel::record {

/// An event that says it all by its name.
#define QEL_RECORD_WITHOUT_DATA(Name)           \
  struct Name {                                 \
    static constexpr const char* kName = #Name; \
    template <class F>                          \
    void fields(F&) {}                          \
  }

// --- main line
struct Start {
  static constexpr const char* kName = "Start";
  double time = 0;
  int fieldCapacity = 0;
  double timeLimit = 0;
  bool breakDisabled = false;
  FIELDS(time, fieldCapacity, timeLimit, breakDisabled)
};
QEL_RECORD_WITHOUT_DATA(Ready);
QEL_RECORD_WITHOUT_DATA(GoFighting);
QEL_RECORD_WITHOUT_DATA(ReinforceDone);
struct Finish {
  static constexpr const char* kName = "Finish";
  int result = 0;
  std::string reason;
  int endframe = 0;
  FIELDS(result, reason, endframe)
};

// --- player lines
struct NewPlayer {
  static constexpr const char* kName = "NewPlayer";
  std::string id;
  int side = 0;
  double baseEnergy = 0;
  double energyCapacity = 0;
  Value prof;
  // In which its fighters come.
  int waves = 0;
  FIELDS(id, side, baseEnergy, energyCapacity, prof, waves)
};
/// What a coming wave shows before it enters; the show's own fields go to the scene as they are.
struct WaveComing {
  static constexpr const char* kName = "WaveComing";
  Value show;
  double danger = 0;
  Value hpTiers;
  FIELDS(show, danger, hpTiers)
};
struct WaveEntered {
  static constexpr const char* kName = "WaveEntered";
  Value show;
  FIELDS(show)
};
/// Energy now, and how much a second it grows; 0 while it is paused.
struct SynE {
  static constexpr const char* kName = "SynE";
  double energy = 0;
  double speed = 0;
  FIELDS(energy, speed)
};
struct Trgt {
  static constexpr const char* kName = "Trgt";
  std::string id;
  int cell = 0;
  FIELDS(id, cell)
};
/// The bar waits for its fighters from now on.
QEL_RECORD_WITHOUT_DATA(TakesTime);
QEL_RECORD_WITHOUT_DATA(BeginCombo);
/// One more skill of the running combo, of this level; only skills of `minimalLevel` and above can follow. The bar for
/// the next tap runs from `barStart` after this moment for `bar`.
struct Combo {
  static constexpr const char* kName = "Combo";
  std::string actor;
  int count = 0;
  int level = 0;
  std::string grade;
  double bonus = 0;
  double barStart = 0;
  double bar = 0;
  // That the card cost.
  int points = 0;
  // That the costs have completed with it.
  int recipe = 0;
  int minimalLevel = 0;
  FIELDS(actor, count, level, grade, bonus, barStart, bar, points, recipe, minimalLevel)
};
struct EndCombo {
  static constexpr const char* kName = "EndCombo";
  int count = 0;
  bool broken = false;
  FIELDS(count, broken)
};
/// Whose turn it is in a turn-based battle.
struct Turn {
  static constexpr const char* kName = "Turn";
  int round = 0;
  double prepare = 0;
  FIELDS(round, prepare)
};
struct HeroCard {
  std::string id;
  std::string proto;
  std::string model;
  std::string trait;
  int star = 0;
  int level = 0;
  FIELDS(id, proto, model, trait, star, level)
};
/// The heroes that a player may call onto the field now, by place from 1.
struct HeroCards {
  static constexpr const char* kName = "HeroCards";
  std::vector<HeroCard> cards;
  int left = 0;
  // To see others
  int chances = 0;
  // Until the next may be called.
  double cooldown = 0;
  FIELDS(cards, left, chances, cooldown)
};

// --- fighter lines
struct SpawnAnimation {
  std::string name;
  double dur = 0;
  FIELDS(name, dur)
};
struct UnitInfo {
  std::string id, proto, model, owner, trait, name;
  BattlePosition pos;
  double hp = 0, hpMax = 0, rp = 0, rpMax = 0;
  int level = 0, star = 0, quality = 0, cell = 0;
  std::vector<std::string> tags;
  bool hasUniqueSkill = false;
  FIELDS(id, proto, model, owner, trait, name, pos, cell, hp, hpMax, rp, rpMax, level, star, quality, tags,
         hasUniqueSkill)
};
struct SpawnUnit : UnitInfo {
  static constexpr const char* kName = "SpawnUnit";
  std::optional<SpawnAnimation> anim;
  template <class F>
  void fields(F& f) {
    UnitInfo::fields(f), f("anim", anim);
  }
};
struct Transfigure : UnitInfo {
  static constexpr const char* kName = "Transfigure";
};
struct BeginSkill {
  static constexpr const char* kName = "BeginSkill";
  WorkId act = 0;
  std::string trgt, skill, model;
  // For so long its actor can play nothing else; 0 when nobody knows beforehand.
  double dur = 0;
  FIELDS(act, trgt, skill, model, dur)
};
/// It goes to somebody else, for its target has fallen before the first blow. Nobody has a role in it any more.
struct NewTarget {
  static constexpr const char* kName = "NewTarget";
  WorkId act = 0;
  std::string trgt;
  // As in BeginSkill, from now on.
  double dur = 0;
  FIELDS(act, trgt, dur)
};
struct EndSkill {
  static constexpr const char* kName = "EndSkill";
  WorkId act = 0;
  std::string reason;
  FIELDS(act, reason)
};
/// What one effect of a buff did: its name, and what there is now. `val` is the shield or the extra lives, `counter`
/// how many buffs give a status.
struct EffectDetail {
  std::string name;
  double val = 0;
  int counter = 0;
  std::string card;
  int seals = 0;
  FIELDS(name, val, counter, card, seals)
};
struct AddBuff {
  static constexpr const char* kName = "AddBuff";
  std::string id;
  std::vector<std::string> disp;
  double dur = 0;
  std::vector<EffectDetail> eft;
  std::string group;
  WorkId act = 0;
  FIELDS(id, disp, dur, eft, group, act)
};
struct ClearedBuff {
  std::string id;
  std::vector<std::string> disp;
  std::vector<EffectDetail> eft;
  FIELDS(id, disp, eft)
};
struct ClrBuff : ClearedBuff {
  static constexpr const char* kName = "ClrBuff";
  WorkId act = 0;
  template <class F>
  void fields(F& f) {
    ClearedBuff::fields(f), f("act", act);
  }
};
/// Several at once: those that a dispel took, or all when a fighter is cleaned up.
struct ClrBuffs {
  static constexpr const char* kName = "ClrBuffs";
  bool all = false;
  std::vector<std::string> disp;
  std::vector<ClearedBuff> buffs;
  WorkId act = 0;
  FIELDS(all, disp, buffs, act)
};
struct Protector {
  static constexpr const char* kName = "Protector";
  WorkId act = 0;
  FIELDS(act)
};
struct Protege {
  static constexpr const char* kName = "Protege";
  WorkId act = 0;
  FIELDS(act)
};
QEL_RECORD_WITHOUT_DATA(Taunted);

/// `raw` as it was dealt, `eft` the health it cost, `val` the health left (scripts may leave it out: as it was),
/// `shield` what shields took of it.
struct Hurt {
  static constexpr const char* kName = "Hurt";
  double raw = 0, eft = 0, val = -1, shield = 0;
  bool crit = false, block = false, deadly = false, immune = false;
  // Of damage that no skill deals: "BURNING"
  std::string kind;
  WorkId act = 0;
  FIELDS(raw, eft, val, shield, crit, block, deadly, immune, kind, act)
};
struct Reflected {
  static constexpr const char* kName = "Reflected";
  double eft = 0, val = 0, shldVal = 0;
  std::string trgt;
  WorkId act = 0;
  FIELDS(eft, val, shldVal, trgt, act)
};
struct Absorb {
  static constexpr const char* kName = "Absorb";
  double eft = 0, val = 0;
  WorkId act = 0;
  FIELDS(eft, val, act)
};
struct Cured {
  static constexpr const char* kName = "Cured";
  double raw = 0, eft = 0, val = 0;
  WorkId act = 0;
  FIELDS(raw, eft, val, act)
};
struct MaxHpChanged {
  static constexpr const char* kName = "MaxHpChanged";
  double hp = 0, hpMax = 0;
  WorkId act = 0;
  FIELDS(hp, hpMax, act)
};
/// Not `deadly` for who has an extra life; `val` is the health left.
struct InstantDeath {
  static constexpr const char* kName = "InstantDeath";
  bool deadly = false;
  double val = 0;
  WorkId act = 0;
  FIELDS(deadly, val, act)
};
/// Rage set anew: paid for a unique skill, or given back.
struct SynRp {
  static constexpr const char* kName = "SynRp";
  double val = 0, raw = 0, eft = 0;
  FIELDS(val, raw, eft)
};
struct RecRp : RageChange {
  static constexpr const char* kName = "RecRp";
  std::string reason;
  WorkId act = 0;
  template <class F>
  void fields(F& f) {
    RageChange::fields(f), f("reason", reason), f("act", act);
  }
};
QEL_RECORD_WITHOUT_DATA(Die);
QEL_RECORD_WITHOUT_DATA(Reviving);
struct Revived {
  static constexpr const char* kName = "Revived";
  double hp = 0, hpMax = 0, rp = 0;
  FIELDS(hp, hpMax, rp)
};
struct SkillCardInfo {
  std::string id, model, actor;
  std::string kind;
  double cost = 0, rawCost = 0;
  int seals = 0;
  int level = 1;
  FIELDS(id, model, actor, kind, cost, rawCost, seals, level)
};
/// The cards that a fighter shows: their ids by window, the new ones in full, and the ids of those that went.
struct SCWRefresh {
  static constexpr const char* kName = "SCWRefresh";
  std::vector<std::string> win, del;
  std::vector<SkillCardInfo> added;
  int size = 0;
  bool isRenew = false;
  template <class F>
  void fields(F& f) {
    f("win", win), f("new", added), f("del", del), f("size", size), f("isRenew", isRenew);
  }
};
struct SCard {
  static constexpr const char* kName = "SCard";
  std::string id;
  CardStatus st = CardStatus::Normal;
  FIELDS(id, st)
};
struct Flee {
  static constexpr const char* kName = "Flee";
  double dur = 600;
  WorkId act = 0;
  FIELDS(dur, act)
};

}  // namespace qel::record
