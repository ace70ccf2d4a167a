#pragma once

#include <forward_list>
#include <string>
#include <string_view>
#include <vector>

namespace qel {

/// An attribute: a base value that buffs raise and lower. Buffs add their amounts to named items. An item is the sum of
/// its amounts, but no larger than the largest limit that a buff has given it.
class AttributeNumber {
 public:
  class Item {
   public:
    Item(AttributeNumber& owner, std::string_view name, bool positive)
        : _owner(owner), _name(name), _positive(positive) {}
    void addNumber(double value);
    void removeNumber(double value);
    void addUpperLimit(double value);
    void removeUpperLimit(double value);
    double value() const { return _value; }

   private:
    friend class AttributeNumber;
    void refresh();

    AttributeNumber& _owner;
    std::string _name;
    bool _positive;
    // The amounts are kept one by one and not as a sum, because removing one must leave exactly the value from before.
    std::vector<double> _numbers;
    std::vector<double> _limits;
    double _value = 0;
  };

  explicit AttributeNumber(double base = 0, bool whole = false) : _base(base), _whole(whole) { refresh(); }
  AttributeNumber(const AttributeNumber&) = delete;
  AttributeNumber& operator=(const AttributeNumber&) = delete;

  double value() const { return _value; }
  double base() const { return _base; }
  void setBase(double value) { _base = value, refresh(); }
  /// With `whole` the value is always rounded down to a whole number.
  void setBase(double value, bool whole) { _base = value, _whole = whole, refresh(); }

  /// The item of that name, made on first use. Positive items raise the number, the others lower it.
  Item& item(bool positive, std::string_view name = "");

 private:
  void refresh() {
    // The usual case: no buff has changed the number.
    if (_items.empty() && !_whole)
      _value = _base;
    else
      sum();
  }
  void sum();

  double _base;
  double _value = 0;
  bool _whole;
  // In order of creation. A list, because buffs keep references to its items.
  std::forward_list<Item> _items;
};

}  // namespace qel
