#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace qel {

/// Holds one object of each class, made on first use. The object that was made last is destroyed first, because it may
/// use the others.
class OneOfEach {
 public:
  OneOfEach() = default;
  OneOfEach(const OneOfEach&) = delete;
  OneOfEach& operator=(const OneOfEach&) = delete;
  ~OneOfEach() { end(); }
  /// Destroys all objects.
  void end();

  /// Makes the object from `maker` if it doesn't exist yet. Throws when two constructors ask for each other's object.
  template <class Kind, class Maker>
  Kind& get(Maker& maker) {
    if (void* there = find(typeid(Kind))) return *static_cast<Kind*>(there);
    const Making making(*this, typeid(Kind));
    auto object = std::make_shared<Kind>(maker);
    keep(typeid(Kind), object);
    return *object;
  }

 private:
  void* find(std::type_index kind) const;
  void keep(std::type_index kind, std::shared_ptr<void> object);

  struct Making {
    Making(OneOfEach& all, std::type_index kind);
    ~Making() { all._making.pop_back(); }
    OneOfEach& all;
  };
  std::unordered_map<std::type_index, void*> _byType;
  std::vector<std::shared_ptr<void>> _objects;
  // The types whose constructors are running.
  std::vector<std::type_index> _making;
};

/// The name of a type for messages, such as "qel::BagSystem".
std::string kindName(std::type_index kind);

}  // namespace qel
