#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/battleguess/model/BattleGuessRecord.h"

namespace qel {

/// Who stays upright? A few fights hang up each morning, are fought in the evening, and whoever was right is paid.
class BattleGuessActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"Bet_Config"};
  static constexpr const char* kId = "Act_Bet";
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  /// Something of today can still be guessed, and the player has Hunches for it.
  bool hasRedPoint() const override;

  /// All that this run has had, the latest first; those of one evening in the order in which they hang.
  std::vector<const BattleGuessRecord*> getHisBetBattleList() const;
  /// Those that hang up today, or hung there the day before.
  std::vector<const BattleGuessRecord*> getFightsOfDay(int daysAgo = 0) const;
  const BattleGuessRecord* getBattleById(std::string_view battleId) const;
  /// What the player has said; null for nothing.
  const BattleGuessBet* getHisBattleTimesById(std::string_view battleId) const;
  /// It is over, or about to be.
  bool isDecided(const BattleGuessRecord& battle) const;

  struct RewardInfo {
    // Right guesses; 0: what each wrong one brings.
    int times = 0;
    std::string reward, translate;
    FIELDS(times, reward, translate)
  };
  std::vector<RewardInfo> getRewardInfo() const;
  int getRightTimes() const { return _right; }
  /// Today or on another day of the event, so Hunches are still good for something.
  bool canStillGuess() const;
  /// Hunches for Prisms.
  struct Offer {
    std::int64_t hunches = 0, price = 0;
    // Today
    int used = 0;
    // A day
    int most = 0;
    bool soldOut() const { return used >= most; }
  };
  /// The next one; once all are sold, the last.
  Offer offer() const;

 private:
  /// Of today, and the player has said nothing of it.
  bool hasOpenFight() const;

  std::map<std::string, BattleGuessRecord, std::less<>> _fights;
  std::map<std::string, BattleGuessBet, std::less<>> _bets;
  int _right = 0, _dbCoinTimes = 0;
};

}  // namespace qel
