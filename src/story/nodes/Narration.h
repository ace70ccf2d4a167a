#pragma once

#include <functional>
#include <string>

#include "engine/Node.h"
#include "story/nodes/TypedWords.h"

namespace qel {

class Label;
class Panel;
class Sprite;

/// Told on a sheet of its size. It writes itself out and stays until a tap: nobody reads as fast as somebody else.
class Narration : public Node {
 public:
  /// `drum` is heard while it writes itself.
  explicit Narration(std::function<void()> drum);

  void setWrapWidth(float width);
  void write(const std::string& words);
  /// `interval` is seconds a character. `read` runs at the tap that goes on.
  void tell(const std::string& words, float interval, std::function<void()> read);
  void stop();
  /// A tap: the first completes the words, the next goes on. False when nothing is told, or too early.
  bool hurry();

 private:
  Panel& _card;
  Label& _label;
  Sprite& _arrow;
  TypedWords _words;
  std::function<void()> _read;
};

}  // namespace qel
