#pragma once

#include <functional>
#include <utility>

namespace qel {

class Node;

/// A text that appears letter by letter. One tap completes the text, the next tap goes on. A tap right after the last
/// letter was still meant to complete the text, so taps go on only from a moment later, when the arrow shows.
class TypedWords {
 public:
  /// `letterSound` is called every few letters, while the text appears.
  explicit TypedWords(std::function<void()> letterSound = {}) : _letterSound(std::move(letterSound)) {}

  /// `text` is a Label or RichText with its text set. `arrow` shows as soon as a tap goes on. `completed` is called
  /// after the last letter, also when a tap completes the text. `interval` is seconds a character.
  void write(Node& text, Node& arrow, std::function<void()> completed = {}, float interval = 0.03f);
  /// Shows the whole text. False when it showed already.
  bool complete();
  /// Completes the text, or calls `goOn` if it is complete. False when the tap comes too early.
  bool tap(const std::function<void()>& goOn);

 private:
  void reportComplete();
  void end();

  Node* _text = nullptr;
  Node* _arrow = nullptr;
  std::function<void()> _letterSound, _completed;
  bool _writing = false;
};

}  // namespace qel
