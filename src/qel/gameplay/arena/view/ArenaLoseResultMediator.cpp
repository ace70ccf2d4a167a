#include "qel/gameplay/arena/view/ArenaLoseResultMediator.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/arena/controller/AnyArena.h"
#include "qel/gameplay/stage/api.h"

namespace qel {
namespace {

/// Whether the side has lost although heroes on its bench never came into the fight.
bool wasBenchLate(const ArenaReport::Side& side) {
  const auto isWaiting = [](const ArenaReport::Hero& hero) { return hero.wave == 0 && hero.left >= 1; };
  return std::ranges::any_of(side.heroes, isWaiting) &&
         std::ranges::all_of(side.heroes, [&](const auto& hero) { return hero.left <= 0 || isWaiting(hero); });
}

}  // namespace

void ArenaLoseResultMediator::enterWithData(const ArenaResult& data) {
  showFight(data);
  setText("main.card.old_rank",
          text("Arena_Still", Value::map({{"rank", arena().standingText(report().attacker, false)}})));
  child("main.card.bench").setVisible(wasBenchLate(report().attacker));
  onTap("main.card.btn_challenge_again", &ArenaLoseResultMediator::onClickAgain);
  showTips();
}

void ArenaLoseResultMediator::showTips() {
  constexpr std::size_t kShown = 3;
  std::vector<GrowthTip> tips = arena().growthTips();
  tips.resize(std::min(tips.size(), kShown));
  for (const GrowthTip& tip : tips) {
    Node& button = child("main.card.tips").add(child("tip").clone());
    button.setVisible(true);
    button.child<Sprite>("icon").setPicture(Pictures::icon(tip.icon, 56));
    button.child<Label>("what").setText(text(tip.name, tip.nameParams));
    onTap(button, [this, way = tip.way] {
      // A popup opens above this one, so that the player can fight again afterwards.
      if (client().views().require(way.view).kind != ViewKind::Popup) close();
      client().open(way);
    });
  }
}

/// This popup stays open until the next fight begins, because the player may decide not to buy a try.
void ArenaLoseResultMediator::onClickAgain() {
  arena().askBeforeFight(arena().ownCombat(), report().defender, bind([this] {
                           arena().requestArenaRevenge(report().reportId, ArenaBattleFrom::kArenaChallenge);
                         }));
}

}  // namespace qel
