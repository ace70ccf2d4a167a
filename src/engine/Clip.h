#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "engine/Node.h"

namespace qel {

struct Tempo;

/// A frame of a clip: its number, or its label. A clip begins with frame 1; clips that show a bar also have a frame 0.
using Frame = std::variant<float, std::string>;

/// A movie clip: papers that move over a number of frames. Named children take nodes of the game, which then move
/// along. Code waits for frames and labels of a clip, so its length, labels and children are data: <name>.json in
/// data/asset/clips, see the README there.
///
/// A new clip plays, and begins again after its last frame, until it is told otherwise.
class Clip : public Node {
 public:
  explicit Clip(std::string_view name);
  ~Clip() override;

  /// Goes on from a frame, by default from where it stands.
  void play();
  void play(Frame from);
  /// Plays once and stops on the last frame, or on `last`.
  void playOnce(Frame from = 1.0f);
  void playTo(Frame last, Frame from);
  /// Removes the clip after it has played so many times; 0 lets it stay.
  void removeAfter(int rounds);
  void stop();
  void gotoAndStop(Frame frame);
  bool playing() const;
  /// On reaching `last` the clip goes on from `first`. It may have several such loops, one for each of its states.
  void loop(Frame last, Frame first);

  /// A factor of 2 plays twice as fast.
  void setSpeed(float factor);
  /// Multiplies the clip's speed by one that many nodes share. Clips and figures inside this one follow it, too.
  void setTempo(std::shared_ptr<const Tempo> tempo);

  int currentFrame() const;
  int totalFrames() const;
  /// The number of a frame. For an unknown label it is 1, and the log tells so.
  float frame(const Frame& frame) const;

  /// Calls back every time the clip reaches the frame while it plays, also when a slow frame of the screen skips it.
  /// The callback may send the clip to another frame, or remove it.
  [[nodiscard]] Connection onFrame(Frame frame, std::function<void()> callback);
  /// Calls back every time the clip reaches its last frame.
  [[nodiscard]] Connection onEnd(std::function<void()> callback);
  /// As onFrame and onEnd, but the callbacks stay for as long as the clip lives.
  void atFrame(Frame frame, std::function<void()> callback);
  void atEnd(std::function<void()> callback);

  /// The named child that takes nodes of the game. A child that the clip lacks is made, and reported in the log.
  Node& slot(std::string_view path);
  Clip& clip(std::string_view path);

  const std::string& movie() const;
  std::unique_ptr<Node> clone() const override;
  void update(float seconds) override;

 private:
  struct Movie;
  struct State;
  void bindMoves();
  void movePapers();
  void reachFrame(float frame);

  std::unique_ptr<State> _state;
};

}  // namespace qel
