/*
 * Decides from the given values alone, without changing anything, whether a player may enter a
 * server and how long to wait after failures.
 */
#include "qel/launch/login/EntryRules.h"

namespace qel {

std::optional<int> versionOf(const ServerInfo& server, std::string_view platform) {
  // One number holds for all platforms; a map {"android": 12} gives 12 on Android and nothing
  // elsewhere.
  const Value& wanted = server.version.isMap() ? server.version[platform] : server.version;
  if (server.version.isMap() && wanted.isNull()) return {};
  return wanted.asInt();
}

EntryRefusal refuseEntry(const EntryQuestion& question) {
  if (question.agreementMissing) return EntryRefusal::Agreement;
  const ServerInfo* server = question.server;
  if (!server) return EntryRefusal::NoServer;
  if (server->state == ServerState::kGray) return EntryRefusal::Maintenance;
  if (server->onlineFull == 1) return EntryRefusal::Full;
  // Version 0 skips just the comparison of versions; the refusals above still hold.
  if (question.assetVersion == 0) return EntryRefusal::None;
  const auto wanted = versionOf(*server, question.platform);
  if (!wanted) return EntryRefusal::OtherPlatform;
  return *wanted == 0 || *wanted == question.assetVersion ? EntryRefusal::None : EntryRefusal::OtherVersion;
}

bool needsAgreement(std::string_view platform, const ChannelInfo& channel) {
  return platform == "android" && channel.userAgreement.show;
}

// Failures 1 to 3 cost nothing, 4 to 6 ten seconds, and from the 7th on 360.
double lockSeconds(int failures) { return failures > 6 ? 360 : failures > 3 ? 10 : 0; }

}  // namespace qel
