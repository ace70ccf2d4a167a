#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qel {

/// The path of a file of the game data: dataPath("config/bag/Item.json"). The data are in the folder that the
/// environment variable QEL_DATA names, else in "data" beside the program, else among the sources.
std::string dataPath(std::string_view relative);
/// The same for the data that came with the program, whatever folder is in use.
std::string shippedPath(std::string_view relative);
/// Uses the data in another folder, which the user has chosen or an update has brought. Call it before any reading.
void setDataFolder(const std::string& path);
/// Throws when the game data are missing, incomplete, or of another edition than the program, and says what to do.
void requireData();

std::optional<std::string> readFile(const std::string& path);

/// Writes to a new file and then renames it, so that nobody ever reads half of the content. False when that fails.
bool writeFile(const std::string& path, std::string_view content);

/// The names in a folder, sorted; none when there is no such folder.
std::vector<std::string> listFolder(const std::string& path);

/// The paths of all files in a folder of the game data, including its subfolders, of which each feature has one.
std::vector<std::string> dataFiles(std::string_view folder);
/// The path of a file in that folder or one of its subfolders, by its name alone. Empty when there is none.
std::string findDataFile(std::string_view folder, std::string_view name);

/// Whether a name that comes from outside may be used in a path. It may have letters, digits, "_", "-" and single dots.
bool isSafeFileName(std::string_view name);

}  // namespace qel
