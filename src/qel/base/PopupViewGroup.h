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
  /// Ends all popups and removes their layer.
  void end();

  QelPopupViewMediator& addPopupView(const Route& route, std::function<void(const Payload&)> closed,
                                     const PopupOptions& options);
  /// Removes a popup, wherever it lies in the stack. A popup that is leaving already is not removed twice.
  void removePopupView(QelPopupViewMediator& popup, ViewTransitionType transition = ViewTransitionType::kPopupExit);
  /// Closes all popups from the top down, without movement and without calling back with an answer.
  void closeAllPopups();

  /// A fight or a game is over: the popup that comes next, with its result, takes no taps for longer than others.
  void expectResult() { _expectsResult = true; }
  /// For at least `glance` seconds, neither the top popup nor the mask beside it takes a tap.
  void protect(float glance = kGlance);

  /// Shows or hides all popups of the group.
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
  void freePictures();
  void resumeMusic();

  Client& _client;
  Node& _layer;
  Mask& _mask;
  bool _expectsResult = false;
  // A popup has played music of its own, such as a fanfare. When the last popup has closed, the screen's music goes on.
  bool _hasMusic = false;
  // When unused pictures were last freed, in seconds of the client's clock. Begins with the time at which the group was
  // made, so that a screen which is opened again and again keeps the pictures of its popups.
  double _picturesFreed;
  // The popup whose enterWithData is running; null for none.
  const QelPopupViewMediator* _entering = nullptr;
  std::vector<Record> _stack;
};

}  // namespace qel
