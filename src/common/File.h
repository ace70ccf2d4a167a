#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qel {

/// The path of something we ship: dataPath("config/bag/Item.json"). QEL_DATA names another folder than the built-in
/// one.
std::string dataPath(std::string_view relative);
/// Before anything is read: an update has brought another set.
void setDataFolder(const std::string& path);

std::optional<std::string> readFile(const std::string& path);

/// Writes beside the target and renames: whoever reads sees the old content or the new, never half of it.
bool writeFile(const std::string& path, std::string_view content);

/// The names in a folder, sorted; none when there is no such folder.
std::vector<std::string> listFolder(const std::string& path);

/// What lies in a folder of our data and in all folders below it, by name: layouts and clips are found however features
/// sort them. Of two files of one name the first counts, and the second is reported.
const std::map<std::string, std::string, std::less<>>& filesBelow(const std::string& folder);

/// A name from outside may stand in a path only when this says so: letters, digits, "_", "-" and single dots.
bool isSafeFileName(std::string_view name);

}  // namespace qel
