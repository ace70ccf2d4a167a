#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Clock.h"
#include "qel/battle/view/BattleControls.h"

namespace qel {

/// Decides what becomes of the player's taps on cards and on portraits, which play unique skills.
///
/// Whatever looks playable is played after a tap: at once, or by itself a little later, and until then it stands out of
/// the hand. Any other tap only gets a text that says why not. It is still played if the turn, the rage or the energy
/// for it comes within a moment.
///
/// In live fights a tap counts only at its moment. Elsewhere the combo bar waits for the player, so that
///  - cards are played in the order of their taps, but one that is tapped with perfect timing comes first,
///  - unique skills are played after the cards, because no card can follow them: when no card can be played any more,
///    or at "Done",
///  - taps that are left over at a turn's end are played in the next turn, unless the player taps once more to take
///    them back, or interrupts the rival,
///  - a unique skill interrupts the rival only if the tap can have been meant for that, because it costs energy.
class TapQueue {
 public:
  struct Context {
    BattleModel& battle;
    std::string player;
    const Clock& clock;
    /// The number of the current burst of taps, see Stage::burst.
    std::function<int()> burst;
    /// Sends an operation to the battle, which answers at once.
    std::function<Outcome(const BattleInput&)> play;
    std::function<void(const BattleInput&, WhyNot)> refuse;
    /// Shows the text of a key above the cards; an empty key removes the text that is there.
    std::function<void(std::string_view key)> say;
  };
  explicit TapQueue(Context context) : _context(std::move(context)) {}

  /// A tap on a card, or with an empty `input.id` on the portrait that plays the actor's unique skill.
  void tap(const BattleInput& input);
  /// Every frame.
  void advance();
  void forget() { _context.battle.taps.clear(); }

  /// Whether something that was tapped is played in a moment.
  bool comesSoon() const;
  /// Whether a unique skill that was tapped waits until the cards are played.
  bool hasDelayedUnique() const;
  /// Plays the unique skills that wait for cards now.
  void playDelayedUniques();
  /// The first tap that waits for the player's next turn, or until the cards are played; null if there is none.
  const Tap* firstDelayed() const;

 private:
  const BattlePlayerModel& own() const { return *_context.battle.player(_context.player); }
  bool hasCard() const { return hasCardToPlay(_context.battle, own()); }
  bool hurries() const { return _context.clock.seconds() < _hurriesUntil; }
  bool interrupts(const BattleInput& input) const;
  bool hasJustInterrupted() const;
  bool meantThem(double tapped) const;
  WhyNot whyNot(const Tap& tap) const;
  bool isHeldBack(const Tap& tap) const;
  bool comesSoon(const Tap& tap) const { return tap.isWaiting() && !isHeldBack(tap) && isPlayable(whyNot(tap)); }
  bool isPerfectlyTimed(const Tap& tap) const;
  bool isEarly(WhyNot why) const;
  bool hasNextWave() const;
  bool isInABlink(const BattleInput& input) const;

  void interrupt(const BattleInput& input);
  /// Plays a new tap at once, or keeps it until it can be played.
  void promise(Tap fresh, bool isForNextWave);
  void tapAgain(std::vector<Tap>::iterator tap);
  void sayWhen(const Tap& tap) const;
  void sayComes(const BattleInput& input) const;
  void playEarly();
  void playAll();
  void play(Tap& tap);
  void keepReturned();

  const Context _context;
  // What the player took back last, and with which burst of taps. The rest of that burst is ignored.
  std::pair<std::string, int> _takenBack;
  // Until then a second tap is impatience, and takes nothing back. In seconds of the clock, because the battle's time
  // may stand still.
  double _hurriesUntil = 0;
  // Whether the rival's combo runs, and since when that is so, in seconds of the clock.
  bool _isTheirs = false;
  double _theirsSince = 0;
};

}  // namespace qel
