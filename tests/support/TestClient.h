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

/// The player of a test: a new one, with changes to its data that are made before the first login.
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
  /// Runs after all features have been registered, to add views and handlers that only the test needs.
  std::function<void(Client&)> client;
  std::function<void(Server&)> server;
  /// Answers web requests in place of the server. Requests for which it returns nothing go to the server.
  std::function<std::optional<HttpAnswer>(const HttpRequest&)> web;
  /// Changes the game server's messages on their way to the client.
  std::function<std::string(std::string_view message)> changeMessage;
  /// Texts to use in place of the game's own.
  const Strings* strings = nullptr;
  /// Null for silence.
  SoundPlayer* sound = nullptr;
  /// False for tests of the login itself: the client then starts with the login screens.
  bool loggedIn = true;
  /// Whether stories and tutorials are played. They would interrupt other tests. Without them every new player has a
  /// second hero.
  bool stories = false;
  /// The address of the server, as far as the client knows.
  std::string address = Client::kOwnServer;
  /// Where the client stores its settings and its downloads. Tests that start it twice name a file and a folder.
  std::string storageFile, folder;
  // The version of the client's data.
  int assetVersion = 0;
  std::string serverFile = ":memory:";
  std::string account = "tester";
  /// The role to play, for example "2_1". By default it is the account's own.
  std::string role;
  /// A client whose server and clock this one shares. `serverFile` and `server` then have no effect.
  class TestClient* sharesServerOf = nullptr;
};

/// A whole client with a server of its own. It has no window, and its clock moves only when the test runs it. The
/// player is logged in.
///
///   TestClient client{newPlayer().withItem("IM_Cocoa2", 3)};
///   client.open("bagView").tap("Cocoa").tap("Sell");
///   EXPECT_EQ(client.text("main.count"), "3");
///
/// When something that a test waits for doesn't come in time, the test ends with a message that tells what was on the
/// screen. AutoPlayer explains paths, texts and waiting.
class TestClient {
 public:
  explicit TestClient(const NewPlayer& player = {}, TestOptions options = {});
  ~TestClient();

  // --- what the player does
  /// Opens a view with its own sample data, or with the parameters of a link.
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

  // --- what the player sees
  std::string text(std::string_view what) { return _hand.text(what); }
  /// Whether the node or text can be seen now.
  bool shows(std::string_view what) const { return _hand.find(what) != nullptr; }
  std::string viewName() const { return _hand.viewName(); }
  std::vector<std::string> texts() const { return _hand.texts(); }
  /// Draws the screen into a PNG file.
  void picture(const std::string& file);
  /// Draws the screen into the folder that the environment variable QEL_PICTURES names. Without it nothing happens.
  void savePictureIfWanted(const std::string& name);
  /// Plays a tour. A name means a file of tests/tours; with a slash it is a path.
  void tour(const std::string& file);

  // --- the server
  /// The parameters of every request of this opcode so far.
  std::vector<Value> sent(int opcode) const;
  /// The player as the server knows it.
  PlayerData& player();
  GameServer& server() { return _server.game(); }
  Accounts& accounts() { return _server.accounts(); }
  /// Breaks the connection. Messages on their way are lost, and the client connects again.
  void breakConnection() { _network.breakConnections(); }
  /// With false, the server can't be reached until this is called with true.
  void setReachable(bool reachable) { _network.setReachable(reachable); }
  /// Ends the server and starts it with what it has stored, which takes a TestOptions::serverFile. Everybody's
  /// connection breaks.
  void restartServer();

  /// How many frames each message takes, in both directions.
  void setDelay(int frames) { _network.setDelay(frames); }

  Client& client() { return *_client; }
  ManualClock& clock() { return _clock; }
  /// Taps, types and waits as the player's hand would.
  AutoPlayer& hand() { return _hand; }
  /// Marks the house of the month as seen today. Otherwise its view opens by itself at home, once a day, and disturbs
  /// the test.
  void markHouseOfMonthSeen();
  /// Runs one frame of the server and this client, 1/30 s.
  void step();
  /// Runs one frame of this client alone. For clients that share a server: call step() on one of them, and then this on
  /// the others.
  void stepAlone() { _client->step(1 / 30.0f); }

 private:
  struct Asked {
    int opcode;
    Value params;
  };
  void logIn(const NewPlayer& player, const TestOptions& options);
  void listenToRequests();

  /// Passes requests and messages on to the server, unless the test answers or changes them.
  struct Gate : NetworkPeer {
    Gate(LocalServer& behind, decltype(TestOptions::web) before, decltype(TestOptions::changeMessage) way)
        : server(behind), web(std::move(before)), changeMessage(std::move(way)) {}
    void answer(const HttpRequest& request, std::function<void(const HttpAnswer&)> answered) override {
      const auto ours = web ? web(request) : std::nullopt;
      ours ? answered(*ours) : server.answer(request, std::move(answered));
    }
    void accept(std::unique_ptr<Channel> channel) override;
    LocalServer& server;
    decltype(TestOptions::web) web;
    decltype(TestOptions::changeMessage) changeMessage;
  };

  /// The clock and server that several clients may share. The clock moves whenever one of them makes a step.
  struct Shared {
    explicit Shared(const TestOptions& options);
    ManualClock clock;
    const ServerSettings settings;
    // A new server takes the place of the one before, so that references to it stay valid.
    std::optional<LocalServer> server;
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
