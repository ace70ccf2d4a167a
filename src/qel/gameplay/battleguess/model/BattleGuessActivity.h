#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/battleguess/model/BattleGuessRecord.h"

namespace qel {

/// The activity of guessing who wins. A few fights are announced each morning and take place in the evening. Whoever
/// bets on the winner is paid.
class BattleGuessActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"Bet_Config"};
  static constexpr const char* kId = "Act_Bet";
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  /// Whether the player can still bet on a fight of today and has enough coins, the currency for guessing.
  bool hasRedPoint() const override;

  /// All fights since the activity began, the latest first.
  std::vector<const BattleGuessRecord*> getHisBetBattleList() const;
  /// The fights of today, or of `daysAgo` days ago.
  std::vector<const BattleGuessRecord*> getFightsOfDay(int daysAgo = 0) const;
  const BattleGuessRecord* getBattleById(std::string_view battleId) const;
  /// The player's bet on a fight; null without one.
  const BattleGuessBet* getHisBattleTimesById(std::string_view battleId) const;
  /// Whether betting is over: the fight has begun or has a winner.
  bool isDecided(const BattleGuessRecord& battle) const;

  struct RewardInfo {
    // Right guesses needed for this reward; 0 for what each wrong guess brings.
    int times = 0;
    std::string reward, translate;
    FIELDS(times, reward, translate)
  };
  std::vector<RewardInfo> getRewardInfo() const;
  int getRightTimes() const { return _rightGuesses; }
  /// Whether there is a fight today on which the player can still bet.
  bool hasOpenFight() const;
  /// Whether the player can still bet, today or on a later day of the activity, so that buying coins makes sense.
  bool canStillGuess() const;
  /// An offer of coins for diamonds.
  struct Offer {
    std::int64_t coins = 0, price = 0;
    // Offers bought today.
    int used = 0;
    // Offers that can be bought a day.
    int most = 0;
    bool soldOut() const { return used >= most; }
  };
  /// The next offer; once all of today are bought, the last one.
  Offer offer() const;

 private:
  std::map<std::string, BattleGuessRecord, std::less<>> _fights;
  std::map<std::string, BattleGuessBet, std::less<>> _bets;
  int _rightGuesses = 0, _offersBought = 0;
};

}  // namespace qel
