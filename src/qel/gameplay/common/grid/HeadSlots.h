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
    // From 1
    std::function<Node&(int slot)> slot;
    std::function<void(int from, int to)> swap;
    std::function<void()> tapped = {};
  };
  /// `view` holds a head while it is in the hand: it must not arrange its children.
  HeadSlots(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}

  /// Another head stands in a slot now. Whatever was in the hand is put back.
  void add(int slot, Node& head);

 private:
  void onTouch(int slot, Node& head, const Touch& touch);
  void letGo();

  const Data _data;
  Node* _carried = nullptr;
};

}  // namespace qel
