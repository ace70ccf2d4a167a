/*
 * Checks the decisions made before play begins: whether a player may enter a server, how long
 * failed logins lock the form, which entries of a server list are usable and whether an asset
 * update is offered. The rules are called directly with small inputs, without a server or a
 * screen.
 */
#include <gtest/gtest.h>

#include "common/Edition.h"
#include "common/Json.h"
#include "qel/gameupdate/AssetUpdate.h"
#include "qel/launch/login/EntryRules.h"

namespace qel {
namespace {

TEST(EntryRules, SayWhyAPlayerCannotEnterAServer) {
  ServerInfo open{.sec = 1, .name = "Row", .ip = "local"};
  // Copies the open server and changes the copy, so a case differs from it only in the fields
  // named.
  const auto with = [&](auto change) {
    ServerInfo server = open;
    change(server);
    return server;
  };
  // Also full, so the cases below fix the order: maintenance is reported before fullness, and a
  // missing agreement before both.
  const ServerInfo closed = with([](ServerInfo& s) { s.state = ServerState::kGray, s.onlineFull = 1; });
  const ServerInfo full = with([](ServerInfo& s) { s.onlineFull = 1; });
  // Refused to assets of version 7, but not to version 0, for which the comparison is skipped.
  const ServerInfo newer = with([](ServerInfo& s) { s.version = 8; });
  // A version for each platform: one that isn't in the map can't enter at all.
  const ServerInfo phones = with([](ServerInfo& s) { s.version = Value::map({{"android", 7}}); });
  const struct {
    EntryQuestion question;
    EntryRefusal refusal;
  } cases[] = {
      {{.server = &open, .platform = "linux", .assetVersion = 7}, EntryRefusal::None},
      {{.platform = "linux"}, EntryRefusal::NoServer},
      {{.server = &closed, .platform = "linux"}, EntryRefusal::Maintenance},
      {{.server = &closed, .platform = "android", .agreementMissing = true}, EntryRefusal::Agreement},
      {{.server = &full, .platform = "linux"}, EntryRefusal::Full},
      {{.server = &newer, .platform = "linux", .assetVersion = 7}, EntryRefusal::OtherVersion},
      {{.server = &newer, .platform = "linux", .assetVersion = 0}, EntryRefusal::None},
      {{.server = &phones, .platform = "linux", .assetVersion = 7}, EntryRefusal::OtherPlatform},
      {{.server = &phones, .platform = "android", .assetVersion = 7}, EntryRefusal::None},
  };
  // The printed number is the position of the failed case, counted from 0.
  for (const auto& c : cases) EXPECT_EQ(refuseEntry(c.question), c.refusal) << &c - cases;

  ChannelInfo elsewhere;
  elsewhere.userAgreement.show = false;
  EXPECT_TRUE(needsAgreement("android", {}));
  EXPECT_FALSE(needsAgreement("android", elsewhere)) << "the channel doesn't show the agreement";
  EXPECT_FALSE(needsAgreement("linux", {}));
}

TEST(EntryRules, LockTheLoginAfterSeveralFailures) {
  // The index is the number of failures: three are free, the fourth to sixth cost 10 seconds, and
  // from the seventh on it is 360.
  const double seconds[] = {0, 0, 0, 0, 10, 10, 10, 360, 360};
  for (int failures = 0; failures < 9; ++failures) EXPECT_EQ(lockSeconds(failures), seconds[failures]) << failures;
}

TEST(ServerList, LeavesOutServersWithoutAUsableAddress) {
  // Three entries remain, with sec 1, 5 and 6. The others repeat a number, have an empty address,
  // a port above 65535 or a negative number, or are no maps at all.
  const Value list = parseJson(R"([
    {"sec": 1, "name": "Good", "ip": "local", "port": 7, "state": 1},
    {"sec": 1, "name": "Twice", "ip": "local"}, {"sec": 2, "ip": "", "name": "Nowhere"}, {"sec": 3, "ip": "x", "port": 99999},
    {"sec": -4, "ip": "x"}, 7, null, "text", {"sec": "5", "ip": "x", "state": 77, "name": ["odd"]},
    {"sec": 6, "ip": "x", "name": "A name that goes on and on and on and on"}])")
                         .value;
  const auto servers = readServers(list);
  ASSERT_EQ(servers.size(), 3u);
  // The number was given as text and is still read; a name that is a list gives way to one made
  // from the number.
  EXPECT_EQ(servers[1].name, "No. 5");
  EXPECT_EQ(servers[1].state, ServerState::kGreen);
  // The name has 40 characters and is cut to 24.
  EXPECT_EQ(servers[2].name.size(), 24u);
  EXPECT_TRUE(readServers("nonsense").empty());
}

TEST(AssetUpdate, IsOfferedOnlyWhenItMakesSense) {
  // As long as a SHA-256 in hexadecimal digits.
  const std::string hash(64, 'a');
  const auto read = [&](std::string offer, int own, int edition = kEdition) {
    // Puts the hash in place of each "#", which keeps the offers below short. The loop ends
    // because the hash contains no "#" itself.
    for (std::size_t at; (at = offer.find('#')) != std::string::npos;) offer.replace(at, 1, hash);
    Value read = parseJson(offer).value;
    // Offers carry this program's edition unless a case names another, so they aren't turned down
    // for that alone. Version 0 as the result means that there is no offer.
    if (read.isMap()) read.set("edition", edition);
    return readAssetUpdate(read, own).version;
  };
  const std::string good =
      R"({"version": 8, "address": "http://x/files", "files": [{"name": "a.json", "size": 3, "sha256": "#"}]})";
  EXPECT_EQ(read(good, 7), 8);
  EXPECT_EQ(read(good, 8), 0) << "the device has this version";
  EXPECT_EQ(read(good, 0), 0) << "a development build";
  for (const int other : {0, kEdition + 1}) EXPECT_EQ(read(good, 7, other), 0) << "this program can't play it";
  EXPECT_EQ(read(R"({"version": 8, "address": "http://x", "files": [{"name": "a.json", "size": 3}]})", 7), 0)
      << "a file without a hash";
  EXPECT_EQ(read(R"({"version": 8, "address": "file:///etc", "files": [{"name": "a", "size": 3, "sha256": "#"}]})", 7),
            0);
  EXPECT_EQ(read(R"({"version": 8, "address": "http://x", "files": [{"name": "a", "size": 9e14, "sha256": "#"}]})", 7),
            0)
      << "a file that is too large";
  EXPECT_EQ(read(R"({"version": 8, "address": "http://x", "files": []})", 7), 0);
  EXPECT_EQ(read("7", 7), 0);
}

}  // namespace
}  // namespace qel
