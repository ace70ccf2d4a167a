/*
 * Loads pages of rankings, sends bows before their leaders and decides which red points show. An
 * answer from RankService is written into the RankList under its key first; then an event goes out
 * or the caller's callback runs, so both find the new rows. Pushed leaders and changes of the
 * player's data update the same lists, which lets bowsLeft() and the red points work without
 * asking the server. The screens report their opening through noteOpened() and their closing
 * through noteClosed(), and need that order.
 */
#include <algorithm>

#include "common/AmountText.h"
#include "config/ConfigReader.h"
#include "qel/base/Events.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/rank/api.h"
#include "qel/gameplay/rank/model/Worship.h"
#include "qel/gameplay/rank/service/RankService.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

using namespace protocol::rank;

namespace {

// The key for whether the player has looked at the rankings today.
constexpr const char* kLooked = "rankRedPoint1";

// The bows of kMythDp are counted in its total ranking, so hasRedPointByRankType() needs that key
// to find it in Worship::lists().
std::string worshipKey(int type) { return type == kMythDp ? kMythTotalRank : listKey(type); }

}  // namespace

const std::vector<RankConfig>& RankSystem::tabs() {
  // The order here is the order of the positions that getRealIndex() counts. It differs from
  // tabNumber: kAdventureStars has number 7 but stands third. The table is static, so the pointers
  // from openTabs() stay valid and can be compared by address.
  static const std::vector<RankConfig> kTabs = {
      {kCombat, 1, "Rank_Main", "Rank_Tab_Combat", "Rank_Value_Combat"},
      {kBlockStar, 2, "Rank_Main", "Rank_Tab_Stars", "Rank_Value_Stars"},
      {kAdventureStars, 7, "Adventure_Stage", "Rank_Tab_Adventure", "Rank_Value_Stars"},
      {kMythDp, 3, "Myth_System", "Rank_Tab_Myth", "Rank_Value_Score", "", "totalRank"},
      {kHeroCombat, 4, "Rank_Main", "Rank_Tab_Hero", "Rank_Value_Combat"},
      {kClub, 5, "Club_System", "Rank_Tab_Club", ""},
      {kRuxFight, 6, "RUX", "Rank_Tab_Rux", "Rank_Value_Score"},
      {kArena, 9, "Arena_System", "Rank_Tab_Arena", "Rank_Value_Combat", "arena"},
      {kClubArena, 8, "ClubArena", "Rank_Tab_ClubArena", "Rank_Value_Score"}};
  return kTabs;
}

RankSystem::RankSystem(Client& client) : Actor(client) {
  get<RankService>().listenLeaders([this](const Leaders& news) {
    // The server names leaders by counter key, which for the total Myth ranking is not the list
    // key. listOf() gives "" for counters without bows, and these are skipped.
    for (const auto& [counter, head] : news.heads.members())
      if (const std::string key = Worship::listOf(counter); !key.empty())
        getRankModel().list(key).syncHeadPlayerRid(head);
    dispatch(EVT_REDPOINT_REFRESH);
  });
  keep(world().get<PlayerSync>().onChange("playerWorship", [this](const Value& worship) {
    // The number is the count of bows already used, and it replaces the old one instead of adding
    // to it.
    for (const auto& [counter, used] : worship["dailyWorship"].members())
      if (const std::string key = Worship::listOf(counter); !key.empty())
        getRankModel().list(key).syncWorshipNum(used.asInt());
  }));
  keep(world().get<PlayerSync>().onDelete("playerWorship", [this](const Value&) {
    // Without the entry there are no used bows, so all lists with bows go back to 0.
    for (const std::string& key : Worship::lists()) getRankModel().list(key).syncWorshipNum(0);
  }));
}

// --- tabs

std::vector<const RankConfig*> RankSystem::openTabs() const {
  std::vector<const RankConfig*> open;
  for (const RankConfig& tab : tabs())
    if (SystemKeeper(world()).isUnlock(tab.unlockId)) open.push_back(&tab);
  return open;
}

// Gives the position from 1 among the open tabs. With Adventure_Stage locked and the tabs around
// it open, number 3 gives 3, because combat, stars and Myth are counted. The locked number 7 gives
// 2, the position of the last open tab before it. An unknown number gives 0.
int RankSystem::getRealIndex(int tabNumber) const {
  const auto open = openTabs();
  int index = 0;
  for (const RankConfig& tab : tabs()) {
    if (std::ranges::find(open, &tab) != open.end()) ++index;
    if (tab.tabNumber == tabNumber) return index;
  }
  return 0;
}

// Goes the other way, from a position to the type of ranking; a position outside 1 to the number
// of open tabs gives 0.
int RankSystem::getTypeByRealIndex(int index) const {
  const auto open = openTabs();
  return index >= 1 && index <= static_cast<int>(open.size()) ? open[static_cast<std::size_t>(index - 1)]->type : 0;
}

void RankSystem::tryEnter(ShowRank data, std::function<void(const ShowRank&)> gotoView) {
  if (const auto unlock = SystemKeeper(world()).isUnlock("Rank_Main"); !unlock) return showTip(unlock.tip);
  if (!gotoView) gotoView = [this](const ShowRank& show) { push(kRankView, show); };
  const auto tab = std::ranges::find_if(tabs(), [&](const RankConfig& one) { return one.tabNumber == data.tabType; });
  // The view opens only after its first page has arrived. The answer comes later than this call
  // returns, so the closure holds its own copies of the data and of gotoView, whose default has to
  // be set before the move.
  const auto enter = [data, gotoView = std::move(gotoView)](bool ok) {
    if (ok) gotoView(data);
  };
  // A tab with a sub-ranking must load that one, since its rows lie under a different key. An
  // unknown tabType falls back to kCombat.
  if (tab != tabs().end() && *tab->subId)
    requestSubRankData(tab->type, tab->subId, 1, RankList::kPage, enter);
  else
    requestRankData(tab == tabs().end() ? kCombat : tab->type, 1, RankList::kPage, enter);
}

void RankSystem::tryEnterMyth() {
  requestRankData(kMythTotalScore, 1, RankList::kPage, [this](bool ok) {
    if (ok) push(kMythRankView, {.tabType = 1});
  });
}

// --- pages

bool RankSystem::isServerDataEnough(std::string_view key) const {
  // True means that more rows can be requested, not that enough are loaded. A ranking that has no
  // list yet gives false.
  const RankList* list = getRankModel().getRankListByType(key);
  return list && list->getDataEnough();
}

int RankSystem::getMaxArenaRank() const { return world().config().constant("Arena_Rank_Num").asInt(); }

// Shared path of the page requests. The key is passed apart from the request, because some
// requests do not name the type under which the rows are kept. On failure the list stays as it
// was, no event goes out, and only `came` hears of it. Both `tell` and `came` may be empty.
template <class Asked>
void RankSystem::ask(const PageAsk<Asked>& ask, const Asked& asked, std::string key, std::function<void()> tell,
                     Came came) {
  get<RankService>().ask(
      ask, asked,
      [this, key = std::move(key), tell = std::move(tell), came](const Written<RankPage>& page) {
        getRankModel().list(key).synchronize(page);
        if (tell) tell();
        if (came) came(true);
      },
      [came] {
        if (came) came(false);
      });
}

void RankSystem::requestRankData(int type, int start, int end, Came came) {
  ask(
      kRankData, {type, start, end}, listKey(type), [this] { dispatch(EVT_RANK_REQUEST_SUCC); }, std::move(came));
}

void RankSystem::requestSubRankData(int type, const std::string& subId, int start, int end, Came came) {
  ask(
      kSubRankData, {type, subId, start, end}, listKey(type, subId), [this] { dispatch(EVT_RANK_REQUESTSUB_SUCC); },
      std::move(came));
}

// The season is part of the key, so seasons do not mix their rows, and the event carries it to
// tell listeners which one arrived.
void RankSystem::requestArenaSubRankData(int type, const std::string& season, int start, int end, Came came) {
  ask(
      kArenaRank, {season, start, end}, listKey(type, season),
      [this, season] { dispatch(EVT_RANK_REQUESTSUB_SUCC, season); }, std::move(came));
}

// The group is sent to the server but is not part of the key. Each camp therefore needs a type of
// its own, or two camps would write into the same list.
void RankSystem::requestArenaGroupSubRankData(int type, const std::string& season, const std::string& groupId,
                                              int start, int end, Came came) {
  ask(
      kArenaGroupRank, {season, groupId, start, end}, listKey(type, season),
      [this, season] { dispatch(EVT_RANK_REQUESTSUB_SUCC, season); }, std::move(came));
}

// The type is used for the key alone; the request names just the line.
void RankSystem::requestMythSubRankData(int type, const std::string& line, int start, int end, Came came) {
  ask(
      kMythLineRank, {line, start, end}, listKey(type, line),
      [this, line] { dispatch(EVT_RANK_REQUESTSUB_SUCC, line); }, std::move(came));
}

// Dispatches no event, so a caller that wants to know of the answer has to pass `came`.
void RankSystem::requestClubArenaRankData(int type, int start, int end, Came came) {
  ask(kClubArenaRank, {start, end}, listKey(type), {}, std::move(came));
}

void RankSystem::requestStageRankReport(const std::string& rid, const std::string& pointId, const std::string& teamId) {
  get<RankService>().ask(
      kStageRankReport, {.rid = rid, .pointId = pointId, .teamId = teamId}, [this, pointId](const Records& fight) {
        watchBattle(client(), fight.records, {.back = Route::to(kHardPointDetailView, {pointId, true})});
      });
}

// --- bows

void RankSystem::showBowReward(const Rewards& rewards, const std::function<void()>& done) {
  for (const Reward& reward : rewards)
    showTip(text("RankRespect_Text4", Value::map({{"num", amountText(reward.amount)}})));
  // Callers that store a new count do so before this method, so listeners that recompute their red
  // points here see it.
  dispatch(EVT_REDPOINT_REFRESH);
  if (done) done();
}

void RankSystem::requestWorship(int type, const std::string& targetRid, std::function<void()> done) {
  get<RankService>().ask(kWorship, {.type = type, .targetRid = targetRid},
                         [this, type, done = std::move(done)](const Bowed& bow) {
                           getRankModel().list(listKey(type)).syncWorshipNum(bow.worshipNum);
                           showBowReward(bow.rewards.read(), done);
                         });
}

void RankSystem::requestSubWorship(int type, const std::string& subId, const std::string& targetRid,
                                   std::function<void()> done) {
  get<RankService>().ask(kSubWorship, {.type = type, .subId = subId, .targetRid = targetRid},
                         [this, type, done = std::move(done)](const Bowed& bow) {
                           getRankModel().list(listKey(type, "totalRank")).syncWorshipNum(bow.worshipNum);
                           showBowReward(bow.rewards.read(), done);
                         });
}

// Unlike the single bows, this stores no count itself; the lists take theirs from the listener on
// playerWorship.
void RankSystem::requestOnekeyWorship(std::function<void()> done) {
  get<RankService>().ask(kOnekeyWorship, {}, [this, done = std::move(done)](const BowedToAll& bow) {
    showBowReward({bow.all_rewards.read()}, done);
  });
}

int RankSystem::bowsLeft() const {
  int left = 0;
  for (const std::string& list : Worship::lists()) left += bowsLeft(list);
  return left;
}

// The key must belong to a list that exists, which RankModel ensures for Worship::lists(). Without
// a known leader, or when the player leads himself, there is nobody to bow before and the result
// is 0.
int RankSystem::bowsLeft(const std::string& key) const {
  const RankList* list = getRankModel().getRankListByType(key);
  const std::string& head = list->getHeadPlayerRid();
  return head.empty() || head == world().get<Player>().getRid() ? 0 : list->getLeaveWorshipNum();
}

bool RankSystem::hasRedPointByRankType(int type) const { return hasRedPointFor(worshipKey(type)); }

bool RankSystem::hasRedPointFor(const std::string& list) const {
  // The order matters: isWorshipped() stops keys without bows before bowsLeft() looks up their
  // list. One look at the rankings turns off the points of all lists for the day, as they share
  // kLooked.
  return Worship::isWorshipped(list) && bowsLeft(list) > 0 && !hasSeenToday(client(), kLooked);
}

bool RankSystem::hasRedPoint() const {
  return std::ranges::any_of(Worship::lists(), [this](const std::string& list) { return hasRedPointFor(list); });
}

// Tells whether a red point is showing in a ranking that noteOpened() has not noted yet.
bool RankSystem::hasFirstRed() const {
  return std::ranges::any_of(Worship::lists(), [this](const std::string& list) {
    return !notesOf(client()).boolean(seenKey(list)) && hasRedPointFor(list);
  });
}

// Has to run before noteClosed(), which makes hasRedPointFor() false for the rest of the day, so
// that nothing would be noted here.
void RankSystem::noteOpened() {
  for (const std::string& list : Worship::lists())
    if (hasRedPointFor(list)) notesOf(client()).set(seenKey(list), true);
}

std::string RankSystem::seenKey(const std::string& list) const { return "RankSystem" + list; }

void RankSystem::noteClosed() {
  // The mark comes before the event, so that listeners already find the red points gone.
  markSeenToday(client(), kLooked);
  dispatch(EVT_REDPOINT_REFRESH);
}

}  // namespace qel
