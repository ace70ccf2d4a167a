#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Clock.h"
#include "qel/battle/view/BattleControls.h"

namespace qel {

/// What becomes of the player's taps on cards and Showpieces.
///
/// Whatever looks as if it could be played is a promise: it is played at once, or stands out of the hand until it comes
/// by itself. Any other tap says why not, and changes nothing, unless its turn, Flair or light comes a moment later.
///
/// In live fights a tap belongs to its moment. Elsewhere the bar waits for the player, so that
///  - cards come in the order of their taps, and one that is tapped on gold first,
///  - Showpieces come after the cards, for no card can follow them: after all that can be played, or at "Done",
///  - what a turn's end leaves over comes in the next one, unless it is tapped once more or the player interrupts the
///    rivals, which is chosen for its own sake,
///  - a Showpiece interrupts the rivals only by a tap that can have meant them, for that takes light.
class Promises {
 public:
  struct Table {
    BattleModel& battle;
    std::string player;
    const Clock& clock;
    /// Of taps: see Stage::burst.
    std::function<int()> burst;
    /// The battle answers at once.
    std::function<Outcome(const BattleInput&)> play;
    std::function<void(const BattleInput&, WhyNot)> refuse;
    /// A text's key; an empty one makes room for what else is to be told.
    std::function<void(std::string_view key)> say;
  };
  explicit Promises(Table table) : _table(std::move(table)) {}

  /// A card, or without an id the Showpiece of its actor.
  void tap(const BattleInput& input);
  /// Every frame.
  void advance();
  void forget() { _table.battle.taps.clear(); }

  /// Something comes in a moment.
  bool comesSoon() const;
  /// A Showpiece waits for cards.
  bool holdsBack() const;
  /// Nothing waits for cards any more.
  void letGo();
  /// What outlasts a turn, or waits for all cards; null when nothing does.
  const Tap* kept() const;

 private:
  const BattlePlayerModel& own() const { return *_table.battle.player(_table.player); }
  bool hasCard() const { return hasCardToPlay(_table.battle, own()); }
  bool hurries() const { return _table.clock.seconds() < _hurriesUntil; }
  bool interrupts(const BattleInput& input) const;
  bool hasJustInterrupted() const;
  bool meantThem(double tapped) const;
  WhyNot whyNot(const Tap& tap) const;
  bool isHeldBack(const Tap& tap) const;
  bool comesSoon(const Tap& tap) const { return tap.isPromised() && !isHeldBack(tap) && comes(whyNot(tap)); }
  bool isOnGold(const Tap& tap) const;
  bool isEarly(WhyNot why) const;
  bool hasNextWave() const;
  bool isInABlink(const BattleInput& input) const;

  void interrupt(const BattleInput& input);
  /// It is played at once, or stays.
  void promise(Tap fresh, bool isForNextWave);
  void tapAgain(std::vector<Tap>::iterator tap);
  void sayWhen(const Tap& tap) const;
  void sayComes(const BattleInput& input) const;
  void playEarly();
  void playAll();
  void play(Tap& tap);
  void keepReturned();

  const Table _table;
  // What was taken back last, and by which burst of taps.
  std::pair<std::string, int> _takenBack;
  // Until then the hand may tap once more: in seconds of the clock, for the battle's time may stand still.
  double _hurriesUntil = 0;
  // The rival's scene runs, and since when it does or doesn't, in such seconds.
  bool _isTheirs = false;
  double _theirsSince = 0;
};

}  // namespace qel
