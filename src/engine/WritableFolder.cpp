/*
 * Does file work below one root folder: each operation first has path() check the name and put the
 * root before it, and a refused name ends as false, nothing or an empty list.
 */
#include "engine/WritableFolder.h"

#include <filesystem>

#include "common/File.h"

namespace qel {

std::optional<std::string> WritableFolder::path(std::string_view name) const {
  if (name.empty() || _root.empty()) return {};
  // With `<=`, the empty piece behind a final slash is checked too: "a/" has size 2, and start
  // reaches 2.
  for (std::size_t start = 0; start <= name.size();) {
    const std::size_t end = std::min(name.find('/', start), name.size());
    if (!isSafeFileName(name.substr(start, end - start))) return {};
    start = end + 1;
  }
  return _root + "/" + std::string(name);
}

bool WritableFolder::exists(std::string_view name) const {
  const auto file = path(name);
  std::error_code error;
  return file && std::filesystem::exists(*file, error);
}

std::optional<std::string> WritableFolder::read(std::string_view name) const {
  const auto file = path(name);
  return file ? readFile(*file) : std::nullopt;
}

bool WritableFolder::write(std::string_view name, std::string_view content) const {
  const auto file = path(name);
  if (!file) return false;
  std::error_code error;
  // The result is false also for folders that already exist, so only `error` tells of a failure.
  std::filesystem::create_directories(std::filesystem::path(*file).parent_path(), error);
  return !error && writeFile(*file, content);
}

bool WritableFolder::remove(std::string_view name) const {
  const auto file = path(name);
  std::error_code error;
  return file && std::filesystem::remove(*file, error);
}

bool WritableFolder::removeFolder(std::string_view name) const {
  const auto folder = path(name);
  std::error_code error;
  // On failure remove_all returns the largest number, which is above 0 too, hence the look at
  // `error`.
  return folder && std::filesystem::remove_all(*folder, error) > 0 && !error;
}

std::vector<std::string> WritableFolder::list(std::string_view folder) const {
  const auto whole = path(folder);
  return whole ? listFolder(*whole) : std::vector<std::string>();
}

}  // namespace qel
