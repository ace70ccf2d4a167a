#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// What wheel, cards and server know of a game, whether it is always there or runs for some days as an activity: its
/// texts, today's plays, its prizes.
struct MiniGameState {
  // A row of "ClubGame" or of "Activity"
  std::string id;
  // a MiniGameType
  std::string type;
  // Text keys of name and description, and a picture.
  std::string name, desc, icon;
  struct Rule {
    std::string desc, icon;
  };
  std::vector<Rule> rules;
  // The game is an activity that lasts some days. Other games are always there.
  bool isActivity = false;
  // The activity ends within 24 hours.
  bool lastDay = false;

  // Plays that are left today, and plays that a day has without bought ones.
  int left = 0, allowed = 0;
  // The last play was cut off, so the next one costs nothing.
  bool nextFree = false;
  bool canPlay() const { return left > 0 || nextFree; }
  // Plays bought today, and how many more can be bought.
  int bought = 0, mayBuy = 0;
  /// No play is left today, and none can be bought.
  bool isClosed() const { return allowed > 0 && !canPlay() && mayBuy == 0; }
  // The price of the next bought play.
  Amount price;
  // The player's best score.
  int best = 0;
  // The most that the game pays today, {code: amount}.
  Value maxReward;
  // What the game has paid today, {code: amount}.
  Value paid;
  // The share that the player's club adds to each score: 0.1 for a tenth.
  double scoreBuff = 0;
  // Today's prizes of this game are won. Only a bought play may still win one.
  bool limitReached = false;

  /// A score that wins a prize.
  struct Step {
    int score = 0;
    // A row of "Reward"; "" when the score only earns a rosette on the card.
    std::string reward;
    // A row of "Reward", only for games whose `reward` takes all of the day's prizes at once. When some of them are
    // already won, each one that is left pays this instead.
    std::string single;
    FIELDS(score, reward, single)
  };
  // The lowest score first.
  std::vector<Step> steps;
  /// How many steps a score has reached.
  int reachedSteps(int score) const;
};

/// The most that a game pays a day, {code: amount}, when `bought` plays are added to the `allowed` ones.
Value withBoughtPlays(Value maxReward, int allowed, int bought);

/// Only what the tables say of the game. Works also for an activity that doesn't run now.
MiniGameState miniGameFromTables(World& world, std::string_view id);
/// What the tables and the player's data say of the game. Empty for an activity that doesn't run now.
std::optional<MiniGameState> presentMiniGame(World& world, std::string_view id);

/// Prizes that a player can win a day, all games together. Each bought play adds one, up to as many again.
inline constexpr int kPrizesADay = 3;
/// Whether a play that is bought now could still win a prize today.
bool boughtPlayHasPrize(World& world);
/// What a step pays while `prizesLeft` of the day's prizes are left.
Rewards prizeOf(World& world, const MiniGameState::Step& step, int prizesLeft);

/// The key of the text that says why a game pays nothing more today. It also says whether other games still pay.
const char* whyNoPrize(World& world);

/// A game's settings in the tables: "ScoreReward", "MaxReward", "MaxScore" and what the game itself needs.
const Value& miniGameSettings(World& world, std::string_view id);

/// The ids of all games, also of activities that don't run now: rows of "ClubGame" first, then of "Activity".
std::vector<std::string> miniGameIds(World& world);

}  // namespace qel
