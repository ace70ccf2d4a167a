#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <string_view>

#include "engine/Picture.h"
#include "engine/WritableFolder.h"
#include "qel/base/Actor.h"

namespace qel {

/// Fetches files from the web into the writable folder. A file gets its name there only when it is whole and has the
/// expected hash. After a lost connection the download goes on where it was, as long as each try brings something.
class Downloader : public Actor {
 public:
  /// The error for a file that came whole but can't be written, for example because the disk is full.
  static constexpr std::string_view kNotStored = "can't be stored";
  struct Task {
    std::string url;
    // In the writable folder: "loginLogo/logo.png"
    std::string name;
    // Bytes, and what they hash to. Without a hash the size isn't known, either.
    std::int64_t size = 0;
    std::string sha256;
    /// Runs in a later frame when the file is stored. Objects that may be gone by then bind this callback and the
    /// others.
    std::function<void(const std::string& path)> done;
    /// Runs in place of `done` when the file can't be had.
    std::function<void(const std::string& error)> failed;
    /// Runs with the number of bytes that have come so far.
    std::function<void(std::int64_t received)> progress;

    bool isAnnounced() const { return !sha256.empty(); }
  };

  explicit Downloader(Client& client);

  void add(Task task);
  /// Fetches a file that never changes, such as a picture, but only if `folder` doesn't have it yet. `done` may run at
  /// once.
  void fetchOnce(const std::string& url, std::string_view folder, std::function<void(const std::string& path)> done,
                 std::function<void(const std::string& error)> failed = {});
  const WritableFolder& folder() const { return _folder; }

 private:
  std::string store(const Task& task, const std::string& content);
  bool takeRoom(const std::string& name, std::size_t bytes);

  WritableFolder _folder;
  std::list<Connection> _running;
  // How many files without an announced size are on their way.
  int _unannounced = 0;
  // Files without an announced size that wait until another one has come.
  std::deque<Task> _waiting;
  // How many bytes the files without an announced size take, by folder.
  std::map<std::string, std::uintmax_t> _taken;
  // The beginnings of files whose download broke off, by the SHA-256 of the whole file.
  std::map<std::string, std::string> _parts;
};

/// The file name at the end of an address, without its query; empty when it is no plain name and could lead elsewhere.
std::string fileNameOf(std::string_view url);

/// A downloaded picture, without a texture when the file is broken. A broken file is removed, so that it is fetched
/// again.
Picture downloadedPicture(const std::string& path);

}  // namespace qel
