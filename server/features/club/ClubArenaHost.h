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
#include "server/core/Server.h"
#include "server/core/StoredRecords.h"
#include "server/features/battleguess/GuessBoard.h"
#include "server/features/club/ClubArenaPoints.h"
#include "server/features/club/ClubArenaTeams.h"
#include "server/features/club/Clubs.h"
#include "server/neighbours/Contest.h"

namespace qel {

/// The latest week of the club arena, which all clubs share.
struct ClubArenaWeek {
  // The number of the week, see clubWeekOf.
  std::int64_t number = 0;
  // The fights are over, and the rewards for places were given.
  bool decided = false;
  // The leagues of all clubs that take part, by club id; 1 is the league of the strongest clubs.
  std::map<std::string, int> leagues;
  // Ids of the clubs that players have left since Monday, by role id. For a player who has left several, the first one.
  std::map<std::string, std::string> left;
  // The final rankings of clubs, by league. Only leagues in which real players have fought have one. They are stored
  // when the week is decided, because clubs still lose and win members on Sunday, but keep their places.
  std::map<std::string, std::vector<ClubArena::Club>> clubRankings;
  template <class F>
  void fields(F& f) {
    f("number", number), f("decided", decided), f("leagues", leagues), f("left", left), f("tables", clubRankings);
  }
};

/// A real player who has fought in this week.
struct ClubArenaFighter {
  // The club that the player fights for until Monday, even after leaving it.
  std::string club;
  // For how many score steps the player has taken the rewards.
  int steps = 0;
  // The player has taken the reward for the club's place.
  bool extra = false;
  // The club's place and the player's own score in the decided week; both 0 before.
  int clubRank = 0;
  std::int64_t score = 0;
  FIELDS(club, steps, extra, clubRank, score)
};

/// The club arena, called Derby on the screen. Clubs of similar strength form leagues and fight from Monday to Saturday
/// by the rules of the week's three themes. In each league every theme has its own ranking of players, whose places
/// there bring their clubs points. The week is decided when Sunday begins.
class ClubArenaHost {
 public:
  explicit ClubArenaHost(Server& server);
  ClubArenaHost(const ClubArenaHost&) = delete;
  ClubArenaHost& operator=(const ClubArenaHost&) = delete;

  /// The player's place in a theme's ranking; 0 for none.
  int placeOf(const std::string& roleId, const std::string& theme);
  /// 0 while the player can fight for a club, or the ResultCode to refuse fights with.
  int whyNot(const PlayerData& player) const;
  /// How many fights everybody has each day without buying any.
  std::int64_t timesOfADay() const;
  /// How many fights the player has left today.
  std::int64_t timesLeft(const PlayerData& player) const;

 private:
  // A row of "UnlockSystem".
  static constexpr const char* kFunction = "ClubArena";
  /// The player's own data: {challengeTimes: fights left today, paidTimes: how many of them were bought,
  /// buyChallengeTimes: fights bought today, clubRank, extra, league, teams: see ClubArenaTeams}
  static inline const std::string kPart = "player.playerClubArena";
  static inline const std::string kTimes = kPart + ".challengeTimes", kPaid = kPart + ".paidTimes",
                                  kBought = kPart + ".buyChallengeTimes";
  /// Splits a report's id, such as "3.17", into the theme of the fight and the id within that theme.
  static std::pair<std::string, std::string> reportOf(std::string_view id);

  /// A week of the club arena. It begins on Monday at 05:00.
  struct Week {
    // `number` counts weeks. The others are server seconds: when the week begins, when its fights end and the places
    // are fixed, and when the next week begins.
    std::int64_t number = 0, begins = 0, decided = 0, ends = 0;
  };
  /// The present week by the server's clock.
  Week week() const;
  /// The week that was last stored. It may be an earlier one until bringUpToDate runs.
  const ClubArenaWeek& stored() const;
  /// The week's row of "ClubArenaSeason". The rows take turns.
  RowOf<"ClubArenaSeason"> seasonOf(std::int64_t week) const;
  RowOf<"ClubArenaSeason"> storedSeason() const { return seasonOf(stored().number); }
  bool isTheme(const std::string& theme) const;
  /// Ids of the week's themes, which are rows of "ClubArenaTheme".
  std::vector<std::string> themesOf(std::int64_t week) const;
  /// Begins a new week, or ends the fights of the present one, if it is time for that.
  void bringUpToDate();
  /// Ends the stored week, and mails the rewards that nobody has taken.
  void closeWeek();
  /// Restores a week that ended only because the clock was wrong. False when there is none with this number.
  bool comeBackTo(std::int64_t number);
  void begin(std::int64_t number);
  void tellThemes() const;
  /// Ends the week's fights: fixes the clubs' places, and mails the rewards for places in the themes.
  void endFights();
  /// Writes the state of the week into the player's own data.
  void updatePlayer(PlayerData& player);
  /// Calls updatePlayer() for all players who are online. The others are updated at their next request.
  void updateEverybody();
  /// The club's league in this week; 0 when the club takes no part.
  int leagueOf(std::string_view clubId) const;
  /// The ids of all clubs of a league.
  std::vector<std::string> clubsOf(int league) const;
  /// Id of the club for which a player fights in this week: the one for which he has already fought, else the first one
  /// that he has left since Monday, else his present one.
  std::string clubOf(std::string_view roleId) const;
  /// The ranking of players in a theme of this league.
  Contest& contest(int league, const std::string& theme);

  /// Fighters for the guessing game: the best neighbours of the strongest league, in another theme each day.
  GuessBoard::Mode::Candidates chooseGuessFighters();

  /// The player's result in each theme, the best first.
  std::vector<ClubArenaResult> resultsOf(std::string_view roleId, int league);
  /// The player's points in all themes together.
  std::int64_t sumOf(std::string_view roleId, int league);
  /// The clubs of a league with their points, the best first.
  std::vector<ClubArena::Club> clubRanking(int league);
  /// Scores and ids of the clubs in all leagues that have real players, the best first.
  std::vector<std::pair<std::int64_t, std::string>> rankedClubs();

  /// The rewards that a player can take, for score steps and for his club's place.
  struct Box {
    // Rows of "Reward".
    std::vector<std::string> rewards;
    // How many score steps the player has reached. At least as many as he has already taken rewards for.
    int steps = 0;
  };
  Box boxOf(const std::string& rid);

  /// 0 for a player who may use the club arena, or the ResultCode to refuse all its requests with.
  int whyNoEntry(PlayerData& player);
  /// Puts the player at the end of each theme's ranking, unless he is already there.
  void takePart(PlayerData& player);
  /// A ClubArena for the client. `otherRivals` is the theme in which the player gets other rivals; "" for none.
  Value describe(PlayerData& player, const std::string& otherRivals = {});
  /// One of the week's themes, without its rivals.
  ClubArenaThemeRecord describeTheme(const PlayerData& player, const std::string& theme, int league);
  std::vector<ClubArenaThemeRecord::Rival> rivalsOf(PlayerData& player, const std::string& theme, int league,
                                                    bool others);
  /// Points that the player would gain by beating the highest rival whom he is likely to beat; 0 for none.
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
  // Only the present week, under one id.
  StoredRecords<ClubArenaWeek> _weeks;
  // Players who have fought in this week, by role id.
  StoredRecords<ClubArenaFighter> _fighters;
  // Rankings by league and theme, such as "1.3".
  std::map<std::string, std::unique_ptr<Contest>> _contests;
};

}  // namespace qel
