#include "qel/downloader/Downloader.h"

#include <algorithm>
#include <filesystem>

#include "common/Digest.h"
#include "common/File.h"
#include "common/Log.h"
#include "engine/ImageFile.h"
#include "engine/Pictures.h"
#include "engine/net/Network.h"

namespace qel {

namespace {

// The most bytes of a file whose size is not known.
constexpr std::size_t kLargest = 4u << 20;
// How many files of unknown size come at a time.
constexpr int kAtOnce = 4;
// The most bytes that files of unknown size may take in each folder, because no player was asked for the room.
constexpr std::uintmax_t kRoom = 64u << 20;
// The bytes that a small file counts for. Thousands of them would be a burden, too.
constexpr std::uintmax_t kLeast = 64u << 10;

/// The bytes that a file counts for, or all files in a folder; 0 when there is nothing.
std::uintmax_t roomOf(const std::string& path) {
  std::error_code error;
  if (std::filesystem::is_regular_file(path, error)) return std::max(std::filesystem::file_size(path, error), kLeast);
  std::uintmax_t sum = 0;
  for (const std::string& name : listFolder(path)) sum += roomOf(path + "/" + name);
  return sum;
}

}  // namespace

Downloader::Downloader(Client& client) : Actor(client), _folder(client.downloads()) {}

/// Writes the file. Returns why it can't be kept; empty when it is stored.
std::string Downloader::store(const Task& task, const std::string& content) {
  if (task.isAnnounced() && task.size != static_cast<std::int64_t>(content.size()))
    return "another size than announced";
  if (task.isAnnounced() && task.sha256 != sha256(content)) return "another content than announced";
  if (!_folder.path(task.name)) return "no name for a file";
  if (!task.isAnnounced() && !takeRoom(task.name, content.size())) return "too much that no player has asked for";
  return _folder.write(task.name, content) ? std::string() : std::string(kNotStored);
}

/// Counts the bytes of a file that was not announced. False when they are too many.
bool Downloader::takeRoom(const std::string& name, std::size_t bytes) {
  const std::string folder = name.substr(0, name.find('/'));
  const auto [taken, isNew] = _taken.try_emplace(folder);
  if (isNew) taken->second = roomOf(*_folder.path(folder));
  const std::uintmax_t sum = taken->second - roomOf(*_folder.path(name)) + std::max<std::uintmax_t>(bytes, kLeast);
  if (sum > kRoom) return false;
  taken->second = sum;
  return true;
}

void Downloader::add(Task task) {
  if (!task.isAnnounced() && _unannounced == kAtOnce) return _waiting.push_back(std::move(task));
  if (!task.isAnnounced()) ++_unannounced;
  HttpRequest request{.url = task.url};
  request.maxBytes = task.isAnnounced() ? static_cast<std::size_t>(task.size) : kLargest;
  if (task.progress)
    request.progress = [progress = task.progress](std::size_t received, std::size_t) {
      progress(static_cast<std::int64_t>(received));
    };
  if (const auto part = _parts.find(task.sha256); part != _parts.end()) request.part = part->second;
  const std::size_t known = request.part.size();
  const auto place = _running.emplace(_running.end());
  *place = client().network().request(
      std::move(request), [this, place, known, task = std::move(task)](const HttpAnswer& answer) {
        // The connection ends after this callback.
        const Connection running = std::move(*place);
        _running.erase(place);
        if (!task.isAnnounced()) {
          --_unannounced;
          if (!_waiting.empty()) {
            Task next = std::move(_waiting.front());
            _waiting.pop_front();
            add(std::move(next));
          }
        }
        if (answer.status == 0 && !task.sha256.empty() && answer.body.size() > known) {
          _parts[task.sha256] = answer.body;
          return add(task);
        }
        // From 500 on the server could not answer now, which says nothing about the part of the file that is here.
        if (answer.status != 0 && answer.status < 500) _parts.erase(task.sha256);
        const std::string error =
            !answer.ok() ? "status " + std::to_string(answer.status) + " " + answer.error : store(task, answer.body);
        if (!error.empty()) Log("download").warn("{}: {}", task.name, error);
        if (error.empty() ? task.done != nullptr : task.failed != nullptr)
          error.empty() ? task.done(*_folder.path(task.name)) : task.failed(error);
      });
}

void Downloader::fetchOnce(const std::string& url, std::string_view folder,
                           std::function<void(const std::string&)> done,
                           std::function<void(const std::string&)> failed) {
  const std::string file = fileNameOf(url), name = std::string(folder) + "/" + file;
  if (file.empty() || !_folder.path(name)) {
    if (failed) failed("no name for a file");
    return;
  }
  if (_folder.exists(name)) return done(*_folder.path(name));
  add({.url = url, .name = name, .done = std::move(done), .failed = std::move(failed)});
}

std::string fileNameOf(std::string_view url) {
  url = url.substr(0, url.find_first_of("?#"));
  const std::string name(url.substr(url.find_last_of("/\\") + 1));
  return isSafeFileName(name) ? name : std::string();
}

Picture downloadedPicture(const std::string& path) {
  // A small file may unfold to a huge picture.
  constexpr float kLargest = 4096;
  const auto size = imageSize(path);
  const bool usable = size && size->width <= kLargest && size->height <= kLargest && readImage(path);
  if (usable) return Pictures::bake(path, *size, 1, [path] { return readImage(path).value_or(Bitmap()); });
  Log("download").warn("The picture {} is broken", path);
  std::error_code error;
  std::filesystem::remove(path, error);
  return {};
}

}  // namespace qel
