#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "qel/battle/core/skill/SkillRecords.h"
#include "qel/battle/view/BattleGroundLayer.h"

namespace qel {

/// Speech balloons and emotes beside the fighters' heads. All times are battle time, so a higher speed shortens them.
class BattleBubbles {
 public:
  /// `text` finds the wording of a key.
  BattleBubbles(BattleGroundLayer& ground, std::function<std::string(std::string_view)> text)
      : _ground(ground), _text(std::move(text)) {}

  void speak(std::string_view role, const record::Speak& speech);
  /// `emote.id` is the name of the clip to show.
  void emote(std::string_view role, const record::Emote& emote);
  void advance(double milliseconds);
  /// Removes the balloons and emotes of a fighter, for example when it falls.
  void removeOf(std::string_view role);
  /// Drops what a fighter would have said later, for example when it runs off.
  void dropWaiting(std::string_view role);
  void clear();
  /// Balloons stay below this height in world coordinates, because the hud's signs hang above it.
  void keepBelow(float height) { _ceiling = height; }
  /// While true, the last balloon of a speech stays beyond its time, unless another one waits for the room.
  void keepLast(bool kept) { _keepsLast = kept; }
  /// While true, all speech balloons are hidden, and their time stands still.
  void setHidden(bool hidden) { _isHidden = hidden; }

 private:
  struct Line {
    std::string role;
    // What the fighter says, one balloon after the other; empty for an emote.
    std::vector<record::Statement> statements;
    // The emote's clip; empty for a speech.
    std::string clip;
    // Loud balloons have a burst outline.
    bool loud = false;
    // Milliseconds until the line begins, and until its current balloon or clip is over.
    double wait = 0;
    double left = 0;
    // The index of the next statement.
    std::size_t next = 0;
    Node* node = nullptr;
    // Where its balloon stands: above the speaker's head with 0, before the face with 1, behind it with -1.
    std::optional<int> side;
    bool isOver = false;
  };
  /// `speaking` holds the fighters who have a balloon already: their next one has to wait. False when the line is over.
  bool advance(Line& line, double milliseconds, std::set<std::string>& speaking);
  bool showNext(Line& line);
  bool isKept(const Line& line) const;
  void place(Line& line);
  void setBeside(const BattleRoleObject& speaker, int side, Node& balloon) const;
  int findSide(const BattleRoleObject& speaker, std::optional<int> before, Node& balloon) const;
  bool isCovered(const Line& line) const;

  BattleGroundLayer& _ground;
  std::function<std::string(std::string_view)> _text;
  std::vector<Line> _lines;
  bool _isHidden = false, _keepsLast = false;
  std::optional<float> _ceiling;
};

}  // namespace qel
