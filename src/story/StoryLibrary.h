#pragma once

#include <memory>
#include <string_view>

#include "qel/base/Actor.h"
#include "story/StoryScript.h"

namespace qel {

/// All scripts: those that were shipped, and downloaded ones, which replace shipped ones of the same name.
class StoryLibrary : public Actor {
 public:
  explicit StoryLibrary(Client& client);

  /// Null, and a line in the log, when there is none of this name.
  std::shared_ptr<const StoryScript> find(std::string_view name);
  const StoryScripts& all();
  /// Call this after a download: the files are read again before the next story.
  void refresh() { _isRead = false, ++_edition; }
  /// Grows whenever new stories may have come.
  int edition() const { return _edition; }

  /// Removes downloads that an older version of the game has fetched. A newer version brings stories that are at least
  /// as new.
  void forgetOldDownloads();

 private:
  void read();
  void add(const std::string& json, const std::string& file);
  /// Whether the downloads were fetched for the present version of the game.
  bool areDownloadsCurrent() const;
  bool _isRead = false;
  int _edition = 0;
  StoryScripts _scripts;
};

}  // namespace qel
