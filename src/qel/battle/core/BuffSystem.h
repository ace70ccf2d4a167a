#pragma once

#include <map>

#include "qel/battle/core/Buff.h"

namespace qel {

/// Puts buffs on fighters and players, ends them in time, and writes all of it into the record.
class BuffSystem {
 public:
  using Condition = std::function<bool(const Buff&)>;

  explicit BuffSystem(BattleContext& battle) : _battle(battle) {}

  /// Null when the target is immune to it or protected from it.
  std::shared_ptr<Buff> apply(BattleEntity& target, BuffConfig words, BuffEffects effects, Unit* source,
                              WorkId work = 0);
  /// How many went. All that match, or the `most` oldest of them.
  int dispel(BattleEntity& target, const Condition& condition, const std::vector<std::string>& display, WorkId work = 0,
             int most = 0);
  int dispel(BattleEntity& target, std::string_view tag, WorkId work = 0, int most = 0);
  /// Takes everything off a fighter that leaves.
  void cleanup(BattleEntity& target);
  /// Durations and counts of the buffs with that tag run anew from now.
  void restartTiming(BattleEntity& target, std::string_view tag);

  /// The battle tells here what buffs may count.
  void send(const BuffTiming& event);

  /// Counters that skills keep across buffs; 0 until they are set.
  double& counter(const BattleEntity& owner, std::string_view name);

 private:
  struct Counting {
    std::shared_ptr<Buff> buff;
    std::shared_ptr<BuffTimer> timer;
  };

  bool isProtected(BattleEntity& target, const BuffConfig& config, Unit* source, WorkId work);
  void startTimer(const std::shared_ptr<Buff>& buff);
  void timerEnded(const std::shared_ptr<Buff>& buff, const std::shared_ptr<BuffTimer>& timer);
  void stop(Buff& buff);
  void stop(BuffHolder::Group& group);
  bool leaveHolder(Buff& buff);
  void clear(Buff& buff);
  record::ClearedBuff cancel(Buff& buff);

  BattleContext& _battle;
  int _sequence = 0;
  // Those with a count limit, in order.
  std::vector<Counting> _counting;
  std::map<std::string, double, std::less<>> _counters;
};

}  // namespace qel
