#pragma once

#include <array>
#include <memory>
#include <set>

#include "qel/battle/core/BattleEntity.h"
#include "qel/battle/core/BattleSetup.h"
#include "qel/battle/core/Rage.h"
#include "qel/battle/core/SkillCard.h"
#include "qel/battle/core/TagSet.h"

namespace qel {

class BattleSkill;
struct UnitSnapshot;

/// Hit points, the shields before them, and what keeps a fighter from dying.
struct Health {
  struct Shield {
    int id;
    double value;
  };
  // How many deadly blows the fighter will still survive by one buff.
  struct Lives {
    int id, left;
  };
  // Health after the revival: `hp` points, or if that is 0 the share `ratio` of the maximum.
  struct Revival {
    double hp, ratio;
  };

  Health(double hp, double maximum) : maxHp(maximum), hp(hp) {}
  double maximum() const;
  double ratio() const { return hp / maximum(); }
  double shield() const;
  int extraLives() const;

  AttributeNumber maxHp;
  AttributeNumber maxHpRate{1};
  double hp;
  // Each buff has an entry of its own, so that what is used up of one doesn't shorten another. The oldest are used
  // first.
  std::vector<Shield> shields;
  std::vector<Lives> lives;
  // The skill runs that would have killed the fighter, but for an extra life or its `unDeadRate`.
  std::set<RunId> survived;
  // The next `id` for an entry of `shields` or `lives`.
  int nextId = 1;
  // The fighter has survived a deadly hit by UnitData::unDeadRate, which works only once.
  bool undeadUsed = false;
  // The newest revival is used first.
  std::vector<Revival> revivals;
};

/// A fighter in battle. The object lives until the battle ends, also after the fighter has left the field.
class Unit : public BattleEntity {
 public:
  Unit(const UnitData& data, BattlePlayer& owner);
  ~Unit() override;
  Unit* asUnit() override { return this; }

  const UnitData& data() const { return _data; }
  BattlePlayer& owner() const { return _owner; }

  /// The fighter's cell, from 1; 0 when the fighter is off the field.
  int cell() const { return _cell; }
  void setCell(int cell);
  BattlePosition position() const { return BattlePosition::ofCell(side(), _cell ? _cell : _lastCell); }
  bool onField() const { return _cell > 0; }
  bool isAlive() const { return _cell > 0 && visible && !dying && health.hp > 0; }
  bool isReviving() const { return dying && !health.revivals.empty(); }

  bool hasStatus(Status status) const { return _statuses[static_cast<std::size_t>(status)] > 0; }
  /// addStatus() and removeStatus() return the number of buffs that give the status now.
  int addStatus(Status status) { return ++_statuses[static_cast<std::size_t>(status)]; }
  int removeStatus(Status status) { return --_statuses[static_cast<std::size_t>(status)]; }

  /// Any number that buffs may change: fight attributes ("atk", "skillhurt.unique", "co_hurtrate.TANK"), "maxHp",
  /// "maxHpRate", "rageRate", "taunt", and a skill's own that begin with "$", made on first use. Null for others.
  AttributeNumber* attribute(std::string_view name);
  /// The value of an attribute that only skills use, whose name begins with "$"; 0 when nothing has set it.
  double custom(std::string_view name) const;
  const std::map<std::string, AttributeNumber, std::less<>>& customAttributes() const { return _custom; }

  Outcome canAct() const;
  Outcome canFireUniqueSkill() const;

  const SkillData* skill(SkillKind kind) const;
  /// The card in that window, counted from 1; null when there is none.
  SkillCard* card(int window) const {
    return window > 0 && window <= static_cast<int>(cards.size()) ? cards[window - 1].get() : nullptr;
  }

  record::UnitInfo information() const;

  FightAttributes attributes;
  Health health;
  Rage rage;
  AttributeNumber taunt;
  TagSet tags;

  // The fighter's form. Some skills do something else in some forms.
  std::string figureState;
  std::string model, sect;
  int gender, rarity;

  // False once the fighter has fled or a skill has driven it off the field.
  bool visible = true;
  // The fighter has fallen, and leaves the field or revives when no skill needs it any more.
  bool dying = false;
  // The fighter leaves the field as soon as no skill needs it there.
  bool excluded = false;
  // Number of running skills that need the fighter on the field.
  int references = 0;
  // Number of own skills that keep the fighter busy.
  int acting = 0;
  // Whether the fighter has acted in this turn, in turn-based battles.
  bool acted = false;
  int uniqueUses = 0;
  int timesRevived = 0;

  // The card in each window; null where none was dealt.
  std::vector<std::shared_ptr<SkillCard>> cards;
  // Number of cards that the fighter has shown so far, from which cards get their ids.
  int cardSequence = 0;
  // Indexes into data().skills: the cards that are still to be drawn before all come again.
  std::vector<int> cardBag;
  // Built by the skill system, one for each of data().skills.
  std::vector<std::shared_ptr<BattleSkill>> battleSkills;

 private:
  const UnitData& _data;
  BattlePlayer& _owner;
  int _cell = 0;
  // The cell where the fighter stood before it left the field.
  int _lastCell = 1;
  std::array<int, static_cast<std::size_t>(Status::Count)> _statuses{};
  std::map<std::string, AttributeNumber, std::less<>> _custom;
};

}  // namespace qel
