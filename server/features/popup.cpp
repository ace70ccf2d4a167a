/*
 * Answers a request for posters with one entry for each row of the config table "Poster", leaving
 * out those whose gift code the player has already used. The table is read anew for each request,
 * so using a code hides its poster from the next answer on.
 */
#include "protocol/popup.h"

#include "config/ConfigReader.h"
#include "server/core/Server.h"
#include "server/features/setting/GiftCodes.h"

namespace qel::features {

void popup(Server& server) {
  server.handle(protocol::popup::kGetPosters, [](PlayerData& player) {
    ConfigReader& config = player.world().config();
    Value posters = Value::list();
    for (const std::string& id : config.getKeysOfTable("Poster")) {
      const auto row = config.row<"Poster">(id);
      if (hasUsedCode(player, row["Code"].view())) continue;
      // The rows go out in the order of the table's keys; `priority` is passed on, not used for
      // sorting here.
      posters.push(Value::map({{"id", id},
                               {"name", row["Name"]},
                               {"desc", row["Desc"]},
                               {"button", row["Button"]},
                               {"hero", row["Hero"]},
                               {"priority", row["Priority"]},
                               {"link", row["Link"]},
                               {"url", row["Url"]},
                               {"hasButton", row["HasButton"]},
                               {"x", row["X"]},
                               {"y", row["Y"]}}));
    }
    return protocol::popup::Posters{posters};
  });
}

}  // namespace qel::features
