#pragma once

#include <functional>
#include <string>

#include "engine/Node.h"
#include "story/nodes/TypedWords.h"

namespace qel {

class Label;
class Panel;
class Sprite;

/// A text on a sheet as large as the text. It appears letter by letter and stays until a tap.
class Narration : public Node {
 public:
  /// `letterSound` is called for the sound of the letters.
  explicit Narration(std::function<void()> letterSound);

  void setWrapWidth(float width);
  void setText(const std::string& words);
  /// `interval` is seconds a character. `read` runs at the tap that goes on.
  void typeOut(const std::string& words, float interval, std::function<void()> read);
  void stop();
  /// Called for a tap: the first completes the text, the next goes on. False without a text, or for a tap too early.
  bool completeText();

 private:
  Panel& _card;
  Label& _label;
  Sprite& _arrow;
  TypedWords _words;
  std::function<void()> _read;
};

}  // namespace qel
