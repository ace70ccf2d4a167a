#pragma once

#include <functional>

namespace qel {

class Node;

/// Words that write themselves letter by letter. One tap completes them, the next goes on. With the last letter a tap
/// changes its meaning: what is left of a burst, or comes with that letter, meant what was still being written.
class TypedWords {
 public:
  /// `text` is a Label or RichText that has its words. `arrow` shows once they are whole. `whole` runs after the last
  /// letter, also when that comes by a tap. `interval` is seconds a character.
  void write(Node& text, Node& arrow, std::function<void()> whole = {}, float interval = 0.03f);
  /// False when there was nothing left to write.
  bool complete();
  /// False when it comes too early.
  bool tap(const std::function<void()>& goOn);

 private:
  void end();

  Node* _text = nullptr;
  Node* _arrow = nullptr;
  std::function<void()> _whole;
  bool _writing = false;
};

}  // namespace qel
