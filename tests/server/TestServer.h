#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "common/Json.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/core/LocalServer.h"
#include "support/SecondHero.h"
#include "support/Tables.h"
#include "support/WonUpTo.h"

namespace qel {

/// A server with the game's own tables and without clients: tests send requests in the players' names. A player is
/// created with the first request.
class TestServer : public testing::Test {
 protected:
  static constexpr const char* kAnn = "1_1";
  static constexpr const char* kBob = "2_1";

  TestServer() { start(); }

  void start(std::string file = ":memory:") {
    server.reset();
    ServerSettings settings;
    settings.dataFile = std::move(file);
    settings.passwordCost = 4;
    settings.seed = 5;
    settings.openRoles = true;
    settings.features = [](Server& game) { registerFeatures(game), beginWithBrenic(game); };
    server = std::make_unique<LocalServer>(clock, testConfig(), testStrings(), settings);
    server->game().handle(kChange, [this](Request request) {
      _change(request.player);
      return Answer();
    });
  }
  static Value json(std::string_view text) {
    const JsonResult read = parseJson(text);
    EXPECT_TRUE(read) << read.error << ": " << text;
    return read.value;
  }

  Value ask(int opcode, const Value& params = Value::map(), const std::string& who = kAnn) {
    return server->game().request(who, opcode, params);
  }
  Value ask(int opcode, const char* params, const std::string& who = kAnn) { return ask(opcode, json(params), who); }
  template <class Params>
  int code(int opcode, const Params& params, const std::string& who = kAnn) {
    return ask(opcode, params, who)["resCode"].asInt();
  }

  PlayerData& player(const std::string& who = kAnn) { return *server->game().player(who); }
  World& world(const std::string& who = kAnn) { return player(who).world(); }
  Hero& hero(std::string_view id, const std::string& who = kAnn) { return *world(who).get<HeroList>().getHeroById(id); }
  std::int64_t held(std::string_view id, const std::string& who = kAnn) { return world(who).get<Bag>().count(id); }

  /// Changes a player's data directly, in place of other features or of time that the test skips.
  void change(const std::string& who, std::function<void(PlayerData&)> what) {
    _change = std::move(what);
    EXPECT_EQ(code(kChange, "{}", who), 0);
  }
  void grant(std::string_view id, std::int64_t amount, const std::string& who = kAnn) {
    change(who, [&](PlayerData& data) { give(data, Amounts{{std::string(id), amount}}); });
  }
  /// Marks the whole campaign as won, which opens every function that depends on it.
  void winCampaign(const std::string& who = kAnn) { change(who, wonAll()); }

  static constexpr int kChange = 59999;
  ManualClock clock;
  std::unique_ptr<LocalServer> server;

 private:
  std::function<void(PlayerData&)> _change;
};

}  // namespace qel
