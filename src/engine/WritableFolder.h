#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qel {

/// Files that the program keeps: downloads, logs, records. Names may come from outside and have folders in them
/// ("story/chapter_1.json"); none of them leads out of the folder, and one that tries gives an error result.
class WritableFolder {
 public:
  explicit WritableFolder(std::string root) : _root(std::move(root)) {}

  /// The whole path of a file; nothing for a name that isn't allowed.
  std::optional<std::string> path(std::string_view name) const;
  bool exists(std::string_view name) const;
  std::optional<std::string> read(std::string_view name) const;
  /// Makes the folders it needs. Readers see the old content or the new, never half of it.
  bool write(std::string_view name, std::string_view content) const;
  bool remove(std::string_view name) const;
  /// Removes a folder with everything in it.
  bool removeFolder(std::string_view name) const;
  std::vector<std::string> list(std::string_view folder) const;

 private:
  std::string _root;
};

}  // namespace qel
