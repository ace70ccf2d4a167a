#include "story/nodes/TypedWords.h"

#include <utility>

#include "engine/Action.h"
#include "engine/Node.h"
#include "engine/Stage.h"
#include "engine/widgets/RichText.h"

namespace qel {

namespace {
// The tag of the action that plays the sounds of letters.
constexpr int kLetterSound = 1;
}  // namespace

void TypedWords::write(Node& text, Node& arrow, std::function<void()> completed, float interval) {
  // Some texts go on without a tap, so the one before may still be appearing.
  complete();
  _text = &text;
  _arrow = &arrow;
  _completed = std::move(completed);
  _writing = true;
  _arrow->setVisible(false);
  text.stopActions();
  // Hides the text at once, because an action that begins between two frames is seen only in the second one.
  text.run(typeWriter(0, 0));
  text.run(
      sequence({typeWriter(interval), call([this] { reportComplete(); }), delay(kGlance), call([this] { end(); })}));
  // Seconds between two sounds. Faster ones would melt into a hum.
  constexpr float kBetweenSounds = 0.1f;
  if (_letterSound)
    text.run(repeatForever(sequence({delay(kBetweenSounds), call(_letterSound)})).tagWith(kLetterSound));
}

bool TypedWords::complete() {
  if (!_writing) return false;
  _text->stopActions();
  _text->run(typeWriter(0));
  _text->stage()->protectWords(*_text);
  reportComplete();
  end();
  return true;
}

void TypedWords::reportComplete() {
  _text->stopActionsByTag(kLetterSound);
  if (const auto completed = std::exchange(_completed, {})) completed();
}

void TypedWords::end() {
  _writing = false;
  _arrow->setVisible(true);
  if (!_arrow->hasActions()) _arrow->run(repeatForever(swell(0.8f)));
}

bool TypedWords::tap(const std::function<void()>& goOn) {
  if (complete()) return true;
  if (_text->stage()->isProtected(*_text)) return false;
  _arrow->setVisible(false);
  goOn();
  return true;
}

}  // namespace qel
