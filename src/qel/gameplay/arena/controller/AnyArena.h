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

/// What the screens that all arenas share ask of the one they serve: tries, a second fight, the way back. It also shows
/// its fights, from the records to the card with both sides.
///
/// Screens reach it by its type: arenaOf(client(), data.type).getChallengeTime().
class AnyArena : public Actor {
 public:
  AnyArena(Client& client, ArenaSystemType type) : Actor(client), _type(type) {}
  using Done = std::function<void()>;

  ArenaSystemType type() const { return _type; }

  /// Nobody fights now: a season is over, and the next one has not begun.
  virtual bool isResting() const = 0;
  /// When new tries of `time` can be used: at once, or after the rest that a season has come to by then. In server
  /// seconds.
  virtual std::int64_t getNextFights(std::int64_t time) const { return time; }

  // --- tries
  virtual int getChallengeTime() const = 0;
  virtual int getMaxChallengeTime() const = 0;
  // Of today
  virtual int getBuyChallengeTimes() const = 0;
  /// In diamonds, when so many were bought before; 0 when no more are sold.
  virtual int getBuyChallengeCost(int times) const = 0;
  virtual std::string getTicketId() const { return {}; }
  int getTicketCount() const;
  /// Calls back when they are there.
  virtual void requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) = 0;
  /// Before every fight. Runs `done` as soon as there is a try: at once, or after the player has bought one, with a
  /// ticket if he has any and that pays for this fight.
  void withChallengeTime(bool isWipe, Done done, bool useTicket = true);

  // --- fights
  /// Nobody spends a try unknowing on a fight that is as good as lost: runs `fight` at once, or after the player has
  /// said yes.
  void askBeforeFight(const ArenaReport::Side& own, const ArenaReport::Side& rival, Done fight);
  /// The player's team as it stands here now; where nobody keeps that, as it stood `then`.
  virtual const ArenaReport::Side& ownSide(const ArenaReport::Side& then) const { return then; }
  static bool isHopeless(const ArenaReport::Side& own, const ArenaReport::Side& rival);
  /// The rival of one of the reports again, wherever he stands now.
  virtual void requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) = 0;
  /// Shows a fight. After one of the player's own challenges comes the card with both sides; one that is only watched
  /// leads `back`, or to the reports.
  virtual void enterBattle(const ArenaFight& fight, ArenaBattleFrom from, Route back = {});
  void showResult(const ArenaFight& fight);
  /// Where its fights take place, as Place names it.
  std::string scenery() const;
  /// Out of the battle's scene, to this arena.
  void leave(bool toReports = false);

  // --- reports
  using Reports = std::function<void(std::vector<ArenaReport> own, std::vector<ArenaReport> great)>;
  /// The player's last fights and the best of today; the own ones count as read.
  virtual void requestArenaReport(Reports done) = 0;
  /// Watches one of them.
  virtual void requestReport(const std::string& reportId) = 0;
  /// A GameEnvType, which is also the TeamType of who fights here: the chat finds the player's reports by it.
  virtual std::string_view environment() const = 0;
  /// As players' cards are asked for from here.
  virtual std::string infoType() const { return "arena"; }
  /// Which of his teams it was, in an arena for which one has several.
  virtual Value infoExtra(const ArenaReport::Side&) const { return {}; }
  /// On which tab the list of reports opens again after one was watched; 0 when it was left.
  int reportTab = 0;
  /// Lost ones that were new when the list was opened, and not watched since. The server counts all as read by then.
  std::set<std::string> newReports;
  /// "2 h ago".
  std::string getReportTimeStr(std::int64_t timestamp) const;
  /// "3 d 4 h": the two largest units.
  std::string getRankTimeStr(std::int64_t seconds) const;

  // --- what the cards say
  /// "MidnightTea", with whatever else tells who that is.
  virtual std::string nameOf(const ArenaReport::Side& side) const { return side.nickname; }
  /// "Place 187": where a side stood before the fight, or stands since.
  virtual std::string standing(const ArenaReport::Side& side, bool before) const;
  /// "156": the same in short, for large letters.
  std::string place(const ArenaReport::Side& side) const;
  /// The grade that a fight has brought the side to; "" for the same as before.
  virtual std::string newGrade(const ArenaReport::Side&) const { return {}; }
  /// What the list of reports tells of a rival besides; "" for nothing.
  virtual std::string aboutOf(const ArenaReport::Side&) const { return {}; }
  /// What the list of reports tells of one of the player's own fights, below the rival's name.
  virtual std::string storyOf(const ArenaReport& report, bool attacked) const;
  /// Whether that list sets the days apart.
  virtual bool hasReportDays() const { return false; }
  /// Every report that the player hasn't seen is marked, not only those of places lost.
  virtual bool marksAllReports() const { return false; }
  /// "187 → 156"; "" for who stays.
  virtual std::string moveOf(const ArenaReport::Side& side) const;
  /// Whether the fight has brought the side up.
  virtual bool hasRisen(const ArenaReport::Side& side) const;

  /// What would help the team that has lost: the best first.
  virtual std::vector<GrowthTip> growthTips() const;
  /// What is ready to be taken after a victory.
  virtual Rewards waiting() const { return {}; }
  /// A text key: what somebody without words of his own says.
  virtual std::string usualWords() const { return "Arena_Slogan_Ours"; }
  std::string wordsOf(const ArenaReport::Side& side) const {
    return side.declareText.empty() ? text(usualWords()) : side.declareText;
  }

  // --- the player's puppet in this arena
  virtual std::string getHeadImg() const = 0;
  virtual void requestChangePlayerImage(const std::string& headImg) = 0;
  /// What it says to rivals; "" for the usual words.
  virtual std::string getDeclareText() const = 0;
  virtual void requestChangeDeclare(const std::string& words, Done done) = 0;

 protected:
  /// Where its fights take place: a row with StageBattleConfig and Background, such as a season's.
  virtual const Value& scene() const = 0;
  virtual Route home(bool toReports) const = 0;

 private:
  ArenaSystemType _type;
};

}  // namespace qel
