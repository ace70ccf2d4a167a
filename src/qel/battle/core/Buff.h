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

/// What buffs with a count limit count.
struct BuffTiming {
  enum What : std::uint8_t { Acted, EndCombo };
  What what = Acted;
  int side = 0;
  // of "Acted"
  const Unit* actor = nullptr;
  SkillKind kind = SkillKind::Regular;
};
using BuffTimingFilter = std::function<bool(const BuffTiming&)>;

/// After how many of which events a buff ends; 0 for a buff that counts none.
struct BuffTimes {
  int value = 0;
  std::optional<BuffTiming::What> event;
  // Which of them count; all without one.
  BuffTimingFilter filter;
};

/// A buff as skills tell it. With neither `duration` nor `times` it stays until it is dispelled or replaced.
struct BuffConfig {
  // What the scene shows.
  std::vector<std::string> display;
  // Milliseconds
  double duration = 0;
  BuffTimes times;
  // Members end together
  std::string group;
  // Most members of the group, the oldest go; 0 sets none.
  int limit = 0;
  std::vector<std::string> tags;
};

/// What one buff does to its target. It may remember what to undo.
class BuffEffect {
 public:
  virtual ~BuffEffect() = default;
  virtual std::unique_ptr<BuffEffect> clone() const = 0;
  /// Changes the target. What it answers goes into the record; a name of "" tells nothing.
  virtual record::EffectDetail take(BattleContext& battle, Buff& buff) = 0;
  /// Undoes exactly that.
  virtual record::EffectDetail cancel(BattleContext& battle, Buff& buff) = 0;
};

/// An effect as skills name it; null when the buff only shows, or carries its tags. Every buff has effects of its own:
/// a copy is another one that has not acted yet.
class EffectWord {
 public:
  template <class Effect>
  EffectWord(std::unique_ptr<Effect> effect) : _effect(std::move(effect)) {}
  EffectWord(const EffectWord& other) : _effect(other._effect ? other._effect->clone() : nullptr) {}
  EffectWord(EffectWord&&) = default;
  record::EffectDetail take(BattleContext& battle, Buff& buff) const {
    return _effect ? _effect->take(battle, buff) : record::EffectDetail();
  }
  record::EffectDetail cancel(BattleContext& battle, Buff& buff) const {
    return _effect ? _effect->cancel(battle, buff) : record::EffectDetail();
  }

 private:
  std::unique_ptr<BuffEffect> _effect;
};
/// Those of one buff. A list in braces moves them in; a plain vector would make each a second time.
struct BuffEffects : std::vector<EffectWord> {
  template <std::convertible_to<EffectWord>... Effects>
  BuffEffects(Effects&&... effects) {
    reserve(sizeof...(effects));
    (emplace_back(std::forward<Effects>(effects)), ...);
  }
  BuffEffects(std::vector<EffectWord> effects) : vector(std::move(effects)) {}
};

/// Runs from the start of a buff until its time is up or its count is reached.
struct BuffTimer {
  bool runs = false;
  BattleTimers::Id clock = 0;
  int left = 0;
};

/// A buff in effect.
class Buff : public std::enable_shared_from_this<Buff> {
 public:
  Buff(BuffConfig&& words, BuffEffects&& effects, Unit* source, BattleEntity& target)
      : config(std::move(words)), effects(std::move(effects)), source(source), target(target) {}

  bool hasTag(std::string_view tag) const { return std::ranges::find(config.tags, tag) != config.tags.end(); }
  void addTag(std::string tag) { config.tags.push_back(std::move(tag)); }
  void removeTag(std::string_view tag) {
    const auto found = std::ranges::find(config.tags, tag);
    if (found != config.tags.end()) config.tags.erase(found);
  }
  bool isTimed() const { return config.duration > 0 || config.times.value > 0; }

  std::string id;
  // Effects add their own tags; one that came twice leaves twice.
  BuffConfig config;
  BuffEffects effects;
  Unit* source;
  BattleEntity& target;
  WorkId work = 0;
  // Shared with its group, which may outlast it.
  std::shared_ptr<BuffTimer> timer;
  bool active = false;
};

/// The buffs of one fighter or player, oldest first.
struct BuffHolder {
  struct Group {
    std::string id;
    std::vector<std::shared_ptr<Buff>> members;
    // They all end together, with the last of these.
    std::vector<std::shared_ptr<BuffTimer>> timers;
  };
  std::vector<std::shared_ptr<Buff>> buffs;
  // A buff that ends may give others, so places must last.
  std::deque<Group> groups;
  // Takes no more, because its owner leaves.
  bool closed = false;
  // Buffs that carry one of these never take.
  std::vector<std::string> immuneTags;

  bool has(std::string_view tag) const {
    return std::ranges::any_of(buffs, [&](const auto& buff) { return buff->hasTag(tag); });
  }
  int count(std::string_view tag) const {
    return static_cast<int>(std::ranges::count_if(buffs, [&](const auto& buff) { return buff->hasTag(tag); }));
  }
};

}  // namespace qel
