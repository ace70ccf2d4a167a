#include "server/features/arena/Camps.h"

#include <algorithm>
#include <map>
#include <utility>

#include "config/ConfigReader.h"
#include "protocol/arena.h"
#include "protocol/develop.h"
#include "qel/gameplay/arena/model/GroupRow.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::arena;
namespace codes = protocol::develop;

constexpr const char* kCamp = "player.groupId";
constexpr const char* kJoined = "camps.joined";
constexpr std::size_t kRemembered = 5;

Camps describe(Server& server) {
  std::map<std::string, int> counts;
  for (const GroupRow& camp : server.world().config().rows<GroupRow>()) counts[camp.id] = 0;
  for (const auto& [role, camp] : server.readAll(kCamp))
    if (const auto found = counts.find(camp.text()); found != counts.end()) ++found->second;
  Camps all;
  for (const auto& [id, count] : counts) all.groups.push_back({id, count});
  all.recommended = std::ranges::min_element(all.groups, {}, &Camp::count)->id;
  // Neighbours are no less of a camp's company; which camp needs somebody, people alone decide.
  for (int number = 1; number <= Neighbours::kTown; ++number)
    for (Camp& camp : all.groups) camp.count += camp.id == Neighbours::campOf(number);
  return all;
}

AnswerTo<OneCamp> join(Server& server, PlayerData& player, const std::string& camp) {
  ConfigReader& config = player.world().config();
  if (player.at(kCamp).present() && !player.at(kCamp).text().empty()) return codes::kAlreadyDone;
  if (player.at("player.level").integer() < config.constant("Group_ChooseLevel").integer()) return codes::kLocked;
  if (!config.find<GroupRow>(camp)) return codes::kBadRequest;
  player.set(kCamp, camp);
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
  server.handle(kRandomJoin,
                [&server](PlayerData& player) { return join(server, player, describe(server).recommended); });
  server.handle(kQueryBroadCast, [&server](PlayerData&) {
    return JoinedLately{readFields<std::vector<Joined>>(std::as_const(server).secret(kJoined))};
  });
}

}  // namespace qel
