#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace qel {

/// One object of each kind, made on first use. When all end, the last made goes first: it may use the others.
class OneOfEach {
 public:
  OneOfEach() = default;
  OneOfEach(const OneOfEach&) = delete;
  OneOfEach& operator=(const OneOfEach&) = delete;
  ~OneOfEach() {
    while (!_objects.empty()) _objects.pop_back();
  }

  /// Made from `maker`. Two kinds whose constructors ask for each other are a mistake of ours and throw.
  template <class Kind, class Maker>
  Kind& get(Maker& maker) {
    const auto found = _byType.find(typeid(Kind));
    if (found != _byType.end()) return *static_cast<Kind*>(found->second);
    const Making making(*this, typeid(Kind));
    auto object = std::make_shared<Kind>(maker);
    _byType.emplace(typeid(Kind), object.get());
    _objects.push_back(object);
    return *object;
  }

 private:
  struct Making {
    Making(OneOfEach& all, std::type_index kind);
    ~Making() { all._making.pop_back(); }
    OneOfEach& all;
  };
  std::unordered_map<std::type_index, void*> _byType;
  std::vector<std::shared_ptr<void>> _objects;
  // Their constructors run
  std::vector<std::type_index> _making;
};

/// "qel::BagSystem", for messages.
std::string kindName(std::type_index kind);

}  // namespace qel
