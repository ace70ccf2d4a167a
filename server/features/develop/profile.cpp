// Name and slogan.
#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/setting/model/PlayerName.h"
#include "server/core/Words.h"
#include "server/features/develop/Develop.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/People.h"

namespace qel::develop {
std::string refusedName(Server& server, PlayerData& player, const std::string& name) {
  if (std::string problem = qel::refusedName(player.world(), name); !problem.empty()) return problem;
  const std::vector<std::string> owners = server.get<People>().lookalikes(name);
  const bool taken =
      std::any_of(owners.begin(), owners.end(), [&](const std::string& role) { return role != player.roleId(); });
  return taken ? "Name_Taken" : "";
}

namespace {

/// {nickname} -> {} or {errorCode: text key}. The first change is free.
Answer rename(Server& server, Request request) {
  World& world = request.player.world();
  const std::string name = request.params["nickname"].text();
  if (const std::string refused = refusedName(server, request.player, name); !refused.empty())
    return Value::map({{"errorCode", refused}});
  const int changes = world.get<Bag>().getTimes(TimeRecordType::kChangeName);
  const bool free = changes < world.config().constant("PlayerChangeNameFreeTimes").integer();
  const std::int64_t price = free ? 0 : world.config().constant("Player_RenamePrice").integer();
  if (const int code = spend(request.player, {{std::string(CurrencyIdKind::kDiamond), price}}))
    return Answer::refuse(code);
  request.player.set(kPlayer + "nickname", name);
  server.get<Neighbours>().makeWay(name);
  request.player.add(kPlayer + "timeRecord." + std::string(TimeRecordType::kChangeName) + ".time", 1);
  return Value::map();
}

}  // namespace

void profile(Server& server) {
  server.handle(kChangePlayerName, [&server](Request request) { return rename(server, request); });
  server.handle(kChangePlayerSlogan, [&server](Request request) {
    const std::int64_t most = request.player.world().config().constant("Player_SloganLength").integer();
    const auto slogan = wordsForOthers(server, request.params["slogan"], most);
    if (!slogan) return Answer::refuse(kBadRequest);
    request.player.set(kPlayer + "slogan", *slogan);
    return Answer();
  });
}

}  // namespace qel::develop
