#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace qel {

class ConfigReader;
class World;

enum class StringCheckResult { Clean, SomeForbidden, AllOfCharForbidden };

/// Finds what nobody shall read in names, notices and letters: the entries of the table "WordFilter", in any case, and
/// as words of their own. Matsushita and Scunthorpe are good names. A word also begins with a capital after a small
/// letter. An entry that ends with a dot or a stroke begins an address, and forbids it to its end.
class StringChecker {
 public:
  explicit StringChecker(World& world);
  explicit StringChecker(ConfigReader& config);

  struct Checked {
    StringCheckResult result = StringCheckResult::Clean;
    // With a star for every character that is forbidden.
    std::string text;
  };
  Checked checkString(std::string_view text) const;
  bool isAllofCharForbidden(std::string_view text) const {
    return checkString(text).result == StringCheckResult::AllOfCharForbidden;
  }
  /// In names an entry counts wherever it stands: their words run together, or are parted by signs. Only what hides in
  /// harmless words (the constant "WordFilter_Harmless") does not: the night watch and Scunthorpe are welcome.
  bool isForbiddenName(std::string_view name) const;

 private:
  std::unordered_set<std::string> _words;
  // In bytes, the longest first.
  std::vector<std::size_t> _lengths;
  std::vector<std::string> _harmless;
};

}  // namespace qel
