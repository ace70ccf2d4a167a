#pragma once

#include <utility>

#include "qel/launch/login/LoginSystem.h"
#include "qel/utils/LocalStorage.h"
#include "support/HonestRequests.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {

/// A player for whom all features are open: she has won the whole campaign, and her data and the server's contain what
/// each feature's screens need to show something. Works only in programs that are linked with all requests.cpp.
struct ExperiencedPlayer : TestClient {
  explicit ExperiencedPlayer(TestOptions options = {})
      : TestClient(newPlayer().with("player.level", 60).with(wonAll()), asAnn(std::move(options))) {
    for (const std::string& id : testConfig().getKeysOfTable("Item")) player().set("player.bag." + id + ".count", 25);
    // Enough for most prices, as after weeks of playing.
    player().set("player.bag.IR_Gold.count", 250000);
    player().set("player.bag.IR_Diamond.count", 1200);
    for (const HonestRequests* feature : HonestRequests::all()) {
      // A request of another player, Bob, makes the server store what the last feature has put there, because the next
      // feature builds on it.
      server().request("2_1", kRequestPlayerInfo);
      if (feature->needs.player) feature->needs.player(player());
      if (feature->needs.server) feature->needs.server(server());
      if (feature->needs.screens) feature->needs.screens(server());
    }
    // The test client skips the login, but the login screens still need its answer.
    client().get<LoginSystem>().requestLogin(Value::map({{"account", "tester"}, {"password", "secret"}}), [](auto&) {});
    run(1);
    // The button to the equipment glows until it is opened for the first time. This player has opened it.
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
