#pragma once

#include "qel/battle/core/BattleRecords.h"

/// What skills tell the battle scene to show. The simulation never reads any of it.
namespace qel::record {

/// What a figure plays: an animation by name, or several one after the other (`seq`) or at once (`par`). The figure may
/// move meanwhile.
struct Animation {
  struct Move {
    BattlePosition dst;
    double dur = 0;
    FIELDS(dst, dur)
  };
  std::string name;
  // Milliseconds; 0 is as long as the animation takes.
  double dur = 0;
  // Where in the animation to start, in milliseconds.
  double strt = 0;
  // -1 repeats the animation until `dur` is over.
  int loop = 0;
  // Milliseconds to wait before the animation.
  double delay = 0;
  std::optional<Move> move;
  std::vector<Animation> seq, par;
  FIELDS(name, dur, strt, loop, delay, move, seq, par)
};
struct Perform {
  static constexpr const char* kName = "Perform";
  RunId act = 0;
  Animation anim;
  FIELDS(act, anim)
};
/// Roles of a fighter in the running skill: "target" for one that is struck, "target1", "target2" and so on where the
/// skill treats targets differently.
struct AddRoles {
  static constexpr const char* kName = "AddRoles";
  RunId act = 0;
  std::vector<std::string> roles;
  FIELDS(act, roles)
};
struct DelRoles : AddRoles {
  static constexpr const char* kName = "DelRoles";
};
struct Statement {
  // A text key.
  std::string text;
  double dur = 0;
  FIELDS(text, dur)
};
struct Speak {
  static constexpr const char* kName = "Speak";
  std::vector<Statement> stmts;
  // "boom" gives the bubble a burst outline.
  std::string style;
  double delay = 0;
  FIELDS(stmts, style, delay)
};
struct Emote {
  static constexpr const char* kName = "Emote";
  std::string id;
  double dur = 0, delay = 0;
  FIELDS(id, dur, delay)
};
/// An effect at a point of a figure, in fractions of its size; on the main line it plays over the whole field.
struct PlayVFX {
  static constexpr const char* kName = "PlayVFX";
  struct Point {
    double x = 0.5, y = 0.5;
    FIELDS(x, y)
  };
  /// Shakes the screen: a row of the table "ShakeScreen", and a factor for its force.
  struct Rock {
    std::string type;
    double force = 1;
    FIELDS(type, force)
  };
  std::string anim;
  Point point;
  // "back" draws the effect behind the figure, any other value in front.
  std::string layer;
  // Id of a player: the effect flies to the player's energy.
  std::string receiver;
  // A text key.
  std::string richText;
  std::string fontName;
  int fontSize = 0;
  int loop = 0;
  std::string sound;
  std::optional<Rock> rock;
  FIELDS(anim, point, layer, receiver, richText, fontName, fontSize, loop, sound, rock)
};
/// Data for the fighter's figure, which no other part reads.
struct ActionMirror {
  static constexpr const char* kName = "ActionMirror";
  Value data;
  FIELDS(data)
};
/// A skill has driven the fighter off the field.
struct Expelled {
  static constexpr const char* kName = "Expelled";
  std::string anim;
  RunId act = 0;
  FIELDS(anim, act)
};

}  // namespace qel::record
