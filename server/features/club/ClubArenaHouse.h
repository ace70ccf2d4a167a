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

/// The latest week of the club arena, which all clubs share.
struct ClubArenaWeek {
  std::int64_t number = 0;
  bool decided = false;
  // By club id; 1 is the league of the strongest clubs.
  std::map<std::string, int> leagues;
  // The club that a player has left since Monday, by role id; of several the first one.
  std::map<std::string, std::string> left;
  // Final tables, by league in which real players have fought. Stored once the week is decided, because clubs still
  // lose and win members on Sunday, but keep their places.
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
  // How many steps of the score have had their prizes taken.
  int steps = 0;
  // The prize of the club's place was taken, too.
  bool extra = false;
  // Both are 0 until the week is decided.
  int clubRank = 0;
  std::int64_t score = 0;
  FIELDS(club, steps, extra, clubRank, score)
};

/// The club arena, called Derby. Clubs of similar strength form leagues and fight from Monday to Saturday by the rules
/// of the week's three themes. In each league every theme has a ranking of its own, and the members' places there bring
/// their club points. The week is decided when Sunday begins.
class ClubArenaHouse {
 public:
  explicit ClubArenaHouse(Server& server);
  ClubArenaHouse(const ClubArenaHouse&) = delete;
  ClubArenaHouse& operator=(const ClubArenaHouse&) = delete;

  /// The player's place in a theme's ranking; 0 for none.
  int placeOf(const std::string& roleId, const std::string& theme);
  /// 0 while the player's club fights, or the ResultCode to refuse fights with.
  int whyNot(const PlayerData& player) const;
  /// Fights that everybody has each day without buying any.
  std::int64_t timesOfADay() const;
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

  /// The present week. It begins on Monday at 05:00.
  struct Week {
    // `number` counts weeks, the others are server seconds.
    std::int64_t number = 0, begins = 0, decided = 0, ends = 0;
  };
  Week week() const;
  const ClubArenaWeek& stored() const;
  /// The week's row of "ClubArenaSeason". The rows take turns.
  RowOf<"ClubArenaSeason"> seasonOf(std::int64_t week) const;
  RowOf<"ClubArenaSeason"> storedSeason() const { return seasonOf(stored().number); }
  bool isTheme(const std::string& theme) const;
  /// Ids of the week's themes, which are rows of "ClubArenaTheme".
  std::vector<std::string> themesOf(std::int64_t week) const;
  /// Begins a new week, or decides the present one, when it is time.
  void bringUpToDate();
  void closeWeek();
  /// Restores a week that ended only because the clock was wrong. False when there is none with this number.
  bool comeBackTo(std::int64_t number);
  void begin(std::int64_t number);
  void tellThemes() const;
  void decide();
  /// Updates the player's own data to the state of the week.
  void updatePlayer(PlayerData& player);
  void updateEverybody();

  /// The club's league in this week; 0 for none.
  int leagueOf(std::string_view clubId) const;
  std::vector<std::string> clubsOf(int league) const;
  /// The club that somebody fights for in this week: the one already fought for, else the first one left since Monday,
  /// else the present one.
  std::string clubOf(std::string_view roleId) const;
  Contest& contest(int league, const std::string& theme);

  /// Fighters for the guessing game: the best of the strongest league, in another theme each day.
  GuessBoard::Scene::Card chooseGuessFighters();

  /// The player's result in each theme, the best first.
  std::vector<ClubArenaResult> resultsOf(std::string_view roleId, int league);
  std::int64_t sumOf(std::string_view roleId, int league);
  std::vector<ClubArena::Club> clubRanking(int league);
  /// Scores and ids of the clubs in all leagues that have real players, the best first.
  std::vector<std::pair<std::int64_t, std::string>> rankedClubs();

  /// What a fighter can take: prizes for steps of the score, and for the club's place.
  struct Box {
    std::vector<std::string> rewards;
    // Steps that the score has reached, or whose prizes were taken before.
    int steps = 0;
  };
  Box boxOf(const std::string& rid);

  int whyNoEntry(PlayerData& player);
  /// Enters the player at the end of each theme's ranking, if not there yet.
  void takePart(PlayerData& player);
  /// A ClubArena for the client. `otherRivals` is a theme whose rivals are chosen anew.
  Value describe(PlayerData& player, const std::string& otherRivals = {});
  /// One of the week's themes, without its rivals.
  ClubArenaThemeRecord describeTheme(const PlayerData& player, const std::string& theme, int league);
  std::vector<ClubArenaThemeRecord::Rival> rivalsOf(PlayerData& player, const std::string& theme, int league,
                                                    bool others);
  /// What the player's score would gain by beating the highest rival who is more likely beaten than not; 0 for none.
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
  // Rankings by league and theme, such as "1.3".
  std::map<std::string, std::unique_ptr<Contest>> _contests;
};

}  // namespace qel
