#pragma once

#include <cctype>
#include <string>

#include "engine/Stage.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "support/TestClient.h"

/// Functions for tests that tap whatever is there, without knowing its name.
namespace qel::touch {

/// Whether a popup or an alert is open.
inline bool seesPopup(TestClient& player) {
  return player.client().alerts().top() || player.client().scene().popups().top();
}

/// The node on top. Taps reach nothing below it.
inline Node& top(TestClient& player) {
  QelSceneMediator& scene = player.client().scene();
  if (const auto* alert = player.client().alerts().top()) return alert->view();
  if (const auto* popup = scene.popups().top()) return popup->view();
  return scene.topView() ? scene.topView()->view() : scene.view();
}

/// All texts on a node and its descendants.
inline std::string wordsOn(const Node& node) {
  if (!node.visible()) return "";
  std::string words = node.shownText().empty() ? "" : node.shownText() + " ";
  for (const auto& child : node.children()) words += wordsOn(*child);
  return words;
}

/// Identifies a node by its path and its words. Numbers are left out, because they may change. With other words the
/// node does something else.
inline std::string nameOf(const Node& node) {
  std::string words = wordsOn(node);
  std::erase_if(words, [](unsigned char sign) { return !std::isalpha(sign); });
  return pathOf(node) + " " + words;
}

inline void press(TestClient& player, Node& node) {
  for (Node* around = node.parent(); around; around = around->parent())
    if (auto* list = dynamic_cast<ScrollView*>(around)) list->reveal(node, false);
  const Vec2 at = node.worldBounds().center();
  player.hand().waitFor([&] { return !player.client().stage().isProtectedAt(at); }, pathOf(node));
  player.hand().tap(at);
  player.hand().waitUntilStill();
}

}  // namespace qel::touch
