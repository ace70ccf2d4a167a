#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

class AutoPlayer;

/// Thrown when a tour is written wrongly, or when the game doesn't do what it expects. Names the file and the step.
struct TourError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// A walk through the game, written as a JSON list of steps:
///
///   {"wait": "homeView"}                                 a view, a path, a text, or a tutorial's name for a place
///   {"tap": "main.btn_ok"}       {"tap": [568, 320]}     a point counts from the lower left
///   {"try": "Close"}                                     a tap on what may or may not be there
///   {"until": "winView", "try": ["card1", "card2"]}      taps what is there of these until the other one comes
///   {"until": "Next", "try": ["Polish"], "pause": 0.8}   the same, with so many seconds after each tap
///   {"drag": "main.list", "by": [0, 200]}
///   {"type": "Ann"}              {"key": "Back"}
///   {"open": "view://bagView&viewType=push"}
///   {"run": 2.5}                                         seconds
///   {"expect": {"path": "main.count", "text": "3"}}      or {"text": "..."} alone, wherever it stands
///   {"have": {"player.level": 20}}                       changes the player on the server
///   {"shot": "home.png"}
class Tour {
 public:
  struct Helpers {
    /// Saves a picture of the screen.
    std::function<void(const std::string& file)> shot;
    /// Sets a value in the player's data on the server.
    std::function<void(std::string_view path, const Value& value)> have;
  };

  /// Throws a TourError for what is no tour.
  static Tour read(const std::string& file);
  explicit Tour(Value steps, std::string name = "tour");

  /// Throws a TourError when the game doesn't do what a step expects.
  void play(AutoPlayer& player, const Helpers& helpers) const;

 private:
  [[noreturn]] void fail(std::size_t step, const std::string& why) const;

  Value _steps;
  std::string _name;
};

}  // namespace qel
