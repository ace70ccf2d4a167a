#pragma once

#include <map>

#include "qel/battle/core/Buff.h"

namespace qel {

/// Puts buffs on fighters and players, ends them in time, and writes all of it into the record.
class BuffSystem {
 public:
  using Condition = std::function<bool(const Buff&)>;

  explicit BuffSystem(BattleContext& battle) : _battle(battle) {}

  /// Puts a buff on the target and returns it. Null when the target is immune to the buff, protected from it or off the
  /// field, or when the buff has ended at once.
  std::shared_ptr<Buff> apply(BattleEntity& target, BuffConfig description, BuffEffects effects, Unit* source,
                              RunId runId = 0);
  /// Removes all buffs that match, or the `most` oldest of them. Returns how many.
  int dispel(BattleEntity& target, const Condition& condition, const std::vector<std::string>& display, RunId runId = 0,
             int most = 0);
  int dispel(BattleEntity& target, std::string_view tag, RunId runId = 0, int most = 0);
  /// Removes all buffs of a fighter that leaves.
  void cleanup(BattleEntity& target);
  /// Starts the durations and event counts of all buffs with that tag anew.
  void restartTiming(BattleEntity& target, std::string_view tag);

  /// Counts an event for all buffs that end after a number of such events.
  void countEvent(const CountedEvent& event);

  /// A number that skills keep for the owner until the battle ends; 0 until it is set.
  double& counter(const BattleEntity& owner, std::string_view name);

 private:
  // A buff that ends after a number of events.
  struct Counting {
    std::shared_ptr<Buff> buff;
    std::shared_ptr<BuffTimer> timer;
  };

  bool isProtected(BattleEntity& target, const BuffConfig& config, Unit* source, RunId runId);
  void startTimer(const std::shared_ptr<Buff>& buff);
  void timerEnded(const std::shared_ptr<Buff>& buff, const std::shared_ptr<BuffTimer>& timer);
  void stopTimers(Buff& buff);
  void stopTimers(BuffHolder::Group& group);
  /// False when the target doesn't have the buff any more.
  bool removeFromHolder(Buff& buff);
  /// Undoes the buff's effects and records its end.
  void cancelAndRecord(Buff& buff);
  record::ClearedBuff undoEffects(Buff& buff);

  BattleContext& _battle;
  // Number of buffs so far, from which buffs get their ids.
  int _sequence = 0;
  // Oldest first.
  std::vector<Counting> _counting;
  std::map<std::string, double, std::less<>> _counters;
};

}  // namespace qel
