#pragma once

#include <functional>
#include <map>
#include <string_view>

#include "engine/Node.h"

namespace qel {

class MiniGameHost;

/// The nodes of all things that come and go on a game's field, by the numbers that the game's rules give them:
///
///   for (const Foe& foe : game.foes())
///     _foes.at(foe.number, [&] { return std::make_unique<Figure>("M003"); }).setPosition(...);
///   _foes.sweep();  // removes the foes that are gone
class FieldThings {
 public:
  explicit FieldThings(Node& field) : _field(field) {}

  /// The node of the thing with this number. `make` makes it when the number is new.
  template <class Make>
  auto& at(int number, Make make) {
    using Kind = typename decltype(make())::element_type;
    Thing& thing = _things[number];
    if (!thing.node) thing.node = &_field.add(make());
    thing.seen = true;
    return static_cast<Kind&>(*thing.node);
  }
  /// Null when there is no thing with this number.
  Node* find(int number) const;
  /// Removes all things that `at` was not called for since the last sweep. With `leaves`, that function has to remove
  /// the node, and can animate it first.
  void sweep(const std::function<void(int number, Node&)>& leaves = {});
  void clear();

 private:
  struct Thing {
    Node* node = nullptr;
    bool seen = false;
  };
  Node& _field;
  std::map<int, Thing> _things;
};

/// Calls `pressed` as soon as a finger comes down on the field, while a play runs.
void onPressed(Node& field, const MiniGameHost& host, std::function<void(Vec2 at)> pressed);

/// Shows a text like "+30" on a paper star for a moment, with a word of praise below it.
void popScore(Node& field, Vec2 at, std::string_view text, std::string_view praise = {});

}  // namespace qel
