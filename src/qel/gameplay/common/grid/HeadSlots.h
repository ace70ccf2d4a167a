#pragma once

#include <functional>

#include "qel/base/BaseWidget.h"

namespace qel {

struct Touch;

/// The heads of a team beside a map of patches: one that is dragged onto another's place changes places with it.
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
    std::function<void(int from, int to)> swap;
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
  Node* _dragged = nullptr;
};

}  // namespace qel
