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

/// The server has sent new data of the club arena.
inline constexpr Event<> EVT_CLUBARENA_REFRESH{"EVT_CLUBARENA_REFRESH"};

/// The club arena, called Derby on the screen: its data and its requests.
class ClubArenaSystem : public AnyArena {
 public:
  explicit ClubArenaSystem(Client& client);

  const ClubArena& getClubArena() const { return _arena; }
  RowOf<"ClubArenaSeason"> getSeasonConfig() const;
  const ClubArenaThemeRow& getThemeConfig(std::string_view themeId) const;
  /// Somebody has attacked the player since he last opened the reports.
  bool hasNewBattleReport() const;
  bool hasRedPoint() const;

  /// Whether the player fights for a club in this week. That may be one that he has left: he fights for it until
  /// Monday.
  bool hasClub() const;
  /// Opens the club arena, or for a player without a club the clubs to join.
  void tryEnter();
  /// Tells the player why his club takes no part in this week's fights; "" when it takes part.
  std::string getWhyNot() const;
  void requestGetMainInfo(Done done = {});
  /// The combat of the player's team in a theme.
  double combatIn(std::string_view themeId) const;
  /// Asks for other rivals in a theme.
  void requestRivals(const std::string& themeId);
  void requestFight(const std::string& themeId, const ClubArenaThemeRecord::Rival& rival);
  /// Shows the rewards of all fights since the last call in one tip.
  void showEarned();
  /// Takes the rewards for the score steps that the player has reached, and on Sunday the one for the club's place.
  void requestTakeBox();
  void requestSelfRankInfo(std::function<void(const protocol::club::ClubArenaScores& scores)> done);
  void requestSaveTeam(const std::string& themeId, const std::vector<std::string>& heroes, Done done);

  bool isResting() const override { return _arena.state != ClubArenaSeasonType::kFight; }
  int getChallengeTime() const override { return _arena.challengeTimes; }
  int getMaxChallengeTime() const override;
  int getBuyChallengeTimes() const override { return _arena.buyTimes; }
  int getBuyChallengeCost(int times) const override;
  void requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) override;
  /// Fights the last rival again, whichever id is given. Other rivals are chosen in ClubArenaRivalsView.
  void requestArenaRevenge(const std::string&, ArenaBattleFrom) override { requestFight(_theme, _rival); }
  double ownCombat() const override { return combatIn(_theme); }
  void requestArenaReport(Reports done) override;
  void requestReport(const std::string& reportId) override;
  /// Shows a fight with its theme's background, also a fight of other players.
  void enterBattle(const ArenaFight& fight, ArenaBattleFrom from, Route back = {}) override;
  std::string_view environment() const override { return GameEnvType::kClubArena; }
  std::string infoType() const override { return "clubArena"; }
  Value infoExtra(const ArenaReport::Side& side) const override { return Value::map({{"themeId", side.stage}}); }
  std::string getHeadImg() const override;
  /// A line of the reports: attack or defence, when, in which theme, against which club, and who won.
  std::string reportText(const ArenaReport& report, bool attacked) const override;
  bool hasReportDays() const override { return true; }
  bool marksAllReports() const override { return true; }
  /// Suggests only to choose another team for the theme, because each theme has a team of its own.
  std::vector<GrowthTip> growthTips() const override;
  void requestChangePlayerImage(const std::string&) override {}
  std::string getDeclareText() const override { return {}; }
  void requestChangeDeclare(const std::string&, Done) override {}

 protected:
  const Value& battleSetup() const override;
  Route wayBack(bool toReports) const override;

 private:
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> done = {}) {
    send(ask.opcode, writePresent(params), [done = std::move(done)](const Value& data) {
      if (done) done(readFields<Reply>(data));
    });
  }
  /// Stores the arena's data from the answer before `done` runs.
  void send(int opcode, Value params, std::function<void(const Value& data)> done);
  ClubArena _arena;
  // The theme of the fight on the screen.
  std::string _theme;
  // The rival of the player's last fight.
  ClubArenaThemeRecord::Rival _rival;
  // Rewards of fights that showEarned has not shown yet.
  Rewards _earned;
};

}  // namespace qel
