#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/ActivityRow.h"
#include "server/core/Server.h"

namespace qel {

/// Opens each player's activities when their time comes, and closes them when it is over. What happens in an activity
/// is up to its kind, which is added like this:
///
///   void begin(PlayerData& player, const std::string& path, const ActivityRow& row) {
///     player.set(path + "exchangeAmount", row.activityConfig["amount"]);
///   }
///   server.get<Activities>().add("EXCHANGE", {.begin = begin, .act = exchange});
class Activities {
 public:
  /// `path` is where the activity keeps its data, with a dot behind it; `row` its row of "Activity".
  struct Kind {
    /// Writes all fields that the kind keeps: when one run follows another at once, clients learn only what is written.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> begin = {};
    /// Called once on each day that the activity runs, the first included.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> newDay = {};
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row, const Deed&)> deed = {};
    /// Called when the player logs in or opens the activity's page, because what others have done meanwhile may count.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> refresh = {};
    /// What a player asks for; `param` holds "doActivityType".
    std::function<Answer(PlayerData&, const std::string& path, const ActivityRow& row, const Value& param)> act = {};
    /// Like `act`, but after the activity's end: for what was under way then.
    std::function<Answer(PlayerData&, const ActivityRow& row, const Value& param)> actAfterEnd = {};
    /// Fields in which `look` lists what others do. They are long, so they are not stored with a run that is over. If
    /// the clock comes back to that run, it begins with `look`.
    std::vector<std::string> lists = {};
    /// Called when the activity is over. Mails rewards that were earned and not taken, see mailUnclaimed(), and marks
    /// them as taken: if only a wrong clock has ended the activity, it goes on.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> end = {};
    /// Whether the player may now buy this one of the rows of "Pay" in "ActivityConfig.pay". Without it always.
    std::function<bool(PlayerData&, const std::string& path, const ActivityRow& row, const std::string& payId)> sells =
        {};
    /// Gives the player what was paid for, and returns what has arrived. When the payment comes after the activity's
    /// end, `path` is "", and all of it goes by letter.
    std::function<Value(PlayerData&, const std::string& path, const ActivityRow& row, const std::string& payId)> paid =
        {};
  };

  explicit Activities(Server& server);
  /// Adds the kind of all activities whose row has this "Type".
  void add(std::string type, Kind kind) { _kinds.insert_or_assign(std::move(type), std::move(kind)); }

  /// Opens and closes what is due.
  void openAndClose(PlayerData& player) const;
  /// A debug operation: begins all of the player's activities anew.
  void beginAnew(PlayerData& player) const;
  /// A debug operation: begins an activity now, whenever its turn would be. It runs for its usual time.
  void beginNow(PlayerData& player, const std::string& id) const;
  /// `childId` names a part of that activity, or is "" for itself.
  Answer act(PlayerData& player, const std::string& id, const std::string& childId, const Value& param) const;
  /// Brings up to date what the player sees of an activity; false when it doesn't run.
  bool refresh(PlayerData& player, const std::string& id, const std::string& childId) const;

 private:
  struct Seller {
    const ActivityRow* row = nullptr;
    // "" while the activity doesn't run.
    std::string path;
  };
  /// The activity that sells this row of "Pay", if possible one that runs; without a row for none.
  Seller sellerOf(PlayerData& player, std::string_view payId) const;
  bool sells(PlayerData& player, const std::string& payId) const;
  Value paid(PlayerData& player, const std::string& payId) const;
  const Kind& kindOf(const ActivityRow& row) const;
  void open(PlayerData& player, const std::string& path, const ActivityRow& row, const ActivityWindow& window) const;
  void close(PlayerData& player, const std::string& path, const ActivityRow& row) const;
  void turnDay(PlayerData& player, const std::string& path, const ActivityRow& row) const;
  void openAndCloseIfDue(PlayerData& player) const;
  /// Calls `work` for everything that runs for the player, parts of an activity before the activity itself.
  template <class Work>
  void eachRunning(PlayerData& player, Work work) const;

  std::map<std::string, Kind, std::less<>> _kinds;
};

/// The player's model of the running activity of that row, which must not be a part of another activity.
template <class Kind>
const Kind& modelOf(PlayerData& player, const ActivityRow& row) {
  return dynamic_cast<const Kind&>(*player.world().get<ActivityList>().getActivityById(row.id));
}
/// Mails what was earned in an activity and not taken. `rewards` are entries; without any there is no letter.
void mailUnclaimed(PlayerData& player, const ActivityRow& row, const Value& rewards);
/// Mails the prize for a place in a ranking, once in each run of the activity.
void mailPlacePrize(PlayerData& player, const std::string& path, const ActivityRow& row, int place,
                    const Value& rewards);
/// Changes every running activity of a type, for debug operations. The answer tells when the player has none.
std::string changeRunning(PlayerData& player, std::string_view type,
                          const std::function<void(const std::string& path, const ActivityRow& row)>& change);
/// Adds the entries of a row of "Reward" to others.
void addReward(Value& rewards, PlayerData& player, std::string_view rewardId);

}  // namespace qel
