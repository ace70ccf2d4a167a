#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/rank/model/RankModel.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

struct ShowRank {
  int tabType = 1;
  FIELDS(tabType)
};
inline constexpr View<ShowRank> kRankView{"RankView"};
inline constexpr View<ShowRank> kMythRankView{"mythRankView"};

/// The rankings of the Camp Arena, with a tab for each camp.
struct ShowArenaGroupRank {
  // The camp whose tab is open first.
  std::string playerGroupId;
  FIELDS(playerGroupId)
};
inline constexpr View<ShowArenaGroupRank> kArenaGroupRankView{"ArenaGroupRankView"};

/// The ranking of the World Stage.
inline constexpr View<> kCrossArenaRankView{"CrossArenaRankView"};

struct ShowHeroRank {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr View<ShowHeroRank> kHeroRankView{"heroRankView"};
inline constexpr View<> kHeritageRankView{"HeritageRankView"};

/// Any single ranking, such as that of an activity.
struct ShowSubRank {
  // a RankType
  int type = 0;
  std::string subId;
  // Text keys: the name of the ranking, and the heading above its values.
  std::string title, value;
  FIELDS(type, subId, title, value)
};
inline constexpr View<ShowSubRank> kSubRankView{"SubRankView"};

struct ShowStagePointRank {
  std::string stageType, pointId;
  FIELDS(stageType, pointId)
};
inline constexpr Popup<ShowStagePointRank> kStagePointRankView{"StagePointRankView"};

inline constexpr Event<> EVT_RANK_REQUEST_SUCC{"EVT_RANK_REQUEST_SUCC"};
/// A ranking with a sub id has come. The value is the season of an arena or the map of `myth` that was asked for, ""
/// for other rankings.
inline constexpr Event<std::string> EVT_RANK_REQUESTSUB_SUCC{"EVT_RANK_REQUESTSUB_SUCC"};

/// How a kind of ranking is shown.
struct RankConfig {
  int type;
  // The number that callers pass as ShowRank::tabType.
  int tabNumber;
  // A row of "UnlockSystem"
  const char* unlockId;
  // A text key
  const char* tabText;
  // The heading above the values, a text key; "" where each value has its own unit.
  const char* valueText;
  // Which team the players' cards show: a CombatCmpType, "" for the main team.
  const char* infoType = "";
  // The list to show, where the kind has several.
  const char* subId = "";
};

/// Loads rankings page by page, knows which tabs there are, and sends the player's bows before the leaders.
class RankSystem : public Actor {
 public:
  explicit RankSystem(Client& client);
  /// Called with true when a page has come, with false when there was no answer or a refusal.
  using Came = std::function<void(bool ok)>;

  RankModel& getRankModel() const { return world().get<RankModel>(); }
  bool isServerDataEnough(std::string_view key) const;
  int getMaxArenaRank() const;

  /// Loads the first rows, then shows the rankings; or tells what unlocks them.
  void tryEnter(ShowRank data = {}, std::function<void(const ShowRank&)> gotoView = {});
  void tryEnterMyth();

  /// All tabs, in the order in which they are shown.
  static const std::vector<RankConfig>& tabs();
  std::vector<const RankConfig*> openTabs() const;
  /// A tab's place among the open ones, from 1. For a closed tab, the place of the open one before it, or 0.
  int getRealIndex(int tabNumber) const;
  /// The type of the ranking at a place among the open tabs, from 1; 0 beyond the last.
  int getTypeByRealIndex(int index) const;

  void requestRankData(int type, int start, int end, Came came = {});
  void requestSubRankData(int type, const std::string& subId, int start, int end, Came came = {});
  void requestArenaSubRankData(int type, const std::string& season, int start, int end, Came came = {});
  void requestArenaGroupSubRankData(int type, const std::string& season, const std::string& groupId, int start, int end,
                                    Came came = {});
  void requestMythSubRankData(int type, const std::string& line, int start, int end, Came came = {});
  void requestClubArenaRankData(int type, int start, int end, Came came = {});

  /// Shows how one of the quickest players has won a stage point, with one of his two teams.
  void requestStageRankReport(const std::string& rid, const std::string& pointId, const std::string& teamId);

  void requestWorship(int type, const std::string& targetRid, std::function<void()> done = {});
  void requestSubWorship(int type, const std::string& subId, const std::string& targetRid,
                         std::function<void()> done = {});
  /// Bows before the leader of each ranking, as often as is left today.
  void requestOnekeyWorship(std::function<void()> done = {});
  int bowsLeft() const;

  /// Whether another player leads, bows are left, and the player hasn't looked at the rankings today.
  bool hasRedPointByRankType(int type) const;
  bool hasRedPoint() const;
  /// Whether a ranking has a red point that the player has never seen.
  bool hasFirstRed() const;
  /// Called when the rankings open: the player has seen their red points.
  void noteOpened();
  /// Called when the rankings close: their red points are gone for today.
  void noteClosed();

 private:
  template <class Asked>
  using PageAsk = Ask<Asked, Written<protocol::rank::RankPage>>;
  /// Loads a page of a ranking into the list of `key`. With an answer it calls `tell` and `came(true)`, otherwise only
  /// `came(false)`.
  template <class Asked>
  void ask(const PageAsk<Asked>& ask, const Asked& asked, std::string key, std::function<void()> tell, Came came);
  void showBowReward(const Rewards& rewards, const std::function<void()>& done);
  /// The bows that are left today before the leader of a list; 0 when the player leads it himself.
  int bowsLeft(const std::string& list) const;
  bool hasRedPointFor(const std::string& list) const;
  std::string seenKey(const std::string& list) const;
};

}  // namespace qel
