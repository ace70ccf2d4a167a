/*
 * Hands answers straight to the client's synchronize, without a request, and watches what becomes
 * of them. The first test records the order in which the player's data and the listeners hear of
 * removals and changes. The second sends hundreds of random changes with unfitting values at a
 * client that shows its home view, and accepts no exception.
 */
#include <gtest/gtest.h>

#include "common/Json.h"
#include "qel/base/Events.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "support/TestClient.h"

namespace qel {
namespace {

TEST(Synchronize, ScreensHearOfAChangeOnceAllModelsHaveIt) {
  TestClient client;
  World& world = client.client().world();
  std::string order;
  auto& player = world.get<PlayerSync>();
  const Connection taking = player.onChange("fightCardPlayData", [&](const Value&) { order += "taken "; });
  const Connection removing = player.onDelete("fightCardPlayData", [&](const Value&) { order += "removed "; });
  const Connection listening =
      world.events().on<Value>(EVT_PLAYER_SYNCHRONIZED, [&](const Value& changes) { order += writeJson(changes); });
  // With both parts present, removals are reported before changes, and the event comes last with
  // the changes alone. A removal by itself still raises the event, with an empty map. An answer
  // with neither "d" nor "del" raises none.
  const struct {
    const char* answer;
    const char* order;
  } cases[] = {
      {R"({"d":{"player":{"fightCardPlayData":{}}},"del":{"player":{"fightCardPlayData":{}}}})",
       R"(removed taken {"player":{"fightCardPlayData":{}}})"},
      {R"({"del":{"player":{}}})", "{}"},
      {R"({"data":{}})", ""},
  };
  for (const auto& c : cases) {
    order.clear();
    client.client().synchronize(parseJson(c.answer).value);
    EXPECT_EQ(order, c.order) << c.answer;
  }
}

/// A change to a random place of the player's data, with a value that makes no sense there.
Value brokenChange(const Value& data, GeneralRandom& random) {
  const std::size_t inside = data.isMap() ? data.size() : 0;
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
    // random(n) is used as giving 1 to n, hence the - 1 for the index.
    return odd[random.random(static_cast<int>(std::size(odd))) - 1];
  }
  auto member = data.members().begin();
  // Walks to a random member: with three members and steps = 3 it advances twice, to the last. The
  // map isn't empty here, as that case has returned above.
  for (int steps = random.random(static_cast<int>(inside)); steps > 1; --steps) ++member;
  const auto& [key, value] = *member;
  return Value::map({{random.random(20) == 1 ? "unknown" : std::string(key), brokenChange(value, random)}});
}

TEST(Synchronize, SurvivesChangesThatMakeNoSense) {
  TestClient client;
  client.open("homeView");
  // The fixed seed makes the random choices repeatable, so a failure can be looked into again.
  GeneralRandom random(7);
  for (int i = 0; i < 600; ++i) {
    const Value change = brokenChange(client.player().tree(), random);
    const Value answer = Value::map({{random.random(5) == 1 ? "del" : "d", change}});
    try {
      client.client().synchronize(answer);
      // The step stays inside the try, because a screen may stumble over the odd value only when
      // the next frame is run.
      client.step();
    } catch (const std::exception& error) {
      ADD_FAILURE() << error.what() << " after " << writeJson(answer);
    }
  }
}

}  // namespace
}  // namespace qel
