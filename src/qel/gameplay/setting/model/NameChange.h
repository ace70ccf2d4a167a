#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qel {

class World;

/// The price of a new nickname, and why a name isn't possible.
class NameChange {
 public:
  explicit NameChange(World& world) : _world(world) {}
  /// The price in diamonds; the first changes are free.
  std::int64_t price() const;
  /// The most characters in a name.
  int longest() const;
  /// A text key that says why the name isn't possible; "" when the server can be asked. Only the server knows whether
  /// the name is taken.
  std::string refusal(std::string_view name) const;

 private:
  World& _world;
};

}  // namespace qel
