/*
 * Tests the tools that play the game by themselves: TestClient, Tour and Monkey. A small hat shop
 * gives them something to tap, type into and read. hatShop() puts its view into the client and its
 * handler into the server; a tap on Buy then goes from the view through HatService to the handler,
 * and the answer ends as text in a label. The later tests leave the shop and go through the tour
 * files and the registered views.
 */
#include "app/Tour.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "app/Monkey.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/Service.h"
#include "qel/base/ViewRegistry.h"
#include "support/NotEmpty.h"
#include "support/SourceFolder.h"
#include "support/TestClient.h"

namespace qel {
namespace {

constexpr int kBuyHat = 50001;
constexpr View<> kHatShop{"hatShop"};

struct HatService : Service {
  using Service::Service;
  void buy(const std::string& name, Answered answered, Failed failed) {
    send(kBuyHat, Value::map({{"name", name}}), std::move(answered), std::move(failed));
  }
};

/// A shop with one item, to test how tours tap and read.
class HatShop : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void onRegister() override {
    put(std::make_unique<Label>("0"), "count", 500);
    put(std::make_unique<EditBox>("Whose hat?"), "field", 400).setSize({300, 50});
    Node& button = put(std::make_unique<Button>("Buy"), "btn_buy", 300);
    button.setSize({200, 60});
    keep(button.tapped().connect([this] { buy(); }));
    // The shade comes after this button, at the same place and larger, 300 x 100 over 200 x 60. So
    // it gets the taps meant for the button, and a tour that taps btn_locked must be told about
    // hatShop.shade.
    Node& hidden = put(std::make_unique<Button>("Locked"), "btn_locked", 200);
    hidden.setSize({200, 60});
    Node& shade = put(std::make_unique<Node>(), "shade", 200);
    shade.setSize({300, 100});
    keep(shade.tapped().connect([] {}));
  }

 private:
  // All nodes share x = 568, so a tour can tap by coordinates: [568, 300] hits Buy, which lies at
  // y = 300.
  template <class N>
  Node& put(std::unique_ptr<N> node, std::string_view name, float y) {
    return view().add(std::unique_ptr<Node>(std::move(node))).setName(name).setPosition(568, y);
  }
  void buy() {
    // A refusal is an answer too and comes to the first callback, where succeeded tells it from a
    // purchase. The second is for no answer at all.
    get<HatService>().buy(view().child<EditBox>("field").text(), bind([this](const Value& answer) {
                            setText("count", Service::succeeded(answer) ? answer["data"]["hats"].text() : "no money");
                          }),
                          bind([this] { setText("count", "no answer"); }));
  }
};

TestOptions hatShop() {
  TestOptions options;
  options.client = [](Client& client) { client.views().add<HatShop>(kHatShop, ""); };
  options.server = [](Server& server) {
    server.handle(kBuyHat, [](Request request) -> Answer {
      // add returns the new value. A purse of 2 goes to 1 and 0, which are sold to, and then to
      // -1, which is refused.
      if (request.player.add("player.purse", -1) < 0) return Answer::refuse(20002);
      return Value::map({{"hats", request.player.add("player.hats", 1)}});
    });
  };
  return options;
}

TEST(TestClient, PlaysAsAPlayerWould) {
  TestClient client{newPlayer().with("player.purse", 2), hatShop()};
  client.open(kHatShop).tap("field").type("Ann").tap("Buy");
  EXPECT_EQ(client.text("count"), "1");
  EXPECT_EQ(client.text("btn_buy"), "Buy");
  ASSERT_EQ(client.sent(kBuyHat).size(), 1u);
  EXPECT_EQ(client.sent(kBuyHat)[0]["name"].text(), "Ann");

  // The next tap falls on a broken connection. A count of 2 shows that the purchase still got
  // through, and only once.
  client.breakConnection();
  client.tap("btn_buy");
  EXPECT_EQ(client.text("count"), "2") << "it comes back by itself";
  client.tap("btn_buy");
  EXPECT_EQ(client.text("count"), "no money");
  EXPECT_EQ(client.player().at("player.hats").integer(), 2);
}

TEST(Tour, SaysWhereAndWhyItStops) {
  TestClient client{newPlayer().with("player.purse", 9), hatShop()};
  client.open(kHatShop);
  std::vector<std::string> shots;
  const Tour::Helpers helpers{
      .shot = [&](const std::string& file) { shots.push_back(file); },
      .have = [&](std::string_view path, const Value& value) { client.player().set(path, value); }};
  // A tour reports a step that fails by throwing, so the message is the result to compare and
  // "fine" means that it came to its end.
  const auto play = [&](std::string_view steps) -> std::string {
    try {
      Tour(parseJson(steps).value).play(client.hand(), helpers);
      return "fine";
    } catch (const std::exception& error) {
      return error.what();
    }
  };
  // "try" may name what is not there without stopping the tour. The hats are set to 5 before the
  // second purchase, so the count must then read 6.
  EXPECT_EQ(play(R"([{"wait": "hatShop"}, {"tap": "field"}, {"type": "Bo"}, {"try": "Not there"}, {"tap": [568, 300]},
                     {"expect": {"path": "count", "text": "1"}}, {"have": {"player.hats": 5}}, {"tap": "Buy"},
                     {"expect": {"text": "6"}}, {"run": 0.5}, {"key": "Back"}, {"shot": "end.png"}])"),
            "fine");
  EXPECT_EQ(shots, std::vector<std::string>{"end.png"});

  // The last tour pressed Back, so the shop is opened anew. All cases below share it, and none of
  // them buys anything.
  client.open(kHatShop);
  const struct {
    const char* steps;
    const char* message;
  } cases[] = {
      {R"({"tap": "Buy"})", "no list"},
      {R"([{"run": 1}, {"dance": 1}])", "step 2 {\"dance\":1}: there is no such step"},
      {R"([{"tap": "Sell"}])", "\"Sell\" did not come within 20 s. The screen shows hatShop:"},
      {R"([{"tap": "btn_locked"}])", "hatShop.shade"},
      {R"([{"expect": {"path": "btn_buy", "text": "Sell"}}])", "btn_buy shows \"Buy\" instead of \"Sell\""},
      {R"([{"open": "http://elsewhere"}])", "is no link"},
  };
  for (const auto& c : cases) EXPECT_NE(play(c.steps).find(c.message), std::string::npos) << play(c.steps);
}

/// Plays all tours in this folder and those that the game plays by itself, each with a new player. The environment
/// variable QEL_TOUR=campaign.json plays only one.
TEST(Tour, EachTourReachesItsEnd) {
  const char* only = std::getenv("QEL_TOUR");
  for (const std::string& folder : {std::string(QEL_SOURCE_FOLDER) + "/tests/tours/", dataPath("tours/")}) {
    for (const std::string& file : notEmpty(listFolder(folder))) {
      // Without the variable, only is null and each .json file is played. Otherwise the whole file
      // name must match, with its ending.
      if (!file.ends_with(".json") || (only && file != only)) continue;
      TestClient client({}, {.loggedIn = false});
      try {
        client.tour(folder + file);
      } catch (const std::exception& error) {
        // This doesn't leave the test, so the remaining tours are still played.
        ADD_FAILURE() << error.what();
      }
    }
  }
}

TEST(Monkey, DoesTheSameWithTheSameSeed) {
  const auto deeds = [](std::uint64_t seed) {
    TestClient client{newPlayer().with("player.purse", 5), hatShop()};
    client.open(kHatShop);
    std::vector<std::string> all;
    Monkey(client.hand(), seed, [&](const std::string& deed) { all.push_back(deed); }).play(60);
    // The hats bought are compared too, so equal seeds must agree in the outcome and not just in
    // the taps.
    all.push_back(client.player().at("player.hats").text());
    return all;
  };
  EXPECT_EQ(deeds(3), deeds(3));
  EXPECT_NE(deeds(3), deeds(4));
}

/// Every view must survive random taps, also while the server can't be reached. The environment variable QEL_VIEW=name
/// tests only one.
TEST(Monkey, BreaksNoView) {
  const char* only = std::getenv("QEL_VIEW");
  std::vector<std::string> views;
  TestClient first;
  for (const ViewInfo* info : first.client().views().all())
    if ((info->kind == ViewKind::Area || info->kind == ViewKind::Popup) && (!only || info->name == only))
      views.push_back(info->name);
  EXPECT_FALSE(views.empty()) << "QEL_VIEW: no view \"" << only << "\" opens by itself";
  // Random taps without a server would fill the log. The empty sink at the end takes this one out
  // again.
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  for (const std::string& view : views) {
    // This lies outside the try block, so the deeds outlive the client and can still be told when
    // it has thrown.
    std::vector<std::string> deeds;
    try {
      TestClient client;
      client.open(view);
      // The seed is fixed so that a failure can be repeated.
      Monkey monkey(client.hand(), 1, [&](const std::string& deed) { deeds.push_back(deed); });
      monkey.play(25);
      client.setReachable(false);
      monkey.play(10);
    } catch (const std::exception& error) {
      // At most the last five deeds are told: of 30, those from index 25 on. With only two, shown
      // is 2 and the loop begins at 0 instead of wrapping below it.
      const std::size_t shown = std::min<std::size_t>(deeds.size(), 5);
      std::string last;
      for (std::size_t i = deeds.size() - shown; i < deeds.size(); ++i) last += "\n  " + deeds[i];
      ADD_FAILURE() << view << ": " << error.what() << " after" << last;
    }
  }
  Log::setSink({});
}

}  // namespace
}  // namespace qel
