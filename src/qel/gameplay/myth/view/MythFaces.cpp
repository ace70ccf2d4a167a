/*
 * Turns the data of a run into what the team and enemy grids draw: config rows and fighter records
 * become faces, the fighter book becomes a sorted list, and enemy data becomes a map from place to
 * face. It also holds the opening animations and the one-time hint for screens.
 */
#include "qel/gameplay/myth/view/MythFaces.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "legs/World.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/ScreenLayers.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "qel/gameplay/myth/model/MythGame.h"
#include "qel/gameplay/myth/model/MythStageRow.h"

namespace qel {

BattleFace mythFace(World& world, const std::string& fighterId, double hp) {
  const MythEnemyRow& row = world.config().row<MythEnemyRow>(fighterId);
  const MythFighter* fighter = world.get<MythGame>().getMythPlayer().getFighterBook().getFighterById(fighterId);
  BattleFace face{row.battleModel};
  face.quality = row.quality;
  face.kind = row.type;
  // A fighter in the player's book brings his own health, and the argument is then ignored.
  face.hp = fighter ? fighter->getHpRate() : hp;
  face.leads = fighter && fighter->getIsChief();
  face.level = row.level;
  face.star = row.star;
  return face;
}

std::vector<std::string> sortedFighters(MythGame& game) {
  MythFighterBook& book = game.getMythPlayer().getFighterBook();
  std::vector<std::string> company = book.getFighterList();
  // Fighters who are equal in both respects keep the order of the book. Living ones with 300 and
  // 500 and a defeated one with 900 come out as 500, 300, 900.
  std::ranges::stable_sort(company, [&](const std::string& a, const std::string& b) {
    const MythFighter &first = *book.getFighterById(a), &second = *book.getFighterById(b);
    if ((first.getHp() > 0) != (second.getHp() > 0)) return first.getHp() > 0;
    return first.getCombat() > second.getCombat();
  });
  return company;
}

BattleTeamWidget::Data mythTeam(World& world, std::function<void()> changed) {
  return {.heroes = sortedFighters(world.get<MythGame>()),
          .face = [&world](const std::string& id) { return mythFace(world, id); },
          .changed = std::move(changed)};
}

std::map<int, BattleFace> mythParty(World& world, const Value& enemyData) {
  std::map<int, BattleFace> party;
  const auto add = [&](const Value& place, const Value& id, double hp) {
    if (hp > 0) party[place.asInt()] = mythFace(world, id.text(), hp);
  };
  // Health becomes a share: 30 of 120 gives 0.25. The lower bound of 1 prevents a division by zero
  // when "hpMax" is 0.
  for (const Value& unit : enemyData["enemyStatus"].items())
    add(unit["pos"], unit["heroId"], unit["hp"].number() / std::max(unit["hpMax"].number(), 1.0));
  // This asks for the status list and not for the party. If all enemies in the list are defeated,
  // the party is empty, and falling through would bring the stage's whole army back at full
  // health.
  if (!enemyData["enemyStatus"].empty()) return party;
  ConfigReader& config = world.config();
  for (const std::string& army : config.row<MythStageRow>(enemyData["stageId"].view()).stageArmy)
    for (const Value& enemy : config.row<"MythArmy">(army)["enemies"].items())
      for (const Value& place : enemy["pos"].items()) add(place, enemy["id"], 1);
  return party;
}

// With `from` {0, -80} the part is made invisible, jumps by -80 after the wait and then moves by
// +80, so both moves cancel out.
void slideAndFadeIn(Node& part, Vec2 from, float wait, float seconds) {
  // The part moves away only after `wait`, because a screen that is still opening places its parts once more.
  part.run(sequence({fadeOut(0), delay(wait), moveBy(0, from),
                     together({moveBy(seconds, {-from.x, -from.y}), fadeIn(seconds)}),
                     // The size of the window, and so the layout, may have changed meanwhile.
                     callWithNode([](Node& moved) { moved.returnToLayout(); })}));
}

void growIn(Node& part, float wait) {
  // Done at once and not inside the sequence, or the part would show at full size during the wait.
  part.setScale(0);
  part.run(sequence({delay(wait), scaleTo(0.2f, Vec2{1, 1}).eased(Ease::outBack)}));
}

namespace {

/// A hint that the next touch removes, wherever it lands. The touch still does what it would do without the hint.
struct PassingHint : Node {
  bool hits(Vec2) const override { return true; }
  bool onTouch(const Touch&) override {
    run(removeSelf());
    return false;
  }
};

}  // namespace

void showMythHint(ScreenPart& screen, std::string_view key, std::string_view words, Vec2 at) {
  CustomDataSystem& notes = screen.get<CustomDataSystem>();
  if (notes.has(PrefixType::kGlobal, key)) return;
  // Noted before the hint is built, so a second call doesn't show it again, even if the screen
  // closes early.
  notes.setValue(PrefixType::kGlobal, key, true);
  Node& hint = screen.view().add(std::make_unique<PassingHint>(), 970);
  hint.setSize(screen.view().size()).setPosition(screen.view().size().width / 2, screen.view().size().height / 2);
  addFilling(hint, loadLayout("asset/ui/MythHint.csb")).setTouchable(false);
  hint.child("bubble").setPosition(at);
  hint.child<Label>("bubble.text").setText(screen.text(words));
  constexpr float kStays = 10;
  // Without a touch the hint goes after ten seconds.
  hint.run(sequence({delay(kStays), removeSelf()}));
}

}  // namespace qel
