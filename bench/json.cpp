// Measures how long it takes to read all data that the game ships with, beside a plain parse by rapidjson.
#include <rapidjson/document.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "common/File.h"
#include "common/Json.h"

using namespace qel;

namespace {

/// The shortest of 15 runs, in milliseconds.
template <class Read>
double best(const Read& read) {
  // Starts far above any real run, so the first run replaces it. The minimum is the run that other
  // programs disturbed least.
  double best = 1e9;
  for (int run = 0; run < 15; ++run) {
    const auto start = std::chrono::steady_clock::now();
    read();
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  return best;
}

}  // namespace

int main() {
  std::vector<std::string> files;
  std::size_t bytes = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(dataPath(""))) {
    if (entry.path().extension() != ".json") continue;
    // All files are read into memory beforehand, so the disk plays no part in the times.
    files.push_back(readFile(entry.path()).value_or(""));
    bytes += files.back().size();
  }
  const double plain = best([&] {
    for (const std::string& file : files) {
      // A new document for each file, so allocating and freeing its memory counts, as it does for
      // the values below.
      rapidjson::Document document;
      document.Parse(file.data(), file.size());
    }
  });
  const double ours = best([&] {
    for (const std::string& file : files) parseJson(file);
  });
  const double frozen = best([&] {
    for (const std::string& file : files) parseFrozenJson(file);
  });
  // The factors are relative to rapidjson: 30 ms beside its 20 ms print as x 1.50.
  std::printf("%zu files, %.1f MB: document %.2f ms, values %.2f ms (x %.2f), tables %.2f ms (x %.2f)\n", files.size(),
              static_cast<double>(bytes) / 1e6, plain, ours, ours / plain, frozen, frozen / plain);
}
