#pragma once

#include <functional>
#include <utility>

namespace qel {

class Node;

/// Words that write themselves letter by letter. One tap completes them, the next goes on. A tap that comes with the
/// last letter, or is left of a burst, meant what was still being written: so the arrow waits a glance, or for that
/// tap, and once it shows, the next wish is heard.
class TypedWords {
 public:
  /// `drum` is heard every few letters, as long as they are being written.
  explicit TypedWords(std::function<void()> drum = {}) : _drum(std::move(drum)) {}

  /// `text` is a Label or RichText that has its words. `arrow` shows once a tap goes on. `whole` runs after the last
  /// letter, also when that comes by a tap. `interval` is seconds a character.
  void write(Node& text, Node& arrow, std::function<void()> whole = {}, float interval = 0.03f);
  /// False when there was nothing left to write.
  bool complete();
  /// False when it comes too early.
  bool tap(const std::function<void()>& goOn);

 private:
  void tellWhole();
  void end();

  Node* _text = nullptr;
  Node* _arrow = nullptr;
  std::function<void()> _drum, _whole;
  bool _writing = false;
};

}  // namespace qel
