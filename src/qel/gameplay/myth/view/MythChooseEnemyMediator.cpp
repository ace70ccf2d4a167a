/*
 * Builds one card for each enemy party of the element at the given position and passes the tapped
 * party's index to the callback in `_data`. `enterWithData` reads the element and calls `fill`
 * once for each party. A party selected earlier keeps its card open, while cards of other
 * difficulties turn gray and answer taps with a tip.
 */
#include "qel/gameplay/myth/view/MythChooseEnemyMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/myth/model/MythGame.h"
#include "qel/gameplay/myth/view/MythFaces.h"

namespace qel {

void MythChooseEnemyMediator::enterWithData(const MythChoice& data) {
  _data = data;
  // The cast gives null for a missing element as well as for one of another type, so both close
  // the popup here.
  const auto* choice = dynamic_cast<const GridEnemyChoice*>(elementAt(GridPos::of(data.pos)));
  if (!choice) return close();
  setText("main.title", text("MYTH_CHOOESE_ENEMY_TITLE"));
  setText("main.desc", text(choice->getTextDesStr()));
  for (const auto& [index, party] : choice->getEnemysList())
    fill(child("main.hero_list").add(child("cell").clone()), index, party, choice->getSelectedDifficult());
  showAfterOpening("main.hero_list");
}

void MythChooseEnemyMediator::fill(Node& cell, int index, const GridStageEnemy& party, int selected) {
  const Value& stage = party.getConfig();
  // The card's look by difficulty. The background of the name takes its colour from it.
  constexpr const char* kPapers[] = {"night flat", "plum", "tag"};
  // Difficulty counts from 1 and is clamped: 2 gives index 1, "plum", and 5 gives index 2, "tag".
  cell.as<Panel>().setLook(kPapers[std::clamp(party.getDifficulty(), 1, 3) - 1]);
  Figure& figure = cell.child("hero_panel").make<Figure>(party.getModelId(), 1.0f);
  figure.setScale({-1, 1});
  figure.play("stand", true);
  cell.child<Label>("name_text").setText(text(stage["EnemyName"].view()));
  cell.child<Sprite>("pay.herotype_icon").setPicture(Pictures::icon(stage["Type"].view(), 26));
  cell.child<Label>("pay.perk_num")
      .setText(std::to_string(world().get<MythGame>().getVictoryRewards(party.getPlayerData()).dust));
  cell.child<Label>("power.fight_num").setText(GameStyle::amountText(static_cast<std::int64_t>(party.getCombat())));
  // A selection of 0 locks nothing. With 2 selected, difficulties 1 and 3 are locked.
  const bool locked = selected > 0 && selected != party.getDifficulty();
  if (locked) {
    cell.setGray(true);
    for (Node* part : {&cell, &cell.child("inviteBtn")})
      onTap(*part, [this] { showTip(text("MYTH_HAVE_CHOOSE_DIFFCULT_TIP")); });
    return;
  }
  onTap(cell.child("inviteBtn"), [this, index] {
    // The callback is copied first, because `_data` belongs to the popup that is about to close.
    const auto choose = _data.choose;
    close();
    if (choose) choose(index);
  });
  Node& line = cell.child("enemy_bg");
  for (const auto& [place, face] : mythParty(world(), party.getPlayerData()))
    get<IconFactory>().show(line.child<Cell>("place" + std::to_string(place)),
                            HeroIcon{face.hero, face.quality / 10, face.level, face.star}, {.tips = false});
  whilePressed(cell, [&line](bool pressed) { line.setVisible(pressed); });
}

}  // namespace qel
