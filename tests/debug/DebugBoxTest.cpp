#include "protocol/debug.h"

#include "qel/gameplay/debug/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "server/features/debug/DebugOperations.h"
#include "support/TestClient.h"

namespace qel {
namespace {

Value values(std::initializer_list<std::pair<std::string_view, Value>> typed) {
  Value all = Value::map();
  for (const auto& [name, value] : typed) all.set(name, value);
  return all;
}

TEST(DebugBox, OnlyAServerStartedForItObeys) {
  const Value patron = Value::map({{"op", 138}, {"values", values({{"exp", "100"}})}});
  TestClient players;
  EXPECT_NE(players.server().request("p_1", protocol::debug::kDebugOperation, patron)["resCode"].integer(), 0);
  EXPECT_EQ(players.server().player("p_1")->at("player.vipExp").integer(), 0);

  TestClient makers({}, {.server = [](Server& server) { server.get<DebugOperations>().allow(); }});
  makers.open(kDebugBoxView).tap("ShowVipLevel").tap("ChangeVipExp").tap("main.btn_fire").run(1);
  EXPECT_EQ(makers.player().at("player.vipExp").integer(), 100);
  EXPECT_EQ(makers.text("main.told"), "Done.");
}

TEST(DebugBox, ChangesWhatThisClientKnows) {
  TestClient client;
  auto& box = client.client().get<DebugBox>();
  World& world = client.client().world();
  const auto fire = [&](std::string_view id, const Value& typed) {
    for (const DebugViewTemplate& entry : box.entries())
      if (entry.id == id) box.onClick(entry, typed, [](const std::string&) {});
  };
  fire("ChangeItemCount", values({{"id", "IR_Gold"}, {"amount", "4321"}}));
  EXPECT_EQ(world.get<Bag>().count("IR_Gold"), 4321);
  fire("ChangeItemCount", values({{"id", "IR_Gold"}, {"amount", "many"}}));
  EXPECT_EQ(world.get<Bag>().count("IR_Gold"), 4321);
  fire("ChangeItemCount", values({{"id", "IM_FAll15"}, {"amount", "5"}}));
  EXPECT_EQ(world.get<Bag>().count("IM_FAll15"), 0) << "what nobody holds is not made";
}

}  // namespace
}  // namespace qel
