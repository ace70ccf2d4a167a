#pragma once

#include <functional>
#include <vector>

#include "engine/Stage.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class Node;

/// The popups of one full view, or of the whole client. Only the top one shows; one mask lies right under it and
/// catches taps beside it.
class PopupViewGroup : public Owner {
 public:
  PopupViewGroup(Client& client, Node& parent, int z);
  /// All popups end, and the layer goes.
  void end();

  QelPopupViewMediator& addPopupView(const Route& route, std::function<void(const Payload&)> closed,
                                     const PopupOptions& options);
  /// Wherever it lies in the stack. A popup that is leaving already is left alone.
  void removePopupView(QelPopupViewMediator& popup, ViewTransitionType transition = ViewTransitionType::kPopupExit);
  /// From the top down, without movement and without answers.
  void closeAllPopups();

  /// A fight or a game is over, and the popup that comes next tells how.
  void awaitEnd() { _endComes = true; }
  /// Neither the top one nor what lies beside it takes a tap.
  void rest(float glance = kGlance);

  void setVisible(bool visible);
  bool isCoveringFullScreen() const;
  std::size_t getViewCount() const { return _stack.size(); }
  /// 1 is the bottom, -1 the top; null beyond.
  QelPopupViewMediator* getViewAtIndex(int index) const;
  QelPopupViewMediator* top() const { return getViewAtIndex(-1); }
  void adjustLayout(const ViewFrame& frame);

 private:
  class Mask;
  struct Record {
    QelPopupViewMediator* popup;
    int z;
    PopupOptions options;
    Node* background;
  };
  Node* makeBackground(const PopupOptions& options);
  void showTop();
  void givePicturesBack();
  void resumeMusic();

  Client& _client;
  Node& _layer;
  Mask& _mask;
  bool _endComes = false;
  // One of them plays its own, such as a fanfare. The screen's goes on after the last.
  bool _hasMusic = false;
  // When pictures were last given back, in the client's seconds. It counts from the group's beginning, so that a screen
  // which is opened again and again keeps those of its popups.
  double _gaveBack;
  // In its enterWithData; null for none.
  const QelPopupViewMediator* _entering = nullptr;
  std::vector<Record> _stack;
};

}  // namespace qel
