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

/// Tells the player over the cards what goes on: whose turn it is and why, what waits for what, and once what is good
/// to know. A note stands for as long as it takes to read, or until it isn't true any more; between two of them stands
/// what holds at this moment.
class Prompter {
 public:
  struct Table {
    const BattleModel& battle;
    std::string player;
    const Strings& strings;
    // Recipes and the combo's bar are explained later, or by a guide.
    bool isNewcomer = false, explainsBar = true;
    // Somebody else plays it, too, and nobody has time to read.
    bool isLive = false;
  };
  /// What the player does.
  enum class Player : std::uint8_t {
    Plays,
    // No hand reaches the cards.
    IsTied,
    // The turn is left to the rival.
    HasPassed,
    // A record, Auto, or a lesson that speaks.
    Watches,
    // A script that has not come to what the player may do.
    AwaitsCue,
    // One that asks for nothing more.
    HasPlayed,
  };
  /// What everybody on the stage does.
  enum class Stage : std::uint8_t {
    Plays,
    // For the player.
    Waits,
    // While a finger rests on somebody.
    IsRead,
    // While somebody else speaks.
    IsHushed,
  };
  /// What only the screen knows.
  struct Moment {
    Player player = Player::Plays;
    Stage stage = Stage::Plays;
    // A newcomer is shown what to touch.
    bool isReminded = false;
    // A tap that outlasts a turn, or waits for all cards.
    const Tap* kept = nullptr;
    // What the combo's bar is for.
    std::string_view hint = {};
    bool isByHand() const { return player < Player::Watches; }
  };
  /// `notes`: what this player has on this device.
  Prompter(Table table, LocalStorage notes) : _table(std::move(table)), _notes(std::move(notes)) {}

  /// A text's key, or words that have none; an empty one makes room for what else is to be told. Answers what is read.
  const std::string& say(std::string_view key, const Value& params = {});
  /// What was told of a mistake is over with the first thing done right. `keys`: how such texts' keys begin.
  void unsay(std::string_view keys) {
    if (_note.starts_with(keys)) _left = 0;
  }
  /// Once for ever, on this device: `told` is the note of it.
  void sayOnce(std::string_view key, std::string_view told);
  /// After every event: why a turn has ended is known only then.
  void follow(const Moment& moment);
  /// Nobody can choose in the moment that a blow takes: once in each of the rival's scenes the chance to interrupt
  /// stands for as long as it takes to read it and to choose a face.
  bool holdsOffer() const { return _offer == Offer::Stands && canInterrupt(); }
  void letOfferGo() {
    if (holdsOffer()) _offer = Offer::Past;
  }
  /// Whole seconds until it passes by itself; 0 for the first one of all, which stands until it is answered.
  int offerEndsIn() const;
  /// By a tap on something else, which may have been meant for the face beside it. Whoever goes on to tap in a hurry
  /// wants to play on; who taps slowly has looked, and is told again.
  void passOfferBy() {
    constexpr double kHurries = 0.6;
    if (std::exchange(_sinceStray, 0) < kHurries) letOfferGo();
  }
  /// The words that stand there, after so many seconds.
  std::string now(double seconds, const Moment& moment);

  // Notes of who has done that, and knows what it is for.
  static constexpr std::string_view kHasHitGold = "_battle_timing";
  void note(std::string_view what);

 private:
  /// A text's key, and what it speaks of; empty where there is nothing to tell.
  struct Sign {
    std::string_view key;
    Value params;
  };
  const BattleModel& battle() const { return _table.battle; }
  const BattlePlayerModel& own() const { return *battle().player(_table.player); }
  bool isOwnTurn() const { return whyNotOpen(battle(), own()) == WhyNot::Nothing; }
  std::string text(std::string_view key, const Value& params = {}) const { return _table.strings.get(key, params); }
  bool isRead(std::string_view key) const { return _read.contains(key); }
  bool isKnown(std::string_view what) const;
  bool isPast() const;
  void noteWhyOver(const Moment& moment);
  bool isInterruption() const;
  void explainOwn();
  void explainTheirs(WhyNot before);
  void explainHands(const Moment& moment);
  Sign standing(const Moment& moment) const;
  const BattleRoleModel* whoShines() const;
  bool canInterrupt() const;
  void noteOffer(const Moment& moment);
  /// One of the player's fighters of whom it is true.
  template <class Is>
  const BattleRoleModel* find(Is is) const {
    for (const BattleRoleModel& role : battle().roles())
      if (role.owner == _table.player && std::invoke(is, role)) return &role;
    return nullptr;
  }

  const Table _table;
  // Its key
  std::string _note;
  std::string _words;
  // Seconds
  double _left = 0;
  // That stood long enough, in this fight.
  std::set<std::string, std::less<>> _read;
  // Seconds since everybody began to wait for the player.
  double _rests = 0;
  // What the moment says to the player.
  WhyNot _open = WhyNot::Nothing;
  // The player's scene runs, and why its turn has ended.
  bool _plays = false;
  WhyNot _whyOver = WhyNot::Nothing;
  // That scene, by an interruption, which took most of the light.
  bool _hasInterrupted = false;
  enum class Offer : std::uint8_t { None, Stands, Past } _offer = Offer::None;
  // Seconds since a tap that did nothing.
  double _sinceStray = 60;
  LocalStorage _notes;
  // What stands there, as far as it was asked for: some of it counts in every frame.
  mutable std::map<std::string, bool, std::less<>> _known;
  // For each hero
  int _cards = 0;
  bool _hasMoreCards = false;
};

}  // namespace qel
