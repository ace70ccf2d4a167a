#include "qel/gameplay/arena/view/ArenaWinTipMediator.h"

#include "engine/Action.h"
#include "qel/gameplay/arena/controller/AnyArena.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/utils/Audio.h"

namespace qel {

void ArenaWinTipMediator::enterWithData(const ArenaResult& data) {
  showFight(data);
  const ArenaReport::Side& own = report().attacker;
  const bool risen = arena().hasRisen(own);
  setText("main.card.old_rank",
          risen ? text("Arena_Before", Value::map({{"rank", arena().standingText(own, true)}})) : text("Arena_Stays"));
  const std::string grade = arena().newGrade(own);
  setText("main.card.grade", grade);
  child("main.card.grade").setVisible(!grade.empty());
  setText("main.card.rank", arena().placeText(own));
  child("main.card.rise").setVisible(risen);
  // Places in two grades can't be subtracted from each other.
  child("main.card.rise.gained").setVisible(grade.empty());
  setText("main.card.rise.gained", GameStyle::changeText(own.before - own.rank));
  // After a win without a fight the place stands where the health would be.
  child("edges.right_rank").setVisible(!report().isWipe);
  const Rewards waiting = arena().claimableRewards();
  child("edges.gained").setVisible(!waiting.empty());
  get<IconFactory>().fill(child("edges.gained.rewards"), waiting, {.size = 68});
  get<Audio>().play("Se_Effect_Victory");
  showDeclaration();
}

/// Shows the player's words to rivals above his team.
void ArenaWinTipMediator::showDeclaration() {
  Node& words = child("main.paonode");
  setText("main.paonode.label", arena().mottoOf(report().attacker));
  words.setOpacity(0);
  words.run(sequence({delay(1.2f), fadeTo(0.2f, 255), delay(2.4f), fadeTo(0.5f, 0)}));
}

}  // namespace qel
