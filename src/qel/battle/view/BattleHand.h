#pragma once

#include <functional>
#include <optional>
#include <string>

#include "qel/base/Actor.h"
#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleOpLayer.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"

namespace qel {

/// What the player does with cards, heroes and targets: asks the battle, and shows its answer. A tap that comes a
/// moment too soon counts as soon as it can, and a hero who was called waits on its cell until it may come.
class BattleHand : public Actor {
 public:
  struct Table {
    const BattleModel& model;
    std::string player;
    BattleGroundLayer& ground;
    BattleScreenEffectLayer& screen;
    /// Brings an operation to the battle, which answers at once.
    std::function<Outcome(BattleInput)> send;
    /// Tells what a card does, while a finger rests on it.
    std::function<void(const std::string& role, const std::string& card)> explain;
    /// Over the cards, for as long as it takes to read.
    std::function<void(std::string_view words)> say;
  };
  BattleHand(Client& client, Table table) : Actor(client), _table(std::move(table)) {}

  BattleOpLayer::Listener listener();
  void setOpLayer(BattleOpLayer& op);
  /// Says what the combo's bar is for to those who play by hand and have not found out.
  void teachTiming(bool byHand);

  /// Aims at an enemy; a tap on the one that is aimed at already plays whatever goes.
  void tapRole(const std::string& role);
  void playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped);
  void playUnique(const std::string& role);
  void callHero(HeroCardWidget& hero, int cell);

  /// The battle has spoken: a card flies to its hero, or tells why it stays.
  void answered(const BattleInput& input, const Outcome& outcome);
  /// Some card could be played now.
  bool canPlay() const { return !playable().empty(); }
  /// Some Showpiece could.
  bool canShow() const;
  /// Somebody was called, or a card tapped, and comes in a moment. What the running scene can't take any more doesn't
  /// count: time would only run out for the others.
  bool waits() const;
  /// Fighters and those of their cards that can be played now.
  std::vector<std::pair<std::string, std::string>> playable() const;
  /// Every frame.
  void advance();
  void forget();

 private:
  struct Wish {
    BattleInput input;
    double until;
    // The player was told that it comes next.
    bool promised;
  };
  const BattlePlayerModel& own() const { return *_table.model.player(_table.player); }
  BattleInput cardOf(const BattleRoleModel& actor, const std::string& card) const;
  BattleInput uniqueOf(const std::string& role) const;
  void ask(BattleInput input);
  double comesAt(const BattleInput& input) const;
  void keepShowpiece();
  bool comesWithNextWave(const BattleInput& input) const;
  bool staysPromised(const BattleInput& input) const;
  void tryCall();
  void endCall();
  WhyNot whyNot(const BattleInput& input) const;
  WhyNot whyNot(const BattleInput& input, const Outcome& outcome) const;
  void refuse(WhyNot why);
  void fly(const BattleInput& input, RolePlusWidget& panel);
  void playAnyCard();

  const Table _table;
  BattleOpLayer* _op = nullptr;
  std::optional<Wish> _wish;
  // On its way to a foe who may fall before.
  std::optional<BattleInput> _showpiece;
  // Of a hero who waits on its cell.
  std::optional<BattleInput> _call;
};

}  // namespace qel
