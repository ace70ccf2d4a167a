#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Node.h"
#include "engine/Tempo.h"
#include "qel/battle/view/PaperScraps.h"

namespace qel {

class BattleNumbers;
class TotalDmgWidget;

/// Effects across the whole screen: the entrance of a unique skill, announcements, the total damage of unique skills.
class BattleScreenEffectLayer : public Node {
 public:
  explicit BattleScreenEffectLayer(std::shared_ptr<const Tempo> tempo);

  /// Shows the hero large, with the name of its unique skill. It comes from its side in front of a burst (style 1),
  /// across the whole screen on a torn strip (2), or up through the floor in a spotlight (3).
  void showEntrance(int style, std::string_view figure, std::string_view skill, const SkillScraps& scraps, bool left);
  /// Removes the entrance early, because its skill was aborted.
  void endEntrance();
  /// Shows a text on a ribbon over the middle of the stage, once the last one has been read. Of several texts that wait
  /// only the latest is shown.
  void announce(std::string_view text);
  /// Removes the ribbon and the text that waits, because something else has to be seen now, or all that was announced
  /// has happened.
  void endAnnouncements();
  /// Shows a text in large letters on a burst, so many pixels to the right of the middle.
  void shout(std::string_view text, float seconds = 1.0f, float aside = 0);
  /// Shows a text in large letters, and confetti over the winners.
  void celebrate(std::string_view text);
  /// Lets an icon fly from one point of the screen to another.
  void fly(std::string_view icon, Vec2 from, Vec2 to);
  void flash(Color color, float opacity, float seconds);

  TotalDmgWidget& total() { return *_total; }
  /// Keeps other numbers off the total damage, and shouts off the ribbon.
  void keepClear(BattleNumbers& numbers);

  /// While still, all effects are paused. Only a ribbon goes on, because it would hide whoever speaks, and no further
  /// one follows.
  void setStill(bool still);

  Node& setSize(Size size) override;

 private:
  void unrollRibbon();

  std::shared_ptr<const Tempo> _tempo;
  PaperScraps* _scraps;
  TotalDmgWidget* _total;
  // The text of the next ribbon.
  std::string _announced;
};

}  // namespace qel
