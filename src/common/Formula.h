#pragma once

#include <initializer_list>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

/// A text of the data that computes something: "x * 2 + 1", "hp >= 100", "a = 2; b = a * 3", "LINEAR(2, 0.5)". It knows
/// + - * / and comparisons, brackets, names, and the functions that it is given. There are no loops: it ends.
///
/// A name that nobody has set is nothing, which is logged, and so is whatever is reckoned with nothing.
class Formula {
 public:
  using Values = std::span<const Value>;
  /// Is given what stands in its brackets, and what the whole formula was called with.
  using Function = Value (*)(Values given, Values arguments);
  using Functions = std::map<std::string, Function, std::less<>>;

  /// False for a text of blanks, and for one that doesn't compile.
  explicit operator bool() const { return !_steps.empty(); }
  /// Why it doesn't compile, or "".
  const std::string& error() const { return _error; }
  /// The value of its last statement.
  Value operator()(std::initializer_list<Value> arguments = {}) const;

 private:
  friend class FormulaReader;
  friend Formula compileExpression(std::string_view, std::string_view, const Functions&);

  /// One after the other they work on a pile of values: a function takes `count` from its top and lays down what it
  /// makes of them.
  struct Step {
    enum class Kind { Constant, Get, Set, Call } kind;
    Value constant = {};
    Function function = nullptr;
    // Which name, or how many values
    std::size_t count = 0;
  };
  std::vector<Step> _steps;
  std::size_t _arguments = 0, _names = 0;
  std::string _error;
};

/// `arglist` names the arguments: "x, y". What doesn't compile is logged.
Formula compileExpression(std::string_view expression, std::string_view arglist = {},
                          const Formula::Functions& functions = {});

}  // namespace qel
