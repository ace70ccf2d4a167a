/*
 * Opens and closes each player's activities, and hands logins, deeds, requests and purchases to
 * the kind that belongs to an activity's type. A run lives in the player's data under a path from
 * pathOf(), and its `timeStamp` marks it as begun. openAndClose() brings these entries in line
 * with the clock, so requests and purchases call it before they look at anything. open() and
 * close() share the secrets named by endedRuns(), through which a run that begins again gets its
 * data back. A poll does the same for players who ask for nothing, but only when
 * openAndCloseIfDue() finds a change due.
 */
#include "server/features/activity/Activities.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Goods.h"
#include "server/core/Interval.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/features/recharge/Till.h"

namespace qel {

using namespace protocol::activity;
namespace codes = protocol::develop;

namespace {

// Key in PlayerData::secret: the last game day on which the player has logged in.
constexpr const char* kLastLogin = "activities.lookedIn";

/// Key in PlayerData::secret: the data of an activity's runs that are over, by the moment when they began. If the clock
/// is set back to such a run, it goes on with this data, so that the player gets nothing twice.
std::string endedRuns(const std::string& path) { return "activities.left." + path; }

/// When the player's activities have to be checked again. Between `from` and `until`, in server seconds, none begins or
/// ends, except that those in `waiting` begin as soon as the player fulfils their conditions.
struct NextChange {
  explicit NextChange(World&) {}
  // Both are 0 at first, so `now < until` fails and the first poll does a full check.
  std::int64_t from = 0, until = 0;
  std::vector<std::string> waiting;
};

// The trailing dot lets callers append a field name; open() and close() cut it off to reach the
// whole entry. Activity "7" gives kActivityMap + "7.", and its child "3" gives kActivityMap +
// "7.children.3.".
std::string pathOf(const std::string& id, const std::string& childId) {
  return kActivityMap + id + (childId.empty() ? "." : ".children." + childId + ".");
}

}  // namespace

Activities::Activities(Server& server) {
  // A pay id is known even while no activity that sells it runs, whereas buying needs a running
  // one.
  server.get<Till>().add(
      {.knows = [this](PlayerData& player, const std::string& payId) { return sellerOf(player, payId).row != nullptr; },
       .mayBuy = [this](PlayerData& player, const std::string& payId) { return sells(player, payId); },
       .deliver = [this](PlayerData& player, const std::string& payId) { return paid(player, payId); }});
  server.onLogin([this](PlayerData& player) {
    openAndClose(player);
    // An activity that has just begun gets refresh too, after its begin and newDay.
    eachRunning(player, [&](const std::string& path, const ActivityRow& row) {
      if (const Kind& kind = kindOf(row); kind.refresh) kind.refresh(player, path, row);
    });
  });
  // openAndCloseIfDue() looks at starts and ends, not at days, so a player who just stays online
  // gets newDay through this call.
  server.onNewDay([this](PlayerData& player) { openAndClose(player); });
  server.onDeed([this](PlayerData& player, const Deed& deed) {
    const std::int64_t now = player.world().serverMillis();
    eachRunning(player, [&](const std::string& path, const ActivityRow& row) {
      // An activity may be over though openAndClose has not closed it yet. Then nothing counts for it any more.
      if (player.at(path + "timeStamp.finishTs").integer() <= now) return;
      if (const Kind& kind = kindOf(row); kind.deed) kind.deed(player, path, row, deed);
    });
    // Activities that run now got the login above. turnDay() reads this to credit it to one that
    // opens later today.
    if (deed.kind == DeedKind::kLogin) player.secret(kLastLogin) = livedDay(player);
  });
  server.onPoll([this, &server, interval = Interval(10'000)]() mutable {
    if (!interval.due(server.world().serverMillis())) return;
    server.forEverybody([this](PlayerData& player) { openAndCloseIfDue(player); });
  });
}

// A type without a registered kind gets one whose functions are all empty. Such an activity still
// opens and closes, but a function has to be tested before it is called.
const Activities::Kind& Activities::kindOf(const ActivityRow& row) const {
  static const Kind kPlain;
  const auto found = _kinds.find(row.type);
  return found == _kinds.end() ? kPlain : found->second;
}

// Collects the paths before it calls `work`, because `work` may open or close activities and so
// change the map that is being read.
template <class Work>
void Activities::eachRunning(PlayerData& player, Work work) const {
  // Pairs of the path of an activity's data and the activity's id.
  std::vector<std::pair<std::string, std::string>> running;
  for (const auto& [key, data] : player.at("player.activities.activityMap").members()) {
    const std::string id(key);
    // Children come before their parent, so that close() has ended and removed them by the time
    // the parent's data is put aside.
    for (const auto& [child, part] : data["children"].members())
      running.emplace_back(pathOf(id, std::string(child)), child);
    running.emplace_back(pathOf(id, ""), id);
  }
  // An entry whose id has no row in the table is passed over and keeps its data.
  for (const auto& [path, id] : running)
    if (const auto* row = player.world().config().find<ActivityRow>(id)) work(path, *row);
}

// The order of the passes matters. Closing clears `timeStamp`, so the next run of the same
// activity can open in the same call; children need a parent that is open; and turnDay() comes
// last so that whatever has just opened gets its first day.
void Activities::openAndClose(PlayerData& player) const {
  World& world = player.world();
  const std::int64_t now = world.get<TimeUtil>().now();
  eachRunning(player, [&](const std::string& path, const ActivityRow& row) {
    const Value& times = player.at(path + "timeStamp");
    // When the clock was wrong, an activity may have begun later than now. It is closed, because otherwise no other run
    // could begin until then.
    const bool isAhead = world.get<TimeUtil>().isAhead(times["openTs"].integer() / 1000);
    if (isAhead || times["finishTs"].integer() <= now * 1000) close(player, path, row);
  });
  for (const std::string& id : world.config().getKeysOfTable("Activity")) {
    const auto& row = world.config().row<ActivityRow>(id);
    const std::string path = kActivityMap + id + ".";
    if (row.enable != 1 || !player.at(path + "timeStamp").isNull()) continue;
    const ActivityWindow window = activityWindow(world, id);
    // The condition matters for opening alone: a run that has begun goes on to its end even if the
    // condition no longer holds.
    if (!window.holds(now) || !SystemKeeper(world).isConditionReached(row.clientCondition)) continue;
    open(player, path, row, window);
  }
  eachRunning(player, [&](const std::string& path, const ActivityRow& row) {
    // A copy, because open() writes to the player's data while the times are still needed for the
    // next child.
    const Value times = player.at(path + "timeStamp");
    for (const Value& id : row.activityConfig["children"].items()) {
      const std::string part = path + "children." + id.text() + ".";
      const auto& partRow = world.config().row<ActivityRow>(id.view());
      // A child lasts exactly as long as its parent; its own window and condition are not asked.
      // The stored times are milliseconds, but open() takes seconds.
      if (partRow.enable == 1 && player.at(part + "timeStamp").isNull())
        open(player, part, partRow, {times["openTs"].integer() / 1000, times["finishTs"].integer() / 1000});
    }
  });
  eachRunning(player, [&](const std::string& path, const ActivityRow& row) { turnDay(player, path, row); });
}

/// Calls openAndClose only when something may begin or end, because looking at all activities takes a while.
void Activities::openAndCloseIfDue(PlayerData& player) const {
  const std::int64_t now = player.world().get<TimeUtil>().now();
  const auto opens = [&](const std::string& id) {
    const auto& row = player.world().config().row<ActivityRow>(id);
    return bool(SystemKeeper(player.world()).isConditionReached(row.clientCondition));
  };
  const NextChange& known = player.world().get<NextChange>();
  // `from` catches a clock that was set back. With from 1000 and until 5000, a check follows at
  // 900 and at 5000, but at 4999 only if a waiting activity can open.
  if (now >= known.from && now < known.until && std::ranges::none_of(known.waiting, opens)) return;
  openAndClose(player);
  World& world = player.world();
  NextChange& next = world.get<NextChange>();
  next.from = now;
  next.until = std::numeric_limits<std::int64_t>::max();
  next.waiting.clear();
  for (const std::string& id : world.config().getKeysOfTable("Activity")) {
    if (world.config().row<ActivityRow>(id).enable != 1) continue;
    const ActivityWindow window = activityWindow(world, id);
    // With windows from 2000 to 6000 and from 3000 to 9000, `until` becomes 3000 at second 2500:
    // the second start comes before the first end.
    if (now < window.open) next.until = std::min(next.until, window.open);
    if (!window.holds(now)) continue;
    next.until = std::min(next.until, window.finish);
    // openAndClose() has just run, so an activity that is inside its window and still has no
    // `timeStamp` is held back by its condition.
    if (player.at(kActivityMap + id + ".timeStamp").isNull()) next.waiting.push_back(id);
  }
  // beginNow() gives a run an end that differs from its window's, so the stored ends count as
  // well.
  eachRunning(player, [&](const std::string& path, const ActivityRow&) {
    next.until = std::min(next.until, player.at(path + "timeStamp.finishTs").integer() / 1000);
  });
}

// The runs are removed without close(), so no kind's `end` is called and their data is not put
// aside.
void Activities::beginAnew(PlayerData& player) const {
  player.remove("player.activities.activityMap");
  openAndClose(player);
}

// The new run is as long as the window but starts now: at second 2500, a window from 1000 to 4000
// gives a run from 2500 to 5500. Neither `enable` nor the condition is asked, and a run in
// progress is dropped without its `end`.
void Activities::beginNow(PlayerData& player, const std::string& id) const {
  const ActivityWindow turn = activityWindow(player.world(), id);
  const std::int64_t now = player.world().get<TimeUtil>().now();
  player.remove(kActivityMap + id);
  open(player, kActivityMap + id + ".", player.world().config().row<ActivityRow>(id),
       {now, now + turn.finish - turn.open});
  // Opens the children of the new run and gives it its first newDay.
  openAndClose(player);
}

void Activities::open(PlayerData& player, const std::string& path, const ActivityRow& row,
                      const ActivityWindow& window) const {
  // The key is the opening moment in milliseconds, the same value that close() passes as openTs.
  const Value before = takeInterrupted(player.secret(endedRuns(path)), window.open * 1000);
  // This replaces the whole entry, so it has to come before the fields below are set.
  if (before.isMap()) player.set(path.substr(0, path.size() - 1), before);
  player.set(
      path + "timeStamp",
      Value::map({{"openTs", window.open * 1000}, {"finishTs", window.finish * 1000}, {"dailyReset", row.reset == 1}}));
  player.set(path + "todayOpen", true);
  const Kind& kind = kindOf(row);
  // A resumed run went through begin when it first opened, so it gets refresh instead.
  if (const auto& start = before.isMap() ? kind.refresh : kind.begin) start(player, path, row);
}

void Activities::close(PlayerData& player, const std::string& path, const ActivityRow& row) const {
  const std::string whole = path.substr(0, path.size() - 1);
  // A run that starts ahead of the clock is closed as well, but it need not be over; then `end` is
  // not called.
  const bool isOver = player.at(path + "timeStamp.finishTs").integer() <= player.world().serverMillis();
  const Kind& kind = kindOf(row);
  // Comes before the copy is made, so that what `end` notes in the run's data is kept with it.
  if (kind.end && isOver) kind.end(player, path, row);
  // `day` stays in the copy, so that a resumed run does not get newDay again for the same day.
  Value left = player.at(whole);
  // If the clock is set back to this run, open() writes these fields anew, so they needn't be stored.
  for (const char* field : {"timeStamp", "todayOpen"}) left.erase(field);
  // A resumed run comes back without these fields and goes through refresh, not begin.
  for (const std::string& field : kind.lists) left.erase(field);
  keepInterrupted(player.secret(endedRuns(path)), player.at(path + "timeStamp.openTs").integer(), std::move(left));
  player.remove(whole);
}

/// Calls Kind::newDay once a day. The first call may come in the middle of a day, when a new level of the player opens
/// the activity.
void Activities::turnDay(PlayerData& player, const std::string& path, const ActivityRow& row) const {
  // `before` is 0 for a run that has not had a day yet. Such a run gets newDay even when the clock
  // was set back.
  const std::int64_t now = livedDay(player), before = player.at(path + "day").integer();
  if (before == now) return;
  const auto& time = player.world().get<TimeUtil>();
  // The clock was set back to an earlier day, for which newDay was called already.
  if (before != 0 && time.today() != now) return;
  // Set before newDay is called, so that the kind already finds the new day in the data.
  player.set(path + "day", now);
  const Kind& kind = kindOf(row);
  if (kind.newDay) kind.newDay(player, path, row);
  // The player has logged in today before the activity opened. That login counts for it, too.
  if (before == 0 && kind.deed && std::as_const(player).secret(kLastLogin).integer() == now)
    kind.deed(player, path, row, {DeedKind::kLogin});
}

// False means that the id is unknown or that the activity does not run for this player. A running
// one whose kind has no refresh still gives true.
bool Activities::refresh(PlayerData& player, const std::string& id, const std::string& childId) const {
  openAndClose(player);
  ConfigReader& config = player.world().config();
  const auto* row = config.find<ActivityRow>(childId.empty() ? id : childId);
  const std::string path = pathOf(id, childId);
  if (!config.find<ActivityRow>(id) || !row || player.at(path + "timeStamp").isNull()) return false;
  if (const Kind& kind = kindOf(*row); kind.refresh) kind.refresh(player, path, *row);
  return true;
}

Answer Activities::act(PlayerData& player, const std::string& id, const std::string& childId,
                       const Value& param) const {
  openAndClose(player);
  const auto* row = player.world().config().find<ActivityRow>(childId.empty() ? id : childId);
  if (!row) return Answer::refuse(codes::kBadRequest);
  const BaseActivity* whole = player.world().get<ActivityList>().getActivityById(id);
  const BaseActivity* activity = whole && !childId.empty() ? whole->getSubActivityById(childId) : whole;
  // actAfterEnd gets no path, because close() removes a run's data when it ends.
  const Kind& kind = kindOf(*row);
  // `activity` is null whenever `whole` is, so the first test also guards `whole->isOpen()`. A
  // child can be used only while its parent is open, too.
  if (!activity || !whole->isOpen() || !activity->isOpen())
    return kind.actAfterEnd ? kind.actAfterEnd(player, *row, param) : Answer::refuse(codes::kNoTimesLeft);
  return kind.act ? kind.act(player, pathOf(id, childId), *row, param) : Answer::refuse(codes::kBadRequest);
}

// Several activities may list the same pay id. The first open one wins and is returned with its
// path. If none is open, the result has the row of the last one that lists it and an empty path;
// if none lists it, the row is null.
Activities::Seller Activities::sellerOf(PlayerData& player, std::string_view payId) const {
  ConfigReader& config = player.world().config();
  Seller seller;
  for (const std::string& id : config.getKeysOfTable("Activity")) {
    const auto& row = config.row<ActivityRow>(id);
    const auto& sold = row.activityConfig["pay"].items();
    if (std::ranges::none_of(sold, [&](const Value& one) { return one.view() == payId; })) continue;
    seller.row = &row;
    const BaseActivity* running = player.world().get<ActivityList>().getActivityById(id);
    if (running && running->isOpen()) return {&row, pathOf(id, "")};
  }
  return seller;
}

// A kind without `paid` sells nothing. One without `sells` lets the player buy whatever its row
// lists for as long as it runs.
bool Activities::sells(PlayerData& player, const std::string& payId) const {
  openAndClose(player);
  const Seller seller = sellerOf(player, payId);
  if (seller.path.empty()) return false;
  const Kind& kind = kindOf(*seller.row);
  return kind.paid && (!kind.sells || kind.sells(player, seller.path, *seller.row, payId));
}

// `payId` has to be one that an activity lists and whose kind has `paid`. When no such activity
// runs any more, the kind gets an empty path.
Value Activities::paid(PlayerData& player, const std::string& payId) const {
  openAndClose(player);
  const Seller seller = sellerOf(player, payId);
  return kindOf(*seller.row).paid(player, seller.path, *seller.row, payId);
}

// Leaves no mark that the mail was sent, so a second call with the same rewards sends a second
// mail.
void mailUnclaimed(PlayerData& player, const ActivityRow& row, const Value& rewards) {
  if (rewards.size() == 0) return;
  const Value all = writeFields(RewardSystem::mergeRewards({readFields<Rewards>(rewards)}));
  sendMail(player, "Mail_Activity_Goal", Value::map({{"activityId", row.id}}), all);
}

void mailPlacePrize(PlayerData& player, const std::string& path, const ActivityRow& row, int place,
                    const Value& rewards) {
  // `isPaid` belongs to the run's data, so the prize is sent once per run. Empty rewards do not
  // set it, and a later call can still pay.
  if (rewards.size() == 0 || player.at(path + "isPaid").boolean()) return;
  player.set(path + "isPaid", true);
  sendMail(player, "Mail_Activity_Rank", Value::map({{"activityId", row.id}, {"rank", place}}), rewards);
}

// Returns an empty text when at least one activity was changed, otherwise a sentence that says why
// nothing happened.
std::string changeRunning(PlayerData& player, std::string_view type,
                          const std::function<void(const std::string& path, const ActivityRow& row)>& change) {
  const std::vector<const BaseActivity*> running = player.world().get<ActivityList>().getActivitysByType(type);
  for (const BaseActivity* activity : running)
    change(pathOf(activity->getId(), ""), player.world().config().row<ActivityRow>(activity->getId()));
  return running.empty() ? "Nothing of that kind runs for you now." : "";
}

// Changes `rewards` in place; the player is needed only for the world in which the reward is
// looked up.
void addReward(Value& rewards, PlayerData& player, std::string_view rewardId) {
  append(rewards, rewardContent(player.world(), rewardId));
}

}  // namespace qel
