#include "qel/base/AlertMediator.h"

#include <algorithm>

#include "engine/Layout.h"
#include "qel/base/QelSceneMediator.h"

namespace qel {

namespace {
// Pixels of the screen's height that stay free, however long the text is.
constexpr float kMargin = 40;
}  // namespace

void AlertMediator::enterWithData(const Alert& data) {
  _data = data;
  child("main.title").setVisible(!data.title.empty());
  setText("main.title", data.title);
  if (data.markup.empty()) {
    setText("main.content_text", data.content);
  } else {
    setRichText("main.content_text", data.markup);
  }
  if (data.extraCreateUI) data.extraCreateUI(*this, child("main.extra"));
  child("main.extra").setVisible(!child("main.extra").children().empty());

  const auto prepare = [this](const char* path, bool shown, const std::string& caption, const char* fallback,
                              AlertResponse response) {
    child(path).setVisible(shown);
    setText(path, caption.empty() ? text(fallback) : caption);
    onTap(path, [this, response] { close(AlertAnswer{response}); });
  };
  // The button that pays says "Yes", because players also tap "OK" to say that they have read the text.
  prepare("main.ok_btn", data.sureBtn, data.okText, data.pays ? "Pay_Yes" : "Common_OK", AlertResponse::kOK);
  prepare("main.close_btn", data.cancelBtn, data.cancelText, "Common_Cancel", AlertResponse::kCancel);
  // An alert that can also be answered with no asks for something that can't be undone, so a hasty tap must not agree.
  child("main.ok_btn").setCostly(data.cancelBtn || data.pays);
  onTap("main.btn_close", [this] { close(AlertAnswer{AlertResponse::kClose}); });
  adjustLayout(client().scene().getFullScreenFrame());
  if (data.closeTime > 0) after(static_cast<float>(data.closeTime - 1), [this] { close(AlertAnswer{}); });
}

/// Shrinks the card when its text is long, so that the buttons stay on the screen.
void AlertMediator::adjustLayout(const ViewFrame& frame) {
  Node& card = child("main");
  card.returnToLayout();
  QelPopupViewMediator::adjustLayout(frame);
  const float most = view().size().height - kMargin;
  card.setScale(std::min(1.0f, most / std::max(card.size().height, 1.0f)));
  if (_data.pays) keepFromFinger(card);
}

/// Moves the card aside when OK would stand where the player has just tapped, so that tapping on pays nothing.
void AlertMediator::keepFromFinger(Node& card) {
  const Rect near = child("main.ok_btn").worldBounds().grown(Stage::kTapMiss);
  const Vec2 tap = client().stage().lastTap().at;
  if (!near.contains(tap)) return;
  // The card moves sideways, because there is always room for that, however tall it is.
  const float left = near.right() - tap.x, right = tap.x - near.x;
  card.setPosition(card.position() + Vec2{left < right ? -left : right, 0});
}

void AlertMediator::onTouchMaskLayer() {
  if (!_data.notMaskClose) close(AlertAnswer{AlertResponse::kClose});
}

}  // namespace qel
