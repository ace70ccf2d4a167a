#include "server/features/arena/ArenaLooks.h"

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/StringChecker.h"
#include "protocol/develop.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"

namespace qel {

using protocol::develop::kBadRequest;

Answer changeMotto(Server& server, PlayerData& player, std::string_view part, const std::string& words) {
  const std::int64_t most = player.world().config().constant("Arena_Slogan_MaxWords").integer();
  if (!isPlainText(words) || static_cast<std::int64_t>(utf8Length(words)) > most) return Answer::refuse(kBadRequest);
  const std::string shown = StringChecker(server.world()).checkString(words).text;
  player.set("player." + std::string(part) + ".declareText", shown);
  return Value::map({{"declareText", shown}});
}

Answer changeArenaHead(PlayerData& player, std::string_view part, const std::string& head) {
  if (!PlayerLooks(player.world()).mayWearHead(head)) return Answer::refuse(kBadRequest);
  player.set("player." + std::string(part) + ".headImg", head);
  return Answer();
}

}  // namespace qel
