#pragma once

#include <functional>
#include <optional>
#include <string>

#include "qel/base/Actor.h"
#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleOpLayer.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"
#include "qel/battle/view/Promises.h"

namespace qel {

/// What the player does with cards, heroes and targets: asks the battle, and shows its answer. A hero who was called
/// waits on its cell until it may come; for cards and Showpieces see Promises.
class BattleHand : public Actor {
 public:
  struct Table {
    const BattleModel& model;
    // In the same model.
    std::vector<BattleInput>& promised;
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
  BattleHand(Client& client, Table table);

  BattleOpLayer::Listener listener();
  void setOpLayer(BattleOpLayer& op);
  /// Says what the combo's bar is for to those who play by hand and have not found out.
  void teachTiming(bool byHand);
  /// What the portrait is for that shines in the rival's scene, until the player has interrupted one; else nothing.
  std::string howToInterrupt() const;

  /// Aims at an enemy; a tap on the one that is aimed at already plays whatever goes.
  void tapRole(const std::string& role);
  void playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped);
  void playUnique(const std::string& role);
  void callHero(HeroCardWidget& hero, int cell);

  /// The battle has spoken: a card flies to its hero, or tells why it stays.
  void answered(const BattleInput& input, const Outcome& outcome);
  /// Somebody was called, or something tapped ahead, and comes in a moment.
  bool waits() const { return _call || _promises.comesSoon(); }
  /// What was tapped ahead.
  Promises& promises() { return _promises; }
  /// Fighters and those of their cards that can be played now.
  std::vector<std::pair<std::string, std::string>> playable() const;
  /// Every frame.
  void advance();
  void forget();

 private:
  const BattlePlayerModel& own() const { return *_table.model.player(_table.player); }
  Outcome play(const BattleInput& input);
  void tryCall();
  void endCall();
  void refuse(const BattleInput& input, WhyNot why);
  void refuse(WhyNot why);
  void fly(const BattleInput& input, RolePlusWidget& panel);
  void playAnyCard();

  const Table _table;
  Promises _promises;
  BattleOpLayer* _op = nullptr;
  // Of a hero who waits on its cell.
  std::optional<BattleInput> _call;
};

}  // namespace qel
