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

/// Opens activities for each player when their time comes, and closes them when it is over. What happens in one is its
/// kind's to say; each brings its own:
///
///   void begin(PlayerData& player, const std::string& path, const ActivityRow& row) {
///     player.set(path + "exchangeAmount", row.activityConfig["amount"]);
///   }
///   server.get<Activities>().add("EXCHANGE", {.begin = begin, .act = exchange});
class Activities {
 public:
  /// `path` is where the activity keeps its data, with a dot behind it; `row` its row of "Activity".
  struct Kind {
    /// Writes all that the kind keeps: where one run follows another at once, clients learn only what is written.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> begin = {};
    /// Once on each day that it runs, the first included.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> newDay = {};
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row, const Deed&)> deed = {};
    /// The player logs in or opens its page: what others have done meanwhile may count.
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> look = {};
    /// What a player asks for; `param` holds "doActivityType".
    std::function<Answer(PlayerData&, const std::string& path, const ActivityRow& row, const Value& param)> act = {};
    /// The same, when the activity does not run any more: for what was under way at its end.
    std::function<Answer(PlayerData&, const ActivityRow& row, const Value& param)> late = {};
    /// Fields in which `look` lists what others do. They are long, so a run that is over is kept without them, and one
    /// to which the clock comes back begins with a look.
    std::vector<std::string> lists = {};
    /// It is over: whatever was earned and not taken goes by letter, and is taken from then on. A wrong date may have
    /// ended it, and it goes on. See postLeft().
    std::function<void(PlayerData&, const std::string& path, const ActivityRow& row)> end = {};
    /// It sells what "ActivityConfig.pay" names, rows of "Pay". May this be bought now? Left out: always.
    std::function<bool(PlayerData&, const std::string& path, const ActivityRow& row, const std::string& payId)> sells =
        {};
    /// Money has come: hands out what it was for, and answers with what arrived. Who pays late, when it is over and
    /// `path` is "", gets all of it by letter.
    std::function<Value(PlayerData&, const std::string& path, const ActivityRow& row, const std::string& payId)> paid =
        {};
  };

  explicit Activities(Server& server);
  /// By the "Type" of its rows.
  void add(std::string type, Kind kind) { _kinds.insert_or_assign(std::move(type), std::move(kind)); }

  /// Opens and closes what is due.
  void openAndClose(PlayerData& player) const;
  /// For makers: all that runs for the player begins anew.
  void beginAnew(PlayerData& player) const;
  /// For makers: it runs from now on, for as long as it always does, whenever its turn would be.
  void beginNow(PlayerData& player, const std::string& id) const;
  /// `childId` names a part of that activity, or is "" for itself.
  Answer act(PlayerData& player, const std::string& id, const std::string& childId, const Value& param) const;
  /// Brings up to date what the player sees of it; false when it doesn't run.
  bool look(PlayerData& player, const std::string& id, const std::string& childId) const;

 private:
  struct Seller {
    const ActivityRow* row = nullptr;
    // "" while it doesn't run.
    std::string path;
  };
  /// One that runs, if there is one.
  Seller sellerOf(PlayerData& player, std::string_view payId) const;
  bool sells(PlayerData& player, const std::string& payId) const;
  Value paid(PlayerData& player, const std::string& payId) const;
  const Kind& kindOf(const ActivityRow& row) const;
  void open(PlayerData& player, const std::string& path, const ActivityRow& row, const ActivityWindow& window) const;
  void close(PlayerData& player, const std::string& path, const ActivityRow& row) const;
  void turnDay(PlayerData& player, const std::string& path, const ActivityRow& row) const;
  void settleWhatIsDue(PlayerData& player) const;
  /// Parts before the whole.
  template <class Work>
  void eachRunning(PlayerData& player, Work work) const;

  std::map<std::string, Kind, std::less<>> _kinds;
};

/// What client and server know of a running activity of that row, which is no part of another one.
template <class Kind>
const Kind& modelOf(PlayerData& player, const ActivityRow& row) {
  return dynamic_cast<const Kind&>(*player.world().get<ActivityList>().getActivityById(row.id));
}
/// What was earned in an activity and never taken, by letter; nothing when there is nothing. `rewards` are entries.
void postLeft(PlayerData& player, const ActivityRow& row, const Value& rewards);
/// The prize of a place in a ranking, by letter. A run has one.
void postPlace(PlayerData& player, const std::string& path, const ActivityRow& row, int place, const Value& rewards);
/// Changes every activity of a type that runs for the player. Makers read the answer, which tells when there is none.
std::string changeRunning(PlayerData& player, std::string_view type,
                          const std::function<void(const std::string& path, const ActivityRow& row)>& change);
/// Adds the entries of a row of "Reward" to others.
void addReward(Value& rewards, PlayerData& player, std::string_view rewardId);

}  // namespace qel
