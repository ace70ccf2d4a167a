#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/AutoPlayer.h"
#include "common/Clock.h"
#include "common/Fields.h"
#include "common/Value.h"
#include "engine/net/LocalNetwork.h"
#include "qel/base/Client.h"
#include "qel/base/View.h"
#include "server/core/LocalServer.h"
#include "support/Tables.h"

namespace qel {

/// Who a test plays as: a new player, and what is changed in its data before the first login.
///
///   newPlayer().withItem("IM_Cocoa2", 3).with("player.level", 20)
class NewPlayer {
 public:
  NewPlayer& with(std::string_view path, Value value);
  NewPlayer& withItem(std::string_view id, double count);
  NewPlayer& with(std::function<void(PlayerData&)> change);
  void apply(PlayerData& player) const;

 private:
  std::vector<std::function<void(PlayerData&)>> _changes;
};
inline NewPlayer newPlayer() { return {}; }

struct TestOptions {
  Size screen{1136, 640};
  /// Registered beside all features: views and handlers that only the test has.
  std::function<void(Client&)> client;
  std::function<void(Server&)> server;
  /// Answers web requests in the server's place; nothing leaves them to it.
  std::function<std::optional<HttpAnswer>(const HttpRequest&)> web;
  /// What becomes of the game server's messages on their way to the client.
  std::function<std::string(std::string_view message)> line;
  /// In place of the texts that we ship.
  const Strings* strings = nullptr;
  /// Without one, nothing is heard.
  SoundPlayer* sound = nullptr;
  /// Off for tests of the login itself: the client then starts as a player finds it.
  bool loggedIn = true;
  /// Stories and tutorials, which hold up whoever tests something else.
  bool stories = false;
  /// What the device keeps; tests that start twice name a file and a folder.
  std::string storageFile, folder;
  int assetVersion = 0;
  std::string serverFile = ":memory:";
  std::string account = "tester";
  /// Plays this role in place of the account's own.
  std::string role;
  /// Plays on this client's server, whatever `serverFile` and `server` say.
  class TestClient* beside = nullptr;
};

/// A whole client with a server of its own and no picture, its clock moved by hand. The player is logged in.
///
///   TestClient client{newPlayer().withItem("IM_Cocoa2", 3)};
///   client.open("bagView").tap("Cocoa").tap("Sell");
///   EXPECT_EQ(client.text("main.count"), "3");
///
/// What does not come in time ends the test with a message that tells what was on the screen. Paths, texts and waiting
/// are explained in AutoPlayer.
class TestClient {
 public:
  explicit TestClient(const NewPlayer& player = {}, TestOptions options = {});
  ~TestClient();

  // --- hands
  /// With the view's own sample data, or with a link's parameters.
  TestClient& open(std::string_view view);
  TestClient& open(std::string_view view, const Value& parameters);
  template <ViewKind kKind, class Data, class Answer>
  TestClient& open(const ViewKey<kKind, Data, Answer>& view, std::type_identity_t<Data> data = {}) {
    return open(Route::to(view, std::move(data)));
  }
  TestClient& open(const Route& route);
  TestClient& tap(std::string_view what);
  TestClient& drag(std::string_view what, Vec2 by);
  TestClient& type(std::string_view text);
  TestClient& wait(std::string_view what);
  TestClient& run(double seconds);

  // --- eyes
  std::string text(std::string_view what) { return _hand.text(what); }
  /// Whether it can be seen now.
  bool shows(std::string_view what) const { return _hand.find(what) != nullptr; }
  std::string viewName() const { return _hand.viewName(); }
  std::vector<std::string> texts() const { return _hand.texts(); }
  /// Draws the screen into a PNG file, for a look at it.
  void picture(const std::string& file);
  /// The same for whoever runs a test with QEL_PICTURES=folder, and nothing for all others.
  void shot(const std::string& name);
  /// Plays a file of tests/tours by its name, any other by its path.
  void tour(const std::string& file);

  // --- the server
  /// The parameters of every request of this opcode so far.
  std::vector<Value> sent(int opcode) const;
  /// The player as the server knows it.
  PlayerData& player();
  GameServer& server() { return _server.game(); }
  Accounts& accounts() { return _server.accounts(); }
  /// What is under way is lost; the client connects again.
  void breakConnection() { _network.breakConnections(); }
  /// While false, there is no server to be reached.
  void setReachable(bool reachable) { _network.setReachable(reachable); }

  /// So many frames until something arrives, from here and from there.
  void setDelay(int frames) { _network.setDelay(frames); }

  Client& client() { return *_client; }
  ManualClock& clock() { return _clock; }
  AutoPlayer& hand() { return _hand; }
  /// The house of the month opens by itself at home, once a day. Tests are about something else: it was seen today.
  void seeHouse();
  void step();
  /// A frame of this client alone, in the moment in which another one on its server has made a step.
  void follow() { _client->step(1 / 30.0f); }

 private:
  struct Asked {
    int opcode;
    Value params;
  };
  void logIn(const NewPlayer& player, const TestOptions& options);

  /// The server, behind what a test answers in its place.
  struct Gate : NetworkPeer {
    Gate(LocalServer& behind, decltype(TestOptions::web) before, decltype(TestOptions::line) way)
        : server(behind), web(std::move(before)), line(std::move(way)) {}
    void answer(const HttpRequest& request, std::function<void(const HttpAnswer&)> answered) override {
      const auto ours = web ? web(request) : std::nullopt;
      ours ? answered(*ours) : server.answer(request, std::move(answered));
    }
    void accept(std::unique_ptr<Channel> channel) override;
    LocalServer& server;
    decltype(TestOptions::web) web;
    decltype(TestOptions::line) line;
  };

  /// What clients on one server share. The clock runs while any of them is stepped.
  struct Shared {
    explicit Shared(const TestOptions& options);
    ManualClock clock;
    LocalServer server;
  };
  std::shared_ptr<Shared> _shared;
  ManualClock& _clock;
  LocalServer& _server;
  Gate _gate;
  LocalNetwork _network;
  std::unique_ptr<Client> _client;
  AutoPlayer _hand;
  std::vector<Asked> _asked;
  Connection _listening;
};

}  // namespace qel
