#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "config/RowOf.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "qel/gameplay/club/model/ClubArenaThemeRow.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The Derby has moved on: places, tries, rivals.
inline constexpr Event<> EVT_CLUBARENA_REFRESH{"EVT_CLUBARENA_REFRESH"};

/// The Derby for its screens.
class ClubArenaSystem : public AnyArena {
 public:
  explicit ClubArenaSystem(Client& client);

  const ClubArena& getClubArena() const { return _arena; }
  RowOf<"ClubArenaSeason"> getSeasonConfig() const;
  const ClubArenaThemeRow& getThemeConfig(std::string_view themeId) const;
  /// Somebody has attacked since the player last looked at the reports.
  bool hasNewBattleReport() const;
  bool hasRedPoint() const;

  /// In a club, or in none since a fight for one: that counts until Monday.
  bool hasClub() const;
  /// Opens the Derby. Whoever is in no club is led to the doors first.
  void tryEnter();
  /// Why the club takes no part in this week; "" when it does.
  std::string getWhyNot() const;
  void requestGetMainInfo(Done done = {});
  /// Others to fight with in a theme.
  void requestRivals(const std::string& themeId);
  void requestFight(const std::string& themeId, const ClubArenaThemeRecord::Rival& rival);
  /// Once back from the fights: what they have brought.
  void showEarned();
  void requestTakeBox();
  void requestSelfRankInfo(std::function<void(const protocol::club::ClubArenaScores& scores)> done);
  void requestSaveTeam(const std::string& themeId, const std::vector<std::string>& heroes, Done done);

  bool isResting() const override { return _arena.state != ClubArenaSeasonType::kFight; }
  int getChallengeTime() const override { return _arena.challengeTimes; }
  int getMaxChallengeTime() const override;
  int getBuyChallengeTimes() const override { return _arena.buyTimes; }
  int getBuyChallengeCost(int times) const override;
  void requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) override;
  /// The last rival again. Others are fought where they stand on the boards.
  void requestArenaRevenge(const std::string&, ArenaBattleFrom) override { requestFight(_theme, _rival); }
  void requestArenaReport(Reports done) override;
  void requestReport(const std::string& reportId) override;
  /// On the stage of the theme by which it was fought, whoever it was.
  void enterBattle(const ArenaFight& fight, ArenaBattleFrom from, Route back = {}) override;
  std::string_view environment() const override { return GameEnvType::kClubArena; }
  std::string infoType() const override { return "clubArena"; }
  Value infoExtra(const ArenaReport::Side& side) const override { return Value::map({{"themeId", side.stage}}); }
  std::string getHeadImg() const override;
  /// By which theme it was fought, against which club, and how we took it.
  std::string storyOf(const ArenaReport& report, bool attacked) const override;
  bool hasReportDays() const override { return true; }
  bool marksAllReports() const override { return true; }
  /// Each theme has a team of its own: only another choice surely helps there.
  std::vector<GrowthTip> growthTips() const override;
  void requestChangePlayerImage(const std::string&) override {}
  std::string getDeclareText() const override { return {}; }
  void requestChangeDeclare(const std::string&, Done) override {}

 protected:
  const Value& scene() const override;
  Route home(bool toReports) const override;

 private:
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> done = {}) {
    send(ask.opcode, writePresent(params), [done = std::move(done)](const Value& data) {
      if (done) done(readFields<Reply>(data));
    });
  }
  /// What the answer tells of the Derby is known before `done` runs.
  void send(int opcode, Value params, std::function<void(const Value& data)> done);
  ClubArena _arena;
  // Of the fight on the screen.
  std::string _theme;
  // Of the player's last fight.
  ClubArenaThemeRecord::Rival _rival;
  Rewards _earned;
};

}  // namespace qel
