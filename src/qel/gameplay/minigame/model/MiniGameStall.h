#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// What every game of the Fairground has, whether it is always there or visits for some days: its words, today's plays,
/// its prizes. Cards show it, and the server reckons with it.
struct MiniGameStall {
  std::string id;                // a row of "ClubGame" or of "Activity"
  std::string type;              // a MiniGameType
  std::string name, desc, icon;  // text keys, and a picture
  struct Rule {
    std::string desc, icon;
  };
  std::vector<Rule> rules;
  bool visits = false;

  int left = 0, allowed = 0;  // plays of today, bought ones apart
  bool nextFree = false;      // the last play was cut off, and is begun again for nothing
  bool canPlay() const { return left > 0 || nextFree; }
  int bought = 0, mayBuy = 0;  // today, and how many still
  Amount price;                // of the next one
  int best = 0;
  Value maxReward;            // {code: amount} that it pays today
  Value paid;                 // of it, so far
  double scoreBuff = 0;       // a share that is added to each score
  bool limitReached = false;  // today's prizes are won

  /// A score that wins a prize, the lowest first.
  struct Step {
    int score = 0;
    std::string reward;  // a row of "Reward"; "" for a rosette alone
    std::string single;  // of a long game, which takes all of the day's prizes: for each, when some are gone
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
