#pragma once

#include <utility>

#include "support/HonestRequests.h"
#include "support/TestClient.h"

namespace qel {

/// Ann, to whom everything is open: she has won the campaign, and what the features' requests need to find fills their
/// screens. For programs that are linked with all requests.cpp.
struct GrownUp : TestClient {
  explicit GrownUp(TestOptions options = {}) : TestClient(who(), asAnn(std::move(options))) {
    server().request("2_1", kRequestPlayerInfo);  // Bob, whom she knows
    for (const std::string& id : testConfig().getKeysOfTable("Item")) player().set("player.bag." + id + ".count", 25);
    for (const HonestRequests* feature : HonestRequests::all()) {
      if (feature->needs.player) feature->needs.player(player());
      if (feature->needs.server) feature->needs.server(server());
    }
    run(1);
  }

 private:
  static NewPlayer who() {
    NewPlayer ann = newPlayer().with("player.level", 60);
    ConfigReader& config = testConfig();
    for (const std::string& point : config.getKeysOfTable("StagePoint")) {
      const std::string map = config.getRecordById("StagePoint", point)["Map"].text();
      ann.with("player.stages." + map + ".points." + point + ".isPass", true);
    }
    return ann;
  }
  static TestOptions asAnn(TestOptions options) {
    options.role = "1_1";
    return options;
  }
};

}  // namespace qel
