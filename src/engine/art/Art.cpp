#include "engine/art/Art.h"

#include <charconv>
#include <map>
#include <mutex>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"

namespace qel::art {

namespace {

/// Makes the indexes of all maps in a value. Large maps do so when they are first searched, which must not happen
/// later, when several threads may search at once.
void index(const Value& value) {
  value.find({});
  for (const auto& [key, member] : value.members()) index(member);
  for (const Value& item : value.items()) index(item);
}

/// Adds the entries of one file to those of the others. An entry that stands twice is a mistake.
void join(Value& all, const Value& more, const std::string& file) {
  for (const auto& [key, value] : more.members()) {
    if (!all.contains(key))
      all.set(key, value);
    else if (all[key].isMap() && value.isMap())
      join(all.edit(key), value, file);
    else
      Log("art").error("{}: \"{}\" stands in another file, too", file, key);
  }
}

/// The content of data/art/<name>.json, or of all files in data/art/<name>/.
Value readArt(const std::string& name) {
  const std::string path = dataPath("art/" + name);
  Value all = Value::map();
  std::vector<std::string> files = listFolder(path);
  for (std::string& file : files) file.insert(0, path + "/");
  if (files.empty()) files.push_back(path + ".json");
  for (const std::string& file : files) {
    const std::optional<std::string> text = readFile(file);
    JsonResult read = parseJson(text.value_or(""));
    if (!text) read.error = "no such file";
    if (!read) Log("art").error("{}: {}", file, read.error);
    join(all, read.value, file);
  }
  return parseFrozenJson(writeJson(all)).value;
}

}  // namespace

const Value& data(std::string_view name) {
  static std::mutex mutex;
  // Never freed: the worker may still read at the program's end.
  static auto& known = *new std::map<std::string, Value, std::less<>>;
  const std::lock_guard lock(mutex);
  if (const auto found = known.find(name); found != known.end()) return found->second;
  const Value& all = known.emplace(name, readArt(std::string(name))).first->second;
  index(all);
  return all;
}

std::uint32_t hash(std::string_view text) {
  std::uint32_t h = 2166136261u;
  for (const char c : text) h = (h ^ static_cast<unsigned char>(c)) * 16777619u;
  // Names that differ in their last letter only would otherwise get neighbouring choices.
  h ^= h >> 15;
  h *= 0x2c1b3c6du;
  h ^= h >> 12;
  h *= 0x297a2d39u;
  h ^= h >> 15;
  return h;
}

Color color(std::string_view text, const Value& names) {
  if (text.empty() || text[0] != '#') {
    const Value* found = names.find(text);
    if (!found || found->view().empty() || found->view()[0] != '#') return Color::hex(0xFF00FF);
    text = found->view();
  }
  std::uint32_t rgb = 0xFF00FF;
  std::from_chars(text.data() + 1, text.data() + text.size(), rgb, 16);
  return Color::hex(rgb);
}

std::string_view stem(std::string_view name) {
  if (const std::size_t slash = name.rfind('/'); slash != name.npos) name.remove_prefix(slash + 1);
  if (const std::size_t dot = name.rfind('.'); dot != name.npos && dot > 0) name = name.substr(0, dot);
  return name;
}

}  // namespace qel::art
