#include "qel/gameupdate/AssetUpdate.h"

#include <algorithm>
#include <set>
#include <string_view>

#include "common/Edition.h"
#include "common/Fields.h"
#include "common/Log.h"
#include "qel/base/WebService.h"

namespace qel {

namespace {

// Bytes. Each file is in memory as a whole when it arrives, and only the server says how long it is.
constexpr std::int64_t kLargestFile = 256 << 20;

/// Each file is read and compared, so a name that stands there thousands of times would hold the game up.
bool hasDoubleNames(const std::vector<AssetUpdate::File>& files) {
  std::set<std::string_view> names;
  return !std::ranges::all_of(files, [&](const AssetUpdate::File& file) { return names.insert(file.name).second; });
}

}  // namespace

AssetUpdate readAssetUpdate(const Value& offer, int ownVersion) {
  if (!offer.isMap() || ownVersion == 0) return {};
  AssetUpdate update = readFields<AssetUpdate>(offer);
  if (update.version == ownVersion || (update.version < ownVersion && !update.force)) return {};
  if (update.edition != kEdition) {
    Log("update").warn("Version {} is for another edition of the program", update.version);
    return {};
  }
  const bool valid =
      isWebAddress(update.address) && !update.files.empty() && !hasDoubleNames(update.files) &&
      std::ranges::all_of(update.files, [](const AssetUpdate::File& file) {
        return !file.name.empty() && file.size >= 0 && file.size <= kLargestFile && file.sha256.size() == 64;
      });
  if (valid) return update;
  Log("update").warn("The offered version {} makes no sense", update.version);
  return {};
}

}  // namespace qel
