#include "qel/gameupdate/GameUpdater.h"

#include <algorithm>
#include <filesystem>

#include "common/Digest.h"
#include "common/File.h"
#include "common/Log.h"
#include "common/Number.h"
#include "qel/base/StatisticSystem.h"
#include "qel/downloader/Downloader.h"
#include "qel/gameupdate/VersionService.h"

namespace qel {

namespace {

constexpr const char* kFolder = "assets";
constexpr const char* kVersionFile = "version";  // written last: without it a set is not whole
constexpr const char* kBackFile = "back_from";   // of a set that took the place of a newer one: that one's version

std::string folderOf(int version) { return std::string(kFolder) + "/" + std::to_string(version); }

int numberIn(const std::string& file) {
  const auto number = parseNumber(readFile(file).value_or("0"));
  return number && *number > 0 && *number < 1e9 ? static_cast<int>(*number) : 0;
}

}  // namespace

int assetVersionOf(const std::string& dataFolder) { return numberIn(dataFolder + "/" + kVersionFile); }

std::string newestAssets(const std::string& folder, int shipped) {
  std::string newest;
  int best = 0;
  for (const std::string& name : listFolder(folder + "/" + kFolder)) {
    const std::string set = folder + "/" + kFolder + "/" + name;
    const int version = assetVersionOf(set);
    const bool counts = version > shipped || numberIn(set + "/" + kBackFile) >= shipped;
    if (version <= best || std::to_string(version) != name || !counts) continue;
    best = version;
    newest = set;
  }
  return newest;
}

void dropOldAssets(const std::string& folder, const std::string& present) {
  const std::filesystem::path all = std::filesystem::path(folder) / kFolder;
  const int version = assetVersionOf(present);
  std::error_code ignored;  // what can't be deleted now goes another time
  for (const std::string& name : listFolder(all.string())) {
    const bool unfinished = assetVersionOf((all / name).string()) == 0 && parseNumber(name).value_or(0) > version;
    if (all / name != std::filesystem::path(present) && !unfinished) std::filesystem::remove_all(all / name, ignored);
  }
}

void GameUpdater::tell(UpdateRecord record) {
  _last = record;
  dispatch(EVT_GAME_UPDATE_REFRESH, record);
}

void GameUpdater::complete() {
  if (_completed) std::exchange(_completed, {})();
}

void GameUpdater::run(std::function<void()> completed) {
  _completed = std::move(completed);
  _update = {};
  tell({UpdateRecord::Type::VmsStart});
  VersionService& service = get<VersionService>();
  service.vmsRequest(bind([this, &service] {
    _update = service.update();
    if (_update.offered()) return offer();
    tell({service.problem().empty()     ? UpdateRecord::Type::NoUpdate
          : service.loginRoot().empty() ? UpdateRecord::Type::VmsRequestError
                                        : UpdateRecord::Type::Maintain});
    complete();
  }));
}

std::string GameUpdater::nameOf(const AssetUpdate::File& file) const {
  return folderOf(_update.version) + "/" + file.name;
}

/// Files that did not change are taken from the present set.
void GameUpdater::offer() {
  const WritableFolder& folder = get<Downloader>().folder();
  _missing.clear();
  _fetched = _total = 0;
  for (const AssetUpdate::File& file : _update.files) {
    if (file.name == kVersionFile || file.name == kBackFile) continue;
    const auto known = folder.read(nameOf(file));
    if (known && sha256(*known) == file.sha256) continue;  // from a try that was broken off
    const auto present = folder.path(file.name) ? readFile(dataPath(file.name)) : std::nullopt;
    if (present && sha256(*present) == file.sha256 && folder.write(nameOf(file), *present)) continue;
    _missing.push_back(file);
    _total += file.size;
  }
  tell({_update.force ? UpdateRecord::Type::ForceUpdate : UpdateRecord::Type::EnsureUpdate, 0, _total});
}

void GameUpdater::fetch() {
  if (!_update.offered()) return;
  tell({UpdateRecord::Type::Downloading, _fetched, _total});
  next();
}

void GameUpdater::skip() {
  if (!_update.force) complete();
}

void GameUpdater::next() {
  if (_missing.empty()) {
    const std::string version = std::to_string(_update.version);
    const WritableFolder& folder = get<Downloader>().folder();
    const int before = client().assetVersion();
    const bool placed = (before < _update.version ||
                         folder.write(folderOf(_update.version) + "/" + kBackFile, std::to_string(before))) &&
                        folder.write(folderOf(_update.version) + "/" + kVersionFile, version);
    if (!placed) {
      get<StatisticSystem>().send("update_data_error", "otherflow");
      return tell({UpdateRecord::Type::UpdateError});
    }
    // Other sets count no longer. Their files stay until the next start, since this one still reads them.
    for (const std::string& name : folder.list(kFolder))
      if (name != version) folder.remove(std::string(kFolder) + "/" + name + "/" + kVersionFile);
    tell({UpdateRecord::Type::UpdateFinish, _total, _total});
    return client().relaunch();
  }
  const AssetUpdate::File file = _missing.back();
  get<Downloader>().add({.url = _update.address + "/" + file.name,
                         .name = nameOf(file),
                         .size = file.size,
                         .sha256 = file.sha256,
                         .done = bind([this, file](const std::string&) {
                           _missing.pop_back();
                           _fetched += file.size;
                           tell({UpdateRecord::Type::Downloading, _fetched, _total});
                           next();
                         }),
                         .failed = bind([this](const std::string&) {
                           get<StatisticSystem>().send("update_download_error", "otherflow");
                           tell({UpdateRecord::Type::DownloadError, _fetched, _total});
                         }),
                         .progress = bind([this](std::int64_t received) {
                           tell({UpdateRecord::Type::Downloading, _fetched + received, _total});
                         })});
}

}  // namespace qel
