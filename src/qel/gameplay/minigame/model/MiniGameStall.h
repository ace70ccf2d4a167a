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

/// What every game of the Fairground has, whether it is always there or visits for some days: its words, today's plays,
/// its prizes. Cards show it, and the server reckons with it.
struct MiniGameStall {
  // A row of "ClubGame" or of "Activity"
  std::string id;
  // a MiniGameType
  std::string type;
  // Text keys, and a picture.
  std::string name, desc, icon;
  struct Rule {
    std::string desc, icon;
  };
  std::vector<Rule> rules;
  bool visits = false;
  // It leaves with this day, and no new plays come.
  bool lastDay = false;

  // Plays of today, bought ones apart.
  int left = 0, allowed = 0;
  // The last play was cut off, and is begun again for nothing.
  bool nextFree = false;
  bool canPlay() const { return left > 0 || nextFree; }
  // Today, and how many still.
  int bought = 0, mayBuy = 0;
  /// No play is left today, and none can be bought.
  bool isClosed() const { return allowed > 0 && !canPlay() && mayBuy == 0; }
  // Of the next one.
  Amount price;
  int best = 0;
  // {code: amount} that it pays today.
  Value maxReward;
  // Of it, so far.
  Value paid;
  // A share that is added to each score.
  double scoreBuff = 0;
  // Today's prizes are won.
  bool limitReached = false;

  /// A score that wins a prize, the lowest first.
  struct Step {
    int score = 0;
    // A row of "Reward"; "" for a rosette alone.
    std::string reward;
    // Of a long game, which takes all of the day's prizes: for each, when some are gone.
    std::string single;
    FIELDS(score, reward, single)
  };
  std::vector<Step> steps;
  /// How many of them a score has reached.
  int reached(int score) const;
};

/// What a game pays on a day, {code: amount}, with the share that each bought play adds.
Value withBoughtPlays(Value maxReward, int allowed, int bought);

/// What the tables alone know, also while the game is away.
MiniGameStall aboutMiniGame(World& world, std::string_view id);
/// Nothing for a game that is not there now.
std::optional<MiniGameStall> miniGameStall(World& world, std::string_view id);

/// The day's prizes grow with the first bought plays, whichever games they are of.
inline constexpr int kPrizesADay = 3;
bool boughtPlayHasPrize(World& world);
/// What a step brings while so many of the day's prizes are left.
Rewards prizeOf(World& world, const MiniGameStall::Step& step, int prizesLeft);

/// What to say where a stall's limit is reached, as a text's key: there may be prizes at others.
const char* whyNoPrize(World& world);

/// Its settings: "ScoreReward", "MaxReward", "MaxScore" and what the game itself needs.
const Value& miniGameSettings(World& world, std::string_view id);

/// All that the wheel has room for, in the order of its cars, also those that are away.
std::vector<std::string> miniGameIds(World& world);

}  // namespace qel
