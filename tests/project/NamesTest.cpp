/*
 * Checks that the numbers in the headers of src/protocol belong to the folders that docs/names.md
 * gives them to. The table is read into ranges for each folder, then turned into two maps from
 * number to folder, one for messages and one for refusals. Numbers that patterns find in a header
 * are looked up in these maps. A header is tied to its row by its file name without the extension.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>
#include <string>
#include <vector>

#include "support/SourceFolder.h"

namespace qel {
namespace {

namespace fs = std::filesystem;
using Range = std::pair<int, int>;

// Joining an absolute path to the source folder gives that path unchanged, so absolute directory
// entries work as well as "docs/names.md".
std::string read(const fs::path& path) {
  std::ostringstream text;
  text << std::ifstream(fs::path(QEL_SOURCE_FOLDER) / path).rdbuf();
  return text.str();
}

// The match points into the text, so work must copy what it wants to keep.
template <class Work>
void eachMatch(const std::string& text, const char* pattern, Work work) {
  const std::regex regex(pattern);
  for (std::sregex_iterator one(text.begin(), text.end(), regex), end; one != end; ++one) work(*one);
}

/// Reads ranges such as "10013, 11301 to 11323".
std::vector<Range> rangesIn(const std::string& cell) {
  std::vector<Range> ranges;
  // "10013, 11301 to 11323" gives {10013, 10013} and {11301, 11323}: a single number is a range
  // that ends where it starts.
  eachMatch(cell, R"((\d+)(?: to (\d+))?)", [&](const std::smatch& range) {
    ranges.emplace_back(std::stoi(range[1]), std::stoi(range[2].matched ? range[2] : range[1]));
  });
  return ranges;
}

struct Numbers {
  // Numbers of requests and pushes
  std::vector<Range> messages;
  // Kept apart from messages, so a refusal may share its number with a message.
  std::vector<Range> refusals;
};

/// The numbers of each folder, as docs/names.md lists them.
std::map<std::string, Numbers> known() {
  std::map<std::string, Numbers> rows;
  eachMatch(read("docs/names.md"), R"(\n\| `(\w+)` \|[^|]*\|([^|]*)\|([^|]*)\|([^|]*)\|)", [&](const std::smatch& row) {
    // The comma keeps the last number of one cell from running into the first of the next.
    rows[row[1]] = {rangesIn(row[2].str() + "," + row[3].str()), rangesIn(row[4])};
  });
  return rows;
}

/// The folder that has each number. No two folders may share one.
std::map<int, std::string> ownersOf(const std::map<std::string, Numbers>& rows, std::vector<Range> Numbers::*kind) {
  std::map<int, std::string> owners;
  for (const auto& [folder, numbers] : rows)
    for (const auto& [first, last] : numbers.*kind)
      for (int number = first; number <= last; ++number) {
        // A taken number keeps its first owner, so the failure can name both folders.
        const auto [owner, free] = owners.emplace(number, folder);
        EXPECT_TRUE(free) << folder << " and " << owner->second << " both have " << number;
      }
  return owners;
}

/// The numbers of requests and pushes in a header of src/protocol.
std::vector<int> numbersIn(const std::string& code) {
  std::vector<int> numbers;
  const auto add = [&](const std::smatch& one) { numbers.push_back(std::stoi(one[1])); };
  // Takes only members with an explicit number, as in "kOpen = 10013". The two patterns below find
  // constants outside an enum.
  eachMatch(code, R"(enum (?:Opcode|Push)\b[^{]*\{([^}]*)\})",
            [&](const std::smatch& list) { eachMatch(list[1], R"(= (\d+))", add); });
  eachMatch(code, R"(constexpr (?:Ask|Push)<[^{]*\{(\d+)\})", add);
  eachMatch(code, R"(constexpr int kPush\w+ = (\d+))", add);
  return numbers;
}
std::vector<int> refusalsIn(const std::string& code) {
  std::vector<int> numbers;
  eachMatch(code, R"(enum ResultCode\b[^{]*\{([^}]*)\})", [&](const std::smatch& list) {
    eachMatch(list[1], R"(= (\d+))", [&](const std::smatch& one) { numbers.push_back(std::stoi(one[1])); });
  });
  return numbers;
}

TEST(Names, EveryFeatureHasItsOwnNumbers) {
  const auto rows = known();
  int features = 0;
  // The optional letters let both FEATURE(...) and CLIENT_FEATURE(...) match at the start of a
  // line.
  eachMatch(read("src/features.inc"), R"(\nC?L?I?E?N?T?_?FEATURE\((\w+)\))", [&](const std::smatch& feature) {
    EXPECT_TRUE(rows.contains(feature[1])) << feature[1] << " needs a line in docs/names.md";
    ++features;
  });
  EXPECT_GT(features, 40);
  std::map<int, std::string> messages = ownersOf(rows, &Numbers::messages),
                             refusals = ownersOf(rows, &Numbers::refusals);
  std::size_t checked = 0;
  for (const auto& entry : fs::directory_iterator(fs::path(QEL_SOURCE_FOLDER) / "src/protocol")) {
    const std::string folder = entry.path().stem();
    if (!rows.contains(folder)) continue;
    // Comments go first, because a number or a closing brace in one would disturb the patterns.
    const std::string code = std::regex_replace(read(entry.path()), std::regex("//[^\n]*"), "");
    // The maps are not const because a number without an owner is inserted with an empty folder,
    // which then fails the comparison.
    const auto check = [&](std::map<int, std::string>& owners, const std::vector<int>& numbers) {
      for (const int number : numbers)
        EXPECT_EQ(owners[number], folder) << number << " in " << entry.path().filename() << ": see docs/names.md";
      checked += numbers.size();
    };
    check(messages, numbersIn(code));
    check(refusals, refusalsIn(code));
  }
  EXPECT_GT(checked, 250u);
}

}  // namespace
}  // namespace qel
