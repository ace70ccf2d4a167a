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
// How many of these files come at a time.
constexpr int kAtOnce = 4;

}  // namespace

Downloader::Downloader(Client& client) : Actor(client), _folder(client.downloads()) {}

/// Writes the file. Returns why it can't be kept; empty when it is stored.
std::string Downloader::store(const Task& task, const std::string& content) const {
  if (task.isAnnounced() && task.size != static_cast<std::int64_t>(content.size()))
    return "another size than announced";
  if (task.isAnnounced() && task.sha256 != sha256(content)) return "another content than announced";
  if (!_folder.path(task.name)) return "no name for a file";
  return _folder.write(task.name, content) ? std::string() : std::string(kNotStored);
}

void Downloader::add(Task task) {
  if (!task.isAnnounced() && _unannounced == kAtOnce) return _waiting.push_back(std::move(task));
  if (!task.isAnnounced()) ++_unannounced;
  HttpRequest request{.url = task.url};
  request.maxBytes = task.isAnnounced() ? static_cast<std::size_t>(task.size) : std::min(kLargest, _room);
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
          _room -= std::min(_room, answer.body.size());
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
