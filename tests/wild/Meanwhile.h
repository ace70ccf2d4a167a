/*
 * Sets up one player with a server and offers a table of events that disturb her game while it is
 * played. An event gets nothing but the Game, and works through the server's data, the clock, the
 * connection or the stage. The caller plays some frames, lets an event happen, plays on and then
 * calls repair(), which doesn't bring back lost goods or passed time. The caller also owns the
 * random generator, which must outlive the Game.
 */
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/File.h"
#include "common/OneOf.h"
#include "common/Random.h"
#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "server/core/Mail.h"
#include "server/features/club/Clubs.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/Calendar.h"
#include "support/DatabaseFile.h"
#include "support/ExperiencedPlayer.h"

/// What happens while somebody plays.
namespace qel::meanwhile {

/// The game of Ann, who has seen everything, and the server on which she plays.
struct Game {
  explicit Game(GeneralRandom& chance) : random(chance) {
    // The name is fixed, so one Game must be gone before the next is made. Without the removal,
    // the server would find what the last one saved.
    const std::string file = testing::TempDir() + "wild.db";
    removeDatabase(file);
    TestOptions options;
    options.serverFile = file;
    options.server = [this](Server& server) {
      // The callback keeps `this`, so a Game must not be moved. While nothing is refused, the
      // check stops at its first condition and takes no draw from the generator.
      server.onRequest([this](PlayerData&, int opcode) {
        return refuses && opcode != kRequestPlayerInfo && random.random(2) == 1 ? GS_SERVER_ERROR : GS_SUCCESS;
      });
    };
    playWith(std::make_unique<ExperiencedPlayer>(options));
  }
  /// Ann goes on with this client, from home.
  void playWith(std::unique_ptr<TestClient> client) {
    // The client before is destroyed here. The new one is already complete by then, which matters
    // when anotherClient() has built it from `ann`.
    ann = std::move(client);
    ann->client().switchScene("mainScene");
  }
  /// Another client of hers, on the same server.
  std::unique_ptr<TestClient> anotherClient() {
    TestOptions options;
    // This is the role that change() looks up, so both clients play the same person.
    options.role = "1_1";
    options.sharesServerOf = ann.get();
    return std::make_unique<TestClient>(newPlayer(), options);
  }

  GameServer& server() { return ann->server(); }
  Stage& stage() { return ann->client().stage(); }
  /// Changes what Ann owns, as any feature of the server may at any time.
  void change(const std::function<void(PlayerData&)>& how) {
    server().attempt([&] { how(*server().player("1_1")); });
  }
  /// Ends what an event has begun and what nobody could play with for long.
  void repair() {
    refuses = false;
    ann->setReachable(true);
    ann->setDelay(0);
    stage().resize({1136, 640}, {0, 0, 1136, 640});
  }

  GeneralRandom& random;
  std::unique_ptr<TestClient> ann;
  // Whether the server refuses every other request.
  bool refuses = false;
};

inline const HonestRequests& anyFeature(Game& game) { return *oneOf(game.random, HonestRequests::all()); }

/// A moment before this happens.
inline double secondsUntil(Game& game, std::int64_t when) {
  // Half a second short, so that the moment comes while frames are played and not within the jump:
  // 100 seconds ahead become 99.5.
  return static_cast<double>(when - game.server().world().get<TimeUtil>().now()) - 0.5;
}

inline void dayEnds(Game& game) {
  const TimeUtil& time = game.server().world().get<TimeUtil>();
  game.ann->clock().advance(secondsUntil(game, time.dayBegins(time.now()) + TimeUtil::kDaySeconds));
}

// The client's list offers the activities, but the server's clock measures the time. With an empty
// list nothing happens.
inline void activityEnds(Game& game) {
  World& world = game.ann->client().world();
  const auto running = world.get<ActivityList>().getAll();
  if (!running.empty())
    game.ann->clock().advance(secondsUntil(game, activityWindow(world, oneOf(game.random, running)->getId()).finish));
}

inline void letterComes(Game& game) {
  game.change([](PlayerData& ann) { sendMail(ann, "Mail_Arena", Value::map({{"rank", 12}}), "R_AS1_HRank12"); });
}

inline void clubIsLost(Game& game) {
  game.change([&game](PlayerData& ann) {
    auto& clubs = game.server().get<Clubs>();
    if (auto club = clubs.of(ann)) clubs.leave(ann, *club);
  });
}

inline void goodsAreGone(Game& game) {
  // Takes a draw for each item of the table, owned or not, so the number of draws doesn't depend
  // on her bag.
  game.change([&](PlayerData& ann) {
    for (const std::string& id : testConfig().getKeysOfTable("Item"))
      if (game.random.random(4) == 1) ann.remove("player.bag." + id);
  });
}

/// Gives Ann again what the requests of a feature need, which changes much at once.
inline void featureBeginsAnew(Game& game) {
  const HonestNeeds& needs = anyFeature(game).needs;
  game.change([&](PlayerData& ann) {
    // Either need may be unset, so both are checked before the call.
    if (needs.player) needs.player(ann);
    if (needs.server) needs.server(game.server());
  });
}

inline void bobAsks(Game& game) {
  const HonestRequest& request = oneOf(game.random, anyFeature(game).requests);
  game.server().request("2_1", request.opcode, json(request.params));
}

inline void windowChanges(Game& game) {
  // The usual 1136 by 640 is about 1.78 wide for its height. These are about 2.17, 1.33 and 2,
  // until repair() restores it.
  const Size size = oneOf(game.random, std::vector<Size>{{1386, 640}, {1136, 852}, {1280, 640}});
  game.stage().resize(size, {0, 0, size.width, size.height});
}

inline void keyIsPressed(Game& game) {
  game.stage().key(oneOf(game.random, std::vector{Key::Back, Key::Enter, Key::Space, Key::Tab, Key::Down}));
}

inline void mouseWheelTurns(Game& game) {
  const Size screen = game.stage().size();
  const Vec2 at{screen.width * static_cast<float>(game.random.rand()),
                screen.height * static_cast<float>(game.random.rand())};
  game.stage().hover(at);
  game.stage().wheel(at, {0, game.random.random(2) == 1 ? 3.0f : -3.0f});
}

inline void scriptBegins(Game& game, BaseStoryAgent& agent, const std::string& folder) {
  std::vector<std::string> names;
  for (const std::string& file : listFolder(dataPath(folder))) {
    const Value scripts = json(readFile(dataPath(folder + "/" + file)).value_or(""));
    for (const auto& [name, script] : scripts.members()) names.emplace_back(name);
  }
  // The names of all files are in one list, so a file with nine scripts counts nine times as much
  // as a file with one.
  agent.play({oneOf(game.random, names)});
}
inline void storyBegins(Game& game) {
  scriptBegins(game, game.ann->client().get<StoryDirector>().getStoryAgent(), "stories/main");
}
inline void lessonBegins(Game& game) {
  scriptBegins(game, game.ann->client().get<StoryDirector>().getGuideAgent(), "stories/guide");
}

struct Event {
  const char* name;
  // A plain function pointer keeps the table constexpr, so the lambdas there can't capture
  // anything.
  void (*happens)(Game&);
  // Much of what runs for a time is over then, and its views would be empty. So another game begins after the visit.
  bool endsMuch = false;
};
// Callers pick by position and take the count from the table itself. Another entry therefore needs
// no change there, but it alters which events a seed meets. An event that leaves something
// switched, such as `refuses`, needs its counterpart in repair(). The other device exists only for
// a moment, because the client that anotherClient() returns is dropped at once.
inline constexpr Event kEvents[] = {
    {"nothing happens", [](Game&) {}},
    {"the day ends", dayEnds},
    {"an activity ends", activityEnds, true},
    {"a month passes", [](Game& game) { game.ann->clock().advance(31 * 86400); }, true},
    {"the date goes back by a day", [](Game& game) { shiftDate(game.ann->clock(), -86400); }},
    {"a letter comes", letterComes},
    {"she is in no club any more", clubIsLost},
    {"many of her goods are gone", goodsAreGone},
    {"a feature begins anew", featureBeginsAnew},
    {"Bob asks the server for something", bobAsks},
    {"the line breaks", [](Game& game) { game.ann->breakConnection(); }},
    {"the line is slow", [](Game& game) { game.ann->setDelay(game.random.random(40)); }},
    {"the server can't be reached", [](Game& game) { game.ann->setReachable(false); }},
    {"the server refuses", [](Game& game) { game.refuses = true; }},
    {"the server starts anew", [](Game& game) { game.ann->restartServer(); }},
    {"she plays on another device", [](Game& game) { game.anotherClient(); }},
    {"the window changes its shape", windowChanges},
    {"the window is left", [](Game& game) { game.stage().cancelTouches(); }},
    {"a key is pressed", keyIsPressed},
    {"she writes something", [](Game& game) { game.stage().text("Ann 12"); }},
    {"the mouse wheel turns", mouseWheelTurns},
    {"a story begins", storyBegins},
    {"a lesson begins", lessonBegins},
};

}  // namespace qel::meanwhile
