/*
 * Finds the game data, reads and writes files, and finds data files by name. One folder string,
 * kept in a static, underlies dataPath and the searches; setDataFolder replaces it, while
 * shippedPath works out its folder anew on each call. A missing file or folder gives an empty
 * result, and only requireData turns missing data into an exception.
 */
#include "common/File.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "common/Edition.h"

namespace qel {

namespace {

std::string shippedFolder() {
  if (const char* chosen = std::getenv("QEL_DATA")) return chosen;
  // Whoever copies a program elsewhere puts its data beside it. One that was just built has it among the sources.
  std::error_code error;
  const auto beside = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "data";
  // A folder named "data" counts only if it has "config" in it.
  return std::filesystem::is_directory(beside / "config", error) ? beside.string() : QEL_DATA_FOLDER;
}

// The string ends in "/", so that dataPath can simply append. setDataFolder must keep to that.
std::string& dataFolder() {
  static std::string folder = shippedFolder() + "/";
  return folder;
}

}  // namespace

std::string dataPath(std::string_view relative) { return dataFolder() + std::string(relative); }

std::string shippedPath(std::string_view relative) { return shippedFolder() + "/" + std::string(relative); }

void setDataFolder(const std::string& path) { dataFolder() = path + "/"; }

void requireData() {
  // dataFiles gives nothing for an unreadable folder either, so this covers both cases.
  if (dataFiles("config").empty())
    throw std::runtime_error("There is no game data in " + dataFolder() +
                             " that you may read; --data-folder says where it is");
  requireOurEdition(dataFolder());
}

std::optional<std::string> readFile(const std::string& path) {
  std::error_code error;
  // An ifstream may open a folder, too, so this check comes first. An empty file gives an empty
  // text, not nullopt.
  if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
  std::ifstream file(path, std::ios::binary);
  if (!file) return std::nullopt;
  std::ostringstream content;
  content << file.rdbuf();
  return std::move(content).str();
}

bool writeFile(const std::string& path, std::string_view content) {
  const std::string fresh = path + ".new";
  {
    std::ofstream file(fresh, std::ios::binary | std::ios::trunc);
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    // A full disk may show only here. The old file at `path` is still untouched then.
    if (!file.flush()) return false;
  }
  // Without waiting for the disk, a power cut could leave the new name on an empty file.
  const int written = open(fresh.c_str(), O_RDONLY | O_CLOEXEC);
  const bool kept = written >= 0 && fsync(written) == 0;
  if (written >= 0) close(written);
  if (!kept) return false;
  return std::rename(fresh.c_str(), path.c_str()) == 0;
}

std::vector<std::string> listFolder(const std::string& path) {
  std::vector<std::string> names;
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(path, error)) names.push_back(entry.path().filename());
  // The file system lists names in no particular order.
  std::ranges::sort(names);
  return names;
}

std::vector<std::string> dataFiles(std::string_view folder) {
  std::vector<std::string> files;
  std::error_code error;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(dataPath(folder), error))
    if (entry.is_regular_file(error)) files.push_back(entry.path());
  std::ranges::sort(files);
  return files;
}

std::string findDataFile(std::string_view folder, std::string_view name) {
  if (!isSafeFileName(name)) return {};
  const std::string path = dataPath(folder) + "/", file(name);
  std::error_code error;
  if (std::filesystem::is_regular_file(path + file, error)) return path + file;
  // Goes one level deep: "Item.json" in "config" may be config/Item.json, else
  // config/bag/Item.json. If two features have the name, the first in sorted order wins.
  for (const std::string& feature : listFolder(path))
    if (std::string found = path + feature + "/" + file; std::filesystem::is_regular_file(found, error)) return found;
  return {};
}

bool isSafeFileName(std::string_view name) {
  if (name.empty() || name.size() > 128 || name.front() == '.' || name.find("..") != std::string_view::npos)
    return false;
  // "/" is refused here. The parameter is unsigned because isalnum is undefined for negative
  // characters.
  return std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-' || c == '.'; });
}

}  // namespace qel
