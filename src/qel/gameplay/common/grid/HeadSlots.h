#pragma once

#include <functional>

#include "qel/base/BaseWidget.h"

namespace qel {

struct Touch;

/// Lets the player rearrange the heads of a team beside a map of cells. A head that is dragged onto another slot
/// changes places with the one there.
///
///   HeadSlots _heads{client(), view(), {[this](int slot) -> Node& { return member(slot); },
///                                       [this](int from, int to) { swap(from, to); }}};
///   _heads.add(slot, head);
class HeadSlots : public BaseWidget {
 public:
  static constexpr int kSlots = 6;
  struct Data {
    // The node of a slot. Slots count from 1.
    std::function<Node&(int slot)> slot;
    // Called when a head was dragged to another slot.
    std::function<void(int from, int to)> swap;
    // Called when a head was tapped.
    std::function<void()> tapped = {};
  };
  /// `view` gets a copy of the head that is being dragged, so it must not arrange its children.
  HeadSlots(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}

  /// Lets the player drag a head that was put into a slot. Ends a drag that is under way.
  void add(int slot, Node& head);

 private:
  void onTouch(int slot, Node& head, const Touch& touch);
  void endDrag();

  const Data _data;
  // The copy of a head under the player's finger; null when none is being dragged.
  Node* _dragged = nullptr;
  // The finger that drags it.
  int _finger = 0;
};

}  // namespace qel
