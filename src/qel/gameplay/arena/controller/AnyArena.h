#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/arena/keys.h"

namespace qel {

struct GrowthTip;

/// The base class of all arenas: what their common screens need, such as tries, a second fight and the way back. It
/// also shows the arena's fights, up to the popup with the result.
///
/// Screens get an arena by its type: arenaOf(client(), data.type).getChallengeTime().
class AnyArena : public Actor {
 public:
  AnyArena(Client& client, ArenaSystemType type) : Actor(client), _type(type) {}
  using Done = std::function<void()>;

  ArenaSystemType type() const { return _type; }

  /// Nobody fights now: a season is over, and the next one has not begun.
  virtual bool isResting() const = 0;
  /// When the player can use tries that he gets at `time`: at once, or after the rest between two seasons. Both times
  /// are server seconds.
  virtual std::int64_t getNextFights(std::int64_t time) const { return time; }

  // --- tries
  virtual int getChallengeTime() const = 0;
  virtual int getMaxChallengeTime() const = 0;
  // How many tries the player has bought today.
  virtual int getBuyChallengeTimes() const = 0;
  /// The price of the next try in diamonds, after `times` were bought; 0 when no more are sold.
  virtual int getBuyChallengeCost(int times) const = 0;
  /// The item that can pay for tries; "" for none.
  virtual std::string getTicketId() const { return {}; }
  int getTicketCount() const;
  /// Buys tries. `done` runs when the player has them.
  virtual void requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) = 0;
  /// Call this before every fight. `done` runs as soon as the player has a try: at once, or after he has bought one.
  /// `useTicket` lets him pay with a ticket.
  void withChallengeTime(bool isWipe, Done done, bool useTicket = true);

  // --- fights
  /// Asks the player before a fight that he will almost surely lose. `fight` runs at once, or after he has agreed.
  void askBeforeFight(double ownCombat, const ArenaReport::Side& rival, Done fight);
  /// The combat of the player's team in this arena now. It may have grown since the last fight.
  virtual double ownCombat() const;
  static bool isHopeless(double ownCombat, const ArenaReport::Side& rival);
  /// Tells whether the player has a fair chance against the rival that the arena's screen selects first. If not,
  /// tutorials don't lead newcomers there.
  virtual void askIfFair(std::function<void(bool fair)> tell) { tell(true); }
  /// Fights the rival of a report again, at his present place.
  virtual void requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) = 0;
  /// Replays a fight. After the player's own challenge comes the popup with the result. A fight that is only watched
  /// leads to `back`, or to the reports.
  virtual void enterBattle(const ArenaFight& fight, ArenaBattleFrom from, Route back = {});
  void showResult(const ArenaFight& fight);
  /// Where the arena's fights take place, as the class Backdrop names it.
  std::string scenery() const;
  /// Leaves the battle for this arena, or for its reports.
  void leave(bool toReports = false);

  // --- reports
  using Reports = std::function<void(std::vector<ArenaReport> own, std::vector<ArenaReport> great)>;
  /// Asks for the reports of the player's last fights and of today's best. The player's own then count as read.
  virtual void requestArenaReport(Reports done) = 0;
  /// Replays the fight of a report.
  virtual void requestReport(const std::string& reportId) = 0;
  /// The arena's GameEnvType, which is also its TeamType. The chat finds the player's reports by it.
  virtual std::string_view environment() const = 0;
  /// The showType for players' cards that are opened from this arena.
  virtual std::string infoType() const { return "arena"; }
  /// For players' cards: which team a side had, in arenas where a player has several.
  virtual Value infoExtra(const ArenaReport::Side&) const { return {}; }
  /// The tab on which the list of reports opens again after a replay; 0 when the player has closed the list.
  int reportTab = 0;
  /// Ids of reports that were new when the list was opened, and that the player has not watched since. For the server
  /// they count as read.
  std::set<std::string> newReports;
  /// "2 h ago".
  std::string getReportTimeStr(std::int64_t timestamp) const;
  /// "3 d 4 h": the two largest units.
  std::string getRankTimeStr(std::int64_t seconds) const;

  // --- texts of popups and reports
  /// The name of a side: "MidnightTea", in some arenas with the player's town.
  virtual std::string nameOf(const ArenaReport::Side& side) const { return side.nickname; }
  /// "Place 187": the side's place before the fight, or after it.
  virtual std::string standingText(const ArenaReport::Side& side, bool before) const;
  /// "156": the side's place in short, for large letters.
  std::string placeText(const ArenaReport::Side& side) const;
  /// The grade that a fight has brought the side to; "" for the same as before.
  virtual std::string newGrade(const ArenaReport::Side&) const { return {}; }
  /// The side's grade and its place in that grade; "" in arenas without grades.
  virtual std::string gradeText(const ArenaReport::Side&) const { return {}; }
  /// What the list of reports tells of one of the player's own fights, below the rival's name.
  virtual std::string reportText(const ArenaReport& report, bool attacked) const;
  /// Whether the list of reports separates the days.
  virtual bool hasReportDays() const { return false; }
  /// Whether the list of reports marks all reports that the player hasn't seen, not only those of lost places.
  virtual bool marksAllReports() const { return false; }
  /// "187 → 156": how the side's place has changed; "" if it hasn't.
  virtual std::string rankChangeText(const ArenaReport::Side& side) const;
  /// Whether the side has a better place or grade since the fight.
  virtual bool hasRisen(const ArenaReport::Side& side) const;

  /// What would help the team that has lost: the best first.
  virtual std::vector<GrowthTip> growthTips() const;
  /// The rewards that the player can claim now.
  virtual Rewards claimableRewards() const { return {}; }
  /// A text key: the motto of players who have not written their own.
  virtual std::string defaultMotto() const { return "Arena_Slogan_Ours"; }
  std::string mottoOf(const ArenaReport::Side& side) const {
    return side.declareText.empty() ? text(defaultMotto()) : side.declareText;
  }

  // --- how the player appears in this arena
  virtual std::string getHeadImg() const = 0;
  virtual void requestChangePlayerImage(const std::string& headImg) = 0;
  /// The player's motto, which his rivals read; "" for defaultMotto().
  virtual std::string getDeclareText() const = 0;
  virtual void requestChangeDeclare(const std::string& words, Done done) = 0;

 protected:
  /// The row that sets up the arena's battles, with StageBattleConfig and Background; a season's row, for example.
  virtual const Value& battleSetup() const = 0;
  /// Leads from a battle to the arena's main screen, with `toReports` also to its list of reports.
  virtual Route wayBack(bool toReports) const = 0;

 private:
  ArenaSystemType _type;
};

}  // namespace qel
