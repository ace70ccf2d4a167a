#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <string_view>

#include "engine/Picture.h"
#include "engine/WritableFolder.h"
#include "qel/base/Actor.h"

namespace qel {

/// Fetches files from the web into the writable folder. A file gets its name there only when it is whole and the one
/// that was meant. One whose line breaks goes on where it was, as long as each try brings something.
class Downloader : public Actor {
 public:
  /// The error of a file that came whole, but has no room.
  static constexpr std::string_view kNotStored = "can't be stored";
  struct Task {
    std::string url;
    // In the writable folder: "loginLogo/logo.png"
    std::string name;
    // 0 when nobody knows.
    std::int64_t size = 0;
    // Empty takes whatever comes.
    std::string sha256;
    /// Exactly one of these two runs, in a later frame. Whoever may be gone by then hands over bound ones.
    std::function<void(const std::string& path)> done;
    std::function<void(const std::string& error)> failed;
    std::function<void(std::int64_t received)> progress;
  };

  explicit Downloader(Client& client);

  void add(Task task);
  /// A picture or another file that stays as it is: fetched once, then taken from the folder. `done` may run at once.
  void fetchOnce(const std::string& url, std::string_view folder, std::function<void(const std::string& path)> done,
                 std::function<void(const std::string& error)> failed = {});
  const WritableFolder& folder() const { return _folder; }

 private:
  std::string store(const Task& task, const std::string& content) const;

  WritableFolder _folder;
  std::list<Connection> _running;
  // What there is of files that broke off, by their SHA-256: only that tells whether two halves belong together.
  std::map<std::string, std::string> _parts;
};

/// The name that an address ends with, without its query; empty when it is no plain one and could lead elsewhere.
std::string fileNameOf(std::string_view url);

/// A downloaded picture, without a texture when the file is broken. A broken one goes, so that it is fetched again.
Picture downloadedPicture(const std::string& path);

}  // namespace qel
