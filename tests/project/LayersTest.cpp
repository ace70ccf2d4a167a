#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <vector>

#include "support/SourceFolder.h"

namespace qel {
namespace {

namespace fs = std::filesystem;

/// The layer of a file, by its path as includes write it. The first pattern that fits counts.
std::string layerOf(const std::string& path) {
  static const std::pair<const char*, const char*> kLayers[] = {
      {"common/", "common"},
      {"config/", "config"},
      {"legs/", "legs"},
      {"protocol/", "protocol"},
      {"qel/gameplay/[^/]+/model/", "model"},
      {"qel/gameplay/common/", "shared"},
      {"qel/gameplay/[^/]+/", "feature"},
      {"qel/battle/view/", "screen"},
      {"qel/battle/", "battle"},
      {"skills(/|\\.inc)", "skills"},
      {"engine/net/", "net"},
      {"engine/", "engine"},
      {"timesharding/", "framework"},
      {"qel/(base|utils)/", "framework"},
      {"(qel/[^/]+|sdk|story)/", "screen"},
      {"app/", "app"},
      {"server/", "server"},
      {"features.inc", "common"},
  };
  // Built once, because compiling a pattern takes longer than using it.
  static const auto kPatterns = [] {
    std::vector<std::pair<std::regex, const char*>> patterns;
    for (const auto& [pattern, layer] : kLayers) patterns.emplace_back(std::string("^") + pattern, layer);
    return patterns;
  }();
  for (const auto& [pattern, layer] : kPatterns)
    if (std::regex_search(path, pattern, std::regex_constants::match_continuous)) return layer;
  return "unknown";
}

/// The layers that each layer may include besides itself. The first half knows no engine, no views and no network,
/// because the server and the battles are built from it alone.
const std::map<std::string, std::set<std::string>>& allowed() {
  static const std::set<std::string> kRules{"common", "config", "legs", "protocol", "model", "battle", "skills"};
  const auto rulesAnd = [](std::set<std::string> more) {
    more.insert(kRules.begin(), kRules.end());
    return more;
  };
  static const std::map<std::string, std::set<std::string>> all{
      {"common", {}},
      {"config", {"common"}},
      {"legs", {"common", "config"}},
      {"protocol", {"common"}},
      {"model", {"common", "config", "legs", "protocol"}},
      {"battle", {"common", "config", "legs", "protocol", "model", "skills"}},
      {"skills", {"common", "config", "legs", "protocol", "model", "battle"}},
      {"net", {"common", "protocol"}},
      {"engine", {"common", "config"}},
      // The framework knows nothing of the game's content.
      {"framework", {"common", "config", "legs", "protocol", "engine", "net"}},
      {"shared", rulesAnd({"engine", "net", "framework"})},
      {"screen", rulesAnd({"engine", "net", "framework", "shared", "feature"})},
      {"feature", rulesAnd({"engine", "net", "framework", "shared", "screen"})},
      {"server", rulesAnd({"net"})},
      {"app", rulesAnd({"engine", "net", "framework", "shared", "screen", "feature", "server"})},
  };
  return all;
}

std::string featureOf(const std::string& path) {
  constexpr std::string_view kFeatures = "qel/gameplay/";
  return path.starts_with(kFeatures)
             ? path.substr(kFeatures.size(), path.find('/', kFeatures.size()) - kFeatures.size())
             : "";
}

TEST(Layers, IncludesPointTheRightWay) {
  const fs::path root = QEL_SOURCE_FOLDER;
  constexpr std::string_view kInclude = "#include \"";
  int files = 0;
  for (const fs::path& folder : {root / "src", root / "server"}) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      const std::string end = entry.path().extension();
      if (end != ".h" && end != ".cpp") continue;
      // The precompiled header only saves time for what several layers include. Their own includes are checked here.
      if (entry.path().filename() == "precompiled.h") continue;
      ++files;
      const std::string file = fs::relative(entry.path(), folder.filename() == "src" ? folder : root);
      const std::string layer = layerOf(file);
      ASSERT_TRUE(allowed().contains(layer)) << file << " stands in no layer";

      std::ifstream text(entry.path());
      std::string line;
      for (int number = 1; std::getline(text, line); ++number) {
        if (!line.starts_with(kInclude)) continue;
        const std::string target = line.substr(kInclude.size(), line.rfind('"') - kInclude.size());
        const std::string other = layerOf(target);
        EXPECT_TRUE(other == layer || allowed().at(layer).contains(other))
            << file << ":" << number << " (" << layer << ") must not include " << target << " (" << other << ")";
        if (other == "feature" && featureOf(target) != featureOf(file) && layer != "app") {
          // Other features may use only the headers in a feature's own folder, such as its api.h.
          EXPECT_EQ(target, "qel/gameplay/" + featureOf(target) + "/" + fs::path(target).filename().string())
              << file << ":" << number << " includes what " << featureOf(target) << " keeps to itself";
        }
      }
    }
  }
  EXPECT_GT(files, 100);
}

/// Values from the device differ on every machine and in every test. So rules, views and the server use the clock and
/// the random numbers of the game.
TEST(Layers, TimeAndChanceComeFromTheGame) {
  constexpr const char* kDevice[] = {"steady_clock",  "system_clock", "high_resolution_clock",
                                     "random_device", "getentropy",   "std::time("};
  const fs::path root = QEL_SOURCE_FOLDER;
  // Files and folders that may ask the device: the common base, the network, the seed of a server, and the time zone.
  const std::set<std::string> kMayAsk{"src/common", "src/engine/net", "server/core/LocalServer.cpp",
                                      "src/legs/TimeUtil.cpp"};
  for (const fs::path& folder : {root / "src", root / "server"})
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      const fs::path file = fs::relative(entry.path(), root);
      if (!entry.is_regular_file() || kMayAsk.contains(file) || kMayAsk.contains(file.parent_path())) continue;
      std::ifstream text(entry.path());
      std::string line;
      for (int number = 1; std::getline(text, line); ++number)
        for (const char* asks : kDevice)
          EXPECT_EQ(line.find(asks), std::string::npos) << file.string() << ":" << number << ": " << line;
    }
}

}  // namespace
}  // namespace qel
