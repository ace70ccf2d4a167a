#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "config/Strings.h"
#include "qel/battle/view/BattleControls.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

/// Chooses the text above the cards: whose turn it is and why, what the battle waits for, and hints that are given
/// once. A text passed to say() stays for as long as it takes to read, or until it isn't true any more. Without one,
/// currentText() chooses what holds at this moment.
class Prompter {
 public:
  struct Context {
    const BattleModel& battle;
    std::string player;
    const Strings& strings;
    // A newcomer reads that there is no hurry. Without `explainsBar` a tutorial explains the combo bar, and no text
    // does.
    bool isNewcomer = false, explainsBar = true;
    // A fight against another player, in which nobody has time to read.
    bool isLive = false;
  };
  /// What the player does.
  enum class PlayerState : std::uint8_t {
    Plays,
    // A lesson lets the player play nothing.
    IsBlocked,
    // The player has left the turn to the rival.
    HasPassed,
    // The player only watches: a record, Auto, or a lesson.
    Watches,
    // A scripted battle that hasn't asked the player for anything yet.
    IsNotAskedYet,
    // A scripted battle that won't ask the player for anything more.
    IsAskedNoMore,
  };
  /// What everybody on the stage does.
  enum class StageState : std::uint8_t {
    Plays,
    // The battle waits for the player.
    Waits,
    // The battle waits while a finger rests on a card or a fighter.
    IsRead,
    // The battle is paused, for example for a story.
    IsPaused,
  };
  /// What the texts depend on beside the model.
  struct Moment {
    PlayerState player = PlayerState::Plays;
    StageState stage = StageState::Plays;
    // A newcomer is shown what to touch.
    bool isReminded = false;
    // The first tap that waits for the player's next turn, or until the cards are played; null if there is none.
    const Tap* firstDelayed = nullptr;
    // The key of the text that explains the combo bar; empty while the bar is hidden.
    std::string_view hint = {};
    bool isByHand() const { return player < PlayerState::Watches; }
  };
  /// `notes` is what this device keeps for the player, such as the hints that were given.
  Prompter(Context context, LocalStorage notes) : _context(std::move(context)), _notes(std::move(notes)) {}

  /// Shows a text: `key` is its key, or the text itself. An empty one removes the text that is there. Answers the text.
  const std::string& say(std::string_view key, const Value& params = {});
  /// Removes the current text if its key begins with `keys`: the player has done right what that text explains.
  void removeText(std::string_view keys) {
    if (_note.starts_with(keys)) _left = 0;
  }
  /// Shows a text only once on this device: `told` is the name under which the device remembers that.
  void sayOnce(std::string_view key, std::string_view told);
  /// To be called after every event, because only then is it known why a turn has ended.
  void follow(const Moment& moment);
  /// Whether the battle waits to let the player interrupt the rival. It does so once in each of the rival's combos,
  /// because a skill alone is too short to decide and to tap a portrait.
  bool holdsOffer() const { return _offer == Offer::Stands && whoInterrupts(); }
  void endOffer() {
    if (holdsOffer()) _offer = Offer::Past;
  }
  /// Whole seconds until the offer to interrupt ends by itself; 0 for the player's very first one, which waits for an
  /// answer.
  int offerEndsIn() const;
  /// For a tap on anything but a portrait that can interrupt. A single tap may have missed the portrait, so the offer
  /// stays; a second tap right after it shows that the player wants to go on.
  void noteStrayTap() {
    // Two taps within so many seconds belong together.
    constexpr double kHurries = 0.6;
    if (std::exchange(_sinceStray, 0) < kHurries) endOffer();
  }
  /// The text to show now, `seconds` after the last call.
  std::string now(double seconds, const Moment& moment);

  // For markKnown(): the player has had perfect timing, and needs no hint about it any more.
  static constexpr std::string_view kHasHitPerfect = "_battle_timing";
  void markKnown(std::string_view what);

 private:
  /// A text's key and parameters; an empty key for no text.
  struct Sign {
    std::string_view key;
    Value params;
  };
  const BattleModel& battle() const { return _context.battle; }
  const BattlePlayerModel& own() const { return *battle().player(_context.player); }
  bool isOwnTurn() const { return whyNotOpen(battle(), own()) == WhyNot::Nothing; }
  std::string text(std::string_view key, const Value& params = {}) const { return _context.strings.get(key, params); }
  bool isRead(std::string_view key) const { return _read.contains(key); }
  bool isKnown(std::string_view what) const;
  bool isPast() const;
  void noteWhyOver(const Moment& moment);
  bool isInterruption() const;
  void explainOwnEnd();
  void explainRivalEnd(WhyNot before);
  void explainMoreCards(const Moment& moment);
  Sign currentText(const Moment& moment) const;
  const BattleRoleModel* readyForUnique() const;
  const BattleRoleModel* whoInterrupts() const;
  void noteOffer(const Moment& moment);
  /// One of the player's fighters for whom `is` is true; null if there is none.
  template <class Is>
  const BattleRoleModel* find(Is is) const {
    for (const BattleRoleModel& role : battle().roles())
      if (role.owner == _context.player && std::invoke(is, role)) return &role;
    return nullptr;
  }

  const Context _context;
  // The key of the current text.
  std::string _note;
  std::string _words;
  // Seconds for which the current text stays.
  double _left = 0;
  // Keys of the texts that stayed long enough to be read in this fight.
  std::set<std::string, std::less<>> _read;
  // Seconds for which the battle has been waiting for the player.
  double _rests = 0;
  // What whyNotOpen() has answered last.
  WhyNot _whyNotOpen = WhyNot::Nothing;
  // Whether the player's combo runs, and why the last one has ended.
  bool _isOwnCombo = false;
  WhyNot _whyOver = WhyNot::Nothing;
  // The player's last combo was an interruption, which took most of the energy.
  bool _hasInterrupted = false;
  // The offer to interrupt the rival's current combo.
  enum class Offer : std::uint8_t { None, Stands, Past } _offer = Offer::None;
  // Seconds since a tap that did nothing.
  double _sinceStray = 60;
  LocalStorage _notes;
  // What `_notes` say, for as much as was asked for: some of it is needed in every frame.
  mutable std::map<std::string, bool, std::less<>> _known;
  // The most cards that a hero has held, and whether the player is still to be told that there are more.
  int _cards = 0;
  bool _hasMoreCards = false;
};

}  // namespace qel
