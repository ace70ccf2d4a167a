#include "story/StoryDownloader.h"

#include "qel/downloader/Downloader.h"
#include "story/StoryLibrary.h"

namespace qel {

void StoryDownloader::run(std::function<void(const std::vector<std::string>&)> completed) {
  if (!isWebAddress(_url)) {
    if (completed) completed({_url});
    return;
  }
  if (completed) _completed.push_back(std::move(completed));
  if (_running) return;
  _running = true;
  _files.clear();
  _failed.clear();
  // The index counts as a file, too.
  _unfinished = 1;
  ask({.url = _url}, [this](const WebAnswer& answer) {
    const std::string root = answer.content["cdnRoot"].text();
    if (answer.ok() && isWebAddress(root)) {
      _files = readFields<std::vector<std::string>>(answer.content["updateList"]);
    } else {
      _failed.push_back(_url);
    }
    _unfinished += _files.size();
    if (!_files.empty()) get<StoryLibrary>().forgetOldDownloads();
    for (const std::string& file : _files) downloadFile(root, file);
    ended();
  });
}

void StoryDownloader::downloadFile(const std::string& root, const std::string& file) {
  const auto failed = [this, file](const std::string&) {
    _failed.push_back(file);
    ended();
  };
  auto& downloader = get<Downloader>();
  const std::string name = "stories/" + file;
  // A name from the web must not lead out of the folder, nor bring anything but stories.
  if (!file.ends_with(".json") || !downloader.folder().path(name)) return failed("");
  downloader.add({.url = root + "/" + file,
                  .name = name,
                  .done = bind([this](const std::string&) { ended(); }),
                  .failed = bind(failed)});
}

void StoryDownloader::ended() {
  if (--_unfinished > 0) return;
  _running = false;
  get<StoryLibrary>().refresh();
  // Copies, because each callback may begin a new run.
  for (const auto failed = _failed; const auto& completed : std::exchange(_completed, {})) completed(failed);
}

}  // namespace qel
