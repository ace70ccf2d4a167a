#pragma once

#include <string>

namespace qel {

/// The number of the edition from which the program was built, as `data/edition` had it then. Program, data files and
/// server work together only when all have the same edition. A client that tells none is older than the first edition.
extern const int kEdition;

/// Whether this program can play with the data files in that folder.
bool isOurEdition(const std::string& dataFolder);
/// Throws with an explanation when the program can't use the data in that folder, or when they were copied only in
/// part.
void requireOurEdition(const std::string& dataFolder);

}  // namespace qel
