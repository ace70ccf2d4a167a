#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace qel {

class Client;
class Node;

/// Thrown when an AutoPlayer can't go on, because what he waits for doesn't come in time or something else takes his
/// tap. Tells what was on the screen instead.
struct StuckPlayer : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Plays a client by what is on its screen: waits for what it needs, taps, types, reads. Tours and tests are written
/// with it.
///
/// Things are named by their path ("main.btn_ok"), by a text that they show ("Sell"), or by the name under which
/// tutorials know them. Only what a player could see counts, the topmost first, and a whole text before a part of one.
class AutoPlayer {
 public:
  /// `step` plays one frame of 1/30 s, with all that belongs to it: clock, server, client.
  AutoPlayer(Client& client, std::function<void()> step) : _client(client), _step(std::move(step)) {}

  // How long functions wait unless they are told otherwise, in seconds of game time.
  static constexpr double kTimeout = 20;

  /// Plays frames for so many seconds of game time.
  void run(double seconds);
  /// Waits until nothing moves: no transition, no curtains, no request.
  void waitUntilStill();
  /// Waits until a view, or anything else that has a name, is on the screen.
  void wait(std::string_view what, double timeout = kTimeout);
  void waitFor(const std::function<bool()>& condition, std::string_view what, double timeout = kTimeout);

  /// Taps the middle of a thing, after lists have scrolled to it. It is an error when something else takes the tap.
  void tap(std::string_view what);
  /// Taps this point, whatever is there.
  void tap(Vec2 at);
  /// Drags from the middle of a thing, by so many design pixels.
  void drag(std::string_view what, Vec2 by);
  /// Types into the edit box that has the keyboard.
  void type(std::string_view text);

  /// Null when the thing can't be seen now.
  Node* find(std::string_view what) const;
  /// Waits until the thing can be seen.
  Node& require(std::string_view what);
  /// All texts that can be read on the thing now, also inside it.
  std::string text(std::string_view what);
  /// The name of the popup on top, or of the full view when there is no popup.
  std::string viewName() const;
  /// Every text that can be read, in the order of drawing: what lies above others comes later.
  std::vector<std::string> texts() const;

  Client& client() { return _client; }

 private:
  bool isStill() const;
  /// Waits until the thing can be tapped, with the lists around it scrolled to it. Returns its middle.
  Vec2 scrollTo(std::string_view what);
  std::string describeScreen() const;

  Client& _client;
  std::function<void()> _step;
};

}  // namespace qel
