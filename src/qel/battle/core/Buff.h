#pragma once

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
  const Unit* actor = nullptr;  // of "Acted"
  SkillKind kind = SkillKind::Regular;
};
using BuffTimingFilter = std::function<bool(const BuffTiming&)>;

/// After how many of which events a buff ends; 0 for a buff that counts none.
struct BuffTimes {
  int value = 0;
  std::optional<BuffTiming::What> event;
  BuffTimingFilter filter;  // which of them count; all without one
};

/// A buff as skills tell it. With neither `duration` nor `times` it stays until it is dispelled or replaced.
struct BuffConfig {
  std::vector<std::string> display;  // what the scene shows
  double duration = 0;               // milliseconds
  BuffTimes times;
  std::string group;  // members end together
  int limit = 0;      // most members of the group, the oldest go; 0 sets none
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
using BuffEffects = std::vector<EffectWord>;

/// Runs from the start of a buff until its time is up or its count is reached.
struct BuffTimer {
  bool runs = false;
  BattleTimers::Id clock = 0;
  int left = 0;
};

/// A buff in effect.
class Buff : public std::enable_shared_from_this<Buff> {
 public:
  Buff(BuffConfig words, BuffEffects effects, Unit* source, BattleEntity& target)
      : config(std::move(words)), effects(std::move(effects)), source(source), target(target) {}

  bool hasTag(std::string_view tag) const {
    return std::find(config.tags.begin(), config.tags.end(), tag) != config.tags.end();
  }
  void addTag(std::string tag) { config.tags.push_back(std::move(tag)); }
  void removeTag(std::string_view tag) {
    const auto found = std::find(config.tags.begin(), config.tags.end(), tag);
    if (found != config.tags.end()) config.tags.erase(found);
  }
  bool isTimed() const { return config.duration > 0 || config.times.value > 0; }

  std::string id;
  BuffConfig config;  // effects add their own tags; one that came twice leaves twice
  BuffEffects effects;
  Unit* source;
  BattleEntity& target;
  WorkId work = 0;
  std::shared_ptr<BuffTimer> timer;  // shared with its group, which may outlast it
  bool active = false;
};

/// The buffs of one fighter or player, oldest first.
struct BuffHolder {
  struct Group {
    std::string id;
    std::vector<std::shared_ptr<Buff>> members;
    std::vector<std::shared_ptr<BuffTimer>> timers;  // they all end together, with the last of these
  };
  std::vector<std::shared_ptr<Buff>> buffs;
  std::deque<Group> groups;             // a buff that ends may give others, so places must last
  bool closed = false;                  // takes no more, because its owner leaves
  std::vector<std::string> immuneTags;  // buffs that carry one of these never take

  bool has(std::string_view tag) const {
    return std::any_of(buffs.begin(), buffs.end(), [&](const auto& buff) { return buff->hasTag(tag); });
  }
  int count(std::string_view tag) const {
    return static_cast<int>(
        std::count_if(buffs.begin(), buffs.end(), [&](const auto& buff) { return buff->hasTag(tag); }));
  }
};

}  // namespace qel
