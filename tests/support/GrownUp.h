#pragma once

#include <utility>

#include "qel/launch/login/LoginSystem.h"
#include "qel/utils/LocalStorage.h"
#include "support/HonestRequests.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {

/// Ann, to whom everything is open: she has won the campaign, and what the features' requests need to find fills their
/// screens. For programs that are linked with all requests.cpp.
struct GrownUp : TestClient {
  explicit GrownUp(TestOptions options = {})
      : TestClient(newPlayer().with("player.level", 60).with(wonAll()), asAnn(std::move(options))) {
    for (const std::string& id : testConfig().getKeysOfTable("Item")) player().set("player.bag." + id + ".count", 25);
    // She can pay most prices, as those who play for weeks can.
    player().set("player.bag.IR_Gold.count", 250000);
    player().set("player.bag.IR_Diamond.count", 1200);
    for (const HonestRequests* feature : HonestRequests::all()) {
      // Bob, whom she knows, comes by: that stores what the last feature needed, before the next one builds on it.
      server().request("2_1", kRequestPlayerInfo);
      if (feature->needs.player) feature->needs.player(player());
      if (feature->needs.server) feature->needs.server(server());
      if (feature->needs.screens) feature->needs.screens(server());
    }
    // The entrance is behind her; its screens still show what it said.
    client().get<LoginSystem>().requestLogin(Value::map({{"account", "tester"}, {"password", "secret"}}), [](auto&) {});
    run(1);
    // A door that shines until it is opened for the first time.
    client().storage().set("EquipSystemFirstOpen1_1", true);
  }

 private:
  static TestOptions asAnn(TestOptions options) {
    options.role = "1_1";
    options.web = [](const HttpRequest& request) -> std::optional<HttpAnswer> {
      if (request.url.find("/announce") == std::string::npos) return {};
      return HttpAnswer{.status = 200, .body = R"({"announce": "New scenery has arrived.\nMind the wet paint."})"};
    };
    return options;
  }
};

}  // namespace qel
