#include <gtest/gtest.h>

#include <cctype>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <string>

#include "common/Json.h"

namespace qel {
namespace {

namespace fs = std::filesystem;

/// What tables, answers and records may have, though nothing here writes it yet.
const std::set<std::string> kOptional = {
    // columns of tables
    "BeforeTask",
    "CDCost",
    "CLUBLEVEL",
    "CatalogCondition",
    "FightDesc",
    "FightersCapacity",
    "HasButton",
    "LevelCondition",
    "LimitRefineConstant",
    "NextTask",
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
    // what other servers tell, or players who stand elsewhere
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
    "welcomeMsg",
    // of a link
    "skipLoading",
    "viewType",
};

std::string read(const fs::path& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

template <class Work>
void eachFile(const char* folder, const std::set<std::string>& kinds, Work work) {
  for (const auto& entry : fs::recursive_directory_iterator(fs::path(QEL_SOURCE_FOLDER) / folder))
    if (kinds.contains(entry.path().extension())) work(entry.path());
}

class Keys {
 public:
  void addData(const Value& data) {
    for (const auto& [key, value] : data.members()) _written.emplace(key), addData(value);
    for (const Value& value : data.items()) addData(value);
    if (data.isText()) addText(data.text());
  }

  /// A text in `["..."]` is read, unless something is put there; any other names what is written, as a list of fields
  /// does.
  void addSource(const fs::path& path) {
    const std::string source = read(path);
    static const std::regex lists("FIELDS\\(([^)]*)\\)"), names("\\w+");
    for (std::sregex_iterator list(source.begin(), source.end(), lists), end; list != end; ++list) {
      const std::string fields = (*list)[1];
      for (std::sregex_iterator name(fields.begin(), fields.end(), names); name != end; ++name)
        _written.insert(name->str());
    }
    for (std::size_t at = source.find('"'); at != std::string::npos; at = source.find('"', at)) {
      std::size_t end = at + 1;
      while (end < source.size() && source[end] != '"' && source[end] != '\n') end += source[end] == '\\' ? 2 : 1;
      if (end >= source.size()) break;
      const std::string text = source.substr(at + 1, end - at - 1);
      const bool put = source.compare(end + 1, 4, "] = ") == 0;
      const bool index = at > 1 && source[at - 1] == '[' && !std::isspace(static_cast<unsigned char>(source[at - 2]));
      if (index && source.compare(end + 1, 1, "]") == 0 && !put)
        _read.emplace(text, path.filename());
      else
        addText(text);
      at = end + 1;
    }
  }

  void check() const {
    EXPECT_GT(_read.size(), 1000u);
    for (const auto& [key, file] : _read)
      EXPECT_TRUE(_written.contains(key) || kOptional.contains(key)) << file << " reads \"" << key << "\"";
    for (const std::string& key : kOptional)
      EXPECT_TRUE(_read.contains(key) && !_written.contains(key)) << key << " needs no line here any more";
  }

 private:
  /// Paths name several.
  void addText(const std::string& text) {
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, '.');) _written.insert(part);
  }
  std::map<std::string, std::string> _read;
  std::set<std::string> _written;
};

/// A column that letters of other servers need.
constexpr std::string_view kOfOthers = "PointName";

/// Reads of tables whose name stands there, too:
///
///   config.getDataByNameIdAndKey("StageMap", id, "Name")
///   config.getRecordById("StageMap", id)["Name"]
///   const Value& row = config.getRecordById("StageMap", id);  // and row["Name"] as long as it lives
class Columns {
 public:
  Columns() {
    eachFile("data/config", {".json"}, [&](const fs::path& path) {
      const Value rows = parseJson(read(path)).value;
      for (const auto& [id, row] : rows.members()) {
        auto& table = _tables[path.stem()];
        for (const auto& [column, value] : row.members()) table.emplace(column);
        if (path.stem() == "ConfigValue") _constants.emplace(id);
      }
    });
  }

  void check(const fs::path& path) {
    _source = read(path);
    _file = path.filename();
    for (const char* name : {"RecordById(", "DataByNameIdAndKey(", "onfig().constant(", "onfig.constant("})
      for (std::size_t at = _source.find(name); at != std::string::npos; at = _source.find(name, at + 1)) {
        const std::size_t first = at + std::strlen(name);
        const std::size_t end = closing(first);
        const std::string table = quotedAt(_source.find_first_not_of(" \n", first));
        if (table.empty()) continue;
        if (*name == 'o')
          expectConstant(quotedAt(first, end));
        else if (*name == 'D')
          expect(table, quotedAt(_source.rfind('"', _source.rfind('"', end) - 1), end));
        else if (_source.compare(end, 2, ")[") == 0)
          expect(table, quotedAt(end + 2));
        else
          followRow(table, at, end);
      }
  }
  std::size_t reads() const { return _reads; }

 private:
  /// The text that begins there in quotes and, if asked, ends just before `end`.
  std::string quotedAt(std::size_t at, std::size_t end = std::string::npos) const {
    if (at >= _source.size() || _source[at] != '"') return {};
    const std::size_t last = _source.find('"', at + 1);
    return end == std::string::npos || last + 1 == end ? _source.substr(at + 1, last - at - 1) : std::string();
  }
  /// Where the bracket closes in which `at` stands.
  std::size_t closing(std::size_t at) const {
    for (int depth = 0; at < _source.size(); ++at) {
      if (std::string_view("([{").find(_source[at]) != std::string_view::npos) ++depth;
      if (std::string_view(")]}").find(_source[at]) != std::string_view::npos && depth-- == 0) return at;
    }
    return at;
  }
  void followRow(const std::string& table, std::size_t call, std::size_t end) {
    const std::size_t line = _source.find_last_of(";{}", call);
    std::smatch name;
    const std::string before = _source.substr(line + 1, call - line - 1);
    if (_source[end + 1] != ';' || !std::regex_search(before, name, std::regex(R"((\w+) = [^;]*$)"))) return;
    const std::string scope = _source.substr(end, closing(end + 1) - end);
    const std::regex columns("(?:(&|Value|auto) " + name[1].str() + "\\b)|(?:^|[^\\w.>])" + name[1].str() +
                             R"x(\["(\w+)"\])x");
    for (std::sregex_iterator at(scope.begin(), scope.end(), columns), none; at != none; ++at) {
      // The name now means something else.
      if ((*at)[1].matched) break;
      expect(table, (*at)[2]);
    }
  }
  void expect(const std::string& table, const std::string& column) {
    if (column.empty()) return;
    ++_reads;
    const auto found = _tables.find(table);
    EXPECT_TRUE(found != _tables.end() &&
                (found->second.contains(column) || kOptional.contains(column) || column == kOfOthers))
        << _file << " reads \"" << column << "\" of " << table;
  }

  void expectConstant(const std::string& name) {
    EXPECT_TRUE(name.empty() || _constants.contains(name)) << _file << " reads the constant " << name;
  }

  std::map<std::string, std::set<std::string, std::less<>>> _tables;
  std::set<std::string, std::less<>> _constants;
  std::string _source, _file;
  std::size_t _reads = 0;
};

/// A key that is misspelt reads as nothing, and nothing as 0.
TEST(Keys, ThatAreReadAreWrittenSomewhere) {
  Keys keys;
  eachFile("data", {".json"}, [&](const fs::path& path) { keys.addData(parseJson(read(path)).value); });
  for (const char* folder : {"src", "server"})
    eachFile(folder, {".h", ".cpp", ".inc"}, [&](const fs::path& path) { keys.addSource(path); });
  keys.check();
}

TEST(Keys, ThatAreReadStandInTheirTable) {
  Columns columns;
  for (const char* folder : {"src", "server"})
    eachFile(folder, {".h", ".cpp"}, [&](const fs::path& path) { columns.check(path); });
  EXPECT_GT(columns.reads(), 500u);
}

}  // namespace
}  // namespace qel
