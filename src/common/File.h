#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qel {

/// The path of something we ship: dataPath("config/bag/Item.json"). It lies in the folder that QEL_DATA names, in
/// "data" beside the program, or among the sources.
std::string dataPath(std::string_view relative);
/// Before anything is read: somebody has chosen another set, or an update has brought one.
void setDataFolder(const std::string& path);
/// Throws when there is none, only a part, or none that this program can play with, and says what to do.
void requireData();

std::optional<std::string> readFile(const std::string& path);

/// Writes beside the target and renames: whoever reads sees the old content or the new, never half of it.
bool writeFile(const std::string& path, std::string_view content);

/// The names in a folder, sorted; none when there is no such folder.
std::vector<std::string> listFolder(const std::string& path);

/// The paths of the files in a folder of the data and in the folders in it, one a feature.
std::vector<std::string> dataFiles(std::string_view folder);
/// One of them by its name alone, wherever it lies; empty when there is none.
std::string findDataFile(std::string_view folder, std::string_view name);

/// A name from outside may stand in a path only when this says so: letters, digits, "_", "-" and single dots.
bool isSafeFileName(std::string_view name);

}  // namespace qel
