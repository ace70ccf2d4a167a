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

/// What crosses the whole screen: the entrance of a unique skill, announcements, the harm that a unique skill sums up.
class BattleScreenEffectLayer : public Node {
 public:
  explicit BattleScreenEffectLayer(std::shared_ptr<const Tempo> tempo);

  /// The hero comes large, before papers of its own, with the name of what it is about to do: from its side before a
  /// burst (1), across the whole screen on a torn strip (2), or up through the floor in a spotlight (3).
  void showEntrance(int style, std::string_view figure, std::string_view skill, const SkillPapers& papers, bool left);
  /// Nothing comes of what it was about to do.
  void endEntrance();
  /// A ribbon over the middle of the stage, once the last one has been read. Of several that wait only the latest
  /// comes.
  void announce(std::string_view text);
  /// Something else has to be seen now, or all that was announced has happened.
  void endAnnouncements();
  /// In large letters and with a burst.
  void shout(std::string_view text, float seconds = 1.0f);
  /// Paper rains over the winners.
  void celebrate(std::string_view text);
  /// Something small on its way from one point of the screen to another.
  void fly(std::string_view icon, Vec2 from, Vec2 to);
  void flash(Color color, float opacity, float seconds);

  TotalDmgWidget& total() { return *_total; }
  /// No other number comes up where the sum does, and shouts go round a ribbon.
  void keepClear(BattleNumbers& numbers);

  /// All but ribbons stand still: those would hide who speaks meanwhile, so no other one comes.
  void setStill(bool still);

  Node& setSize(Size size) override;

 private:
  void unrollRibbon();

  std::shared_ptr<const Tempo> _tempo;
  PaperScraps* _scraps;
  TotalDmgWidget* _total;
  // What the next ribbon says.
  std::string _announced;
};

}  // namespace qel
