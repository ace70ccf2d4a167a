#include "qel/gameupdate/AssetUpdate.h"

#include <algorithm>

#include "common/Edition.h"
#include "common/Fields.h"
#include "common/Log.h"
#include "qel/base/WebService.h"

namespace qel {

namespace {

// Bytes. Each file is in memory as a whole when it arrives, and only the server says how long it is.
constexpr std::int64_t kLargestFile = 256 << 20;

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
      isWebAddress(update.address) && !update.files.empty() &&
      std::ranges::all_of(update.files, [](const AssetUpdate::File& file) {
        return !file.name.empty() && file.size >= 0 && file.size <= kLargestFile && file.sha256.size() == 64;
      });
  if (valid) return update;
  Log("update").warn("The offered version {} makes no sense", update.version);
  return {};
}

}  // namespace qel
