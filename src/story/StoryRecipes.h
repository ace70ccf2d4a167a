#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

/// Turns recipes, the short forms in scripts, into plain steps: {"enter": "H002", "at": "right", "say": 2} becomes the
/// steps that show a puppet and let it speak. Steps that are no recipe stay as they are.
class StoryRecipes {
 public:
  /// `texts` is the beginning of text keys that scripts give as numbers; `place` is the scenery of the script.
  StoryRecipes(std::string texts, std::string place) : _texts(std::move(texts)), _place(std::move(place)) {}

  /// The plain steps for a step or a list of steps.
  Value expand(const Value& step);
  /// What was wrong with recipes, each fault with the step in which it stands.
  const std::vector<std::string>& faults() const { return _faults; }

  /// The key for a text in a script: the number 3 becomes texts() + "_3", a key stays as it is.
  Value textKey(const Value& text) const;
  Value textKeys(const Value& texts) const;
  const std::string& texts() const { return _texts; }
  const std::string& place() const { return _place; }

 private:
  std::string _texts, _place;
  std::vector<std::string> _faults;
};

/// "H001" for "Model_H001" and for "H001".
std::string heroOfModel(std::string_view model);

}  // namespace qel
