#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "common/Edition.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "server/core/Database.h"
#include "support/ChangeContent.h"
#include "support/NotEmpty.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// All answers of a server in one, with what could do the most harm in each of their fields.
std::string poison() {
  const std::string path = "../../../settings.db", hash(64, '0');
  const Value file = Value::map({{"name", path}, {"size", 1}, {"sha256", hash}});
  const Value update = Value::map({{"version", 8},
                                   {"edition", kEdition},
                                   {"force", true},
                                   {"address", "http://away/new"},
                                   {"files", Value::list({file})}});
  return writeJson(Value::map(
      {{"data", Value::map({{"webApiRoot", "http://away"},
                            {"storyIndex", "http://away/stories"},
                            {"players", Value::list({path})},
                            {"password", false},
                            {"update", update},
                            {"player", Value::map({{"rid", "1_1"}, {"createTime", -1}, {"level", 1e300}})}})},
       {"resCode", 0},
       {"ticket", "t"},
       {"uid", "1"},
       {"account", std::string(100'000, 'x')},
       {"nextOpenServerTs", 9e15},
       {"sec_list", Value::list({Value::map({{"sec", 1}, {"ip", "local"}, {"name", std::string(100'000, 'x')}})})},
       {"channel", Value::map({{"logo", Value::map({{"show", false}, {"content", "http://away/" + path}})}})},
       {"announce", "<font size='1e300'><a href='view://bagView&scene=mainScene&viewType=switch'>x</a></font>"},
       {"cdnRoot", "http://away"},
       {"updateList", Value::list({path + ".json", "/etc/x.json", "x.json"})},
       {"millis", 9e15},
       {"zone", "+99999999999:99"},
       {"d", Value::map({{"player", Value::list({path})}, {"develop", -1}})}}));
}

/// An honest answer, which leads the player on to the login and to files that the server names.
constexpr const char* kVersion = R"({"data": {"webApiRoot": "http://away", "version": 7, "password": false,
                                              "storyIndex": "http://away/stories"}})";

/// A player is at home, and visits a server whose host does all the harm that a server can do.
struct HostileServer : testing::Test {
  HostileServer() {
    Log::setSink([](auto, auto, auto) {});
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    home.serverFile = folder + "/server.db";
    away.address = "http://away";
    away.assetVersion = 7;
    away.web = [this](const HttpRequest& request) -> std::optional<HttpAnswer> {
      if (spoiled != "/version" && request.url.find("/version") != std::string::npos)
        return HttpAnswer{.status = 200, .body = kVersion};
      if (request.url.find(spoiled) == std::string::npos) return std::nullopt;
      return HttpAnswer{.status = 200, .body = nonsense};
    };
    away.changeMessage = changeContent([this](const Envelope& message) -> std::optional<std::string> {
      // Without the first answer, which has the player's data, nobody gets into the game.
      const bool stays = spoiled == "game" ? message.number == 1 : spoiled != "entry";
      return stays ? std::nullopt : std::optional(nonsense);
    });
  }
  ~HostileServer() override { Log::setSink({}); }

  /// Goes as far into the game as the server lets the player.
  void visit() {
    TestClient client({}, away);
    for (const char* button : {"", "Fetch it", "That is me", "main.btn_close", "Raise the curtain"}) {
      if (*button && !client.shows(button)) continue;
      if (*button) client.hand().tap(client.hand().require(button).worldBounds().center());
      for (int frame = 0; frame < 90; ++frame) try {
          client.step();
        } catch (const std::exception& error) {
          client.client().recover(error);
        }
    }
  }

  /// The player's settings and notes, and the names of all files but those that came from other servers.
  std::map<std::string, std::string> belongings() const {
    std::map<std::string, std::string> all;
    for (const auto& row : Database(folder + "/settings.db").query("SELECT key, value FROM storage"))
      all[row[0]] = row[1];
    for (const std::string& file : listFolder(folder))
      if (file != "servers") all[file];
    return all;
  }

  const std::string folder = testing::TempDir() + "qel-hostile";
  TestOptions home{.loggedIn = false, .storageFile = folder + "/settings.db", .folder = folder}, away = home;
  // A part of the web address whose answers are spoiled, or "entry" or "game" for messages of the game.
  std::string spoiled, nonsense;
};

TEST_F(HostileServer, KeepsNobodyFromPlayingOnAtHome) {
  std::string name;
  {
    TestClient client({}, home);
    client.wait("loginView");
    name = client.text("main.account.account_input");
    client.tap("That is me").tap("Raise the curtain").wait("homeView");
    client.player().set("player.bag.IR_Gold.count", 4711);
    // With its next answer the server stores that.
    client.server().request(client.client().roleId(), kRequestPlayerInfo);
  }
  const std::map<std::string, std::string> before = notEmpty(belongings());
  for (const char* part : {"/version", "/login", "/announce", "/stories", "away", "entry", "game"})
    for (const std::string& words :
         {poison(), std::string(), std::string(200'000, '['), std::string("{\"data\": \"\xC3(\"}")}) {
      spoiled = part;
      nonsense = words;
      SCOPED_TRACE(spoiled + " " + words.substr(0, 20));
      ASSERT_NO_THROW(visit());
    }
  EXPECT_FALSE(listFolder(folder + "/servers").empty()) << "nothing was fetched that could have done harm";
  std::map<std::string, std::string> after = belongings();
  for (const auto& [what, value] : before) EXPECT_EQ(after[what], value) << what;
  for (const auto& [what, value] : after)
    EXPECT_TRUE(before.contains(what) || what.find('@') != std::string::npos) << what << " = " << value;
  TestClient client({}, home);
  client.wait("Good evening, " + name).tap("Raise the curtain").wait("homeView");
  EXPECT_EQ(client.player().at("player.bag.IR_Gold.count").integer(), 4711);
}

}  // namespace
}  // namespace qel
