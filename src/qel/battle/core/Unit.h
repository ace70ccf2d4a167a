#pragma once

#include <array>
#include <memory>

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
  struct Lives {
    int id, left;
  };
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
  // Each buff has its own, so that what is used up of one doesn't shorten another. The oldest go first.
  std::vector<Shield> shields;
  std::vector<Lives> lives;
  int nextId = 1;
  bool undeadUsed = false;
  // The newest is used first.
  std::vector<Revival> revivals;
};

/// A fighter in battle. It lives until the battle ends, also after it has left the field.
class Unit : public BattleEntity {
 public:
  Unit(const UnitData& data, BattlePlayer& owner);
  ~Unit() override;
  Unit* asUnit() override { return this; }

  const UnitData& data() const { return _data; }
  BattlePlayer& owner() const { return _owner; }

  /// 0 when it is off the field.
  int cell() const { return _cell; }
  void setCell(int cell);
  BattlePosition position() const { return BattlePosition::ofCell(side(), _cell ? _cell : _lastCell); }
  bool onField() const { return _cell > 0; }
  bool isAlive() const { return _cell > 0 && visible && !dying && health.hp > 0; }
  bool isReviving() const { return dying && !health.revivals.empty(); }

  bool hasStatus(Status status) const { return _statuses[static_cast<std::size_t>(status)] > 0; }
  /// Both answer how many buffs give it now.
  int addStatus(Status status) { return ++_statuses[static_cast<std::size_t>(status)]; }
  int removeStatus(Status status) { return --_statuses[static_cast<std::size_t>(status)]; }

  /// Any number that buffs may change: fight attributes ("atk", "skillhurt.unique", "co_hurtrate.TANK"), "maxHp",
  /// "maxHpRate", "rageRate", "taunt", and a skill's own that begin with "$", made on first use. Null for others.
  AttributeNumber* attribute(std::string_view name);
  /// What a "$" number is now; 0 when nothing has made it yet.
  double custom(std::string_view name) const;
  const std::map<std::string, AttributeNumber, std::less<>>& customAttributes() const { return _custom; }

  Outcome canAct() const;
  Outcome canFireUniqueSkill() const;

  const SkillData* skill(SkillKind kind) const;
  SkillCard* card(int window) const {
    return window > 0 && window <= static_cast<int>(cards.size()) ? cards[window - 1].get() : nullptr;
  }

  record::UnitInfo information() const;

  FightAttributes attributes;
  Health health;
  Rage rage;
  AttributeNumber taunt;
  TagSet tags;

  // The form it is in; skills have entries for some.
  std::string figureState;
  std::string model, sect;
  int gender, rarity;

  bool visible = true;
  bool dying = false;
  // Leaves the field as soon as nothing holds it.
  bool excluded = false;
  // Running skills that still need it there.
  int references = 0;
  // Skills of its own that hold it.
  int acting = 0;
  // In this turn, of a turn-based battle.
  bool acted = false;
  int uniqueUses = 0;
  int timesRevived = 0;

  // By window
  std::vector<std::shared_ptr<SkillCard>> cards;
  int cardSequence = 0;
  // The skills it has not drawn since the last refill.
  std::vector<int> cardBag;
  // Built by the skill system, one for each of data().skills.
  std::vector<std::shared_ptr<BattleSkill>> battleSkills;

 private:
  const UnitData& _data;
  BattlePlayer& _owner;
  int _cell = 0;
  int _lastCell = 1;
  std::array<int, static_cast<std::size_t>(Status::Count)> _statuses{};
  std::map<std::string, AttributeNumber, std::less<>> _custom;
};

}  // namespace qel
