/*
 * Shows a text on a card that is fitted to it, either at once or letter by letter. typeOut() lays
 * out the whole text through setText() and then hands the label to TypedWords. `_read` is set only
 * while a text waits for its tap, and completeText() depends on that.
 */
#include "story/nodes/Narration.h"

#include <utility>

#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"

namespace qel {

namespace {
constexpr float kWidth = 760;
}  // namespace

Narration::Narration(std::function<void()> letterSound)
    : _card(make<Panel>("night pinned")),
      _label(make<Label>("", Skin::text("center"))),
      _arrow(make<Sprite>()),
      _words(std::move(letterSound)) {
  _label.setWrapWidth(kWidth);
  _label.setAlign(Align::Center);
  _arrow.setPicture(Skin::sign("arrow", 22, Skin::text("quiet").color));
  _arrow.setRotation(90).setVisible(false);
}

void Narration::setWrapWidth(float width) { _label.setWrapWidth(width); }

void Narration::setText(const std::string& words) {
  stop();
  _label.setText(words);
  _label.setVisibleCharacters(-1);
  // A text of 300 x 40 gets a sheet of 400 x 90, and the arrow goes to 176, -25, near the lower
  // right corner.
  const Size text = _label.textSize(), sheet{text.width + 100, text.height + 50};
  _card.setSize(sheet);
  _card.setVisible(!words.empty());
  _arrow.setPosition(sheet.width / 2 - 24, 20 - sheet.height / 2);
}

void Narration::typeOut(const std::string& words, float interval, std::function<void()> read) {
  setText(words);
  if (words.empty()) return read();
  // This must come after setText(), whose stop() empties `_read`.
  _read = std::move(read);
  _words.write(_label, _arrow, {}, interval);
}

void Narration::stop() {
  _read = {};
  _label.stopActions();
  _arrow.setVisible(false);
}

bool Narration::completeText() {
  // `_read` is emptied before the call, so it can start the next text itself.
  return _read && _words.tap([this] { std::exchange(_read, {})(); });
}

}  // namespace qel
