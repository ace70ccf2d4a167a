#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace qel {

/// What earlier programs have fetched from servers into the player's folder itself, where nothing reads it any more.
/// Files that they can't have written there stay, and so does whatever is reached by a link.
class EarlierDownloads {
 public:
  /// `isChosen` tells that the player has named the folder. It may then hold folders of the player with the same names.
  EarlierDownloads(const std::string& folder, bool isChosen);
  /// Removes some of the files, so that no frame takes long. False when nothing is left.
  bool removeSome();

 private:
  // Each folder stands before all that lies in it.
  std::vector<std::filesystem::path> _found;
};

}  // namespace qel
