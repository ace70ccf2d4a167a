// Name and slogan.
#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/setting/model/NameChange.h"
#include "qel/gameplay/setting/model/PlayerName.h"
#include "server/core/Words.h"
#include "server/features/develop/Develop.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/People.h"

namespace qel::develop {
// Returns why the player can't take the name, or an empty string if nothing speaks against it. The
// rules for names come first, so other players are looked up just for a name that passes them.
std::string refusedName(Server& server, PlayerData& player, const std::string& name) {
  if (std::string problem = qel::refusedName(player.world(), name); !problem.empty()) return problem;
  const std::vector<std::string> owners = server.get<People>().lookalikes(name);
  // The player's own role doesn't count, so a name that resembles one's present name isn't refused
  // for that.
  const bool taken = std::ranges::any_of(owners, [&](const std::string& role) { return role != player.roleId(); });
  return taken ? "Name_Taken" : "";
}

namespace {

AnswerTo<Renamed> rename(Server& server, PlayerData& player, const std::string& name) {
  const NameChange rules(player.world());
  // Both checks run before the loop starts, and the first reason found is the answer. It goes out
  // as a Renamed with a text, while a failed payment answers with a code; neither changes the
  // name.
  for (const std::string& refused : {rules.refusal(name), refusedName(server, player, name)})
    if (!refused.empty()) return Renamed{refused};
  const Amount price{std::string(CurrencyIdKind::kDiamond), rules.price()};
  if (const int code = spend(player, {price})) return code;
  player.set(kPlayer + "nickname", name);
  server.get<Neighbours>().freeName(name);
  player.add(kPlayer + "timeRecord." + std::string(TimeRecordType::kChangeName) + ".time", 1);
  return Renamed{};
}

}  // namespace

void profile(Server& server) {
  server.handle(kChangePlayerName,
                [&server](PlayerData& player, const NewName& asked) { return rename(server, player, asked.nickname); });
  server.handle(kChangePlayerSlogan, [&server](PlayerData& player, const NewSlogan& asked) -> int {
    const std::int64_t most = player.world().config().constant("Player_SloganLength").integer();
    // What is stored is the text that wordsForOthers() returns, not the one asked for. Without a
    // result the old slogan stays.
    const auto slogan = wordsForOthers(server, asked.slogan, most);
    if (!slogan) return kBadRequest;
    player.set(kPlayer + "slogan", *slogan);
    return 0;
  });
}

}  // namespace qel::develop
