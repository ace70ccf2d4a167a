#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>
#include <string>
#include <vector>

namespace qel {
namespace {

namespace fs = std::filesystem;
using Range = std::pair<int, int>;

std::string read(const fs::path& path) {
  std::ostringstream text;
  text << std::ifstream(fs::path(QEL_SOURCE_FOLDER) / path).rdbuf();
  return text.str();
}

template <class Work>
void eachMatch(const std::string& text, const char* pattern, Work work) {
  const std::regex regex(pattern);
  for (std::sregex_iterator one(text.begin(), text.end(), regex), end; one != end; ++one) work(*one);
}

/// "10013, 11301 to 11323"
std::vector<Range> rangesIn(const std::string& cell) {
  std::vector<Range> ranges;
  eachMatch(cell, R"((\d+)(?: to (\d+))?)", [&](const std::smatch& range) {
    ranges.emplace_back(std::stoi(range[1]), std::stoi(range[2].matched ? range[2] : range[1]));
  });
  return ranges;
}

/// Folder to the numbers that docs/names.md gives it.
std::map<std::string, std::vector<Range>> known() {
  std::map<std::string, std::vector<Range>> rows;
  eachMatch(read("docs/names.md"), R"(\n\| `(\w+)` \|[^|]*\|([^|]*)\|([^|]*)\|)",
            [&](const std::smatch& row) { rows[row[1]] = rangesIn(row[2].str() + "," + row[3].str()); });
  return rows;
}

/// What a header of src/protocol calls an opcode or a push.
std::vector<int> numbersIn(const std::string& header) {
  const std::string code = std::regex_replace(header, std::regex("//[^\n]*"), "");
  std::vector<int> numbers;
  const auto add = [&](const std::smatch& one) { numbers.push_back(std::stoi(one[1])); };
  eachMatch(code, R"(enum (?:Opcode|Push)\b[^{]*\{([^}]*)\})",
            [&](const std::smatch& list) { eachMatch(list[1], R"(= (\d+))", add); });
  eachMatch(code, R"(constexpr int kPush\w+ = (\d+))", add);
  return numbers;
}

TEST(Names, EveryFeatureHasItsOwnNumbers) {
  const auto rows = known();
  eachMatch(read("src/features.inc"), R"(\nC?L?I?E?N?T?_?FEATURE\((\w+)\))", [&](const std::smatch& feature) {
    EXPECT_TRUE(rows.contains(feature[1])) << feature[1] << " needs a line in docs/names.md";
  });
  std::map<int, std::string> owners;
  for (const auto& [folder, ranges] : rows)
    for (const auto& [first, last] : ranges)
      for (int number = first; number <= last; ++number) {
        const auto [owner, free] = owners.emplace(number, folder);
        EXPECT_TRUE(free) << folder << " and " << owner->second << " both have " << number;
      }
  std::size_t checked = 0;
  for (const auto& entry : fs::directory_iterator(fs::path(QEL_SOURCE_FOLDER) / "src/protocol")) {
    const std::string folder = entry.path().stem();
    if (!rows.contains(folder)) continue;
    for (const int number : numbersIn(read(entry.path()))) {
      EXPECT_EQ(owners[number], folder) << number << " in " << entry.path().filename() << ": see docs/names.md";
      ++checked;
    }
  }
  EXPECT_GT(checked, 250u);
}

}  // namespace
}  // namespace qel
