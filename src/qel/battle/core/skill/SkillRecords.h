#pragma once

#include "qel/battle/core/BattleRecords.h"

/// What skills tell the battle scene to show. The simulation never reads any of it.
namespace qel::record {

/// What a figure plays: an animation by name, or several one after the other or at once. It may move meanwhile.
struct Animation {
  struct Move {
    BattlePosition dst;
    double dur = 0;
    FIELDS(dst, dur)
  };
  std::string name;
  // 0: as long as the animation is.
  double dur = 0;
  // Where in the animation to start, in milliseconds.
  double strt = 0;
  // -1: until `dur` is over.
  int loop = 0;
  // Waits that long first.
  double delay = 0;
  std::optional<Move> move;
  std::vector<Animation> seq, par;
  FIELDS(name, dur, strt, loop, delay, move, seq, par)
};
struct Perform {
  static constexpr const char* kName = "Perform";
  WorkId act = 0;
  Animation anim;
  FIELDS(act, anim)
};
/// What a fighter is to the running skill: "target" for those who are struck, others for who stands aside.
struct AddRoles {
  static constexpr const char* kName = "AddRoles";
  WorkId act = 0;
  std::vector<std::string> roles;
  FIELDS(act, roles)
};
struct DelRoles : AddRoles {
  static constexpr const char* kName = "DelRoles";
};
struct Statement {
  // A key
  std::string text;
  double dur = 0;
  FIELDS(text, dur)
};
struct Speak {
  static constexpr const char* kName = "Speak";
  std::vector<Statement> stmts;
  // "boom" is the burst bubble.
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
/// An effect at a point of a figure, in fractions of its size; on the main line, of the whole field.
struct PlayVFX {
  static constexpr const char* kName = "PlayVFX";
  struct Point {
    double x = 0.5, y = 0.5;
    FIELDS(x, y)
  };
  /// A row of "ShakeScreen", so many times as hard.
  struct Rock {
    std::string type;
    double force = 1;
    FIELDS(type, force)
  };
  std::string anim;
  Point point;
  // "back" or in front of the figure.
  std::string layer;
  // A player: the effect flies to its energy.
  std::string receiver;
  // A key
  std::string richText;
  std::string fontName;
  int fontSize = 0;
  int loop = 0;
  std::string sound;
  std::optional<Rock> rock;
  FIELDS(anim, point, layer, receiver, richText, fontName, fontSize, loop, sound, rock)
};
/// For the figure alone, whatever a skill tells it.
struct ActionMirror {
  static constexpr const char* kName = "ActionMirror";
  Value data;
  FIELDS(data)
};
struct Expelled {
  static constexpr const char* kName = "Expelled";
  std::string anim;
  WorkId act = 0;
  FIELDS(anim, act)
};

}  // namespace qel::record
