/*
 * Compiles short expressions into steps for a stack machine, and runs them. compileExpression
 * hands the text to a FormulaReader, which descends through statements, expressions and operands
 * and adds each step after those that make its inputs. Names become numbers while reading, so
 * running needs no lookup by name. Mistakes travel as std::runtime_error up to compileExpression,
 * which turns them into an empty formula with an error text.
 */
#include "common/Formula.h"

#include <algorithm>
#include <charconv>
#include <functional>
#include <stdexcept>
#include <utility>

#include "common/Log.h"

namespace qel {
namespace {

constexpr std::string_view kWhitespace = " \t\r\n";
constexpr std::string_view kNameCharacters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ_0123456789";

// Gives null unless both values are numbers, so a null operand passes through a whole calculation.
template <class Operation>
Value calculate(Formula::Values given, Formula::Values) {
  if (!given[0].isNumber() || !given[1].isNumber()) return {};
  return Operation()(given[0].number(), given[1].number());
}

struct Operator {
  std::string_view sign;
  // Operators with a higher number are applied first.
  int strength;
  Formula::Function function;
};

// nextOperator takes the first sign that fits, so "<=" must stand before "<", and ">=" before ">".
// "==" and "!=" go without the number check of calculate, so they can compare other kinds of
// values, too.
constexpr Operator kOperators[] = {
    {"==", 1, [](Formula::Values given, Formula::Values) -> Value { return given[0] == given[1]; }},
    {"!=", 1, [](Formula::Values given, Formula::Values) -> Value { return !(given[0] == given[1]); }},
    {"<=", 1, calculate<std::less_equal<>>},
    {">=", 1, calculate<std::greater_equal<>>},
    {"<", 1, calculate<std::less<>>},
    {">", 1, calculate<std::greater<>>},
    {"+", 2, calculate<std::plus<>>},
    {"-", 2, calculate<std::minus<>>},
    {"*", 3, calculate<std::multiplies<>>},
    {"/", 3, calculate<std::divides<>>},
};

}  // namespace

/// Compiles a text into a Formula. Throws std::runtime_error for a text that has mistakes.
class FormulaReader {
 public:
  explicit FormulaReader(const Formula::Functions& functions) : _functions(functions) {}

  // For one use only, as the finished formula is moved out. The arguments are read first and so
  // get the lowest numbers: with "x, y", x is 0 and y is 1, and names that the expression adds
  // start at 2. The call operator relies on this when it puts the given values at the bottom of
  // the stack.
  Formula read(std::string_view expression, std::string_view arglist) {
    for (_text = arglist; !next().empty();) {
      place(name());
      if (!take(",")) break;
    }
    _formula._argumentCount = _names.size();
    _text = expression;
    _at = 0;
    convertExprToFunctionBody();
    _formula._nameCount = _names.size();
    return std::move(_formula);
  }

 private:
  using Kind = Formula::Step::Kind;
  // Limits how deep brackets can be nested, so that no text can overflow the call stack.
  static constexpr int kDeepest = 100;

  /// The formula's result is that of the last statement. After a ";" at the end this is an empty one, which gives null.
  void convertExprToFunctionBody() {
    while (!next().empty()) {
      // A ";" may only follow a statement that sets a name: "a = 2; a" compiles, but "a; 2" fails
      // at the ";".
      if (readStatement() && take(";")) continue;
      if (!next().empty()) fail("the end");
      return;
    }
    add({Kind::Constant});
  }
  /// Returns whether the statement sets a name. Only the last statement may do without.
  bool readStatement() {
    const std::size_t start = _at;
    const std::string_view to = name();
    // take("=") would also accept the first half of "==", so "a == 1" must be ruled out before. If
    // nothing is set, the position goes back and the name is read again as part of the expression.
    const bool sets = !to.empty() && !next().starts_with("==") && take("=");
    if (!sets) _at = start;
    readExpression();
    if (sets) add({Kind::Set, {}, nullptr, place(to)});
    return sets;
  }
  // Reads operators of at least strength `weakest`. The right side must be stronger than the
  // operator itself, so equal ones group from the left: 10 - 4 - 3 is (10 - 4) - 3 = 3. In 1 + 2 *
  // 3 the right side of "+" starts at strength 3 and takes in the "*", which gives 7.
  void readExpression(int weakest = 1) {
    readOperand();
    for (const Operator* found = nextOperator(); found && found->strength >= weakest; found = nextOperator()) {
      take(found->sign);
      readExpression(found->strength + 1);
      add({Kind::Call, {}, found->function, 2});
    }
  }
  void readOperand() {
    // Brackets, minus signs and function values all nest through here. A number in 99 pairs of
    // brackets is the 100th level and still compiles; one more pair is too deep.
    if (++_depth > kDeepest) throw std::runtime_error("too deep");
    const std::string_view rest = next();
    if (take("(")) {
      readExpression();
      if (!take(")")) fail("\")\"");
    } else if (take("-")) {
      // A leading minus becomes 0 - operand. It takes just the next operand, so -2 * 3 is (0 - 2)
      // * 3.
      add({Kind::Constant, 0});
      readOperand();
      // Numbers must be tried before names, because a name may contain digits and even begin with
      // one.
      add({Kind::Call, {}, calculate<std::minus<>>, 2});
    } else if (rest.substr(0, 1).find_first_of("0123456789.") == 0) {
      double number = 0;
      const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
      // Also reached for a lone "." and for a number beyond the range of double, such as 1e999.
      if (error != std::errc()) fail("a number");
      _at += static_cast<std::size_t>(end - rest.data());
      add({Kind::Constant, number});
    } else {
      readNamed();
    }
    --_depth;
  }
  void readNamed() {
    const std::string_view called = name();
    if (called.empty()) fail("a value");
    if (!take("(")) {
      // Only a warning, unlike an unknown function. The name gets its number below, so a second
      // use doesn't warn again, and its value stays null until a Set step fills it.
      if (!_names.contains(called))
        Log("formula").warn("Nobody sets \"{}\" in {}", std::string(called), std::string(_text));
      return add({Kind::Get, {}, nullptr, place(called)});
    }
    const auto function = _functions.find(called);
    if (function == _functions.end()) throw std::runtime_error("there is no function " + std::string(called));
    std::size_t count = 0;
    while (!take(")")) {
      if (count++ > 0 && !take(",")) fail("\",\" or \")\"");
      readExpression();
    }
    add({Kind::Call, {}, function->second, count});
  }

  /// The rest of the text, without blanks at its beginning.
  std::string_view next() {
    // When only blanks are left, the search gives npos; min turns that into the end of the text,
    // where substr is still allowed.
    _at = std::min(_text.find_first_not_of(kWhitespace, _at), _text.size());
    return _text.substr(_at);
  }
  bool take(std::string_view sign) {
    if (!next().starts_with(sign)) return false;
    _at += sign.size();
    return true;
  }
  std::string_view name() {
    std::string_view found = next();
    found = found.substr(0, found.find_first_not_of(kNameCharacters));
    _at += found.size();
    return found;
  }
  const Operator* nextOperator() {
    const std::string_view rest = next();
    const auto found =
        std::ranges::find_if(kOperators, [&](const Operator& one) { return rest.starts_with(one.sign); });
    return found == std::end(kOperators) ? nullptr : found;
  }
  /// The number of the name among all names of the formula. A new name gets the next number.
  std::size_t place(std::string_view name) { return _names.try_emplace(name, _names.size()).first->second; }
  void add(Formula::Step step) { _formula._steps.push_back(std::move(step)); }
  [[noreturn]] void fail(const std::string& wanted) {
    throw std::runtime_error(wanted + " is missing before \"" + std::string(next().substr(0, 20)) + "\"");
  }

  std::string_view _text;
  const Formula::Functions& _functions;
  std::size_t _at = 0;
  int _depth = 0;
  // The keys point into the texts given to read(), which must outlive the reader. The formula
  // itself keeps only the numbers.
  std::map<std::string_view, std::size_t> _names;
  Formula _formula;
};

Value Formula::operator()(std::initializer_list<Value> given) const {
  // An empty formula, whether from blanks or from a mistake, gives null.
  if (_steps.empty()) return {};
  const Values arguments(given.begin(), given.size());
  // The stack: the values of the names are at the bottom.
  std::vector<Value> stack;
  // Each step adds at most one value, so the stack never has to grow while it runs.
  stack.reserve(_nameCount + _steps.size());
  // Surplus values get no name, but functions still see them in `arguments`. Missing ones become
  // null in the resize below, as do all names not yet set.
  for (const Value& argument : arguments.first(std::min(arguments.size(), _argumentCount))) stack.push_back(argument);
  stack.resize(_nameCount);
  for (const Step& step : _steps) {
    switch (step.kind) {
      case Step::Kind::Constant:
        stack.push_back(step.constant);
        break;
      case Step::Kind::Get:
        stack.push_back(stack[step.count]);
        break;
      case Step::Kind::Set:
        // The value also stays on top, as the result of the statement: "a = 2; b = a * 3" gives 6.
        stack[step.count] = stack.back();
        break;
      case Step::Kind::Call: {
        // The function reads its values directly from the stack, so they may be removed only after
        // it has returned. For x * 2 with x = 5 the stack goes from 5, 5, 2 to 5, 10.
        Value made = step.function(Values(stack).last(step.count), arguments);
        stack.resize(stack.size() - step.count);
        stack.push_back(std::move(made));
        break;
      }
    }
  }
  return stack.back();
}

Formula compileExpression(std::string_view expression, std::string_view arglist, const Formula::Functions& functions) {
  // Blanks are no mistake: error() stays empty, and nothing is logged.
  if (expression.find_first_not_of(kWhitespace) == expression.npos) return {};
  try {
    return FormulaReader(functions).read(expression, arglist);
  } catch (const std::runtime_error& error) {
    Log("formula").error("ERROR: Failed compiling expression: {}\n*ERROR*: {}", std::string(expression), error.what());
    // The steps read before the mistake are dropped with the reader, so half a formula never runs.
    Formula nothing;
    nothing._error = error.what();
    return nothing;
  }
}

}  // namespace qel
