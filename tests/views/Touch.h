#pragma once

#include "engine/Stage.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "support/TestClient.h"

/// For those who tap whatever they find, by no name.
namespace qel::touch {

/// An alert is one, too.
inline bool seesPopup(TestClient& player) {
  return player.client().alerts().top() || player.client().scene().popups().top();
}

/// What lies on top: no tap gets beyond it.
inline Node& top(TestClient& player) {
  QelSceneMediator& scene = player.client().scene();
  if (const auto* alert = player.client().alerts().top()) return alert->view();
  if (const auto* popup = scene.popups().top()) return popup->view();
  return scene.topView() ? scene.topView()->view() : scene.view();
}

inline void press(TestClient& player, Node& node) {
  for (Node* around = node.parent(); around; around = around->parent())
    if (auto* list = dynamic_cast<ScrollView*>(around)) list->reveal(node, false);
  const Vec2 at = node.worldBounds().center();
  while (player.client().stage().isUnread(at)) player.step();
  player.hand().tap(at);
  player.hand().waitUntilStill();
}

}  // namespace qel::touch
