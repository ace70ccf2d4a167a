/*
 * Shows the team in its slots below the map, with portrait, health and a highlight for whoever
 * gained health or rage. updateView reads the places from the player's team and rebuilds each
 * slot; swap changes the same _places, redraws two slots and saves. _seen remembers each fighter's
 * last values across rebuilds, which is how flash can tell a gain.
 */
#include "qel/gameplay/myth/view/MythPlayerInfoWidget.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/gameplay/myth/view/MythViews.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Times in animateBegin are given in frames: the card starts to unfold at frame 6, or 0.25 s, and
// the bag button comes last at frame 27, or 1.125 s.
constexpr float kFrameSeconds = 1.0f / 24;

}  // namespace

MythPlayerInfoWidget::MythPlayerInfoWidget(Client& client, Node& view) : BaseWidget(client, view) {
  onTap("button_embattle", &MythPlayerInfoWidget::openEmbattle);
  onTap("bag_btn", [this] {
    get<Audio>().play("Se_Click_Open_1");
    popup(kMythBagView);
  });
  updateView();
}

void MythPlayerInfoWidget::updateView() {
  _places = _game.getMythPlayer().getTeam().getPlaces();
  for (int slot = 1; slot <= HeadSlots::kSlots; ++slot) {
    Node& place = member(slot);
    place.removeChildren();
    showMember(slot, place);
  }
}

void MythPlayerInfoWidget::animateBegin() {
  Node& card = child("team");
  card.setScale(Vec2{1, 0});
  card.run(sequence({delay(6 * kFrameSeconds), scaleTo(8 * kFrameSeconds, Vec2{1, 1})}));
  constexpr std::pair<const char*, float> kComing[] = {
      {"button_embattle", 13}, {"team.member4", 16}, {"team.member1", 17}, {"team.member5", 18},
      {"team.member2", 19},    {"team.member6", 20}, {"team.member3", 21}, {"bag_btn", 27}};
  for (const auto& [part, frame] : kComing) growIn(child(part), frame * kFrameSeconds);
}

void MythPlayerInfoWidget::showMember(int slot, Node& place) {
  const auto found = _places.find(slot);
  const MythFighter* fighter =
      found == _places.end() ? nullptr : _game.getMythPlayer().getFighterBook().getFighterById(found->second);
  Node& templates = *view().parent();
  // A slot counts as empty if it has no entry or its id isn't found among the fighters. Its plus
  // sign pulses only while a hero is left outside the team.
  if (!fighter) {
    Node& empty = place.add(templates.child("hero_empty").clone());
    Node& plus = empty.child("addIcon");
    plus.setVisible(_game.getIsHaveUnTeamHero());
    if (plus.visible()) plus.run(repeatForever(sequence({fadeIn(0.8f), fadeOut(0.8f)})));
    onTap(empty, [this] {
      if (_game.getIsHaveUnTeamHero()) openEmbattle();
    });
    return;
  }
  Node& cell = place.add(templates.child("hero_cell").clone());
  Node& window = cell.child("icon_node");
  window.add(makePortrait(fighter->getHeroId(), window.size().width))
      .setPosition(window.size().width / 2, window.size().height / 2);
  cell.child("Image_mark").setVisible(fighter->getIsChief());
  cell.setGray(fighter->getHp() <= 0);
  const double rate = fighter->getHpRate();
  Bar& bar = cell.child<Bar>("hpbar");
  bar.setPercent(static_cast<float>(floorFixed(rate * 100)));
  bar.setKind(healthKind(world(), rate));
  flash(cell, *fighter);
  _heads.add(slot, window);
}

/// Highlights a fighter who was healed or got rage since he was last shown.
void MythPlayerInfoWidget::flash(Node& cell, const MythFighter& fighter) {
  const auto [seen, isNew] = _seen.try_emplace(fighter.getId());
  // The new values are stored before the early return, so the first sight of a fighter sets the
  // baseline without a highlight. If health then goes from 40 to 70, the bar flashes and the cell
  // pulses; a gain in rage alone only pulses the cell, and a loss shows nothing.
  const Seen before = std::exchange(seen->second, {fighter.getHp(), fighter.getRp()});
  if (isNew) return;
  if (fighter.getHp() > before.hp)
    cell.child("hpbar").run(sequence({brightnessTo(0.04f, 100), brightnessTo(0.16f, 0)}));
  if (fighter.getRp() > before.rp || fighter.getHp() > before.hp)
    cell.run(sequence({scaleTo(0.1f, 1.14f), scaleTo(0.18f, 1).eased(Ease::outBack)}));
}

void MythPlayerInfoWidget::swap(int from, int to) {
  // Looking up a free slot creates an empty entry, so a fighter can also move to an empty place.
  // Moving one from slot 1 to a free slot 5 leaves slot 1 with an empty id, which the next line
  // removes before drawing and saving.
  std::swap(_places[from], _places[to]);
  std::erase_if(_places, [](const auto& place) { return place.second.empty(); });
  for (const int slot : {from, to}) {
    member(slot).removeChildren();
    showMember(slot, member(slot));
  }
  _system.saveTeam(_places);
}

void MythPlayerInfoWidget::openEmbattle() {
  get<Audio>().play("Se_Click_Open_1");
  push(kMythEmbattleView);
}

}  // namespace qel
