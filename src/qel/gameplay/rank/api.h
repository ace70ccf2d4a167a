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

/// The places of the Camp Arena, a tab for each camp.
struct ShowArenaGroupRank {
  // Whose tab is open first.
  std::string playerGroupId;
  FIELDS(playerGroupId)
};
inline constexpr View<ShowArenaGroupRank> kArenaGroupRankView{"ArenaGroupRankView"};

/// Everybody on the World Stage.
inline constexpr View<> kCrossArenaRankView{"CrossArenaRankView"};

struct ShowHeroRank {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr View<ShowHeroRank> kHeroRankView{"heroRankView"};
inline constexpr View<> kHeritageRankView{"HeritageRankView"};

/// Any one list: of an activity, a theme.
struct ShowSubRank {
  // a RankType
  int type = 0;
  std::string subId;
  // Text keys: its name, and what its values are.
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
/// Carries the season or line that was asked for, if any.
inline constexpr Event<std::string> EVT_RANK_REQUESTSUB_SUCC{"EVT_RANK_REQUESTSUB_SUCC"};

/// How each kind of ranking presents itself.
struct RankConfig {
  int type;
  // What callers pass as tabType.
  int tabNumber;
  // A row of "UnlockSystem"
  const char* unlockId;
  // A text key
  const char* tabText;
  // The title above its values; "" where each says it itself.
  const char* valueText;
  // Whose team a player's card shows: a CombatCmpType, "" for the main one.
  const char* infoType = "";
  // Of the kind's list, where it has several.
  const char* subId = "";
};

/// Rankings: asks for them page by page, bows before who leads, and knows which tabs there are.
class RankSystem : public Actor {
 public:
  explicit RankSystem(Client& client);
  /// What became of a page; false when there was no answer or a refusal.
  using Came = std::function<void(bool ok)>;

  RankModel& getRankModel() const { return world().get<RankModel>(); }
  bool isServerDataEnough(std::string_view key) const;
  int getMaxArenaRank() const;

  /// Loads the first rows, then shows the rankings; or says what opens them.
  void tryEnter(ShowRank data = {}, std::function<void(const ShowRank&)> gotoView = {});
  void tryEnterMyth();

  /// In the order in which they are shown.
  static const std::vector<RankConfig>& tabs();
  std::vector<const RankConfig*> openTabs() const;
  /// A tab's place among the open ones; 0 when none stands before it.
  int getRealIndex(int tabNumber) const;
  /// The kind at a place among the open tabs; 0 beyond the last.
  int getTypeByRealIndex(int index) const;

  void requestRankData(int type, int start, int end, Came came = {});
  void requestSubRankData(int type, const std::string& subId, int start, int end, Came came = {});
  void requestArenaSubRankData(int type, const std::string& season, int start, int end, Came came = {});
  void requestArenaGroupSubRankData(int type, const std::string& season, const std::string& groupId, int start, int end,
                                    Came came = {});
  void requestMythSubRankData(int type, const std::string& line, int start, int end, Came came = {});
  void requestClubArenaRankData(int type, int start, int end, Came came = {});

  /// Watches how one of the quickest won a point, with one of the two teams.
  void requestStageRankReport(const std::string& rid, const std::string& pointId, const std::string& teamId);

  void requestWorship(int type, const std::string& targetRid, std::function<void()> done = {});
  void requestSubWorship(int type, const std::string& subId, const std::string& targetRid,
                         std::function<void()> done = {});
  /// All bows that are left today, before whoever leads each ranking.
  void requestOnekeyWorship(std::function<void()> done = {});
  int bowsLeft() const;

  /// Somebody else leads, bows are left, and the rankings were not looked at today.
  bool hasRedPointByRankType(int type) const;
  bool hasRedPoint() const;
  /// The same, for a ranking whose red point was never seen.
  bool hasFirstRed() const;
  /// The player sees the rankings with their red points now, ...
  void look();
  /// ... and has looked at them for today.
  void leave();

 private:
  /// Takes a page into the list of that key, then tells.
  template <class Asked>
  using PageAsk = Ask<Asked, Written<protocol::rank::RankPage>>;
  template <class Asked>
  void ask(const PageAsk<Asked>& ask, const Asked& asked, std::string key, std::function<void()> tell, Came came);
  void bowed(const Rewards& rewards, const std::function<void()>& done);
  /// Before whoever leads that list, by its key; its own leader has none.
  int bowsLeft(const std::string& list) const;
  bool hasRedPointFor(const std::string& list) const;
  std::string seenKey(const std::string& list) const;
};

}  // namespace qel
