#pragma once

#include "engine/Node.h"

namespace qel {

/// What a screen writes on a node of any class, for itself or for others: the price that a part of a button shows, the
/// reward that an icon stands for. It hangs there as a child that nobody sees, so it goes with the node and no row
/// makes room for it. Copies of the node come without.
///
///   Note<Amount>::on(view).value = {"IR_Gold", 4200};
template <class T>
class Note : public Node {
 public:
  Note() { setVisible(false); }
  T value{};

  /// Null where none was written.
  static Note* find(const Node& node) {
    for (const auto& child : node.children())
      if (auto* note = dynamic_cast<Note*>(child.get())) return note;
    return nullptr;
  }
  /// An empty one where none was written.
  static Note& on(Node& node) {
    Note* note = find(node);
    return note ? *note : node.make<Note>();
  }
};

}  // namespace qel
