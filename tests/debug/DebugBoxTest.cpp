/*
 * Drives the debug box from the client's side, once by taps through its view and otherwise by
 * handing an entry and typed values to onClick. Some entries ask the server, which answers after a
 * moment, so those tests let time run before they look. Others change just what the client holds
 * and need no permission from the server.
 */
#include <gtest/gtest.h>

#include "protocol/debug.h"

#include "qel/gameplay/debug/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/utils/LocalStorage.h"
#include "server/features/debug/DebugOperations.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// What somebody has typed into the fields of an entry, by the names of the fields.
Value values(std::initializer_list<std::pair<std::string_view, Value>> typed) {
  Value all = Value::map();
  for (const auto& [name, value] : typed) all.set(name, value);
  return all;
}

// Both sides have to agree: the client must show the box and the server must allow its operations.
TEST(DebugBox, WorksOnlyWithAServerThatWasStartedForIt) {
  const Value raiseVipExp = Value::map({{"op", 138}, {"values", values({{"exp", "100"}})}});
  TestClient ordinaryPlayers;
  // The request goes past the box straight to the server, which shows that hiding the view isn't
  // what protects the player's data.
  EXPECT_NE(ordinaryPlayers.server().request("p_1", protocol::debug::kDebugOperation, raiseVipExp)["resCode"].integer(),
            0);
  EXPECT_EQ(ordinaryPlayers.server().player("p_1")->at("player.vipExp").integer(), 0);

  EXPECT_FALSE(ordinaryPlayers.client().get<DebugBox>().openLink("view://debugBoxView"));

  TestClient developers(
      {}, {.client = showDebugBox, .server = [](Server& server) { server.get<DebugOperations>().allow(); }});
  // The search narrows the list, then a group and its entry are opened. No amount is typed, so the
  // 100 expected below is what the field offers by itself.
  developers.open(kDebugBoxView).tap("main.search").type("vip").tap("ShowVipLevel").tap("ChangeVipExp");
  developers.tap("main.btn_fire").run(1);
  EXPECT_EQ(developers.player().at("player.vipExp").integer(), 100);
  EXPECT_EQ(developers.text("main.told"), "Done.");
}

DebugViewTemplate entryOf(TestClient& client, std::string_view id) {
  for (const DebugViewTemplate& entry : client.client().get<DebugBox>().entries())
    if (entry.id == id) return entry;
  // Doesn't end the test: the caller goes on with an empty entry, and the message tells which id
  // was wrong.
  ADD_FAILURE() << "No entry " << id;
  return {};
}

TEST(DebugBox, MovesEverybodysClock) {
  TestClient developers({}, {.server = [](Server& server) { server.get<DebugOperations>().allow(); }});
  // Taken before the change, as type 1 moves the clock on from now: 90000 seconds are the 90 000
  // 000 milliseconds below.
  const std::int64_t before = developers.client().world().serverMillis();
  std::string told;
  developers.client().get<DebugBox>().onClick(entryOf(developers, "changeServerTime"),
                                              values({{"time", "90000"}, {"changeType", "1"}}),
                                              [&](const std::string& text) { told = text; });
  developers.run(1);
  const auto together = [&] {
    // Milliseconds that an answer may take.
    constexpr std::int64_t kFrames = 100;
    // Either clock may be ahead, so the size of the difference counts.
    return std::abs(developers.client().world().serverMillis() - developers.server().world().serverMillis()) <= kFrames;
  };
  EXPECT_NE(told, "");
  EXPECT_GE(developers.client().world().serverMillis(), before + 90'000'000);
  EXPECT_TRUE(together());
  // The new line must bring the moved time along, or the client would fall back to its own.
  developers.breakConnection();
  developers.run(3);
  EXPECT_TRUE(together()) << "on a new line, too";
}

TEST(DebugBox, ForgetsWhichRunningBoxesThePlayerHasSeen) {
  TestClient client;
  // Something has to be stored first, or the empty text at the end would prove nothing.
  client.client().storage().set("stage_runbox_save_data", " M01P05");
  client.client().get<DebugBox>().onClick(entryOf(client, "ClearStageRunBoxBubble"), Value::map(),
                                          [](const std::string&) {});
  EXPECT_EQ(client.client().storage().text("stage_runbox_save_data"), "");
}

TEST(DebugBox, ChangesWhatThisClientKnows) {
  TestClient client;
  World& world = client.client().world();
  const auto fire = [&](std::string_view id, const Value& typed) {
    client.client().get<DebugBox>().onClick(entryOf(client, id), typed, [](const std::string&) {});
  };
  fire("ChangeItemCount", values({{"id", "IR_Gold"}, {"amount", "4321"}}));
  EXPECT_EQ(world.get<Bag>().count("IR_Gold"), 4321);
  // What isn't a number leaves the count as it was, rather than setting it to 0.
  fire("ChangeItemCount", values({{"id", "IR_Gold"}, {"amount", "many"}}));
  EXPECT_EQ(world.get<Bag>().count("IR_Gold"), 4321);
  fire("ChangeItemCount", values({{"id", "IM_FAll15"}, {"amount", "5"}}));
  EXPECT_EQ(world.get<Bag>().count("IM_FAll15"), 0) << "what nobody holds is not made";
}

}  // namespace
}  // namespace qel
