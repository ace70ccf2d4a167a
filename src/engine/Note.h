#pragma once

#include "engine/Node.h"

namespace qel {

/// A value that code writes on a node of any class, for itself or for other code: the price that a part of a button
/// shows, the reward that an icon stands for. The note is an invisible child, so it lives as long as the node and takes
/// no room in a row. Copies of the node come without it.
///
///   Note<Amount>::on(view).value = {"IR_Gold", 4200};
template <class T>
class Note : public Node {
 public:
  Note() { setVisible(false); }
  T value{};

  /// The node's note; null when it has none.
  static Note* find(const Node& node) {
    for (const auto& child : node.children())
      if (auto* note = dynamic_cast<Note*>(child.get())) return note;
    return nullptr;
  }
  /// The node's note. When it has none, an empty one is made.
  static Note& on(Node& node) {
    Note* note = find(node);
    return note ? *note : node.make<Note>();
  }
};

}  // namespace qel
