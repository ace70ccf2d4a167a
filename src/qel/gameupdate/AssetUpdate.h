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
  // Of the programs that can play with it.
  int edition = 0;
  // Nobody plays on without it.
  bool force = false;
  // What stands before the names.
  std::string address;
  std::vector<File> files;
  FIELDS(version, edition, force, address, files)

  bool offered() const { return version > 0; }
};

/// An older version is taken where nobody plays without it: the theatre has gone back to an earlier script. Nothing for
/// a client that has this version already, for development builds (version 0), for a set that this program can't play,
/// and for an offer that makes no sense: a file without a hash could be any file.
AssetUpdate readAssetUpdate(const Value& offer, int ownVersion);

}  // namespace qel
