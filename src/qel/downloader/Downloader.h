#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <string>

#include "engine/WritableFolder.h"
#include "qel/base/Actor.h"

namespace qel {

/// Fetches files from the web into the writable folder. A file gets its name there only when it is whole and the one
/// that was meant.
class Downloader : public Actor {
 public:
  struct Task {
    std::string url;
    std::string name;       // in the writable folder: "loginLogo/logo.png"
    std::int64_t size = 0;  // 0 when nobody knows
    std::string sha256;     // empty takes whatever comes
    /// Exactly one of these two runs, in a later frame. Whoever may be gone by then hands over bound ones.
    std::function<void(const std::string& path)> done;
    std::function<void(const std::string& error)> failed;
    std::function<void(std::int64_t received)> progress;
  };

  explicit Downloader(Client& client);

  void add(Task task);
  const WritableFolder& folder() const { return _folder; }

 private:
  std::string store(const Task& task, const std::string& content) const;

  WritableFolder _folder;
  std::list<Connection> _running;
};

}  // namespace qel
