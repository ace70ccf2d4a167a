// Records of fights, as a server sends them to be watched.
#include "battleview/BattleOnScreen.h"
#include "fuzz/guided/Guided.h"
#include "fuzz/guided/Screen.h"

namespace qel {

std::vector<std::string> seeds() {
  std::vector<std::string> all;
  for (BattleSetup setup : {battleOf(1), battleOf(2), battleOfHeroes()}) {
    const auto fought = session(std::move(setup));
    fought->simulator().run();
    all.push_back(writeJson(fought->records().dumpRecords()));
  }
  return all;
}

void tryOut(std::string_view input) {
  static std::unique_ptr<TestClient> client;
  if (!client) client = std::make_unique<TestClient>();
  const JsonResult read = parseJson(input);
  bool isWell = runOrRecover(*client, [&] { watchBattle(client->client(), read.value); });
  for (int frame = 0; frame < 60; ++frame)
    isWell &= runOrRecover(*client, [&] {
      client->clock().advance(0.2);
      client->client().step(0.2f);
    });
  // After an exception the player is elsewhere.
  if (!isWell) client = nullptr;
}

}  // namespace qel
