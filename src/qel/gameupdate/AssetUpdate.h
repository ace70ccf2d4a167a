#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// A newer set of all data files, as the version service offers it.
struct AssetUpdate {
  struct File {
    // "config/base/WordFilter.json"
    std::string name;
    std::int64_t size = 0;
    std::string sha256;
    FIELDS(name, size, sha256)
  };
  int version = 0;
  // The edition of the programs that can play with this set.
  int edition = 0;
  // Nobody may play on without this set.
  bool force = false;
  // The web address to which the files' names are appended.
  std::string address;
  std::vector<File> files;
  FIELDS(version, edition, force, address, files)

  bool offered() const { return version > 0; }
};

/// Reads an offer of the version service. An older version counts only when it is forced, because the server has gone
/// back to it. The result is not offered() in development builds (version 0), for a version that the client has or
/// can't play, and for an offer that makes no sense: a file without a hash could be any file.
AssetUpdate readAssetUpdate(const Value& offer, int ownVersion);

}  // namespace qel
