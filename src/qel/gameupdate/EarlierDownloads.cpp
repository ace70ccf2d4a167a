#include "qel/gameupdate/EarlierDownloads.h"

#include <algorithm>
#include <string_view>

#include "common/File.h"
#include "common/Number.h"

namespace qel {

namespace {

namespace files = std::filesystem;

struct Place {
  const char* folder;
  // A file that the program has always written there; empty when there was none.
  const char* mark = "";
};
constexpr Place kPlaces[] = {{"assets", "shipped"}, {"stories", "version"}, {"posters"}, {"loginLogo"}};

/// Whether the program can have written a file or folder that is called so, such as "assets/7/text/en/mail.json".
bool isFetched(files::path name, bool isFolder) {
  // What writeFile() leaves when it is interrupted.
  if (!isFolder && name.extension() == ".new") name.replace_extension();
  const std::vector<std::string> parts(name.begin(), name.end());
  if (!std::ranges::all_of(parts, isSafeFileName)) return false;
  if (parts[0] == "stories") return isFolder || name.extension() == ".json" || parts[1] == "version";
  if (parts[0] == "assets")
    return parseNumber(parts[1]) || parts[1] == "shipped" || parts[1] == "wanted" || parts[1] == "unfit";
  return true;
}

}  // namespace

EarlierDownloads::EarlierDownloads(const std::string& folder, bool isChosen) {
  for (const Place& place : kPlaces) {
    const files::path here = files::path(folder) / place.folder;
    std::error_code error;
    if (!files::is_directory(files::symlink_status(here, error))) continue;
    const files::path mark = here / place.mark;
    const bool isMarked = files::is_regular_file(files::symlink_status(mark, error));
    if (isChosen && !isMarked) continue;
    _found.push_back(here);
    // The mark goes last, in case the game ends before all is gone.
    if (isMarked) _found.push_back(mark);
    for (files::recursive_directory_iterator at(here, error), end; at != end; at.increment(error)) {
      if (at->is_symlink(error) || at->path() == mark) continue;
      if (isFetched(at->path().lexically_relative(folder), at->is_directory(error)))
        _found.push_back(at->path());
      else
        at.disable_recursion_pending();
    }
  }
}

bool EarlierDownloads::removeSome() {
  constexpr int kAtOnce = 20;
  for (int count = 0; count < kAtOnce && !_found.empty(); ++count, _found.pop_back()) {
    // A folder in which something is left can't be removed.
    std::error_code ignored;
    files::remove(_found.back(), ignored);
  }
  return !_found.empty();
}

}  // namespace qel
