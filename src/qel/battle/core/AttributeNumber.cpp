/*
 * Recomputes an attribute from scratch whenever an amount or limit changes. A changed item first
 * renews its own value and then makes the owning number add up its base and all items again, so
 * reading a value costs nothing.
 */
#include "qel/battle/core/AttributeNumber.h"

#include <algorithm>

#include "common/Number.h"

namespace qel {

namespace {

// Takes out a single match, so an equal amount from another buff stays. An unknown value changes
// nothing.
void removeOne(std::vector<double>& from, double value) {
  const auto found = std::ranges::find(from, value);
  if (found != from.end()) from.erase(found);
}

}  // namespace

void AttributeNumber::Item::addNumber(double value) {
  _numbers.push_back(value);
  refresh();
}

void AttributeNumber::Item::removeNumber(double value) {
  removeOne(_numbers, value);
  refresh();
}

void AttributeNumber::Item::addUpperLimit(double value) {
  _limits.push_back(value);
  refresh();
}

void AttributeNumber::Item::removeUpperLimit(double value) {
  removeOne(_limits, value);
  refresh();
}

void AttributeNumber::Item::refresh() {
  _value = 0;
  for (const double number : _numbers) _value += number;
  // The largest limit counts: amounts 30 and 40 with limits 50 and 60 give 60.
  if (!_limits.empty()) _value = std::min(_value, *std::ranges::max_element(_limits));
  _owner.refresh();
}

AttributeNumber::Item& AttributeNumber::item(bool positive, std::string_view name) {
  auto last = _items.before_begin();
  // `last` trails one step behind, because a forward_list can only insert after a known element; a
  // new item goes to the end.
  for (auto next = _items.begin(); next != _items.end(); last = next++)
    if (next->_positive == positive && next->_name == name) return *next;
  return *_items.emplace_after(last, *this, name, positive);
}

void AttributeNumber::sum() {
  _value = _base;
  for (const Item& item : _items) _value += item._positive ? item._value : -item._value;
  if (_whole) _value = floorFixed(_value);
}

}  // namespace qel
