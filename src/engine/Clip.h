#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "engine/Node.h"

namespace qel {

/// A frame of a clip: its number, from 1, or its label.
using Frame = std::variant<int, std::string>;

/// A movie clip: papers that move over 30 frames a second, with named slots for nodes of the game. Rewards and panels
/// wait for its frames, so its length, labels, slots and cues are data: data/asset/clips/<name>.json.
class Clip : public Node {
 public:
  explicit Clip(std::string_view name);

  void play(Frame from = 1);
  void stop();
  void gotoAndStop(Frame frame);
  /// After `last`, goes on from `first`, until it is told otherwise.
  void loop(Frame last, Frame first);
  void setSpeed(float factor);
  bool playing() const;
  int currentFrame() const;
  int totalFrames() const;

  /// Every time the frame is reached, also when a slow frame skips it.
  [[nodiscard]] Connection onFrame(Frame frame, std::function<void()> callback);
  [[nodiscard]] Connection onEnd(std::function<void()> callback);

  /// The named child that takes nodes of the game; it moves with its paper.
  Node& slot(std::string_view name);

  void update(float seconds) override;

 private:
  struct Movie;
  std::shared_ptr<Movie> _movie;
};

}  // namespace qel
