#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>

#include "qel/base/Actor.h"
#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleOpLayer.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"

namespace qel {

/// What the player does with cards, heroes and targets: asks the battle, and shows its answer.
///
/// A tap on what looks as if it could be played is a promise: it is played at once, or stands out of the hand until it
/// comes by itself. Where scenes can't be interrupted that is in the order of the taps, and what a wave's end leaves
/// over comes in the next turn: cards at once, Showpieces after the cards. Any other tap says why not, and changes
/// nothing, unless its turn, Flair or light comes a moment later. A hero who was called waits on its cell until it may
/// come.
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
  BattleHand(Client& client, Table table) : Actor(client), _table(std::move(table)) {}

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
  bool waits() const;
  /// When that comes which outlasts a turn; else nothing.
  std::string whenKeptComes() const;
  /// Fighters and those of their cards that can be played now.
  std::vector<std::pair<std::string, std::string>> playable() const;
  /// A Showpiece waits for cards.
  bool holdsBack() const;
  /// What was kept for the end of the turn; false when nothing was.
  bool playLast();
  /// Every frame.
  void advance();
  void forget();

 private:
  struct Early {
    BattleInput input;
    // Seconds of the client's clock
    double at = 0;
  };

  const BattlePlayerModel& own() const { return *_table.model.player(_table.player); }
  void ask(const BattleInput& input);
  bool hasNextWave() const;
  /// Of what is promised.
  void sayWhen(const BattleInput& input) const;
  bool isEarly(WhyNot why) const;
  void keepEarly(const BattleInput& input);
  void playEarly();
  void playPromised();
  /// False when it is played, or never will be.
  bool staysPromised(const BattleInput& input);
  /// A Showpiece of an earlier turn doesn't begin this one, nor take it from the cards: it comes after them, or at a
  /// second tap. Where scenes can't be interrupted any other lets a hurrying hand tap cards first, too.
  bool comesLast(const BattleInput& input) const;
  bool isKept(const BattleInput& input) const { return _kept.contains({input.actor, input.id}); }
  /// The battle gives back what is on its way when the last foe of a wave falls.
  void keepReturned();
  bool isSoon(const BattleInput& input) const;
  void tryCall();
  void endCall();
  WhyNot whyNot(const BattleInput& input) const;
  void refuse(const BattleInput& input, WhyNot why);
  void refuse(WhyNot why);
  void fly(const BattleInput& input, RolePlusWidget& panel);
  void playAnyCard();

  const Table _table;
  BattleOpLayer* _op = nullptr;
  // Each thing once
  std::vector<Early> _early;
  // Until then the hand may hurry on: cards go before Showpieces. In seconds of the client's clock.
  double _cardsUntil = 0;
  // Fighters and what was promised of them in an earlier turn: a card, or "" for the Showpiece.
  std::set<std::pair<std::string, std::string>> _kept;
  // On their way to a foe who may fall before.
  std::vector<BattleInput> _sent;
  // Of a hero who waits on its cell.
  std::optional<BattleInput> _call;
};

}  // namespace qel
