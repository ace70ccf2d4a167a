/*
 * Fills the rules popup of two games: the view's name chooses the title and the table of rules,
 * and each row of the table becomes one line.
 */
#include "qel/gameplay/minigame/view/PlumberRuleMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"

namespace qel {

void PlumberRuleMediator::enterWithData() {
  // Any name but that of the Pipes view selects the other game.
  const bool pipes = getViewName() == kPlumberRuleView.name;
  setText("main.title", text(pipes ? "Plumber_Title" : "NinjaJumpText_10"));
  child("main.btn_begin").setVisible(false);
  const Value& rows = world().config().constant(pipes ? "Plumber_Rule" : "NinjaJump_Rule");
  for (const Value& row : rows.items()) {
    // Each line is a copy of "rule", made visible by itself.
    Node& line = child("main.rules").add(child("rule").clone());
    line.setVisible(true);
    line.child<Sprite>("icon").setPicture(Pictures::icon(row["icon"].view(), 74));
    line.child<Label>("desc").setText(text(row["desc"].view()));
  }
}

}  // namespace qel
