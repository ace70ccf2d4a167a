#include "qel/gameupdate/GameUpdater.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "common/Digest.h"
#include "common/Edition.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "common/Number.h"
#include "qel/base/StatisticSystem.h"
#include "qel/downloader/Downloader.h"
#include "qel/gameupdate/VersionService.h"
#include "story/StoryDownloader.h"

namespace qel {

namespace {

constexpr const char* kFolder = "assets";
// Written last: without it a set is not whole.
constexpr const char* kVersionFile = "version";
// {name of each other file: its SHA-256}
constexpr const char* kSumsFile = "sums";
constexpr const char* kStartsFile = "starts";

// A file with the version to play with.
constexpr const char* kWanted = "assets/wanted";
// A file with the version that came with the program at its last start.
constexpr const char* kShipped = "assets/shipped";
// A file with the version that this program has failed to play with.
constexpr const char* kUnfit = "assets/unfit";

// How often a file is asked for again, a second later each time, before the player hears of the error.
constexpr int kTriesAgain = 3;

/// Whether this program writes the file by itself. A set may come with such files, if its host has once fetched it.
bool isOwnFile(std::string_view name) { return name == kVersionFile || name == kSumsFile || name == kStartsFile; }

std::string folderOf(int version) { return std::string(kFolder) + "/" + std::to_string(version); }

/// A number in a file that somebody may have written by hand, with a line break at its end.
std::optional<double> numberIn(const std::optional<std::string>& content) {
  const std::string text = content.value_or("0");
  return parseNumber(std::string_view(text).substr(0, text.find_last_not_of("\r\n") + 1));
}

int versionIn(const WritableFolder& folder, const char* file) {
  return static_cast<int>(numberIn(folder.read(file)).value_or(0));
}

}  // namespace

std::string downloadsOf(const std::string& server) { return "servers/" + sha256(server).substr(0, 16); }

int assetVersionOf(const std::string& dataFolder) {
  if (!isOurEdition(dataFolder)) return 0;
  const auto version = numberIn(readFile(dataFolder + "/" + kVersionFile));
  return version && *version > 0 && *version < 1e9 ? static_cast<int>(*version) : 0;
}

std::string newestAssets(const std::string& folder, int shipped) {
  std::string newest;
  for (const std::string& name : listFolder(folder + "/" + kFolder)) {
    const std::string set = folder + "/" + kFolder + "/" + name;
    const int version = assetVersionOf(set);
    if (version <= shipped || std::to_string(version) != name) continue;
    shipped = version;
    newest = set;
  }
  return newest;
}

std::string assetsToPlay(const std::string& folder, int shipped) {
  const WritableFolder files(folder);
  if (versionIn(files, kShipped) != shipped) {
    // A version that was chosen with an older program doesn't count when the new program comes with newer files.
    if (versionIn(files, kWanted) < shipped) files.remove(kWanted);
    files.remove(kUnfit);
    files.write(kShipped, std::to_string(shipped));
  }
  const int wanted = versionIn(files, kWanted);
  if (wanted == shipped && files.read(kWanted)) return {};
  const std::string set = folder + "/" + folderOf(wanted);
  return wanted > 0 && assetVersionOf(set) == wanted ? set : newestAssets(folder, shipped);
}

void requireIntact(const std::string& set) {
  const Value sums = parseJson(readFile(set + "/" + kSumsFile).value_or("")).value;
  if (sums.empty()) throw std::runtime_error("Nothing says what belongs to the data files in " + set);
  for (const auto& [name, sum] : sums.members())
    if (const auto content = readFile(set + "/" + std::string(name)); !content || sha256(*content) != sum.view())
      throw std::runtime_error("The data file " + set + "/" + std::string(name) + " is missing or damaged");
}

int unfinishedStarts(const std::string& set) {
  return static_cast<int>(numberIn(readFile(set + "/" + kStartsFile)).value_or(0));
}

void noteUnfinishedStarts(const std::string& set, int starts) {
  writeFile(set + "/" + kStartsFile, std::to_string(starts));
}

bool giveUpAssets(const std::string& folder, const std::string& set) {
  const WritableFolder files(folder);
  const std::string version = std::filesystem::path(set).filename();
  const std::string versionFile = std::string(kFolder) + "/" + version + "/" + kVersionFile;
  try {
    requireIntact(set);
    files.write(kUnfit, version);
  } catch (const std::exception&) {
    // The set is damaged, which the next update mends, so it isn't noted as unfit.
  }
  files.write(kWanted, files.read(kShipped).value_or("0"));
  noteUnfinishedStarts(set, 0);
  files.remove(versionFile);
  // Not the result of remove(): a second program, started by a double tap on the icon, may have removed the file first.
  return !files.exists(versionFile);
}

bool GameUpdater::hasVersion(int version) const {
  const WritableFolder& folder = get<Downloader>().folder();
  const auto set = folder.path(folderOf(version));
  return version > 0 && (version == versionIn(folder, kShipped) || (set && assetVersionOf(*set) == version));
}

void GameUpdater::switchTo(int version) {
  get<Downloader>().folder().write(kWanted, std::to_string(version));
  client().relaunch();
}

bool GameUpdater::isUnfit(int version) const { return version == versionIn(get<Downloader>().folder(), kUnfit); }

void GameUpdater::forgetUnfit() { get<Downloader>().folder().remove(kUnfit); }

/// Beside the set in use only the newest other one stays, in case the server goes back to it.
void GameUpdater::removeOldSets() {
  const WritableFolder& folder = get<Downloader>().folder();
  std::vector<int> others;
  for (const std::string& name : folder.list(kFolder))
    if (const auto version = parseNumber(name); version && *version > 0 && *version != client().assetVersion())
      others.push_back(static_cast<int>(*version));
  std::sort(others.rbegin(), others.rend());
  for (std::size_t i = 1; i < others.size(); ++i) folder.removeFolder(folderOf(others[i]));
}

void GameUpdater::report(UpdateRecord record) { dispatch(EVT_GAME_UPDATE_REFRESH, record); }

void GameUpdater::goOnWithoutUpdate() {
  // Stories are few and small: they come while the player already logs in.
  auto& stories = get<StoryDownloader>();
  stories.setUrl(get<VersionService>().storyIndex());
  stories.run();
  if (_completed) std::exchange(_completed, {})();
}

void GameUpdater::run(std::function<void()> completed) {
  _completed = std::move(completed);
  _update = {};
  removeOldSets();
  report({UpdateRecord::Type::VmsStart});
  VersionService& service = get<VersionService>();
  service.vmsRequest(bind([this, &service] {
    _update = service.update();
    if (isUnfit(_update.version)) _update = {};
    if (_update.offered()) return offerUpdate();
    report({service.problem().empty()     ? UpdateRecord::Type::NoUpdate
            : service.loginRoot().empty() ? UpdateRecord::Type::VmsRequestError
                                          : UpdateRecord::Type::Maintain});
    goOnWithoutUpdate();
  }));
}

std::string GameUpdater::nameOf(const AssetUpdate::File& file) const {
  return folderOf(_update.version) + "/" + file.name;
}

/// Finds out which files are missing, and offers to fetch them. Unchanged ones are copied from the present set.
void GameUpdater::offerUpdate() {
  const WritableFolder& folder = get<Downloader>().folder();
  _missing.clear();
  _fetched = _total = 0;
  for (const AssetUpdate::File& file : _update.files) {
    if (isOwnFile(file.name)) continue;
    const auto known = folder.read(nameOf(file));
    // The file was already fetched by an update that was broken off.
    if (known && sha256(*known) == file.sha256) continue;
    const auto present = folder.path(file.name) ? readFile(dataPath(file.name)) : std::nullopt;
    if (present && sha256(*present) == file.sha256 && folder.write(nameOf(file), *present)) continue;
    _missing.push_back(file);
    _total += file.size;
  }
  report({_update.force ? UpdateRecord::Type::ForceUpdate : UpdateRecord::Type::EnsureUpdate, 0, _total});
}

void GameUpdater::fetch() {
  if (!_update.offered()) return;
  _failedTries = 0;
  report({UpdateRecord::Type::Downloading, _fetched, _total});
  fetchNext();
}

void GameUpdater::skip() {
  if (!_update.force) goOnWithoutUpdate();
}

/// Writes what makes the new set count as whole.
bool GameUpdater::markWhole() {
  const WritableFolder& folder = get<Downloader>().folder();
  const std::string set = folderOf(_update.version) + "/";
  Value sums = Value::map();
  for (const AssetUpdate::File& file : _update.files)
    if (!isOwnFile(file.name)) sums.set(file.name, file.sha256);
  return folder.write(set + kSumsFile, writeJson(sums)) &&
         folder.write(set + kVersionFile, std::to_string(_update.version));
}

/// Bytes that have come, also of files that are not complete.
std::int64_t GameUpdater::received() const {
  std::int64_t sum = _fetched;
  for (const auto& [name, reached] : _underWay) sum += reached;
  return sum;
}

void GameUpdater::fetchNext() {
  for (; !_missing.empty() && _underWay.size() < _atOnce; _missing.pop_back()) fetchFile(_missing.back());
  if (!_underWay.empty()) return;
  if (!markWhole()) {
    get<StatisticSystem>().send("update_data_error", "otherflow");
    return report({UpdateRecord::Type::UpdateError});
  }
  report({UpdateRecord::Type::UpdateFinish, _total, _total});
  switchTo(_update.version);
}

void GameUpdater::fetchFile(const AssetUpdate::File& file) {
  _underWay.try_emplace(file.name);
  get<Downloader>().add({.url = _update.address + "/" + file.name,
                         .name = nameOf(file),
                         .size = file.size,
                         .sha256 = file.sha256,
                         .done = bind([this, file](const std::string&) {
                           _underWay.erase(file.name);
                           _failedTries = 0;
                           _fetched += file.size;
                           report({UpdateRecord::Type::Downloading, received(), _total});
                           fetchNext();
                         }),
                         .failed = bind([this, file](const std::string& error) { onFileFailed(file, error); }),
                         .progress = bind([this, file](std::int64_t received) {
                           std::int64_t& reached = _underWay[file.name];
                           if (received > reached) reached = received, _failedTries = 0;
                           report({UpdateRecord::Type::Downloading, this->received(), _total});
                         })});
}

void GameUpdater::onFileFailed(const AssetUpdate::File& file, const std::string& error) {
  const bool full = error == Downloader::kNotStored;
  if (!full) get<StatisticSystem>().send("update_download_task_error", "otherflow");
  // Players who share an internet address may ask for more than a server gives them, so now it is one file at a time.
  const bool alone = _underWay.size() == 1;
  _atOnce = 1;
  if (alone && !full && ++_failedTries <= kTriesAgain) {
    _nextTry = client().stage().scheduler().after(static_cast<float>(_failedTries), [this, file] { fetchFile(file); });
    return;
  }
  _underWay.erase(file.name);
  _missing.push_back(file);
  if (!alone) return;
  get<StatisticSystem>().send(full ? "update_data_error" : "update_download_error", "otherflow");
  report({full ? UpdateRecord::Type::UpdateError : UpdateRecord::Type::DownloadError, _fetched, _total});
}

}  // namespace qel
