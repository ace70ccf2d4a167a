#pragma once

#include <string>

namespace qel {

/// Program, data files and server play together only when they are of one edition. The file `data/edition` counts them,
/// and this is what it said when the program was built. Whoever asks with none is older than the first.
extern const int kEdition;

/// Whether this program can play with the data files in that folder.
bool isOurEdition(const std::string& dataFolder);
/// Throws when it can't, or when a copy has brought only a part of them, and says which it is.
void requireOurEdition(const std::string& dataFolder);

}  // namespace qel
