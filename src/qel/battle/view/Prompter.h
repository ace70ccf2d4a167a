#pragma once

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
    // Notes on this device, with the role's id before them.
    LocalStorage& storage;
    std::string role;
    // Recipes and the combo's bar are explained later, or by a guide.
    bool isNewcomer = false, explainsBar = true;
    // Somebody else plays it, too, and nobody has time to read.
    bool isLive = false;
  };
  /// What only the screen knows.
  struct Moment {
    // The player plays, and no lesson speaks.
    bool byHand = true;
    // Hands reach the cards.
    bool isOpen = true;
    // The player has left the turn to the rival.
    bool isDone = false;
    // A script plays, and has not come to what the player may do.
    bool watches = false;
    // Somebody else speaks.
    bool isPaused = false;
    // A newcomer is shown what to touch.
    bool reminds = false;
    // Everybody waits: for the player to do something, or also for a finger that reads.
    bool rests = false, stands = false;
    // A tap that outlasts a turn, or waits for all cards.
    const Tap* kept = nullptr;
    // What the combo's bar is for.
    std::string_view hint = {};
  };
  explicit Prompter(Table table) : _table(std::move(table)) {}

  /// A text's key, or words that have none; an empty one makes room for what else is to be told. Answers what is read.
  const std::string& say(std::string_view key, const Value& params = {});
  /// Once for ever, on this device: `told` is the note of it.
  void sayOnce(std::string_view key, const char* told);
  /// After every event: why a turn has ended is known only then.
  void follow(const Moment& moment);
  /// The words that stand there, after so many seconds.
  std::string now(double seconds, const Moment& moment);

  // Seconds after which whoever looks at the cards may wonder who waits for whom.
  static constexpr double kWonders = 2.5;
  // Notes of who has done that, and knows what it is for.
  static constexpr const char *kHasHitGold = "_battle_timing", *kHasInterrupted = "_battle_interrupt";

 private:
  const BattleModel& battle() const { return _table.battle; }
  const BattlePlayerModel& own() const { return *battle().player(_table.player); }
  bool isOwnTurn() const { return whyNotOpen(battle(), own()) == WhyNot::Nothing; }
  std::string text(std::string_view key, const Value& params = {}) const { return _table.strings.get(key, params); }
  bool isRead(std::string_view key) const { return _read.contains(key); }
  bool isKnown(const char* what) const { return _table.storage.boolean(_table.role + what); }
  bool isPast() const;
  void explainTheirs(WhyNot before, const Moment& moment);
  void explainHands(const Moment& moment);
  std::string standing(const Moment& moment);
  std::string whenComes(const Tap& tap) const;
  std::string lesson(const Moment& moment);
  bool mayInterrupt() const;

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
  // For each hero
  int _cards = 0;
  bool _hasMoreCards = false;
};

}  // namespace qel
