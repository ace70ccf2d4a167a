/*
 * Edits a team inside a BattleTeamWidget and compares it with the player's stored team to decide
 * whether there is something to save. Changes in the widget, the button in a hero's details and
 * the automatic proposal all end in refreshRulePanel(), which works out strength, count and button
 * states again. With a battleCallback the screen offers the battle; without one it offers the save
 * button and the attributes.
 */
#include "qel/gameplay/myth/view/MythEmbattleMediator.h"

#include <algorithm>
#include <limits>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "qel/gameplay/myth/view/MythAttrInfoWidget.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {
namespace {

constexpr std::size_t kTeamPlaces = 6;
constexpr const char* kPlacePictures[] = {"mothCellGreen", "mothCellOpen",  "mothCellBlue",
                                          "mothCellRose",  "mothCellGreen", "mothCellOpen"};
// A fighter whose details can't be opened.
constexpr const char* kWithoutDetails = "MythHeroM004";

/// A place of the team. A fighter on it can also be touched at his head and chest, though others stand behind him.
class TeamPlace : public Node {
 public:
  explicit TeamPlace(bool hasFighter) : _hasFighter(hasFighter) {}
  bool hits(Vec2 point) const override {
    constexpr Rect kBody{40, 62, 100, 140};
    return Node::hits(point) || (_hasFighter && kBody.contains(point));
  }

 private:
  const bool _hasFighter;
};

std::unique_ptr<Figure> makeFigure(const BattleFace& face) {
  auto figure = std::make_unique<Figure>(face.hero, 0.78f);
  figure->setTouchable(false);
  figure->play("stand", true);
  figure->setGray(face.hp <= 0);
  return figure;
}

}  // namespace

void MythEmbattleMediator::enterWithData(const MythEmbattle& data) {
  _data = data;
  showTopInfo(*this, text("MYTH_Embattle_Title"));
  BattleTeamWidget::Data team = mythTeam(world(), [this] {
    // A change after a save makes the team unsaved again, so that onBack() compares it with the
    // stored one.
    _saved = false;
    refreshRulePanel(true);
  });
  team.showPlace = [this](Node& place, const std::string& hero) -> Node& {
    const BattleFace face = hero.empty() ? BattleFace() : mythFace(world(), hero);
    // The pointer leads to a local face, so makePlace() may use it during the call but must not
    // keep it.
    return makePlace(place, hero.empty() ? nullptr : &face);
  };
  team.makeDragged = [this](const std::string& hero) -> Node& {
    constexpr int kInFront = 500;
    return view().add(makeFigure(mythFace(world(), hero)), kInFront);
  };
  team.heroTapped = [this](const std::string& hero) { showDetails(hero); };
  _team = &bindWidget<BattleTeamWidget>(view(), std::move(team));
  bindWidget<MythAttrInfoWidget>("main.attr_info", {.attrInfoData = _game.getMythPlayer().getEffect()});
  const bool fights = static_cast<bool>(data.battleCallback);
  for (const char* part : {"main.attr_info", "bottom.button_save"}) child(part).setVisible(!fights);
  child("bottom.button_battle").setVisible(fights);
  for (const char* part : {"main.enemy_team", "main.enemy_info"})
    child(part).setVisible(fights && data.robotInfo.isMap());
  // The enemy places are filled even when their panel is hidden, so empty enemy data must be
  // acceptable here.
  showEnemies();
  refreshEnemyInfo();
  onTap("main.btn_halls", [this] { popup(kHeritageTeamActiveTipView, hallsForTeam()); });
  onTap("bottom.button_embattle", [this] { _system.requestAutoTeamUp(); });
  onTap("bottom.button_save", &MythEmbattleMediator::onClickSaveTeam);
  onTap("bottom.button_battle", &MythEmbattleMediator::onClickBattle);
  child("main.show_tip").run(sequence({hide(), fadeOut(0), show(), fadeIn(0.5f), delay(4), fadeOut(0.5f), hide()}));
  mapEvent(EVT_MYTH_AUTO_TEAM_UP, &MythEmbattleMediator::refreshTeamView);
  // The event carries no data. The new team was worked out when the details opened and has waited
  // in _move since then.
  mapEvent(EVT_MYTH_CHOOSE_HERO_INDEX, [this](const None&) {
    _saved = false;
    showTeam(_move.team);
  });
  mapEvent(EVT_MYTH_CHANGETEAM_SUCC, [this](const Value&) { showTeam(_game.getMythPlayer().getTeam().getPlaces()); });
  showTeam(_game.getMythPlayer().getTeam().getPlaces());
}

// This screen uses just the first wave. A team without waves gives an empty map, because front()
// must not be called on an empty list.
MythSystem::Places MythEmbattleMediator::places() const {
  return _team->team().getWaveCount() > 0 ? _team->team().getWaves().front() : MythSystem::Places();
}

/// The Mask Halls that the team activates. Only the player's own heroes count, not lent fighters.
HeritageTeam MythEmbattleMediator::hallsForTeam() const {
  std::vector<std::string> heroes;
  for (const auto& [place, fighter] : places())
    if (const std::string hero = world().config().row<MythEnemyRow>(fighter).inheritHero;
        world().get<HeroList>().hasHero(hero))
      heroes.push_back(hero);
  return heritageTeam(world(), std::move(heroes));
}

void MythEmbattleMediator::showTeam(const MythSystem::Places& places) {
  Team team;
  team.setWaves({places});
  _team->setTeam(team);
  _team->sortList();
  // On the first call _combat is still 0, so opening the screen doesn't present the whole strength
  // as a gain.
  refreshRulePanel(_combat > 0);
}

// Builds the same kind of place for the player's team and for the enemies, from a clone of
// "patch". A null face means an empty place, which hides the hero part and gets its own floor
// picture.
Node& MythEmbattleMediator::makePlace(Node& place, const BattleFace* face) {
  Node& placeNode = place.make<TeamPlace>(face != nullptr);
  placeNode.setAnchor({0, 0}).setSize(place.size());
  placeNode.add(child("patch").clone()).setAnchor({0, 0}).setPosition(0, 0);
  placeNode.child("hero").setVisible(face);
  if (!face) {
    placeNode.child<Sprite>("floor").setPicture(Pictures::icon("mothCellShelter", 230));
    return placeNode;
  }
  // The last character of the node's name chooses the floor: "member3" gives '3' - '1' = 2 and so
  // "mothCellBlue". Names must therefore end in a digit from 1 to 6, or the index leaves the
  // table.
  const auto number = static_cast<std::size_t>(place.name().back() - '1');
  placeNode.child<Sprite>("floor").setPicture(Pictures::icon(kPlacePictures[number], 230));
  placeNode.child("hero.figure").add(makeFigure(*face));
  placeNode.child("hero.Image_zhujue").setVisible(face->leads);
  // The face holds health as a share, the bar wants percent: 0.35 becomes 35.
  placeNode.child<Bar>("hero.hp").setPercent(static_cast<float>(100 * face->hp));
  return placeNode;
}

/// Defeated enemies are left out, so their places stay empty.
void MythEmbattleMediator::showEnemies() {
  const auto party = mythParty(world(), _data.enemyData);
  for (int place = 1; place <= static_cast<int>(kTeamPlaces); ++place) {
    const auto found = party.find(place);
    Node& placeNode = makePlace(child("main.enemy_team.member" + std::to_string(place)),
                                found == party.end() ? nullptr : &found->second);
    placeNode.setTouchable(false);
    placeNode.child("hero.figure").setFlippedX(true);
  }
}

void MythEmbattleMediator::refreshEnemyInfo() {
  setText("main.enemy_info.fight_num", GameStyle::amountText(_data.robotInfo["combat"].integer()));
  for (const std::string what : {"score", "perk", "coin"}) {
    // The data calls this value "perks", while the widgets are named "perk_text" and "perk_num". A
    // worth of 0 hides both the words and the number.
    const std::int64_t worth = _data.robotInfo[what == "perk" ? "perks" : what].integer();
    for (const char* part : {"_text", "_num"}) child("main.enemy_info." + what + part).setVisible(worth > 0);
    setText("main.enemy_info." + what + "_num", GameStyle::amountText(worth));
  }
}

// The checks run in this order, so a defeated chief gets the tip for defeated fighters and not the
// one for the chief. An id that the fighter book doesn't know is ignored.
void MythEmbattleMediator::showDetails(const std::string& hero) {
  const MythFighter* fighter = _game.getMythPlayer().getFighterBook().getFighterById(hero);
  if (!fighter) return;
  if (fighter->getHp() <= 0) return showTip(text("MYTH_HERO_CANT_UP"));
  if (hero == kWithoutDetails) return;
  if (fighter->getIsChief()) return showTip(text("Team_TEXT_11"));
  // Kept for EVT_MYTH_CHOOSE_HERO_INDEX; the popup itself gets the button's text but not the team.
  _move = moveFor(hero);
  popup(kMythChooseHeroInfoView,
        {.heroId = hero, .bNotRecruit = true, .move = _move.buttonText, .combat = fighter->getCombat()});
}

// Works on a copy of the team, so nothing changes until the player confirms. A hero in the team
// leaves it, a hero outside takes a free place, and if there is none he replaces somebody. For the
// last remaining fighter the result is empty.
MythEmbattleMediator::Move MythEmbattleMediator::moveFor(const std::string& hero) const {
  MythSystem::Places team = places();
  if (const auto stands = std::ranges::find(team, hero, &MythSystem::Places::value_type::second);
      stands != team.end()) {
    // The last fighter can't leave the team.
    if (team.size() == 1) return {};
    team.erase(stands);
    return {text("Myth_Move_Off"), team};
  }
  // Tanks are announced to freeCell(), which chooses the place. Its result 0 means that no place
  // is free, so place numbers start at 1.
  const bool guard = world().config().row<MythEnemyRow>(hero).type == HeroType::kTank;
  if (const int free = TeamRules::freeCell(team, kTeamPlaces, guard)) {
    team[free] = hero;
    return {text("Myth_Move_On"), team};
  }
  // The hero replaces the weakest fighter, but never the chief.
  const auto worth = [this](const auto& place) {
    // Each id in the team has to be in the fighter book, since the result is used without a check.
    // The chief counts as the largest possible number: among 900, 400, 650 and a chief, the
    // fighter with 400 leaves.
    const MythFighter* fighter = _game.getMythPlayer().getFighterBook().getFighterById(place.second);
    return fighter->getIsChief() ? std::numeric_limits<double>::max() : fighter->getCombat();
  };
  const auto leaves = std::ranges::min_element(team, {}, worth);
  // The words must be made before the assignment below, which overwrites the id that the name and
  // the strength are read from.
  const std::string words =
      text("Myth_Move_For", Value::map({{"name", _system.getMythHeroName(leaves->second)},
                                        {"num", GameStyle::amountText(static_cast<std::int64_t>(worth(*leaves)))}}));
  leaves->second = hero;
  return {words, team};
}

// Brings everything that depends on the team up to date; call it after the widget has the new
// team. `showCombatUp` permits the animation, which still appears for gains alone: from 1200 to
// 1500 it plays, from 1500 to 1200 it doesn't.
void MythEmbattleMediator::refreshRulePanel(bool showCombatUp) {
  const MythSystem::Places team = places();
  const auto whole = static_cast<std::int64_t>(_game.getMythPlayer().getFighterBook().getCombat(team));
  if (showCombatUp && whole > _combat) showCombatChange(*this, {.curCombat = _combat, .targetCombat = whole});
  // Stored after the animation was started, because that needs the old strength as its starting
  // point.
  _combat = whole;
  child("main.btn_halls").setVisible(!hallsForTeam().list.empty());
  const std::size_t count = team.size();
  setText("main.rule.hero_num", text("MYTH_KEY_COUNT", Value::map({{"cur", count}, {"max", kTeamPlaces}})));
  GameStyle::setCostText(label("main.rule.hero_num"), count == kTeamPlaces);
  setText("main.rule.combat", GameStyle::amountText(whole));
  // cheakTeamChange() is true when the team differs from the stored one. The button goes by this
  // and not by _saved, so moving a fighter away and back again shows the team as saved.
  const bool saved = !cheakTeamChange();
  setText("bottom.button_save", text(saved ? "Team_AllSaved" : "Team_Save"));
  Button& save = view().child<Button>("bottom.button_save");
  save.setStyle(saved ? Button::Style::Quiet : Button::Style::Main);
  save.setEnabled(!saved);
  const bool alone = _game.getMythPlayer().getFighterBook().getFighterList().empty();
  setText("bottom.lists.Text_tips", text(count == kTeamPlaces ? "Myth_Team_Full"
                                         : alone              ? "Team_TEXT_10"
                                                              : "Team_TEXT_7"));
}

// A proposal equal to the current team gives a tip and leaves _saved as it is. Any other one
// replaces the team in the widget but isn't stored yet.
void MythEmbattleMediator::refreshTeamView(const Value& proposal) {
  Team team;
  team.sync(proposal["team"]);
  if (team.getWaves() == _team->team().getWaves()) return showTip(text("MYTH_BestAlready"));
  _team->setTeam(team);
  _team->sortList();
  _saved = false;
  refreshRulePanel(true);
}

void MythEmbattleMediator::onClickSaveTeam() {
  // Set when the request goes out and not when the answer comes, so that leaving in between
  // doesn't send the team a second time. An empty team is refused.
  _saved = !places().empty();
  if (!_saved) return showTip(text("FormationNoHeros_Tips"));
  _system.saveTeam(places(), bind([this] { showTip(text("MYTH_HAVE_SAVE_TEAM")); }));
}

void MythEmbattleMediator::onClickBattle() {
  // During a guide the tap does nothing while the team has a free place and the player still has
  // heroes to put there.
  if (get<StoryDirector>().getGuideAgent().isGuiding() && places().size() < kTeamPlaces &&
      _game.getIsHaveUnTeamHero(places()))
    return;
  // The team is empty, or everybody in it is defeated.
  if (_combat == 0) return showTip(text("Team_TEXT_5"));
  get<Audio>().play("Se_Click_Battle");
  // Saved first, so that the request to store the team goes out before the battle starts with the
  // same places.
  _system.saveTeam(places());
  _data.battleCallback(places());
}

void MythEmbattleMediator::onBack() {
  // While this guide script runs, the player can't leave the screen by going back.
  if (get<StoryDirector>().getGuideAgent().getCurrentScriptName() == "spStageGuide") return;
  if (!_saved && cheakTeamChange()) _system.saveTeam(places());
  dismiss();
}

}  // namespace qel
