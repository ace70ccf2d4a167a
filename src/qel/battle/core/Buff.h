#pragma once

#include <algorithm>
#include <concepts>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qel/battle/core/BattleRecords.h"
#include "qel/battle/core/BattleTimers.h"
#include "qel/battle/core/BattleTypes.h"

namespace qel {

class BattleContext;
class BattleEntity;
class BattlePlayer;
class Buff;
class Unit;

/// An event by which buffs may end: BuffConfig::times says after how many.
struct CountedEvent {
  enum What : std::uint8_t { Acted, EndCombo };
  What what = Acted;
  int side = 0;
  // Only for Acted: who acted, and with which kind of skill.
  const Unit* actor = nullptr;
  SkillKind kind = SkillKind::Regular;
};
using EventFilter = std::function<bool(const CountedEvent&)>;

/// The number of events after which a buff ends; `value` is 0 for a buff that counts no events.
struct BuffTimes {
  int value = 0;
  // The kind of event that counts; none if both kinds do.
  std::optional<CountedEvent::What> event;
  // Only events for which the filter returns true count; without a filter all do.
  EventFilter filter;
};

/// A buff as skills describe it. With neither `duration` nor `times` it stays until it is dispelled or replaced.
struct BuffConfig {
  // Names of what the battle scene shows for the buff.
  std::vector<std::string> display;
  // Milliseconds
  double duration = 0;
  BuffTimes times;
  // Buffs of the same group on one target end together.
  std::string group;
  // The most buffs of the group on one target, where a new one replaces the oldest; 0 sets no limit.
  int limit = 0;
  std::vector<std::string> tags;
};

/// One effect of a buff on its target. Each buff has an object of its own, which may remember what to undo.
class BuffEffect {
 public:
  virtual ~BuffEffect() = default;
  virtual std::unique_ptr<BuffEffect> clone() const = 0;
  /// Changes the target. The returned detail goes into the record, unless its name is empty.
  virtual record::EffectDetail take(BattleContext& battle, Buff& buff) = 0;
  /// Undoes exactly what take() has done.
  virtual record::EffectDetail cancel(BattleContext& battle, Buff& buff) = 0;
};

/// One effect in a buff's list. Null when the buff only shows something or only carries tags. A copy is a new effect
/// that has not acted yet, because every buff has effects of its own.
class OptionalEffect {
 public:
  template <class Effect>
  OptionalEffect(std::unique_ptr<Effect> effect) : _effect(std::move(effect)) {}
  OptionalEffect(const OptionalEffect& other) : _effect(other._effect ? other._effect->clone() : nullptr) {}
  OptionalEffect(OptionalEffect&&) = default;
  record::EffectDetail take(BattleContext& battle, Buff& buff) const {
    return _effect ? _effect->take(battle, buff) : record::EffectDetail();
  }
  record::EffectDetail cancel(BattleContext& battle, Buff& buff) const {
    return _effect ? _effect->cancel(battle, buff) : record::EffectDetail();
  }

 private:
  std::unique_ptr<BuffEffect> _effect;
};
/// The effects of one buff. The constructor moves a list in braces, while a plain vector would copy each effect.
struct BuffEffects : std::vector<OptionalEffect> {
  template <std::convertible_to<OptionalEffect>... Effects>
  BuffEffects(Effects&&... effects) {
    reserve(sizeof...(effects));
    (emplace_back(std::forward<Effects>(effects)), ...);
  }
  BuffEffects(std::vector<OptionalEffect> effects) : vector(std::move(effects)) {}
};

/// Runs from the start of a buff until its duration is over or enough events have come.
struct BuffTimer {
  bool runs = false;
  // The battle timer for the end of the duration; 0 for none.
  BattleTimers::Id timerId = 0;
  // Number of events until the buff ends.
  int eventsLeft = 0;
};

/// A buff in effect.
class Buff : public std::enable_shared_from_this<Buff> {
 public:
  Buff(BuffConfig&& config, BuffEffects&& effects, Unit* source, BattleEntity& target)
      : config(std::move(config)), effects(std::move(effects)), source(source), target(target) {}

  bool hasTag(std::string_view tag) const { return std::ranges::find(config.tags, tag) != config.tags.end(); }
  void addTag(std::string tag) { config.tags.push_back(std::move(tag)); }
  void removeTag(std::string_view tag) {
    const auto found = std::ranges::find(config.tags, tag);
    if (found != config.tags.end()) config.tags.erase(found);
  }
  bool isTimed() const { return config.duration > 0 || config.times.value > 0; }

  std::string id;
  // Effects may add tags. A tag that was added twice has to be removed twice.
  BuffConfig config;
  BuffEffects effects;
  Unit* source;
  BattleEntity& target;
  RunId runId = 0;
  // Null for a buff that doesn't end by itself. The buff's group keeps the timer as well, after the buff has gone.
  std::shared_ptr<BuffTimer> timer;
  bool active = false;
};

/// The buffs of one fighter or player, oldest first.
struct BuffHolder {
  struct Group {
    std::string id;
    std::vector<std::shared_ptr<Buff>> members;
    // The buffs of the group all end when the last of these timers does.
    std::vector<std::shared_ptr<BuffTimer>> timers;
  };
  std::vector<std::shared_ptr<Buff>> buffs;
  // A deque, because references to a group have to stay valid when an ending buff adds new groups.
  std::deque<Group> groups;
  // True while the owner leaves the field: new buffs are refused.
  bool closed = false;
  // New buffs with one of these tags are refused.
  std::vector<std::string> immuneTags;

  bool has(std::string_view tag) const {
    return std::ranges::any_of(buffs, [&](const auto& buff) { return buff->hasTag(tag); });
  }
  int count(std::string_view tag) const {
    return static_cast<int>(std::ranges::count_if(buffs, [&](const auto& buff) { return buff->hasTag(tag); }));
  }
};

}  // namespace qel
