#pragma once

#include <functional>

namespace qel {

class Node;

/// Words that write themselves letter by letter. One tap completes them, the next goes on; but not just after the last
/// letter: such a tap meant what was still being written, and the end is to be read.
class TypedWords {
 public:
  /// `text` is a Label or RichText that has its words. `arrow` shows when a tap goes on. `whole` runs after the last
  /// letter, also when that comes by a tap. `interval` is seconds a character.
  void write(Node& text, Node* arrow = nullptr, std::function<void()> whole = {}, float interval = 0.03f);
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
