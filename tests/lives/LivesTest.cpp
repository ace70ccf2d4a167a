#include <gtest/gtest.h>

#include <iostream>
#include <random>

#include "app/Monkey.h"
#include "common/Json.h"
#include "common/Log.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/base/ViewRegistry.h"
#include "support/Setting.h"
#include "support/TestClient.h"

/// Players of all kinds tap at random. What they have, where they begin and what they do is random as well, so that
/// situations arise that nobody has thought of.
///
/// Environment variables: QEL_LIVES=3000 sets the number of players, QEL_LIFE=1068 the first one, and QEL_DIARY=1
/// prints every tap. In a build without sanitizers, MALLOC_PERTURB_=165 (of glibc) helps to find uses of freed memory.
namespace qel {
namespace {

class RandomPlayer {
 public:
  explicit RandomPlayer(unsigned number) : _number(number), _random(number) {}

  /// A line for each action, with the state before it: the next random numbers of client and server, the visible texts,
  /// and the player's data.
  const std::vector<std::string>& log() const { return _log; }

  void play() {
    const NewPlayer player = startingPlayer();
    TestOptions options;
    options.screen = std::vector<Size>{{1136, 640}, {1136, 640}, {1386, 640}, {1136, 852}}[randomBelow(4)];
    TestClient client(player, options);
    if (randomBelow(2)) client.setDelay(static_cast<int>(randomBelow(30)));
    std::vector<std::string> views;
    for (const ViewInfo* view : client.client().views().all())
      if (view->kind == ViewKind::Area) views.push_back(view->name);
    for (int place = 0; place < 4; ++place) {
      visit(client, place % 2 ? views[randomBelow(views.size())] : "homeView");
      if (randomBelow(3) == 0) client.clock().advance(3600.0 * static_cast<double>(randomBelow(100)));
    }
  }

 private:
  std::size_t randomBelow(std::size_t most) { return _random() % most; }

  NewPlayer startingPlayer() {
    ConfigReader& config = testConfig();
    const int level = 1 + static_cast<int>(randomBelow(80));
    NewPlayer player;
    player.with("player.level", level);
    // The player has won some chapters, the last one in part. The points have one star, three stars, or random ones.
    const std::size_t chapters = randomBelow(11), stars = randomBelow(4);
    std::size_t chapter = 0;
    for (const std::string& map : config.getKeysOfTable("StageMap")) {
      if (chapter++ == chapters) break;
      const Value& points = config.getRecordById("StageMap", map)["SubPoint"];
      const std::size_t won = chapter < chapters ? points.size() : std::min(points.size(), randomBelow(8));
      for (std::size_t i = 0; i < won; ++i) {
        const std::string point = points.at(i).text();
        player.with(protocol::stage::pointPath(map, point, "isPass"), true)
            .with(protocol::stage::pointPath(map, point, "stars"), stars ? stars : 1 + randomBelow(3));
      }
    }
    for (const std::string& hero : config.getKeysOfTable("HeroBase"))
      if (randomBelow(3) == 0)
        player.with(protocol::develop::heroPath(hero),
                    Value::map({{"level", 1 + randomBelow(static_cast<std::size_t>(level))},
                                {"star", randomBelow(7)},
                                {"quality", 11 + randomBelow(4) * 10},
                                {"equips", Value::map()}}));
    const std::size_t rich = randomBelow(4);
    for (const std::string& item : config.getKeysOfTable("Item"))
      if (randomBelow(4) < rich) player.withItem(item, static_cast<double>(randomBelow(rich == 3 ? 500 : 20)));
    return player.withItem("IR_Gold", static_cast<double>(randomBelow(2) * randomBelow(5'000'000)))
        .withItem("IR_Diamond", static_cast<double>(randomBelow(2) * randomBelow(20'000)))
        .withItem("IR_Power", static_cast<double>(randomBelow(300)));
  }

  void visit(TestClient& client, const std::string& view) {
    std::string last;
    try {
      client.open(view).run(1);
      Monkey(client.hand(), _random(), [&](const std::string& deed) {
        last = deed;
        if (setting("QEL_DIARY", 0)) std::cout << deed << std::endl;
        note(client, deed);
      }).play(setting("QEL_TAPS", 40));
    } catch (const std::exception& error) {
      ADD_FAILURE() << "life " << _number << ", in " << view << " after \"" << last << "\": " << error.what();
    }
  }

  void note(TestClient& client, const std::string& deed) {
    std::string line = deed;
    // Copies, so that looking at the next numbers doesn't change them.
    for (GeneralRandom chance : {client.client().world().random(), client.server().world().random()})
      line += " " + std::to_string(chance.bits() % 10'000);
    for (const std::string& text : client.texts()) line += " [" + text + "]";
    // Null when the random taps have led to the logout.
    if (const PlayerData* player = client.server().player(client.client().roleId()))
      line += " " + writeJson(player->tree());
    _log.push_back(std::move(line));
  }

  const unsigned _number;
  std::mt19937 _random;
  std::vector<std::string> _log;
};

TEST(RandomPlayers, CauseNoErrors) {
  const int first = setting("QEL_LIFE", 1), count = setting("QEL_LIVES", 24);
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  for (int number = first; number < first + count; ++number) {
    // After a crash, the last line tells which player it was.
    std::cout << "life " << number << std::endl;
    RandomPlayer(static_cast<unsigned>(number)).play();
  }
  Log::setSink({});
}

/// The first action at which two logs differ, with a part of both lines. Empty when they are the same.
std::string difference(const std::vector<std::string>& one, const std::vector<std::string>& other) {
  const auto [a, b] = std::ranges::mismatch(one, other);
  if (a == one.end() && b == other.end()) return "";
  if (a == one.end() || b == other.end()) return "one goes on after the other's end";
  const auto parting = static_cast<std::size_t>(std::ranges::mismatch(*a, *b).in1 - a->begin());
  const std::size_t from = parting - std::min<std::size_t>(parting, 60);
  return a->substr(0, a->find('[')) + "\n" + a->substr(from, 200) + "\n" + b->substr(from, 200);
}

/// Random numbers and taps must not depend on a clock, nor on addresses in memory, which differ the second time.
TEST(RandomPlayers, DoTheSameWithTheSameSeed) {
  const int first = setting("QEL_LIFE", 1), count = setting("QEL_LIVES", 6);
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  for (int number = first; number < first + count; ++number) {
    RandomPlayer player(static_cast<unsigned>(number)), again(static_cast<unsigned>(number));
    player.play();
    again.play();
    EXPECT_EQ(difference(player.log(), again.log()), "") << "life " << number;
  }
  Log::setSink({});
}

}  // namespace
}  // namespace qel
