#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "qel/battle/core/skill/SkillRecords.h"
#include "qel/battle/view/BattleGroundLayer.h"

namespace qel {

/// What fighters say and feel, beside their heads. Counts in battle time: who plays faster reads faster.
class BattleBubbles {
 public:
  /// `text` finds the wording of a key.
  BattleBubbles(BattleGroundLayer& ground, std::function<std::string(std::string_view)> text)
      : _ground(ground), _text(std::move(text)) {}

  void speak(std::string_view role, const record::Speak& speech);
  /// An id is the name of a clip.
  void emote(std::string_view role, const record::Emote& emote);
  void advance(double milliseconds);
  /// A fighter that leaves takes its words along.
  void silence(std::string_view role);
  void clear();
  /// Signs hang from there up, in world coordinates.
  void keepBelow(float height) { _ceiling = height; }
  /// What was said last stands there until somebody plays.
  void keep(bool kept) { _keeps = kept; }
  /// All words are hidden, and wait.
  void hush(bool hushed) { _hushed = hushed; }

 private:
  struct Line {
    std::string role;
    // Of a speech
    std::vector<record::Statement> statements;
    // Of an emote
    std::string clip;
    bool loud = false;
    double wait = 0;
    double left = 0;
    std::size_t next = 0;
    Node* node = nullptr;
    // Where its balloon stands: above the speaker's head with 0, before the face with 1, behind it with -1.
    int side = 0;
    bool isOver = false;
  };
  /// `speaking` are those whose balloon stands there: a second one would cover the first. False at the line's end.
  bool advance(Line& line, double milliseconds, std::set<std::string>& speaking);
  bool goOn(Line& line);
  bool isKept(const Line& line) const;
  void place(Line& line);
  void setBeside(const BattleRoleObject& speaker, int side, Node& balloon) const;
  int findSide(const BattleRoleObject& speaker, int before, Node& balloon) const;
  bool isCovered(const Line& line) const;

  BattleGroundLayer& _ground;
  std::function<std::string(std::string_view)> _text;
  std::vector<Line> _lines;
  bool _hushed = false, _keeps = false;
  std::optional<float> _ceiling;
};

}  // namespace qel
