/*
 * Checks that the client's reckoning of the server's time survives jumps of either clock, and that
 * texts give times in the device's zone. The first test joins a client to a local server through a
 * LocalNetwork and gives the two separate manual clocks. Each frame of it advances both clocks,
 * then polls the server, then steps the client.
 */
#include <gtest/gtest.h>

#include "config/Strings.h"
#include "engine/net/LocalNetwork.h"
#include "legs/TimeUtil.h"
#include "qel/base/Client.h"
#include "qel/base/GameServerAgent.h"
#include "server/core/LocalServer.h"
#include "support/Calendar.h"
#include "support/Tables.h"
#include "support/TestClient.h"

namespace qel {
namespace {

TEST(ServerTime, StaysRightWhenTheDevicesClockIsChanged) {
  // The device's clock is three hours ahead of the server's.
  ManualClock serverClock, device(serverClock.wallMillis() + 3 * 3600 * 1000);
  LocalServer server(serverClock, testConfig(), testStrings(), {.passwordCost = 4});
  LocalNetwork network(server);
  Client client({.clock = device, .network = network, .config = &testConfig(), .strings = &testStrings()});
  const auto run = [&](int frames) {
    for (; frames > 0; --frames) {
      serverClock.advance(1 / 30.0);
      device.advance(1 / 30.0);
      server.poll();
      client.step(1 / 30.0f);
    }
  };
  const auto secondsOff = [&] { return (client.gameServer().remoteTimeMillis() - serverClock.wallMillis()) / 1000; };
  client.start();
  const auto login = server.accounts().login("ann", "owl");
  client.setRoleId(std::to_string(login->id) + "_1");
  // The first request is sent from the callback of connect, with the ticket that the login gave.
  client.gameServer().connect("local", 0, login->ticket,
                              [&] { client.gameServer().doRequest({.opcode = kRequestPlayerInfo}); });
  run(10);
  EXPECT_EQ(secondsOff(), 0);

  // The device was three hours ahead, so taking three hours away makes both clocks agree. An
  // offset kept from before the jump would now be three hours wrong.
  shiftDate(device, -3 * 3600);
  run(1);
  EXPECT_EQ(secondsOff(), 0) << "also before the server has answered";
  // Both clocks move by the same eight hours, so the difference between them stays 0.
  shiftDate(serverClock, 8 * 3600);
  shiftDate(device, 8 * 3600);
  run(10);
  EXPECT_EQ(secondsOff(), 0) << "both clocks have jumped";
}

TEST(ServerTime, TextsShowItInTheDevicesTimeZone) {
  TestClient player;
  auto& time = player.client().world().get<TimeUtil>();
  for (const char* zone : {"-05:00", "+12:00"}) {
    time.setZone(zone);
    EXPECT_EQ(player.client().world().strings().get("Tower_Done"),
              "The lift runs again at " + time.localClock("05:00:00") + ".");
  }
}

}  // namespace
}  // namespace qel
