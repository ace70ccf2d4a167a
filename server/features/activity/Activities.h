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
    /// Called when the activity begins. Must write all fields that the kind keeps: when one run directly follows
    /// another, clients are only told of fields that were written.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> begin = {};
    /// Called once on each day on which the activity runs, also on the first one.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> newDay = {};
    /// Called for everything that the player does while the activity runs.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row, const Deed&)> deed = {};
    /// Updates the activity's data when the player logs in or opens the activity's page, since other players may have
    /// changed something, such as places in a ranking.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> refresh = {};
    /// Answers a request of the player. `param` holds the operation, "doActivityType", and its parameters.
    std::function<Answer(PlayerData&, const std::string& path, const ActivityRow& row, const Value& param)> act = {};
    /// Like `act`, but for requests that come after the activity's end, such as the result of a fight that began
    /// before.
    std::function<Answer(PlayerData&, const ActivityRow& row, const Value& param)> actAfterEnd = {};
    /// Fields in which `refresh` lists what other players do. They are long, so they are not stored with a run that is
    /// over. If the clock is set back to that run, `refresh` writes them again.
    std::vector<std::string> lists = {};
    /// Called when the activity is over. Must mail rewards that were earned and not taken, see mailUnclaimed(), and
    /// mark them as taken: if only a wrong clock has ended the activity, it may go on later.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> end = {};
    /// Whether the player may buy something now: `payId` is one of the rows of "Pay" in "ActivityConfig.pay". Without
    /// this function the player always may.
    std::function<bool(PlayerData&, const std::string& path, const ActivityRow& row, const std::string& payId)> sells =
        {};
    /// Gives the player what he has paid for, and returns the entries of these rewards. When the payment comes after
    /// the activity's end, `path` is "", and the function must mail the rewards.
    std::function<Value(PlayerData&, const std::string& path, const ActivityRow& row, const std::string& payId)> paid =
        {};
  };

  explicit Activities(Server& server);
  /// Adds the kind of all activities whose row has this "Type".
  void add(std::string type, Kind kind) { _kinds.insert_or_assign(std::move(type), std::move(kind)); }

  /// Opens the player's activities whose time has come, and closes those whose time is over.
  void openAndClose(PlayerData& player) const;
  /// A debug operation: begins all of the player's present activities again, without their progress.
  void beginAnew(PlayerData& player) const;
  /// A debug operation: begins an activity now, whatever its dates are. It runs for its usual time.
  void beginNow(PlayerData& player, const std::string& id) const;
  /// Answers a request of the player about an activity, or about its part `childId` if that is not "".
  Answer act(PlayerData& player, const std::string& id, const std::string& childId, const Value& param) const;
  /// Updates the data that the player has of an activity; false when the activity doesn't run.
  bool refresh(PlayerData& player, const std::string& id, const std::string& childId) const;

 private:
  struct Seller {
    const ActivityRow* row = nullptr;
    // Where the activity keeps its data; "" while it doesn't run.
    std::string path;
  };
  /// The activity that sells this row of "Pay", if possible one that runs. `row` is null when no activity sells it.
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

/// The player's model of the activity of this row, which must run and must not be a part of another activity.
template <class Kind>
const Kind& modelOf(PlayerData& player, const ActivityRow& row) {
  return dynamic_cast<const Kind&>(*player.world().get<ActivityList>().getActivityById(row.id));
}
/// Mails rewards that the player has earned in an activity and not taken. Without any entries in `rewards` there is no
/// mail.
void mailUnclaimed(PlayerData& player, const ActivityRow& row, const Value& rewards);
/// Mails the prize for a place in a ranking, once in each run of the activity.
void mailPlacePrize(PlayerData& player, const std::string& path, const ActivityRow& row, int place,
                    const Value& rewards);
/// For debug operations: calls `change` for each running activity of a type. Returns "", or a message when the player
/// has no such activity.
std::string changeRunning(PlayerData& player, std::string_view type,
                          const std::function<void(const std::string& path, const ActivityRow& row)>& change);
/// Adds the entries of a row of "Reward" to `rewards`.
void addReward(Value& rewards, PlayerData& player, std::string_view rewardId);

}  // namespace qel
