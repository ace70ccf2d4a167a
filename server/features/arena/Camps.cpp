/*
 * Answers the requests about camps: the list with its head counts, joining a chosen or the
 * recommended camp, and who joined lately. Both ways of joining go through join(), which stores
 * the camp in the player's data and the name in a list that the whole server shares.
 */
#include "server/features/arena/Camps.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "protocol/arena.h"
#include "protocol/develop.h"
#include "qel/gameplay/arena/model/GroupRow.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/People.h"

namespace qel {
namespace {

using namespace protocol::arena;
namespace codes = protocol::develop;

constexpr const char* kCamp = "player.groupId";
constexpr const char* kJoined = "camps.joined";
constexpr std::size_t kRemembered = 5;

Camps describe(Server& server) {
  auto& people = server.get<People>();
  Camps all;
  for (const GroupRow& camp : server.world().config().rows<GroupRow>())
    all.groups.push_back({camp.id, people.inCamp(camp.id)});
  std::ranges::sort(all.groups, {}, &Camp::id);
  // Sorted before, so that a tie goes to the lowest id: with counts of 3, 2 and 2 the second camp
  // is recommended.
  all.recommended = std::ranges::min_element(all.groups, {}, &Camp::count)->id;
  // Neighbours count, too, but only now: the recommended camp is the one with the fewest real players.
  for (int number = 1; number <= Neighbours::kPerTown; ++number) {
    const std::string theirs = Neighbours::campOf(number);
    for (Camp& camp : all.groups) camp.count += camp.id == theirs;
  }
  return all;
}

AnswerTo<OneCamp> join(Server& server, PlayerData& player, const std::string& camp) {
  ConfigReader& config = player.world().config();
  // An empty text counts as no camp. The three checks come before the first write, so a refused
  // player changes nothing.
  if (player.at(kCamp).present() && !player.at(kCamp).text().empty()) return codes::kAlreadyDone;
  if (player.at("player.level").integer() < config.constant("Group_ChooseLevel").integer()) return codes::kLocked;
  if (!config.find<GroupRow>(camp)) return codes::kBadRequest;
  player.set(kCamp, camp);
  // The newest comes first, and older ones follow while there is room. With five stored, the last
  // one drops out.
  Value joined = Value::list({writeFields(Joined{player.at("player.nickname").text(), camp})});
  for (const Value& before : std::as_const(server).secret(kJoined).items())
    if (joined.size() < kRemembered) joined.push(before);
  server.secret(kJoined) = joined;
  return OneCamp{camp};
}

}  // namespace

void camps(Server& server) {
  server.handle(kQueryGroups, [&server](PlayerData&) { return describe(server); });
  server.handle(kEnterGroup,
                [&server](PlayerData& player, const OneCamp& asked) { return join(server, player, asked.groupId); });
  // Nothing is drawn by chance: the player gets the camp that is recommended at this moment.
  server.handle(kRandomJoin,
                [&server](PlayerData& player) { return join(server, player, describe(server).recommended); });
  server.handle(kQueryBroadCast, [&server](PlayerData&) {
    return JoinedLately{readFields<std::vector<Joined>>(std::as_const(server).secret(kJoined))};
  });
}

}  // namespace qel
