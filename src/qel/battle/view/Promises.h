#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/view/BattleControls.h"

namespace qel {

/// What the player has tapped, until it is played.
///
/// Whatever looks as if it could be played is a promise: it is played at once, or stands out of the hand until it comes
/// by itself. Any other tap says why not, and changes nothing, unless its turn, Flair or light comes a moment later.
///
/// Where scenes can be interrupted a tap belongs to its moment. Elsewhere the bar waits for the player, so that
///  - cards come in the order of their taps, and one that is tapped on gold first,
///  - Showpieces come after the cards, for no card can follow them: after all that can be played, or at "Done", and for
///    a hand that hurries as soon as it rests,
///  - what a wave's end leaves over comes in the next turn.
class Promises : public Actor {
 public:
  struct Table {
    const BattleModel& model;
    // In the same model.
    std::vector<BattleInput>& taps;
    std::string player;
    /// The battle answers at once.
    std::function<Outcome(const BattleInput&)> play;
    std::function<void(const BattleInput&, WhyNot)> refuse;
    /// Over the cards, for as long as it takes to read; nothing makes room for what else is to be told.
    std::function<void(std::string_view words)> say;
    /// A finger is on a card, which may still be played.
    std::function<bool()> isCardHeld;
  };
  Promises(Client& client, Table table) : Actor(client), _table(std::move(table)) {}

  /// A card, or without an id the Showpiece of its actor.
  void tap(const BattleInput& input);
  /// Every frame.
  void advance();
  void forget();

  /// Something comes in a moment.
  bool comesSoon() const;
  /// A Showpiece waits for cards.
  bool holdsBack() const;
  /// Nothing waits for cards any more.
  void letGo();
  /// When that comes which outlasts a turn, or waits for one to begin; else nothing.
  std::string whenKeptComes() const;

 private:
  struct Early {
    BattleInput input;
    // Seconds of the client's clock
    double at = 0;
  };

  const BattlePlayerModel& own() const { return *_table.model.player(_table.player); }
  WhyNot whyNot(const BattleInput& input) const { return whyNotPlay(_table.model, own(), input); }
  bool hasCard() const { return hasCardToPlay(_table.model, own()); }
  bool isKept(const BattleInput& input) const { return _kept.contains({input.actor, input.id}); }
  bool isOnGold(const BattleInput& input) const;
  bool isEarly(WhyNot why) const;
  bool hasNextWave() const;
  bool isSoon(const BattleInput& input) const;
  /// A Showpiece that lets cards go first.
  bool comesLast(const BattleInput& input) const;

  void tapAgain(std::vector<BattleInput>::iterator tap);
  void sayWhen(const BattleInput& input) const;
  void playEarly();
  void playAll();
  /// False when it is played, or never will be.
  bool stays(const BattleInput& input);
  /// The battle gives back what is on its way when the last foe of a wave falls.
  void keepReturned();

  const Table _table;
  // Tapped a moment before they could go; each thing once.
  std::vector<Early> _early;
  // Fighters and what was promised of them in an earlier turn: a card, or "" for the Showpiece.
  std::set<std::pair<std::string, std::string>> _kept;
  // On their way to a foe who may fall before.
  std::vector<BattleInput> _sent;
  // Until then the hand may hurry on to a card, in seconds of the client's clock.
  double _hurriesUntil = 0;
  // Showpieces of this turn wait for every card that can be played.
  bool _afterAll = false;
};

}  // namespace qel
