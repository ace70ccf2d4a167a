#pragma once

#include "qel/battle/core/BattleRecords.h"

/// What skills tell the battle scene to show. The simulation never reads any of it.
namespace qel::record {

/// What a figure plays: an animation by name, or several one after the other or at once. It may move meanwhile.
struct Animation {
  struct Move {
    BattlePosition dst;
    double dur = 0;
    template <class F>
    void fields(F& f) {
      f("dst", dst), f("dur", dur);
    }
  };
  std::string name;
  double dur = 0;    // 0: as long as the animation is
  double strt = 0;   // where in the animation to start, in milliseconds
  int loop = 0;      // -1: until `dur` is over
  double delay = 0;  // waits that long first
  std::optional<Move> move;
  std::vector<Animation> seq, par;
  template <class F>
  void fields(F& f) {
    f("name", name), f("dur", dur), f("strt", strt), f("loop", loop), f("delay", delay), f("move", move);
    f("seq", seq), f("par", par);
  }
};
struct Perform {
  static constexpr const char* kName = "Perform";
  WorkId act = 0;
  Animation anim;
  template <class F>
  void fields(F& f) {
    f("act", act), f("anim", anim);
  }
};
/// What a fighter is to the running skill: "target" for those who are struck, others for who stands aside.
struct AddRoles {
  static constexpr const char* kName = "AddRoles";
  WorkId act = 0;
  std::vector<std::string> roles;
  template <class F>
  void fields(F& f) {
    f("act", act), f("roles", roles);
  }
};
struct DelRoles : AddRoles {
  static constexpr const char* kName = "DelRoles";
};
struct Statement {
  std::string text;  // a key
  double dur = 0;
  template <class F>
  void fields(F& f) {
    f("text", text), f("dur", dur);
  }
};
struct Speak {
  static constexpr const char* kName = "Speak";
  std::vector<Statement> stmts;
  std::string style;  // "boom" is the burst bubble
  double delay = 0;
  template <class F>
  void fields(F& f) {
    f("stmts", stmts), f("style", style), f("delay", delay);
  }
};
struct Emote {
  static constexpr const char* kName = "Emote";
  std::string id;
  double dur = 0, delay = 0;
  template <class F>
  void fields(F& f) {
    f("id", id), f("dur", dur), f("delay", delay);
  }
};
/// An effect at a point of a figure, in fractions of its size; on the main line, of the whole field.
struct PlayVFX {
  static constexpr const char* kName = "PlayVFX";
  struct Point {
    double x = 0.5, y = 0.5;
    template <class F>
    void fields(F& f) {
      f("x", x), f("y", y);
    }
  };
  /// A row of "ShakeScreen", so many times as hard.
  struct Rock {
    std::string type;
    double force = 1;
    template <class F>
    void fields(F& f) {
      f("type", type), f("force", force);
    }
  };
  std::string anim;
  Point point;
  std::string layer;     // "back" or in front of the figure
  std::string receiver;  // a player: the effect flies to its energy
  std::string richText;  // a key
  std::string fontName;
  int fontSize = 0;
  int loop = 0;
  std::string sound;
  std::optional<Rock> rock;
  template <class F>
  void fields(F& f) {
    f("anim", anim), f("point", point), f("layer", layer), f("receiver", receiver), f("richText", richText);
    f("fontName", fontName), f("fontSize", fontSize), f("loop", loop), f("sound", sound), f("rock", rock);
  }
};
/// For the figure alone, whatever a skill tells it.
struct ActionMirror {
  static constexpr const char* kName = "ActionMirror";
  Value data;
  template <class F>
  void fields(F& f) {
    f("data", data);
  }
};
struct Expelled {
  static constexpr const char* kName = "Expelled";
  std::string anim;
  WorkId act = 0;
  template <class F>
  void fields(F& f) {
    f("anim", anim), f("act", act);
  }
};

}  // namespace qel::record
