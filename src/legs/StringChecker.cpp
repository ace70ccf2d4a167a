/*
 * Loads the forbidden words in small letters, with their distinct lengths, and checks texts
 * against them. checkString() tries each length at the start of each character and looks the piece
 * up in the set, while isForbiddenName() searches for the words anywhere in the name. Both bring
 * their input into small letters first, as the constructor did with the words.
 */
#include "legs/StringChecker.h"

#include <algorithm>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

namespace {

// In UTF-8 the bytes after a character's first one have the form 10xxxxxx.
bool startsCharacter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) != 0x80; }

/// The letters of a name, without the accents, signs and invisible characters with which players split forbidden words.
/// Capitals become small letters, full-width letters normal ones.
std::string lettersOf(std::string_view name) {
  constexpr std::string_view kSigns = "-_~*+='`^,;:!?\"()[]{}#";
  std::string letters;
  // nextCharacter() moves `at` on, so the loop has no step of its own.
  for (std::size_t at = 0; at < name.size();) {
    const std::size_t from = at;
    const char32_t letter = toHalfWidth(nextCharacter(name, at));
    if ((letter >= 0x0300 && letter < 0x0370) || isUnseen(letter) ||
        (letter < 0x80 && kSigns.find(static_cast<char>(letter)) != kSigns.npos))
      continue;
    if (letter < 0x80)
      letters += static_cast<char>(letter);
    else
      letters += name.substr(from, at - from);
  }
  return inSmallLetters(letters);
}

/// Whether a word may end before byte `at` and another one begin there.
bool edgeAt(std::string_view text, std::size_t at) {
  // Digits, blanks and signs make an edge on both sides. Bytes from 0x80 on count as letters. In
  // "bigDog" there is an edge before the D.
  if (at == 0 || at >= text.size()) return true;
  const auto isLetter = [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || static_cast<unsigned char>(c) >= 0x80;
  };
  const char before = text[at - 1], after = text[at];
  if (!isLetter(before) || !isLetter(after)) return true;
  return before >= 'a' && before <= 'z' && after >= 'A' && after <= 'Z';
}

}  // namespace

StringChecker::StringChecker(World& world) : StringChecker(world.config()) {}

StringChecker::StringChecker(ConfigReader& config) {
  for (const auto& [id, row] : config.getDataTable("WordFilter").members()) {
    std::string word = inSmallLetters(row["Name"].text());
    if (word.empty()) continue;
    _lengths.push_back(word.size());
    _words.insert(std::move(word));
  }
  // The longest first, so that checkString() covers the longest word that fits at a place.
  // unique() needs equal lengths side by side.
  std::sort(_lengths.rbegin(), _lengths.rend());
  _lengths.erase(std::unique(_lengths.begin(), _lengths.end()), _lengths.end());
  for (const Value& word : config.constant("WordFilter_Harmless").items())
    _harmless.push_back(inSmallLetters(word.text()));
}

StringChecker::Checked StringChecker::checkString(std::string_view text) const {
  // Positions in `lower` serve for `text` too, so both must have the same length in bytes.
  // edgeAt() gets `text`, because it needs the capitals.
  const std::string lower = inSmallLetters(text);
  Checked checked;
  std::size_t forbiddenUntil = 0;
  bool some = false, rest = false;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const bool starts = startsCharacter(text[at]);
    if (starts)
      for (const std::size_t length : _lengths)
        if (at + length <= text.size() && edgeAt(text, at) && edgeAt(text, at + length) &&
            _words.contains(lower.substr(at, length))) {
          // Addresses begin with "www." and the like. The rest of the address is forbidden as well.
          const char last = lower[at + length - 1];
          const std::size_t end = last == '.' || last == '/' ? text.find_first_of(" \n", at) : at + length;
          // A shorter word found inside a forbidden stretch must not end it early.
          forbiddenUntil = std::max(forbiddenUntil, std::min(end, text.size()));
          break;
        }
    if (at >= forbiddenUntil) {
      checked.text += text[at];
      if (text[at] != ' ') rest = true;
    } else {
      some = true;
      // One star for each character, however many bytes it has.
      if (starts) checked.text += '*';
    }
  }
  if (some) checked.result = rest ? StringCheckResult::SomeForbidden : StringCheckResult::AllOfCharForbidden;
  return checked;
}

bool StringChecker::isForbiddenName(std::string_view name) const {
  const auto forbidden = [this](std::string lower) {
    // A line break takes the place of a harmless word, so that the letters around it don't join
    // into a forbidden one.
    for (const std::string& word : _harmless)
      for (std::size_t at = 0; (at = lower.find(word, at)) != std::string::npos;) lower.replace(at, word.size(), "\n");
    return std::ranges::any_of(_words,
                               [&lower](const std::string& word) { return lower.find(word) != std::string::npos; });
  };
  // The name as written comes first, because a forbidden word may itself contain signs that
  // lettersOf() drops.
  return forbidden(inSmallLetters(name)) || forbidden(lettersOf(name));
}

}  // namespace qel
