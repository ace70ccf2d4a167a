/*
 * Checks how a server answer is split into parts and handed to the listeners in a fixed order,
 * whatever order they registered in. The first test writes the names of the called parts into a
 * string and compares it with the expected sequence. The second feeds hundreds of senseless
 * changes to a running client and fails if one of them throws.
 */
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
  // Each listener adds its name to the order. A "!" marks a part that received a bare true or
  // false, as the finish part does with manualFinish, and not a map.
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

  // A deletion alone still calls the player and unlocks parts. An arena that is null doesn't call
  // its part, and an answer with neither "d" nor "del" calls nothing, not even the final event.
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

/// A change to one place of the player's data, with a value there that has no business in it.
Value brokenChange(const Value& data, GeneralRandom& random) {
  const std::size_t inside = data.isMap() ? data.size() : 0;
  // Goes down one member at a time and stops at a plain value, at an empty map, or by chance at
  // one level in six. A result may look like {"player": {"level": "nonsense"}}.
  if (inside == 0 || random.random(6) == 1) {
    const Value odd[] = {{},
                         false,
                         "nonsense",
                         "",
                         -1,
                         1e300,
                         Value::list(),
                         Value::map(),
                         Value::list({1, "a", {}}),
                         Value::map({{"x", 1}, {"H999", true}, {"", Value::map()}})};
    // random(n) counts from 1, so one is taken off to get an index.
    return odd[random.random(static_cast<int>(std::size(odd))) - 1];
  }
  auto member = data.members().begin();
  // Moves on at most inside - 1 times, so member never reaches the end. With three members a draw
  // of 3 moves it twice.
  for (int steps = random.random(static_cast<int>(inside)); steps > 1; --steps) ++member;
  const auto& [key, value] = *member;
  return Value::map({{random.random(20) == 1 ? "unknown" : std::string(key), brokenChange(value, random)}});
}

TEST(DiffParts, OutliveChangesThatMakeNoSense) {
  TestClient client;
  client.open("homeView");
  World& world = client.client().world();
  // The fixed seed makes every run try the same changes, so a failure can be repeated.
  GeneralRandom random(7);
  for (int i = 0; i < 600; ++i) {
    // The change is built from the player's present data, which already carries the damage of the
    // earlier rounds.
    const Value change = brokenChange(client.player().tree(), random);
    const Value answer = Value::map({{random.random(5) == 1 ? "del" : "d", change}});
    try {
      client.client().diffParts().synchronize(world, answer);
      // The frame belongs inside the try block, because a view may stumble over the new data only
      // when it is next updated.
      client.step();
    } catch (const std::exception& error) {
      ADD_FAILURE() << error.what() << " after " << writeJson(answer);
    }
  }
}

}  // namespace
}  // namespace qel
