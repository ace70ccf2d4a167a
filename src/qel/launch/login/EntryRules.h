#pragma once

#include <optional>
#include <string_view>

#include "qel/launch/login/LoginSystem.h"

namespace qel {

/// Why a player can't go into the chosen theatre now.
enum class EntryRefusal { None, Agreement, NoServer, Maintenance, Full, OtherPlatform, OtherVersion };

struct EntryQuestion {
  const ServerInfo* server = nullptr;
  // Of this device, as Device::platform() names it.
  std::string_view platform;
  // 0 goes anywhere
  int assetVersion = 0;
  bool agreementMissing = false;
};
/// The version of the data files that a server plays with on this platform: 0 for any, nothing where it doesn't play.
std::optional<int> versionOf(const ServerInfo& server, std::string_view platform);
EntryRefusal refuseEntry(const EntryQuestion& question);

/// Phones ask for the house rules to be ticked, unless the channel asks for them elsewhere.
bool needsAgreement(std::string_view platform, const ChannelInfo& channel);

/// How long the door stays shut after so many failures in a row: a server that struggles needs the rest.
double lockSeconds(int failures);

}  // namespace qel
