#pragma once

#include <functional>
#include <map>
#include <string_view>

#include "engine/Node.h"

namespace qel {

class MiniGameHost;

/// The nodes of whatever comes and goes on a game's field, by the numbers that its rules give them:
///
///   for (const Foe& foe : game.foes())
///     _foes.at(foe.number, [&] { return std::make_unique<Figure>("M003"); }).setPosition(...);
///   _foes.sweep();  // those that are there no more
class FieldThings {
 public:
  explicit FieldThings(Node& field) : _field(field) {}

  /// Made when it is new.
  template <class Make>
  auto& at(int number, Make make) {
    using Kind = typename decltype(make())::element_type;
    Thing& thing = _things[number];
    if (!thing.node) thing.node = &_field.add(make());
    thing.seen = true;
    return static_cast<Kind&>(*thing.node);
  }
  /// Null for one that is not there.
  Node* find(int number) const;
  /// Lets go of all that was not asked for since the last time. `leaves` may show how it goes, and ends with removing
  /// the node; without it the node goes at once.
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

/// A finger comes down on a field while the play runs: games answer at once, not when it has left.
void onPressed(Node& field, const MiniGameHost& host, std::function<void(Vec2 at)> pressed);

/// "+30" on a paper star, where it was earned.
void popScore(Node& field, Vec2 at, std::string_view text, std::string_view praise = {});

}  // namespace qel
