#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/WebService.h"

namespace qel {

/// Fetches new and mended stories without an update of the game: an index {cdnRoot, updateList: ["side/june.json"]},
/// then each of its files. Downloaded stories are checked like those that were shipped.
class StoryDownloader : public WebService {
 public:
  using WebService::WebService;

  /// The address of the index. If this is no web address, nothing is fetched.
  void setUrl(std::string url) { _url = std::move(url); }
  /// `completed` is called once, when every file has come or failed, with the names of those that failed. The index is
  /// one of them when it could not be read. A second run that starts meanwhile ends together with the first.
  void run(std::function<void(const std::vector<std::string>& failed)> completed = {});

  const std::vector<std::string>& getFileList() const { return _files; }
  bool getIsRunning() const { return _running; }

 private:
  void downloadFile(const std::string& root, const std::string& file);
  void ended();

  std::string _url;
  std::vector<std::string> _files, _failed;
  // Downloads that have neither come nor failed yet.
  std::size_t _unfinished = 0;
  bool _running = false;
  std::vector<std::function<void(const std::vector<std::string>&)>> _completed;
};

}  // namespace qel
