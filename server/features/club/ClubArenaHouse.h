#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "protocol/club.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "server/core/Kept.h"
#include "server/core/Server.h"
#include "server/features/battleguess/GuessBoard.h"
#include "server/features/club/ClubArenaPoints.h"
#include "server/features/club/ClubArenaTeams.h"
#include "server/features/club/Clubs.h"
#include "server/neighbours/Contest.h"

namespace qel {

/// What the house knows of the week that was begun last.
struct ClubArenaWeek {
  std::int64_t number = 0;
  bool decided = false;
  // By club
  std::map<std::string, int> leagues;
  FIELDS(number, decided, leagues)
};

/// Somebody who has fought in that week.
struct ClubArenaFighter {
  // With which he stays until Monday.
  std::string club;
  // Steps of the box that were taken.
  int steps = 0;
  // The prize of the club's place was taken, too.
  bool extra = false;
  // Once it is decided:
  int clubRank = 0;
  std::int64_t score = 0;
  FIELDS(club, steps, extra, clubRank, score)
};

/// The Derby: from Monday to Saturday clubs of like strength fight by three odd rules, and on Sunday it is decided.
/// Each league has an order of places a theme; what all members reach there is their club's.
class ClubArenaHouse {
 public:
  explicit ClubArenaHouse(Server& server);
  ClubArenaHouse(const ClubArenaHouse&) = delete;
  ClubArenaHouse& operator=(const ClubArenaHouse&) = delete;

  /// Where somebody stands in that theme among his league; 0 for nowhere.
  int placeOf(const std::string& roleId, const std::string& theme);
  /// 0 while the player's club fights, or the ResultCode to refuse fights with.
  int whyNot(const PlayerData& player) const;
  /// Fights of today.
  std::int64_t timesOfADay() const;
  std::int64_t timesLeft(const PlayerData& player) const;

 private:
  // A row of "UnlockSystem".
  static constexpr const char* kFunction = "ClubArena";
  /// A player's own part: {challengeTimes, paidTimes: those of them that were bought, buyChallengeTimes: today,
  /// clubRank, extra, league, teams: see ClubArenaTeams}
  static inline const std::string kPart = "player.playerClubArena";
  static inline const std::string kTimes = kPart + ".challengeTimes", kPaid = kPart + ".paidTimes",
                                  kBought = kPart + ".buyChallengeTimes";
  /// The id of a report begins with the theme that it was fought by: "3.17".
  static std::pair<std::string, std::string> reportOf(std::string_view id);

  /// Of now: weeks count from Mondays at 05:00.
  struct Week {
    // Server seconds
    std::int64_t number = 0, begins = 0, decided = 0, ends = 0;
  };
  Week week() const;
  const ClubArenaWeek& stored() const;
  /// A row of "ClubArenaSeason".
  RowOf<"ClubArenaSeason"> seasonOf(std::int64_t week) const;
  RowOf<"ClubArenaSeason"> storedSeason() const { return seasonOf(stored().number); }
  bool isTheme(const std::string& theme) const;
  /// The ids of its themes.
  std::vector<std::string> themesOf(std::int64_t week) const;
  /// Does what time has brought: a week begins, or is decided.
  void bringUpToDate();
  void leave();
  /// False for a week that is new.
  bool comeBackTo(std::int64_t number);
  void begin(std::int64_t number);
  void tellThemes() const;
  void decide();
  /// Tells the player's own part what has become of the week.
  void follow(PlayerData& player);
  void followAll();

  /// Of a club in this week; 0 for none.
  int leagueOf(std::string_view clubId) const;
  std::vector<std::string> clubsOf(int league) const;
  /// Whoever has fought stays with his club until Monday.
  std::string clubOf(std::string_view roleId) const;
  Contest& order(int league, const std::string& theme);

  /// The first of the strongest league, by another theme each day.
  GuessBoard::Scene::Card guessAmong();

  /// The best first.
  std::vector<ClubArenaResult> resultsOf(std::string_view roleId, int league);
  std::int64_t sumOf(std::string_view roleId, int league);
  std::vector<ClubArena::Club> table(int league);
  /// The clubs of all leagues that have people in them.
  std::vector<std::pair<std::int64_t, std::string>> ranked();

  /// What waits for a fighter: prizes of the steps that he has reached, and of the club's place.
  struct Box {
    std::vector<std::string> rewards;
    // Reached, or taken before.
    int steps = 0;
  };
  Box boxOf(const std::string& rid);

  int admit(PlayerData& player);
  /// Whoever looks in takes part in all themes, from the last place on.
  void takePart(PlayerData& player);
  /// A ClubArena; with other rivals in one theme.
  Value describe(PlayerData& player, const std::string& otherRivals = {});
  /// One of the week's themes, without its rivals.
  ClubArenaThemeRecord describeTheme(const PlayerData& player, const std::string& theme, int league);
  std::vector<ClubArenaThemeRecord::Rival> rivalsOf(PlayerData& player, const std::string& theme, int league,
                                                    bool others);
  /// What the highest rival whom somebody would rather beat than not would add to their sum.
  int gainOf(const std::string& rid, const ClubArenaThemeRecord& theme, int league);
  void handleRequests();
  AnswerTo<protocol::club::ClubArenaFought> fight(PlayerData& player, const protocol::club::ClubArenaRival& asked);
  AnswerTo<protocol::club::ClubArenaBox> takeBox(PlayerData& player);
  AnswerTo<protocol::club::ClubArenaNow> buyTimes(PlayerData& player);
  AnswerTo<protocol::club::ClubArenaNow> saveTeam(PlayerData& player, const protocol::club::ClubArenaTeam& asked);
  protocol::club::ClubArenaScores scores(const PlayerData& player);
  protocol::club::ClubArenaReports reports(PlayerData& player);
  AnswerTo<protocol::club::ClubArenaReplay> replay(PlayerData& player, const protocol::club::OfReport& asked);

  Server& _server;
  ClubArenaTeams& _teams;
  // The present week alone.
  Kept<ClubArenaWeek> _weeks;
  // By role id
  Kept<ClubArenaFighter> _fighters;
  std::map<std::string, std::unique_ptr<Contest>> _orders;
};

}  // namespace qel
