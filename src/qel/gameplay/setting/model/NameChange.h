#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qel {

class World;

/// What a new nickname costs, and why it can't be had.
class NameChange {
 public:
  explicit NameChange(World& world) : _world(world) {}
  /// In Prisms; the first ones are free.
  std::int64_t price() const;
  int longest() const;
  /// A text key, or empty when the server may be asked: it alone knows whether the name is taken.
  std::string refusal(std::string_view name) const;

 private:
  World& _world;
};

}  // namespace qel
