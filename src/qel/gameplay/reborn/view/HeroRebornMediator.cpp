/*
 * Shows what a reset would give back for one hero, and sends the request for it. Three fields
 * steer the screen: _heroId, _showsEquipment and _chosen, which is an index into the kinds of the
 * current group or -1 for none. showKinds creates one button per kind and refresh fills them in,
 * so refresh relies on showKinds having run for the same group. A finished reset comes back
 * through onDone, which stores the rewards in _returned until showReturned takes them.
 */
#include "qel/gameplay/reborn/view/HeroRebornMediator.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/RebornSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

using Type = HeroRebornType;
constexpr int kTeamCells = 9;

Value rowOf(const Actor& actor, std::string_view type) { return actor.world().config().row<"HeroReborn">(type); }

}  // namespace

// The order here is the order of the buttons, and _chosen is a position in it. The index of a kind
// counts from 1 and selects its name in the config row, so the four star entries share one row.
// The lists are static, which keeps the returned reference valid.
const std::vector<HeroRebornMediator::Kind>& HeroRebornMediator::kindsOf(bool equipment) {
  static const std::vector<Kind> hero = {{Type::kHeroExp}, {Type::kHeroQuality}, {Type::kHeroSkill}};
  static const std::vector<Kind> pieces = {{Type::kEquipQuality},
                                           {Type::kEquipStar, 1},
                                           {Type::kEquipStar, 2},
                                           {Type::kEquipStar, 3},
                                           {Type::kEquipStar, 4}};
  return equipment ? pieces : hero;
}

void HeroRebornMediator::enterWithData(const OpenReborn& data) {
  // An id that the player does not own, such as an empty one, is replaced by a hero of the main
  // team.
  _heroId = get<HeroSystem>().hasHero(data.heroId) ? data.heroId : weakestInMainTeam();
  // Nothing below may run without a hero, since the other methods dereference it unchecked. The
  // dismissal goes through after() instead of being called in the middle of entering.
  if (_heroId.empty()) return after(0, [this] { dismiss(); });
  _strength = &bindWidget<StrengthWidget>("returns.strength");
  bindWidget<TopInfoWidget>("purse", {.currencyInfo = {std::string(CurrencyIdKind::kDiamond)}});
  onTap("btn_back", &HeroRebornMediator::onBack);
  onTap("heading.helpbtn", [this] {
    std::string rules;
    for (const Value& rule : world().config().constant("HeroReborn_Rule_ConfigValue").items())
      rules += (rules.empty() ? "" : "\n") + text(rule.view());
    popup(kAlertView, {.title = text("HeroReborn_UI04"), .content = rules, .sureBtn = true});
  });
  for (const char* path : {"stage.changebtn", "stage.hero"}) onTap(path, &HeroRebornMediator::chooseHero);
  for (const bool equipment : {false, true})
    onTap(equipment ? "bottompanel.equipbtn" : "bottompanel.herobtn", [this, equipment] {
      _showsEquipment = equipment;
      // The old index belongs to the other group: 4 is valid among the five equipment kinds but
      // not among the three hero kinds. It is replaced before showKinds and refresh use it.
      _chosen = firstUsefulKind();
      showKinds();
      refresh();
    });
  onTap("returns.btn_reborn", &HeroRebornMediator::onClickReborn);
  mapEvent(EVT_HEROREBORN_RESET_DONE, &HeroRebornMediator::onDone);
  // Redraws with the same choice whenever the player's data has been synchronized.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroRebornMediator::refresh);
  _chosen = firstUsefulKind();
  showHero();
  // Has to precede refresh, which reaches the buttons by their position.
  showKinds();
  refresh();
}

/// The first kind whose reset would return something for this hero, an index in kindsOf; -1 for none.
int HeroRebornMediator::firstUsefulKind() const {
  const Reborn rules(world());
  const Hero& hero = *get<HeroSystem>().getHeroById(_heroId);
  const auto& kinds = kindsOf(_showsEquipment);
  // A kind qualifies if it has tries left, meets no limit and returns something.
  // getCheckRebornLimit answers with a reason, so an empty text means that the reset is allowed.
  // If the first kind returns nothing and the second passes all three tests, the result is 1.
  const auto found = std::ranges::find_if(kinds, [&](const Kind& kind) {
    return rules.getTimes(kind.type) > 0 && rules.getCheckRebornLimit(hero, kind.type, kind.index).empty() &&
           !rules.rewards(hero, kind.type, kind.index).empty();
  });
  return found == kinds.end() ? -1 : static_cast<int>(found - kinds.begin());
}

void HeroRebornMediator::chooseHero() {
  popup(kHeroRebornHeroListView, {.title = "HeroReborn_Whose"}, [this](const HeroChosen& answer) {
    // The player has chosen nobody, so hero and choice stay as they are.
    if (answer.heroId.empty()) return;
    _heroId = answer.heroId;
    // The group of kinds does not change with the hero, so the existing buttons can stay and only
    // the choice is made anew.
    _chosen = firstUsefulKind();
    _strength->forget();
    showHero();
    refresh();
  });
}

// Goes through the nine places and skips those without a hero. The comparison is strict, so with
// combats of 500, 300 and 300 the first hero with 300 is kept.
std::string HeroRebornMediator::weakestInMainTeam() const {
  const Team& team = get<DevelopSystem>().getTeamBook().activeTeam(TeamType::kMain);
  std::string found;
  double least = 0;
  for (int place = 1; place <= kTeamCells; ++place)
    if (const Hero* hero = get<HeroSystem>().getHeroById(team.getMemberHeroId(place)))
      if (found.empty() || hero->getCombat() < least) {
        found = hero->getId();
        least = hero->getCombat();
      }
  // Without any hero in the team an owned one is asked for; the caller still checks the result for
  // an empty id.
  return found.empty() ? get<HeroSystem>().getOwnHero("") : found;
}

void HeroRebornMediator::showHero() {
  const auto stand = [this](const char* place, float height, const char* pose) {
    Node& node = child(place);
    // Takes away the figure of the hero shown before, which would otherwise remain beside the new
    // one.
    node.removeChildren();
    Figure& figure = node.add(fittingFigure(_heroId, height, 2.2f));
    figure.setPose(pose);
    return &figure;
  };
  stand("stage.heronode", 260, "stand")->setFace("wide", "wobble");
  stand("stage.sheet.cut", 380, "ready");
  const Value& words =
      world().config().row<"HeroProfile">(get<HeroSystem>().getHeroById(_heroId)->getModelId())["RebornBubble"];
  Node& bubble = child("stage.bubble");
  // A sequence may still be running from the previous hero and would shrink and hide the new
  // bubble too early.
  bubble.stopActions();
  bubble.setVisible(words.size() > 0);
  if (words.size() == 0) return;
  // Counts from 1, hence the - 1 below: with three lines, 1 to 3 become the indices 0 to 2.
  const int line = world().random().random(static_cast<int>(words.size()));
  setText("stage.bubble.bubble", text(words.at(static_cast<std::size_t>(line - 1)).view()));
  bubble.setScale(0.1f);
  bubble.run(sequence({delay(0.3f), scaleTo(0.2f, 1).eased(Ease::outBack),
                       delay(static_cast<float>(world().config().constant("HeroReborn_Bubble").number())),
                       scaleTo(0.1f, 0), hide()}));
}

void HeroRebornMediator::showKinds() {
  view().child<Button>("bottompanel.herobtn").setStyle(_showsEquipment ? Button::Style::Quiet : Button::Style::Plain);
  view().child<Button>("bottompanel.equipbtn").setStyle(_showsEquipment ? Button::Style::Plain : Button::Style::Quiet);
  Node& row = child("bottompanel.kinds");
  // The row must hold exactly one button per kind, in the same order, because refresh pairs child
  // i with kind i.
  row.removeChildren();
  const auto& kinds = kindsOf(_showsEquipment);
  for (std::size_t i = 0; i < kinds.size(); ++i)
    onTap(row.add(child("rebirthBtn").clone()).setVisible(true).setName("kind" + std::to_string(i + 1)),
          [this, i] { choose(static_cast<int>(i)); });
}

// Redraws everything that depends on the hero's growth, the remaining tries and the bag, without
// changing the choice. It is safe to repeat only while the buttons match the current group.
void HeroRebornMediator::refresh() {
  const Hero& hero = *get<HeroSystem>().getHeroById(_heroId);
  const auto name = get<HeroSystem>().getHeroName(_heroId);
  setText("stage.plate.name", name.name);
  setText("stage.plate.level", text("Hero_LevelNum", Value::map({{"level", hero.getLevel()}})));
  setText("stage.plate.quality", get<HeroSystem>().getQualityName(hero.getQuality()));
  showStars(child("stage.plate.stars"), hero.getStar(), hero.getStar(), 20);
  const Reborn rules(world());
  const auto& kinds = kindsOf(_showsEquipment);
  for (std::size_t i = 0; i < kinds.size(); ++i) {
    Node& button = *child("bottompanel.kinds").children()[i];
    const Value row = rowOf(*this, kinds[i].type);
    const bool possible = rules.getCheckRebornLimit(hero, kinds[i].type, kinds[i].index).empty();
    button.as<Button>().setStyle(static_cast<int>(i) == _chosen ? Button::Style::Plain : Button::Style::Quiet);
    // Read after setStyle, so that both texts are styled for the look the button has just been
    // given.
    const Surface paper = button.as<Button>().surface();
    button.child<Label>("title").setText(
        text(row["ButtomName"].at(static_cast<std::size_t>(kinds[i].index - 1)).view()));
    button.child<Label>("title").setStyle(Skin::text("small center", paper));
    button.child<Label>("left").setText(text("HeroReborn_Left", Value::map({{"num", rules.getTimes(kinds[i].type)}})));
    button.child<Label>("left").setStyle(Skin::text("small quiet center", paper));
    // Impossible kinds are only dimmed. Their tap handler remains, and choose() then tells the
    // player the reason.
    button.setOpacity(possible ? 255 : 130);
  }
  child("returns").setVisible(_chosen >= 0);
  // Everything below indexes the kinds with _chosen, which must not be -1 there.
  if (_chosen < 0) return;
  const Kind& kind = kinds[static_cast<std::size_t>(_chosen)];
  const Value row = rowOf(*this, kind.type);
  setText("returns.name", text(row["ButtomName"].at(static_cast<std::size_t>(kind.index - 1)).view()));
  const Reborn::Consequences then = rules.consequences(hero, kind.type, kind.index);
  // Sets the hero's present combat against the combat that would remain after the reset.
  _strength->show(HeroNumbers::of(hero).combat, then.combat);
  setText("returns.stays", then.otherLosses);
  Rewards returned;
  for (const Amount& one : rules.rewards(hero, kind.type, kind.index))
    returned.push_back({.code = one.id, .amount = one.amount});
  child("returns.back").removeChildren();
  get<IconFactory>().fill(child("returns.back"), returned, {.size = 84});
  child("returns.nothing").setVisible(returned.empty());
  const Amount price = readFields<Amount>(row["entryShow"]);
  CostWidget::show(client(), child("returns.btn_reborn.cost"), {.id = price.id, .amount = price.amount});
  // Grey is only a hint; onClickReborn checks the costs itself. It takes them from step(), whereas
  // the price shown here is entryShow from the config row.
  child("returns.btn_reborn").setGray(!world().get<Bag>().covers({price}));
}

void HeroRebornMediator::choose(int kind) {
  const Kind& wanted = kindsOf(_showsEquipment)[static_cast<std::size_t>(kind)];
  const Hero& hero = *get<HeroSystem>().getHeroById(_heroId);
  // Having no tries left is reported before any other limit. An empty text means that the kind can
  // be chosen.
  const std::string why = Reborn(world()).getTimes(wanted.type) == 0
                              ? text("HeroReborn_Tip01")
                              : Reborn(world()).getCheckRebornLimit(hero, wanted.type, wanted.index);
  if (!why.empty()) {
    get<Audio>().play("Se_Ty_Error");
    return showTip(why);
  }
  // Remembered before _chosen is overwritten: the panel slides in only when it was hidden, not on
  // a change from one kind to another.
  const bool isFirst = _chosen < 0;
  _chosen = kind;
  _strength->forget();
  refresh();
  if (isFirst) Movements::slideIn(child("returns"), {380, 0});
}

// Needs a chosen kind. The button lies inside "returns", which refresh hides while _chosen is -1.
void HeroRebornMediator::onClickReborn() {
  const Kind& kind = kindsOf(_showsEquipment)[static_cast<std::size_t>(_chosen)];
  if (get<BagSystem>().checkCostEnough(
          Reborn(world()).step(*get<HeroSystem>().getHeroById(_heroId), kind.type, kind.index).costs, Shortage::Source))
    get<RebornSystem>().requestReborn(_heroId, kind.type, kind.index);
}

void HeroRebornMediator::onDone(const RebornDone& done) {
  get<Audio>().play("Se_Effect_Reborn");
  // Clears the choice, so that refresh hides the panel and the next choice slides it in again.
  _chosen = -1;
  refresh();
  child("stage").run(rock(12, 9));
  // Squeezes the cut-out to no width and lets it spring back, which takes 0.25 + 0.3 = 0.55
  // seconds.
  child("stage.sheet.cut")
      .run(sequence({scaleTo(0.25f, Vec2{0, 1}).eased(Ease::inQuad), scaleTo(0.3f, 1).eased(Ease::outBack)}));
  Rewards returned = done.reward;
  // Sorts by the sort index of the item, then by descending quality, then by ascending Sort. With
  // equal sort indices, quality 40 comes before 30. Rewards that are equal in all three keep the
  // order in which they arrived, thanks to the stable sort.
  const auto order = [this](const Reward& reward) {
    const auto item = world().config().row<"Item">(reward.code);
    return std::tuple(RebornSystem::getItemSortIndex(reward.code), -item["Quality"].integer(), item["Sort"].integer());
  };
  std::ranges::stable_sort(returned, [&](const Reward& a, const Reward& b) { return order(a) < order(b); });
  const std::string hero = get<HeroSystem>().getHeroName(_heroId).name;
  // Kept in a field, because the player may go back before the delay is over; onBack then shows
  // the rewards instead.
  _returned = {.rewards = std::move(returned),
               .frameId = {},
               .title = text("HeroReborn_UI19"),
               .desc = text("HeroReborn_UI18", Value::map({{"hero", hero}}))};
  // Slightly longer than the 0.55 seconds of the cut-out, so that the popup does not cover its
  // movement.
  after(0.7f, [this] { showReturned(); });
}

void HeroRebornMediator::showReturned() {
  // Taking the rewards empties the field, so whichever comes first, the delay or onBack, shows
  // them, and a second call does nothing. The popup is opened through the reborn system and not
  // through this screen, which onBack has already dismissed.
  if (const GetReward returned = std::exchange(_returned, {}); !returned.rewards.empty())
    get<RebornSystem>().popup(kGetRewardView, returned);
}

void HeroRebornMediator::onBack() {
  dismiss();
  showReturned();
}

}  // namespace qel
