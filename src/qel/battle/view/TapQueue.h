#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Clock.h"
#include "qel/battle/view/BattleControls.h"

namespace qel {

/// Decides what becomes of the player's taps on cards and on portraits, which play unique skills. Tap::State says
/// what each state of a tap means, next() says what ends it.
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
  void forget() { _taps.clear(); }

  /// Whether something that was tapped is played in a moment.
  bool comesSoon() const;
  /// Whether a unique skill that was tapped waits until the cards are played.
  bool hasDelayedUnique() const;
  /// Plays the unique skills that wait for cards now.
  void playDelayedUniques();
  /// A lesson asks for an interruption, so each tap that can interrupt the rival is meant to.
  void askToInterrupt(bool asked) { _isAskedToInterrupt = asked; }
  /// The first tap that waits for the player's next turn, or until the cards are played; null if there is none.
  const Tap* firstDelayed() const;

 private:
  const BattleModel& battle() const { return _context.battle; }
  const BattlePlayerModel& own() const { return *battle().player(_context.player); }
  const BattleRoleModel& actorOf(const Tap& tap) const { return *battle().role(tap.input.actor); }

  Tap::State next(const Tap& tap, WhyNot why) const;
  WhyNot whyNot(const Tap& tap) const;
  bool isDelayed(const Tap& tap) const;
  bool comesSoon(const Tap& tap) const { return tap.isWaiting() && !isDelayed(tap) && isPlayable(whyNot(tap)); }
  bool waitsForPerfectTiming(const Tap& tap) const;
  bool isGivenBack(const Tap& tap) const;
  bool isPerfectlyTimed(const Tap& tap) const;
  bool isOverSoon(WhyNot why) const;
  bool hasNextWave() const;

  bool isRivalsCombo() const;
  bool interrupts(const Tap& tap) const;
  bool isMeantToInterrupt(const Tap& tap) const;
  bool hasJustInterrupted() const;

  void interrupt(Tap tap, bool isSecond);
  void add(Tap tap);
  void tapAgain(std::vector<Tap>::iterator tap);
  void playWaiting();
  void play(Tap& tap);
  void sayWhen(const Tap& tap) const;
  void sayTappedEarlier(const BattleInput& input) const;

  const Context _context;
  std::vector<Tap>& _taps = _context.battle.taps;
  // What the player took back last, and with which burst of taps. The rest of that burst is ignored.
  std::pair<std::string, int> _takenBack;
  // Until this moment a second tap on the same thing doesn't take the first one back, because the player is only
  // impatient. In seconds of the clock, for the battle's time may stand still.
  double _hurriesUntil = 0;
  // Since when the rival's combo runs, in seconds of the clock; empty while none does.
  std::optional<double> _rivalPlaysSince;
  bool _isAskedToInterrupt = false;
};

}  // namespace qel
