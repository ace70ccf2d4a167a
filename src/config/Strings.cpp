/*
 * Loads the texts of one language and turns a key into the words that a player reads. get() takes
 * the wording from the loaded folder or, failing that, from the shipped texts, puts in the times
 * and leaves the other placeholders to TextTemplate. find() does without the shipped texts and
 * without parameters.
 */
#include "config/Strings.h"

#include <cctype>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "config/TextTemplate.h"

namespace qel {
namespace {

const Log kTextLog("config");

/// All texts in a folder, by key.
Value readTexts(const std::string& folder) {
  Value texts = Value::map();
  for (const std::string& name : listFolder(folder)) {
    const std::string path = folder + "/" + name;
    // A file that can't be read counts as an empty text. Faults are only logged, so the other
    // files still load.
    const JsonResult file = parseJson(readFile(path).value_or(""));
    if (!file) kTextLog.error("{}: {}", path, file.error);
    for (const auto& [key, text] : file.value.members()) {
      if (texts.contains(key)) kTextLog.error("{}: the key {} stands in an earlier file, too", path, key);
      texts.set(key, text);
    }
  }
  return texts;
}

}  // namespace

Strings::Strings(const std::string& folder) : _texts(readTexts(folder.empty() ? dataPath("text/en") : folder)) {
  const std::string shipped = shippedPath("text/en");
  // Only the default folder has this fallback, and only if the data doesn't lie where the shipped
  // texts do.
  if (folder.empty() && shipped != dataPath("text/en")) _shipped = readTexts(shipped);
}

std::string_view Strings::wording(std::string_view key) const {
  const std::string_view text = _texts[key].view();
  return text.empty() ? _shipped[key].view() : text;
}

std::string Strings::get(std::string_view key, const Value& params) const {
  // The times must go first: TextTemplate would take "${05:00}" for the name "05" with the
  // converter "00".
  const std::string text = withLocalHours(std::string(wording(key)));
  if (text.empty()) return std::string(key);
  if (!params.isMap() || !hasMarks(text)) return TextTemplate(text).stringify(params);
  Value safe = Value::map();
  for (const auto& [name, value] : params.members()) safe.set(name, escapeMarkup(value.text()));
  return TextTemplate(text).stringify(safe);
}

std::optional<std::string> Strings::find(std::string_view key) const {
  const std::string_view text = _texts[key].view();
  return text.empty() ? std::nullopt : std::optional(withLocalHours(std::string(text)));
}

bool Strings::isMarked(std::string_view key) const { return hasMarks(wording(key)); }

std::string Strings::withLocalHours(std::string text) const {
  constexpr std::string_view kPattern = "${00:00}";
  for (std::size_t at = text.find("${"); at != std::string::npos; at = text.find("${", at + 1)) {
    const std::string_view found = std::string_view(text).substr(at, kPattern.size());
    const bool hour = found.size() == kPattern.size() && std::isdigit(static_cast<unsigned char>(found[2])) &&
                      found[4] == ':' && found.back() == '}';
    if (!hour) continue;
    // This is a copy because `found` points into `text`, which replace() changes.
    const std::string clock(found.substr(2, 5));
    text.replace(at, kPattern.size(), _clock ? _clock(clock) : clock);
  }
  return text;
}

}  // namespace qel
