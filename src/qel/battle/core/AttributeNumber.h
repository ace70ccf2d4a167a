#pragma once

#include <forward_list>
#include <string>
#include <string_view>
#include <vector>

namespace qel {

/// A number with a base that buffs raise and lower. Each named item sums what buffs put into it and stays within the
/// largest limit that one of them brought.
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
    // Kept one by one, so that removing one leaves exactly what was there before.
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
  /// A whole number is always taken down to one.
  void setBase(double value, bool whole) { _base = value, _whole = whole, refresh(); }

  /// The item of that name on the raising or the lowering side, made on first use.
  Item& item(bool positive, std::string_view name = "");

 private:
  void refresh() {
    // Most numbers of most fighters.
    if (_items.empty() && !_whole)
      _value = _base;
    else
      sum();
  }
  void sum();

  double _base;
  double _value = 0;
  bool _whole;
  // In order of arrival; buffs refer to them.
  std::forward_list<Item> _items;
};

}  // namespace qel
