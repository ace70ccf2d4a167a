/*
 * Compares names used in the sources with names defined in the game's data, by searching both as
 * files rather than running the game. Each test first collects names from JSON files under data,
 * then looks through quoted literals in the sources for ones that disagree. A name that is put
 * together at run time is not seen as a whole. Three of the tests also demand a minimum count, so
 * that a pattern or folder that stops matching fails instead of passing with nothing checked.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <string>

#include "common/Json.h"
#include "support/SourceFolder.h"

namespace qel {
namespace {

namespace fs = std::filesystem;

/// Keys that code reads although no table and no code writes them yet. Tables, answers and records may have them.
const std::set<std::string> kOptional = {
    // columns of tables
    "BeforeTask",
    "CDCost",
    "CLUBLEVEL",
    "CatalogCondition",
    "FightDesc",
    "HasButton",
    "LevelCondition",
    "LimitRefineConstant",
    "NextTask",
    "OpenDate",
    "PointName",
    "RefreshType",
    "StageEnergy",
    "X",
    "Y",
    "ZeroArgs",
    "ZeroEffect",
    "ZeroFightDesc",
    "Zorder",
    "bottomLine",
    "buttonImg",
    "buttonPressImg",
    "normalIcon",
    "payable",
    "pressIcon",
    "randomWords",
    "showStar",
    "showTop",
    // arguments of scripted skills
    "bone",
    "colorInvert",
    "isShow",
    "zOrder",
    // told only by other servers, or for other players
    "VVip",
    "cdnRoot",
    "finishedPotentialTaskIds",
    "idList",
    "isRobot",
    "pointDamageView",
    "potentialBreakUnlock",
    "sectMannerLvUp",
    "sectPosLvUp",
    "storyIndex",
    "updateList",
    "vVipInfo",
    "vipFreeRewards",
    "vipRewards",
    "welcomeMsg",
    // parameters of links
    "skipLoading",
    "viewType",
};

// A file that cannot be opened gives an empty text and no error.
std::string read(const fs::path& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

// Goes through subfolders as well. The kinds are extensions with their dot, compared exactly, and
// a missing folder throws.
template <class Work>
void eachFile(const char* folder, const std::set<std::string>& kinds, Work work) {
  for (const auto& entry : fs::recursive_directory_iterator(fs::path(QEL_SOURCE_FOLDER) / folder))
    if (kinds.contains(entry.path().extension())) work(entry.path());
}

// Collects written and read keys separately, so data and sources may be added in any order, but
// all of them before check().
class Keys {
 public:
  // Keys count at every depth. Text values count too, because a table may name a key in a value.
  void addData(const Value& data) {
    for (const auto& [key, value] : data.members()) _written.emplace(key), addData(value);
    for (const Value& value : data.items()) addData(value);
    if (data.isText()) addText(data.text());
  }

  /// A text in `["..."]` is a key that is read, unless it is assigned to. Every other text counts as a written key, and
  /// so do the names in FIELDS.
  void addSource(const fs::path& path) {
    const std::string source = read(path);
    static const std::regex lists("FIELDS\\(([^)]*)\\)"), names("\\w+");
    // FIELDS(id, count) adds "id" and "count". The list ends at the first closing bracket.
    for (std::sregex_iterator list(source.begin(), source.end(), lists), end; list != end; ++list) {
      // The iterator below points into this string, so it needs a named copy that outlives the
      // loop.
      const std::string fields = (*list)[1];
      for (std::sregex_iterator name(fields.begin(), fields.end(), names); name != end; ++name)
        _written.insert(name->str());
    }
    for (std::size_t at = source.find('"'); at != std::string::npos; at = source.find('"', at)) {
      // Ends on the closing quote. A backslash skips two characters, so an escaped quote does not
      // end the text, while a line break does.
      std::size_t end = at + 1;
      while (end < source.size() && source[end] != '"' && source[end] != '\n') end += source[end] == '\\' ? 2 : 1;
      if (end >= source.size()) break;
      const std::string text = source.substr(at + 1, end - at - 1);
      // row["id"] = 5 writes the key. row["id"] == 5 reads it, because the space after the first
      // equals sign is part of the comparison.
      const bool put = source.compare(end + 1, 4, "] = ") == 0;
      // An index follows its object directly, as in row["id"]. A bracket after a space or line
      // break opens something else, such as a list. The check at > 1 keeps at - 2 inside the
      // source.
      const bool index = at > 1 && source[at - 1] == '[' && !std::isspace(static_cast<unsigned char>(source[at - 2]));
      if (index && source.compare(end + 1, 1, "]") == 0 && !put)
        _read.emplace(text, path.filename());
      else
        addText(text);
      // Steps past the closing quote, which would otherwise be taken for the start of the next
      // text.
      at = end + 1;
    }
  }

  void check() const {
    EXPECT_GT(_read.size(), 1000u);
    // The file named in a failure is the first one found to read the key, since emplace keeps the
    // earlier entry.
    for (const auto& [key, file] : _read)
      EXPECT_TRUE(_written.contains(key) || kOptional.contains(key)) << file << " reads \"" << key << "\"";
    // Keeps the list of exceptions exact: an entry fails once its key is written somewhere or is
    // no longer read.
    for (const std::string& key : kOptional)
      EXPECT_TRUE(_read.contains(key) && !_written.contains(key)) << key << " needs no line here any more";
  }

 private:
  /// A text may be a path with several keys.
  void addText(const std::string& text) {
    // "info.level" adds "info" and "level", but not the whole text. A text without a dot adds
    // itself.
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, '.');) _written.insert(part);
  }
  std::map<std::string, std::string> _read;
  std::set<std::string> _written;
};

/// A misspelt key would be read as null, which counts as 0.
TEST(Keys, ThatAreReadAreWrittenSomewhere) {
  Keys keys;
  eachFile("data", {".json"}, [&](const fs::path& path) { keys.addData(parseJson(read(path)).value); });
  for (const char* folder : {"src", "server"})
    eachFile(folder, {".h", ".cpp", ".inc"}, [&](const fs::path& path) { keys.addSource(path); });
  keys.check();
}

TEST(Keys, ConstantsThatAreReadExist) {
  std::set<std::string> known;
  eachFile("data/config", {".json"}, [&](const fs::path& path) {
    // Other tables in the folder are passed over, so only row ids of ConfigValue count as
    // constants.
    if (path.stem() != "ConfigValue") return;
    const Value rows = parseJson(read(path)).value;
    for (const auto& [id, row] : rows.members()) known.emplace(id);
  });
  // Leaving out the first letter lets config, Config and names ending in either match, with or
  // without a call. The name may stand on the next line, but has to be the only argument.
  static const std::regex constants("onfig(?:\\(\\))?\\.constant\\(\\s*\"(\\w+)\"\\)");
  std::size_t reads = 0;
  for (const char* folder : {"src", "server"})
    eachFile(folder, {".h", ".cpp"}, [&](const fs::path& path) {
      const std::string source = read(path);
      for (std::sregex_iterator at(source.begin(), source.end(), constants), end; at != end; ++at, ++reads)
        EXPECT_TRUE(known.contains((*at)[1])) << path.filename() << " reads the constant " << (*at)[1];
    });
  EXPECT_GT(reads, 400u);
}

/// An unknown name would sound like a tap.
TEST(Keys, SoundsThatArePlayedExist) {
  // Code writes both "Se_" and "se_", so names are compared in lower case.
  const auto low = [](std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return text;
  };
  std::set<std::string> known;
  for (const char* folder : {"data/art/sounds", "data/art/music"})
    eachFile(folder, {".json"}, [&](const fs::path& path) {
      const Value book = parseJson(read(path)).value;
      for (const auto& [id, name] : book["ids"].members()) known.insert(low(std::string(id)));
      // Recipes and tunes are added without their prefix being in the book and without lowering,
      // so their names must be lower case to match. A recipe "tap" becomes "se_tap", which
      // "Se_Tap" in code finds.
      for (const auto& [name, recipe] : book["recipes"].members()) known.insert("se_" + std::string(name));
      for (const auto& [name, tune] : book["tunes"].members()) known.insert("mus_" + std::string(name));
    });
  // Needs something after the prefix, so a bare "se_" that code joins to a name is not checked.
  static const std::regex sounds("\"((?:Se|se|Mus)_\\w+)\"");
  eachFile("src", {".h", ".cpp"}, [&](const fs::path& path) {
    const std::string source = read(path);
    for (std::sregex_iterator at(source.begin(), source.end(), sounds), end; at != end; ++at)
      EXPECT_TRUE(known.contains(low((*at)[1]))) << path.filename() << " plays " << (*at)[1];
  });
}

/// Code that asks for a text with placeholders has to give their values. Otherwise players read "Down to ${pct}%".
TEST(Keys, TextsWithPlaceholdersGetTheirValues) {
  std::set<std::string> gaps;
  // Hours such as "${05:00}" are filled in by the texts themselves.
  static const std::regex gap("\\$\\{[A-Za-z]"), asked("\\b(?:text|get)\\(\"(\\w+)\"\\)");
  eachFile("data/text", {".json"}, [&](const fs::path& path) {
    const Value texts = parseJson(read(path)).value;
    for (const auto& [key, text] : texts.members())
      if (std::regex_search(text.text(), gap)) gaps.emplace(key);
  });
  // With no such texts found, the search below could not fail.
  EXPECT_GT(gaps.size(), 500u);
  // Only calls with the key as their sole argument match: text("lost") is checked, while
  // text("lost", values) is not, because the closing bracket must follow the quote.
  eachFile("src", {".h", ".cpp"}, [&](const fs::path& path) {
    const std::string source = read(path);
    for (std::sregex_iterator at(source.begin(), source.end(), asked), end; at != end; ++at)
      EXPECT_FALSE(gaps.contains((*at)[1])) << path.filename() << " gives nothing for " << (*at)[1];
  });
}

}  // namespace
}  // namespace qel
