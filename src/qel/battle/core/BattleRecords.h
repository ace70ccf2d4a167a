#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/core/Rage.h"

/// The events of battle records: a format shared by the simulation, the battle scene that plays them, the server and
/// stored replays. Times are in milliseconds. In all events `act` is the number of the skill run that caused the event,
/// 0 when none did; `eft` is the amount that took effect, and `val` the value afterwards.
namespace qel::record {

/// An event without data.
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
  // Combos can't be interrupted.
  bool breakDisabled = false;
  FIELDS(time, fieldCapacity, timeLimit, breakDisabled)
};
QEL_RECORD_WITHOUT_DATA(Ready);
QEL_RECORD_WITHOUT_DATA(GoFighting);
QEL_RECORD_WITHOUT_DATA(ReinforceDone);
struct Finish {
  static constexpr const char* kName = "Finish";
  // The side that has won, or kBattleDraw.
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
  // Number of waves in which the player's fighters come.
  int waves = 0;
  FIELDS(id, side, baseEnergy, energyCapacity, prof, waves)
};
/// A wave is about to enter. `show` goes to the battle scene as the tables have it.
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
/// The player's energy and its growth per second, which is 0 while energy is paused.
struct SynE {
  static constexpr const char* kName = "SynE";
  double energy = 0;
  double speed = 0;
  FIELDS(energy, speed)
};
/// The player has a new target.
struct Trgt {
  static constexpr const char* kName = "Trgt";
  std::string id;
  int cell = 0;
  FIELDS(id, cell)
};
/// From now on the player's combo bar stays open while skills run.
QEL_RECORD_WITHOUT_DATA(TakesTime);
QEL_RECORD_WITHOUT_DATA(BeginCombo);
/// A skill has joined the running combo. Only skills of `minimalLevel` and above can follow. The bar for the next tap
/// opens `barStart` milliseconds after this event and stays open for `bar` milliseconds.
struct Combo {
  static constexpr const char* kName = "Combo";
  std::string actor;
  int count = 0;
  int level = 0;
  std::string grade;
  double bonus = 0;
  double barStart = 0;
  double bar = 0;
  // Energy points that the card cost; 0 for a unique skill.
  int points = 0;
  // Number of the combo recipe that this card completes; 0 for none.
  int recipe = 0;
  int minimalLevel = 0;
  FIELDS(actor, count, level, grade, bonus, barStart, bar, points, recipe, minimalLevel)
};
struct EndCombo {
  static constexpr const char* kName = "EndCombo";
  // Number of skills in the combo.
  int count = 0;
  // The rival has interrupted the combo.
  bool broken = false;
  FIELDS(count, broken)
};
/// The player's turn begins in a turn-based battle. `prepare` is the time for playing cards, in milliseconds.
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
/// The hero cards that the player may play now. An empty place has a card without an id.
struct HeroCards {
  static constexpr const char* kName = "HeroCards";
  std::vector<HeroCard> cards;
  // Number of heroes that wait without a card.
  int left = 0;
  // How often the player may still exchange the cards.
  int chances = 0;
  // Milliseconds until the next card may be played.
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
  // `hp` is health, `rp` rage.
  double hp = 0, hpMax = 0, rp = 0, rpMax = 0;
  int level = 0, star = 0, quality = 0, cell = 0;
  std::vector<std::string> tags;
  bool hasUniqueSkill = false;
  // The energy that this fighter needs to interrupt the rival's combo. It isn't saved, because nobody can interrupt
  // anything while watching a saved battle.
  double breakEnergy = rules::kInterruptCost;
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
/// The fighter has taken on another form.
struct Transfigure : UnitInfo {
  static constexpr const char* kName = "Transfigure";
};
struct BeginSkill {
  static constexpr const char* kName = "BeginSkill";
  RunId act = 0;
  // `skill` names the skill and its action, "SK_H002_A4:main". `model` is SkillAction::cutIn.
  std::string trgt, skill, model;
  // Milliseconds for which the actor is busy; 0 when unknown.
  double dur = 0;
  FIELDS(act, trgt, skill, model, dur)
};
/// The skill run `act` goes to another target, because the first one fell before the skill struck it. All roles that
/// the run has given (AddRoles) are void.
struct NewTarget {
  static constexpr const char* kName = "NewTarget";
  RunId act = 0;
  std::string trgt;
  // Milliseconds for which the actor is busy from now on; 0 when unknown.
  double dur = 0;
  FIELDS(act, trgt, dur)
};
/// The actor of the skill run `act` is free again. Hits of the skill may still follow.
struct EndSkill {
  static constexpr const char* kName = "EndSkill";
  RunId act = 0;
  std::string reason;
  FIELDS(act, reason)
};
/// What one effect of a buff has changed. `val` is the shield or the number of extra lives that the fighter has now, or
/// the change of its size. `counter` is the number of buffs that give the status `name`, `seals` the number of buffs
/// that seal `card`.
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
  // Names of what the battle scene shows for the buff.
  std::vector<std::string> disp;
  // 0 for a buff without a duration.
  double dur = 0;
  std::vector<EffectDetail> eft;
  std::string group;
  RunId act = 0;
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
  RunId act = 0;
  template <class F>
  void fields(F& f) {
    ClearedBuff::fields(f), f("act", act);
  }
};
/// Several buffs have ended at once: those of a dispel, or with `all` every buff of a fighter that leaves.
struct ClrBuffs {
  static constexpr const char* kName = "ClrBuffs";
  bool all = false;
  std::vector<std::string> disp;
  std::vector<ClearedBuff> buffs;
  RunId act = 0;
  FIELDS(all, disp, buffs, act)
};
/// This fighter has kept a harmful buff off a teammate.
struct Protector {
  static constexpr const char* kName = "Protector";
  RunId act = 0;
  FIELDS(act)
};
/// Teammates have kept a harmful buff off this fighter.
struct Protege {
  static constexpr const char* kName = "Protege";
  RunId act = 0;
  FIELDS(act)
};
/// This enemy taunts: the player has to aim at it, and at no other.
QEL_RECORD_WITHOUT_DATA(Taunted);

/// `raw` is the damage dealt, `shield` the part that shields took, `eft` the health lost, `val` the health left.
/// Scripts may leave out `val`; -1 changes no health.
struct Hurt {
  static constexpr const char* kName = "Hurt";
  double raw = 0, eft = 0, val = -1, shield = 0;
  bool crit = false, block = false, deadly = false, immune = false;
  // Empty for a skill's hit, else what caused the damage: "BURNING", "REFLECTED".
  std::string kind;
  RunId act = 0;
  /// All damage with the same number is one blow for a fighter with an extra life: the hits of a skill run, or what of
  /// them is reflected. 0 for damage over time.
  RunId blow() const { return kind.empty() || kind == "REFLECTED" ? act : 0; }
  FIELDS(raw, eft, val, shield, crit, block, deadly, immune, kind, act)
};
/// This fighter's hit on `trgt` was reflected and has cost it health itself.
struct Reflected {
  static constexpr const char* kName = "Reflected";
  double eft = 0, val = 0, shldVal = 0;
  std::string trgt;
  RunId act = 0;
  FIELDS(eft, val, shldVal, trgt, act)
};
/// This fighter's hit on somebody has healed it by absorption.
struct Absorb {
  static constexpr const char* kName = "Absorb";
  double eft = 0, val = 0;
  RunId act = 0;
  FIELDS(eft, val, act)
};
/// The fighter was healed: by `raw`, of which `eft` fitted into its full health.
struct Cured {
  static constexpr const char* kName = "Cured";
  double raw = 0, eft = 0, val = 0;
  RunId act = 0;
  FIELDS(raw, eft, val, act)
};
struct MaxHpChanged {
  static constexpr const char* kName = "MaxHpChanged";
  double hp = 0, hpMax = 0;
  RunId act = 0;
  FIELDS(hp, hpMax, act)
};
/// `deadly` is false when an extra life has saved the fighter. `val` is the health left.
struct InstantDeath {
  static constexpr const char* kName = "InstantDeath";
  bool deadly = false;
  double val = 0;
  RunId act = 0;
  FIELDS(deadly, val, act)
};
/// The fighter's rage was set to `val`: it was paid for a unique skill, or given back.
struct SynRp {
  static constexpr const char* kName = "SynRp";
  double val = 0, raw = 0, eft = 0;
  FIELDS(val, raw, eft)
};
/// Rage has changed. `reason` is the rule that gave it, "killing"; empty when a skill did.
struct RecRp : RageChange {
  static constexpr const char* kName = "RecRp";
  std::string reason;
  RunId act = 0;
  template <class F>
  void fields(F& f) {
    RageChange::fields(f), f("reason", reason), f("act", act);
  }
};
QEL_RECORD_WITHOUT_DATA(Die);
/// The fighter has fallen and will revive; Revived follows.
QEL_RECORD_WITHOUT_DATA(Reviving);
struct Revived {
  static constexpr const char* kName = "Revived";
  double hp = 0, hpMax = 0, rp = 0;
  FIELDS(hp, hpMax, rp)
};
struct SkillCardInfo {
  // `model` is the id of the skill, `actor` that of the fighter.
  std::string id, model, actor;
  std::string kind;
  // Energy that the card costs now, and what it costs without buffs.
  double cost = 0, rawCost = 0;
  int seals = 0;
  int level = 1;
  FIELDS(id, model, actor, kind, cost, rawCost, seals, level)
};
/// The cards that a fighter shows have changed. `win` has the card's id for each window, `added` the new cards, `del`
/// the ids of cards that are gone. `isRenew` is true when a skill has brought a card back.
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
/// The status of one card has changed.
struct SCard {
  static constexpr const char* kName = "SCard";
  std::string id;
  CardStatus st = CardStatus::Normal;
  FIELDS(id, st)
};
/// The fighter runs off the field, which takes `dur` milliseconds.
struct Flee {
  static constexpr const char* kName = "Flee";
  double dur = 600;
  RunId act = 0;
  FIELDS(dur, act)
};

}  // namespace qel::record
