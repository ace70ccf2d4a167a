/*
 * Runs a whole client and its server in one program and moves both by a clock that stands still
 * between steps. The constructor makes the server or takes a share in another client's, puts a
 * Gate between it and the network, starts the client and by default logs in. Opening views,
 * tapping and waiting then go through _hand, which calls step() to let frames pass. Server and
 * clock live in Shared, which lasts until the last client that holds it is gone.
 */
#include "support/TestClient.h"

#include <cstdlib>
#include <stdexcept>

#include "app/Tour.h"
#include "common/Json.h"
#include "engine/ImageFile.h"
#include "engine/Window.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/monthsign/api.h"
#include "qel/gameupdate/GameUpdater.h"
#include "qel/utils/LocalStorage.h"
#include "support/SecondHero.h"
#include "support/SourceFolder.h"

namespace qel {

namespace {

constexpr const char* kTestScene = "testScene";

/// An empty scene, so that any view can be tested without other screens around it.
class TestScene : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
};

/// A connection whose messages to the client are changed by the test.
class ChangingChannel : public Channel {
 public:
  // Owns the wrapped channel and keeps a copy of the function. Gate::accept() makes one only when
  // the test has given a function, so _change isn't empty here.
  ChangingChannel(std::unique_ptr<Channel> channel, const decltype(TestOptions::changeMessage)& change)
      : _channel(std::move(channel)), _change(change) {}
  bool open() const override { return _channel->open(); }
  // The server sends through this end. What the client sends comes in through received() and stays
  // as it is.
  void send(std::string_view message) override { _channel->send(_change(message)); }
  Signal<>& opened() override { return _channel->opened(); }
  Signal<std::string_view>& received() override { return _channel->received(); }
  Signal<>& lost() override { return _channel->lost(); }

 private:
  std::unique_ptr<Channel> _channel;
  const decltype(TestOptions::changeMessage) _change;
};

// Without a folder the result is empty too, so the client gets no path that begins at the root of
// the disk.
std::string downloadFolder(const TestOptions& options) {
  return options.folder.empty() ? "" : options.folder + "/" + downloadsOf(options.address);
}

ServerSettings serverSettings(const TestOptions& options) {
  ServerSettings settings;
  settings.dataFile = options.serverFile;
  // Players are named after their accounts, and no password is asked for.
  settings.onDevice = true;
  settings.passwordCost = 1;
  settings.seed = 1;
  // logIn() sends an empty ticket for a named role, which goes together with this setting.
  settings.openRoles = !options.role.empty();
  // The options are copied, because Shared keeps these settings and restartServer() builds another
  // server from them when the options are gone.
  settings.features = [more = options.server, plays = options.stories](Server& server) {
    registerFeatures(server);
    if (!plays) beginWithBrenic(server);
    if (more) more(server);
  };
  return settings;
}

}  // namespace

NewPlayer& NewPlayer::with(std::function<void(PlayerData&)> change) {
  // Kept in order and not run yet. Where two changes set the same path, the later one wins.
  _changes.push_back(std::move(change));
  return *this;
}

NewPlayer& NewPlayer::with(std::string_view path, Value value) {
  // The path becomes a string because apply() runs later, when the text behind the view may be
  // gone.
  return with([path = std::string(path), value = std::move(value)](PlayerData& player) { player.set(path, value); });
}

NewPlayer& NewPlayer::withItem(std::string_view id, double count) {
  // Sets the count instead of adding to it: withItem("IM_Cocoa2", 3) writes 3 to
  // "player.bag.IM_Cocoa2.count".
  return with("player.bag." + std::string(id) + ".count", count);
}

void NewPlayer::apply(PlayerData& player) const {
  for (const auto& change : _changes) change(player);
}

TestClient::Shared::Shared(const TestOptions& options) : settings(serverSettings(options)) {
  server.emplace(clock, testConfig(), testStrings(), settings);
}

void TestClient::restartServer() {
  // emplace() destroys the old server before it makes the new one in the same place. The listener
  // was connected to the old game, so it must be connected again, or sent() would miss all later
  // requests.
  _shared->server.emplace(_clock, testConfig(), testStrings(), _shared->settings);
  listenToRequests();
}

void TestClient::listenToRequests() {
  // The role is read when a request comes in, so this can be connected before logIn() sets it. The
  // comparison keeps out the requests of other clients on a shared server.
  _listening = _server.game().asked().connect([this](const PlayerData& player, int opcode, const Value& params) {
    if (player.roleId() == _client->roleId()) _asked.push_back({opcode, params});
  });
}

void TestClient::Gate::accept(std::unique_ptr<Channel> channel) {
  if (changeMessage) channel = std::make_unique<ChangingChannel>(std::move(channel), changeMessage);
  server.accept(std::move(channel));
}

// Members are made in the order of their declaration: _shared comes first because _clock and
// _server refer into it, and _gate, _network and _client each build on the one before.
TestClient::TestClient(const NewPlayer& player, TestOptions options)
    : _shared(options.sharesServerOf ? options.sharesServerOf->_shared : std::make_shared<Shared>(options)),
      _clock(_shared->clock),
      _server(*_shared->server),
      _gate(_server, options.web, options.changeMessage),
      _network(_gate),
      _client(std::make_unique<Client>(Client::Setup{.clock = _clock,
                                                     .network = _network,
                                                     .sound = options.sound,
                                                     .config = &testConfig(),
                                                     .strings = options.strings ? options.strings : &testStrings(),
                                                     .screen = options.screen,
                                                     .versionService = options.address,
                                                     .storageFile = options.storageFile,
                                                     .folder = options.folder,
                                                     .downloads = downloadFolder(options),
                                                     .assetVersion = options.assetVersion,
                                                     .features =
                                                         [more = options.client](Client& client) {
                                                           client.views().addScene<TestScene>(kTestScene);
                                                           registerFeatures(client);
                                                           if (more) more(client);
                                                         },
                                                     .startScene = options.loggedIn ? kTestScene : "launchScene"})),
      _hand(*_client, [this] { step(); }) {
  listenToRequests();
  _client->start();
  // Written in both cases, since a storageFile may still hold the choice of an earlier client.
  for (const char* off : {"closeStory", "closeGuide"}) _client->storage().set(off, !options.stories);
  if (options.loggedIn) logIn(player, options);
}

TestClient::~TestClient() = default;

void TestClient::step() {
  // The clock moves first, so that the server and then the client work at the new time. Thirty
  // steps make one second.
  _clock.advance(1.0 / 30);
  _server.poll();
  _client->step(1 / 30.0f);
}

void TestClient::logIn(const NewPlayer& player, const TestOptions& options) {
  const auto login = _server.accounts().login(options.account, "secret");
  const bool own = options.role.empty();
  _client->setRoleId(own ? std::to_string(login->id) + "_1" : options.role);
  // Asks the server directly, before there is a connection, so that player() finds somebody and
  // the changes are made before the client asks for the data.
  _server.game().request(_client->roleId(), kRequestPlayerInfo);
  player.apply(this->player());

  bool entered = false;
  GameServerAgent& agent = _client->gameServer();
  // The callbacks refer to locals of this function, so it has to wait below until the answer has
  // set entered.
  agent.connect("local", 0, own ? login->ticket : "", [&] {
    agent.doRequest({.opcode = kRequestPlayerInfo, .done = [&](GameLink::Error, std::string_view body) {
                       const Value answer = parseJson(body).value;
                       _client->synchronize(Value::map({{"d", answer["data"]}}));
                       entered = true;
                     }});
  });
  _hand.waitFor([&] { return entered; }, "the player's data");
  markHouseOfMonthSeen();
  _hand.waitUntilStill();
  // Forgets the requests of the login, so that sent() counts what the test itself causes.
  _asked.clear();
}

void TestClient::markHouseOfMonthSeen() { _client->get<MonthSignInSystem>().setSeenToday(); }

void TestClient::tour(const std::string& file) {
  const Tour::Helpers helpers{.shot = [&](const std::string& name) { savePictureIfWanted(name); },
                              .have = [&](std::string_view path, const Value& value) { player().set(path, value); }};
  // The name "bag" becomes "/tests/tours/bag.json" in the source folder. A path with a slash needs
  // its own extension.
  const bool named = file.find('/') == std::string::npos;
  Tour::read(named ? QEL_SOURCE_FOLDER "/tests/tours/" + file + ".json" : file).play(_hand, helpers);
}

TestClient& TestClient::open(std::string_view view) {
  const ViewInfo& info = _client->views().require(view);
  Route route;
  route.view = info.name;
  route.payload = info.sample;
  return open(route);
}

TestClient& TestClient::open(std::string_view view, const Value& parameters) {
  Route route;
  route.view = view;
  route.payload = Payload::ofLink(parameters);
  return open(route);
}

TestClient& TestClient::open(const Route& route) {
  _client->open(route);
  _hand.waitUntilStill();
  return *this;
}

TestClient& TestClient::tap(std::string_view what) { return _hand.tap(what), *this; }
TestClient& TestClient::drag(std::string_view what, Vec2 by) { return _hand.drag(what, by), *this; }
TestClient& TestClient::type(std::string_view text) { return _hand.type(text), *this; }
TestClient& TestClient::wait(std::string_view what) { return _hand.wait(what), *this; }
TestClient& TestClient::run(double seconds) { return _hand.run(seconds), *this; }

std::vector<Value> TestClient::sent(int opcode) const {
  std::vector<Value> all;
  for (const Asked& asked : _asked)
    if (asked.opcode == opcode) all.push_back(asked.params);
  return all;
}

PlayerData& TestClient::player() {
  // Looked up anew on each call, since restartServer() replaces the game that holds the player.
  PlayerData* player = _server.game().player(_client->roleId());
  if (!player) throw std::logic_error("Nobody is logged in");
  return *player;
}

void TestClient::savePictureIfWanted(const std::string& name) {
  if (const char* folder = std::getenv("QEL_PICTURES")) picture(std::string(folder) + "/" + name);
}

void TestClient::picture(const std::string& file) {
  // All pictures of a size share one window, because preparing its images takes longer than everything else.
  static std::unique_ptr<Window> window;
  static Size cut;
  if (const Size size = _client->stage().size(); !window || size != cut) {
    // The old window goes before the new one is made. The assignment alone would have both open
    // for a moment.
    window.reset();
    window = std::make_unique<Window>(Window::Options{
        .width = static_cast<int>(size.width), .height = static_cast<int>(size.height), .offscreen = true});
    cut = size;
  }
  window->draw(_client->stage());
  if (!writePng(file, window->screenshot())) throw std::runtime_error("The picture " + file + " can't be written");
}

}  // namespace qel
