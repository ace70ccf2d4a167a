#pragma once

#include <memory>
#include <string_view>

#include "qel/base/Actor.h"
#include "story/StoryScript.h"

namespace qel {

/// All scripts there are: what was shipped, and over it what was downloaded.
class StoryLibrary : public Actor {
 public:
  explicit StoryLibrary(Client& client);

  /// Null, and a line in the log, when there is none of this name.
  std::shared_ptr<const StoryScript> find(std::string_view name);
  const StoryScripts& all();
  /// Files were downloaded: the next story is looked for among them, too.
  void refresh() { _read = false, ++_edition; }
  /// Rises whenever stories may have come that were not there before.
  int edition() const { return _edition; }

  /// Downloads count for the game that fetched them. A newer one brings stories that are at least as new.
  void forgetOldDownloads();

 private:
  void read();
  void add(const std::string& json, const std::string& file);
  bool downloadsAreOurs() const;
  bool _read = false;
  int _edition = 0;
  StoryScripts _scripts;
};

}  // namespace qel
