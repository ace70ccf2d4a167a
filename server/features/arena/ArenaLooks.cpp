/*
 * Checks a player's motto or portrait and stores it in the data of one arena, where arenaSide
 * later prefers it to the player's general one; refused input leaves the stored value as it was.
 */
#include "server/features/arena/ArenaLooks.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "server/core/Words.h"

namespace qel {

using protocol::develop::kBadRequest;

AnswerTo<protocol::arena::MottoNow> changeMotto(Server& server, PlayerData& player, std::string_view part,
                                                const std::string& words) {
  const auto shown = wordsForOthers(server, words, player.world().config().constant("Arena_Slogan_MaxWords").integer());
  if (!shown) return kBadRequest;
  player.set("player." + std::string(part) + ".declareText", *shown);
  // Answers with the text that wordsForOthers gave back, which is also the stored one.
  return protocol::arena::MottoNow{*shown};
}

int changeArenaHead(PlayerData& player, std::string_view part, const std::string& head) {
  if (!PlayerLooks(player.world()).mayWearHead(head)) return kBadRequest;
  player.set("player." + std::string(part) + ".headImg", head);
  return 0;
}

}  // namespace qel
