#pragma once

#include <algorithm>
#include <vector>

#include "common/Owner.h"

namespace qel {

class BattlePlayer;
class SkillCard;
class Unit;

/// Calls the listeners of smaller priority first, and those of the same in the order in which they came. They may come
/// and go meanwhile; one that comes during a call is not part of it.
template <class... Args>
class BattleSignal {
 public:
  using Listener = std::function<void(Args...)>;

  [[nodiscard]] Connection connect(Listener listener, int priority = 0) {
    std::erase_if(_slots, [](const Slot& slot) { return slot.listener.expired(); });
    auto held = std::make_shared<Listener>(std::move(listener));
    _slots.insert(std::ranges::upper_bound(_slots, priority, {}, &Slot::priority), Slot{priority, held});
    return Connection(std::move(held));
  }

  void operator()(Args... args) const {
    const std::vector<Slot> called = _slots;
    for (const Slot& slot : called)
      if (const auto listener = slot.listener.lock()) (*listener)(args...);
  }

 private:
  struct Slot {
    int priority;
    std::weak_ptr<Listener> listener;
  };
  // By priority
  std::vector<Slot> _slots;
};

/// What happens in a battle, for its own parts and for guided battles. Passive skills wait for a `Trigger` instead.
struct EventCenter {
  using Units = const std::vector<Unit*>&;

  // Whose waves
  BattleSignal<const std::vector<BattlePlayer*>&> waveComing;
  BattleSignal<> waveEntering, waveEntered, waveReady, goFighting;

  BattleSignal<BattlePlayer&, Units> fightersSpawned;
  BattleSignal<Units> fightersWillDie, fightersDied, fightersRevived;
  BattleSignal<Units> fightersWillLeave, fightersLeft;

  BattleSignal<BattlePlayer&, Unit&> willExecUniqueSkill;
  BattleSignal<BattlePlayer&, Unit&, SkillCard&> willUseSkillCard, didUseSkillCard;
  BattleSignal<BattlePlayer&> comboStarted, comboEnded;
};

}  // namespace qel
