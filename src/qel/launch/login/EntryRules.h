#pragma once

#include <optional>
#include <string_view>

#include "qel/launch/login/LoginSystem.h"

namespace qel {

/// Why a player can't enter the chosen server now.
enum class EntryRefusal { None, Agreement, NoServer, Maintenance, Full, OtherPlatform, OtherVersion };

struct EntryQuestion {
  const ServerInfo* server = nullptr;
  // Of this device, as Device::platform() names it.
  std::string_view platform;
  // The version of the device's data files; 0 may enter any server.
  int assetVersion = 0;
  bool agreementMissing = false;
};
/// The version of the data files that a server plays with on this platform: 0 for any, nothing when it is closed there.
std::optional<int> versionOf(const ServerInfo& server, std::string_view platform);
EntryRefusal refuseEntry(const EntryQuestion& question);

/// Whether the player has to tick the user agreement: on Android, unless the distribution channel asks elsewhere.
bool needsAgreement(std::string_view platform, const ChannelInfo& channel);

/// Seconds in which nobody may try again after so many failures in a row, because a server in trouble needs the rest.
double lockSeconds(int failures);

}  // namespace qel
