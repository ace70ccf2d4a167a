#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace qel {

class ConfigReader;
class World;

enum class StringCheckResult { Clean, SomeForbidden, AllOfCharForbidden };

/// Finds forbidden words in names, notices and letters. The words are in the table "WordFilter"; small letters and
/// capitals make no difference. A word counts only where it stands alone, so Matsushita and Scunthorpe are allowed; a
/// capital after a small letter also begins a new word. A word that ends with "." or "/" begins an address, which is
/// forbidden to its end.
class StringChecker {
 public:
  explicit StringChecker(World& world);
  explicit StringChecker(ConfigReader& config);

  struct Checked {
    StringCheckResult result = StringCheckResult::Clean;
    // The text with a star in place of every forbidden character.
    std::string text;
  };
  Checked checkString(std::string_view text) const;
  bool isAllofCharForbidden(std::string_view text) const {
    return checkString(text).result == StringCheckResult::AllOfCharForbidden;
  }
  /// In names a forbidden word counts anywhere, because players write words together or put signs between their
  /// letters. Only the harmless words of the constant "WordFilter_Harmless" may contain one.
  bool isForbiddenName(std::string_view name) const;

 private:
  std::unordered_set<std::string> _words;
  // The lengths of all forbidden words in bytes, the longest first.
  std::vector<std::size_t> _lengths;
  std::vector<std::string> _harmless;
};

}  // namespace qel
