#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class Clip;

/// What a frame of a clip tells the game to do: `{shake: strength=3} {say: who='H002', lines=["A_1", "A_2"]}`.
/// Values are numbers, texts in either quotes (without escapes), {key=value} and [lists]; commas may be left out.
struct ClipCommand {
  std::string name;
  // The parameters by their names; always a map
  Value params;
};

struct ClipCommands {
  // The commands in their order; empty after an error.
  std::vector<ClipCommand> list;
  // Tell of keys that stand twice in a command. The later value holds.
  std::vector<std::string> warnings;
  std::vector<std::string> errors;

  bool good() const { return errors.empty(); }
  /// Warnings and errors as one text, for the author of the commands.
  std::string report() const;
};

ClipCommands readClipCommands(std::string_view text);

/// Reads the commands in `text` and hands them to `processor` in their order; none of them when there is an error.
/// Errors and warnings go to the log with the clip's name and frame. Returns false after an error.
bool runClipCommands(Clip& clip, std::string_view text,
                     const std::function<void(Clip&, const ClipCommand&)>& processor);

}  // namespace qel
