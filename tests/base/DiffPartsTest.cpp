#include "qel/base/DiffParts.h"

#include "common/Json.h"
#include "qel/base/Events.h"
#include "support/TestClient.h"

namespace qel {
namespace {

TEST(DiffParts, DeletionsComeFirstAndLevelsFrameTheChanges) {
  TestClient client;
  World& world = client.client().world();
  DiffParts parts;
  std::string order;
  const auto listen = [&](DiffPart part, const char* name) {
    parts.take(part,
               [&order, name](const Value& value) { order += std::string(name) + (value.isBool() ? "! " : " "); });
  };
  listen(DiffPart::Unlocks, "unlocks");
  listen(DiffPart::AutoChess, "chess");
  listen(DiffPart::AfterLevelPractice, "after");
  listen(DiffPart::ClubTreasureFinish, "finish");
  listen(DiffPart::Arena, "arena");
  listen(DiffPart::SurprisePoints, "surprise");
  listen(DiffPart::Player, "player");
  listen(DiffPart::BeforeLevel, "before");
  listen(DiffPart::DeleteAutoChess, "-chess");
  listen(DiffPart::DeletePlayer, "-player");
  const Connection listening =
      world.events().on<Value>(EVT_PLAYER_SYNCHRONIZED, [&](const Value&) { order += "told"; });

  const struct {
    const char* answer;
    const char* order;
  } cases[] = {
      {R"({"d":{"player":{"level":5,"arena":{},"fightCardPlayData":{},"playerClub":{"playerTVInfo":{"manualFinish":false}}}},
          "del":{"player":{"fightCardPlayData":{}}}})",
       "-player -chess before player arena finish! after chess unlocks told"},
      {R"({"del":{"player":{}}})", "-player player unlocks told"},
      {R"({"d":{"player":{"globalEggs":{"customEgg":{"continueDiamondInfos":[]}},"arena":null}}})",
       "-player player surprise unlocks told"},
      {R"({"data":{}})", ""},
  };
  for (const auto& c : cases) {
    order.clear();
    parts.synchronize(world, parseJson(c.answer).value);
    EXPECT_EQ(order, c.order) << c.answer;
  }
}

}  // namespace
}  // namespace qel
