#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "engine/Node.h"

namespace qel {

struct Tempo;

/// A frame of a clip: its number, or its label. A clip stands on frame 1 at first; bars also have a frame 0.
using Frame = std::variant<float, std::string>;

/// A movie clip: papers that move, with named children that take nodes of the game and ride along. Rewards and panels
/// wait for its frames, so its length, labels and children are data: <name>.json in data/asset/clips, see the README
/// there.
///
/// A new clip plays, and begins again after its last frame, until it is told otherwise.
class Clip : public Node {
 public:
  explicit Clip(std::string_view name);
  ~Clip() override;

  /// Goes on from a frame, by default from where it stands.
  void play();
  void play(Frame from);
  /// Plays and stays on the last frame, or on `last`.
  void playOnce(Frame from = 1.0f);
  void playTo(Frame last, Frame from);
  /// Goes after so many rounds; with 0 it stays.
  void removeAfter(int rounds);
  void stop();
  void gotoAndStop(Frame frame);
  bool playing() const;
  /// On reaching `last` it goes on from `first`. A clip may have several such rounds, one for each of its states.
  void loop(Frame last, Frame first);

  /// 2 plays twice as fast.
  void setSpeed(float factor);
  /// Shares a speed with others; clips and figures inside this one follow it, too.
  void setTempo(std::shared_ptr<const Tempo> tempo);

  int currentFrame() const;
  int totalFrames() const;
  /// The number of a label; 1, and a line in the log, when there is none.
  float frame(const Frame& frame) const;

  /// Every time the frame is reached while playing, also when a slow frame skips it. The callback may send the clip
  /// elsewhere, or remove it.
  [[nodiscard]] Connection onFrame(Frame frame, std::function<void()> callback);
  /// Every time the last frame is reached.
  [[nodiscard]] Connection onEnd(std::function<void()> callback);
  /// The same for as long as the clip lives.
  void atFrame(Frame frame, std::function<void()> callback);
  void atEnd(std::function<void()> callback);

  /// The named child that takes nodes of the game. One that the clip lacks is made, and reported.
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
  void reach(float frame);

  std::unique_ptr<State> _state;
};

}  // namespace qel
