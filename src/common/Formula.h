#pragma once

#include <initializer_list>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

/// An expression from the game data: "x * 2 + 1", "hp >= 100", "a = 2; b = a * 3", "LINEAR(2, 0.5)". It can have + - *
/// / and comparisons, brackets, names, and the functions that the caller provides. It has no loops, so it always ends.
///
/// A name without a value is null, and so is the result of computing with null. Such a name is logged.
class Formula {
 public:
  using Values = std::span<const Value>;
  /// `given` are the values in the function's brackets, `arguments` those with which the whole formula was called.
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

  /// The steps run in order and work on a stack of values. A function takes `count` values from the top and puts its
  /// result there.
  struct Step {
    enum class Kind { Constant, Get, Set, Call } kind;
    Value constant = {};
    Function function = nullptr;
    // For Get and Set the number of the name, counted from 0; for Call how many values the function takes.
    std::size_t count = 0;
  };
  std::vector<Step> _steps;
  std::size_t _argumentCount = 0, _nameCount = 0;
  std::string _error;
};

/// `arglist` names the arguments: "x, y". Errors are logged, and then the result is an empty formula with error().
Formula compileExpression(std::string_view expression, std::string_view arglist = {},
                          const Formula::Functions& functions = {});

}  // namespace qel
