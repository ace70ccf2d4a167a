#include "server/features/arena/Camps.h"

#include <algorithm>
#include <map>
#include <utility>

#include "config/ConfigReader.h"
#include "protocol/arena.h"
#include "protocol/develop.h"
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

/// {groups: [{id, count: of people}], recommended: the smallest}
Value tell(Server& server) {
  std::map<std::string, int> counts;
  for (const std::string& id : server.world().config().getKeysOfTable("Group")) counts[id] = 0;
  for (const auto& [role, camp] : server.readAll(kCamp))
    if (const auto found = counts.find(camp.text()); found != counts.end()) ++found->second;
  Value groups = Value::list();
  for (const auto& [id, count] : counts) groups.push(Value::map({{"id", id}, {"count", count}}));
  const auto smallest =
      std::min_element(counts.begin(), counts.end(), [](const auto& a, const auto& b) { return a.second < b.second; });
  return Value::map({{"groups", groups}, {"recommended", smallest->first}});
}

Answer join(Server& server, PlayerData& player, const std::string& camp) {
  ConfigReader& config = player.world().config();
  if (player.at(kCamp).present() && !player.at(kCamp).text().empty()) return Answer::refuse(codes::kAlreadyDone);
  if (player.at("player.level").integer() < config.constant("Group_ChooseLevel").integer())
    return Answer::refuse(codes::kLocked);
  if (config.getRecordById("Group", camp).isNull()) return Answer::refuse(codes::kBadRequest);
  player.set(kCamp, camp);
  Value joined = Value::list({Value::map({{"nickname", player.at("player.nickname")}, {"groupId", camp}})});
  for (const Value& before : std::as_const(server).secret(kJoined).items())
    if (joined.size() < kRemembered) joined.push(before);
  server.secret(kJoined) = joined;
  return Value::map({{"groupId", camp}});
}

}  // namespace

void camps(Server& server) {
  server.handle(kQueryGroups, [&server](Request) { return Answer(tell(server)); });
  server.handle(kEnterGroup,
                [&server](Request request) { return join(server, request.player, request.params["groupId"].text()); });
  server.handle(kRandomJoin, [&server](Request request) {
    return join(server, request.player, tell(server)["recommended"].text());
  });
  server.handle(kQueryBroadCast, [&server](Request) {
    return Answer(Value::map({{"joined", std::as_const(server).secret(kJoined)}}));
  });
}

}  // namespace qel
