/*
 * Reads story files into one table of scripts by name, at the first request and again after
 * refresh(). Shipped files are read before downloaded ones, so that a later script replaces an
 * earlier one of the same name. Downloads count only while their version file matches the present
 * assets.
 */
#include "story/StoryLibrary.h"

#include <functional>

#include "common/File.h"
#include "common/Log.h"
#include "engine/WritableFolder.h"

namespace qel {

namespace {
// StoryDownloader saves its files below the same name, so both must change together.
constexpr const char* kFolder = "stories";
// The file that holds the version of the game's assets for which the downloads were fetched.
constexpr const char* kDownloadVersion = "stories/version";
}  // namespace

StoryLibrary::StoryLibrary(Client& client) : Actor(client) {}

std::shared_ptr<const StoryScript> StoryLibrary::find(std::string_view name) {
  const auto found = all().find(name);
  if (found != _scripts.end()) return found->second;
  Log("story").warn("There is no story {}", name);
  return nullptr;
}

const StoryScripts& StoryLibrary::all() {
  // The flag is set before reading, so the files are read once until refresh() clears it. The
  // table isn't emptied in between.
  if (!std::exchange(_isRead, true)) read();
  return _scripts;
}

void StoryLibrary::read() {
  // Files lie in the folder itself, or one deeper.
  const auto each = [](const std::function<std::vector<std::string>(const std::string&)>& list,
                       const std::function<void(const std::string&)>& found) {
    for (const std::string& name : list(kFolder)) {
      const std::string path = std::string(kFolder) + "/" + name;
      if (name.ends_with(".json")) found(path);
      for (const std::string& inner : list(path))
        if (inner.ends_with(".json")) found(path + "/" + inner);
    }
  };
  each([](const std::string& folder) { return listFolder(dataPath(folder)); },
       [this](const std::string& file) { add(readFile(dataPath(file)).value_or(""), file); });
  // Must come after the shipped files, because add() lets the last script of a name win.
  if (!areDownloadsCurrent()) return;
  const WritableFolder folder(client().downloads());
  each([&](const std::string& name) { return folder.list(name); },
       [&](const std::string& file) { add(folder.read(file).value_or(""), file); });
}

bool StoryLibrary::areDownloadsCurrent() const {
  // The texts must be equal: for asset version 12 the file must hold exactly "12". A file that
  // can't be read doesn't match.
  return !client().downloads().empty() &&
         WritableFolder(client().downloads()).read(kDownloadVersion) == std::to_string(client().assetVersion());
}

void StoryLibrary::forgetOldDownloads() {
  if (client().downloads().empty() || areDownloadsCurrent()) return;
  const WritableFolder folder(client().downloads());
  // The version file lies in this folder, so it must be written after the removal. From then on,
  // new downloads count as current.
  folder.removeFolder(kFolder);
  folder.write(kDownloadVersion, std::to_string(client().assetVersion()));
}

/// A file with faults is ignored, and the stories that were there before stay in use.
void StoryLibrary::add(const std::string& json, const std::string& file) {
  std::vector<std::string> faults;
  // Scripts are replaced one by one by name; others in the table stay.
  for (auto& [name, script] : readStories(json, file, faults)) _scripts[name] = std::move(script);
  for (const std::string& fault : faults) Log("story").error("{}", fault);
}

}  // namespace qel
