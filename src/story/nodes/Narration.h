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
  /// `letterSound` is called every few letters, while the text appears.
  explicit Narration(std::function<void()> letterSound);

  void setWrapWidth(float width);
  /// Shows the whole text at once.
  void setText(const std::string& words);
  /// Lets the text appear letter by letter, with `interval` seconds between two letters. `read` is called at the tap
  /// that goes on.
  void typeOut(const std::string& words, float interval, std::function<void()> read);
  void stop();
  /// Call this for a tap: the first tap completes the text, the next one goes on. False when no text waits for a tap,
  /// or when the tap comes too early.
  bool completeText();

 private:
  Panel& _card;
  Label& _label;
  Sprite& _arrow;
  TypedWords _words;
  std::function<void()> _read;
};

}  // namespace qel
