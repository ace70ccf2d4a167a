/*
 * Runs the page that raises a piece, either by levels and qualities or by stars, as `_stars`
 * settles at setup. offer() works out the next step anew at each call, so the display, a tap and a
 * hold judge by the present state. Taps check the costs and send a request through EquipSystem;
 * the success events lead to onRaised, which compares the piece with the level and colour
 * remembered from before. Raising all pieces also notes in `_leftOut` which ones can't rise, so
 * that tellWhatIsMissing can explain it afterwards.
 */
#include "qel/gameplay/equip/view/EquipGrowthMediator.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "engine/Hold.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/hero/QualityName.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/equip/view/EquipBaseShowWidget.h"

namespace qel {

using Kind = EquipOffer::Kind;

void EquipGrowthMediator::setupView(const EquipGrowthPage& data) {
  // This must come first, because offer() and the lines below depend on it.
  _stars = data.stars;
  _costs = &bindWidget<GrowthCostsWidget>("costs");
  _costs->setPayButton(view().child<Button>("foot.btn_up"), !_stars);
  _strength = &bindWidget<StrengthWidget>("strength");
  onTap("foot.btn_up", &EquipGrowthMediator::onClickUp);
  // showButtons disables the button while a quality waits for the player's level. A refused tap
  // still goes to onClickUp, which then tells the reason.
  keep(view().child<Button>("foot.btn_up").refused().connect([this] { onClickUp(); }));
  keep(child("foot.btn_up").touched().connect([this](Node&, const Touch& touch) {
    // Keeps the piece and the kind of step from the moment the finger goes down, for the hold
    // below to compare with.
    if (touch.phase == Touch::Phase::Began) _held = {piece().getId(), offer().kind};
  }));
  keep(onHold(
      child("foot.btn_up"),
      // Repeats the step as long as it can be paid, but doesn't go on with another kind, such as a new quality.
      [this] {
        const EquipOffer now = offer();
        // The id is compared too, so a hold doesn't carry on with another piece that is shown in
        // the meantime.
        if (now.kind == Kind::Done || _held != std::pair(piece().getId(), now.kind)) return;
        // onClickUp would react to a shortage by way of checkCostEnough. Asking here first lets a
        // hold just stop when the bag runs out.
        if (now.step.possible(world().get<Bag>())) onClickUp();
      },
      0.4f, 0.25f));
  onTap("foot.btn_all", &EquipGrowthMediator::onClickAll);
  onTap("btn_diamond", &EquipGrowthMediator::onClickDiamond);
  // Both pages use the same child names, so only the page for levels claims this name.
  if (!_stars) setClickEnv("equip.upOne_btn", "foot.btn_up");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &EquipGrowthMediator::refreshView);
  for (const auto& event : {EVT_EQUIP_UPLEVEL_SUCC, EVT_EQUIP_UPQUALITY_SUCC, EVT_EQUIP_UPSTAR_SUCC})
    mapEvent(event, &EquipGrowthMediator::onRaised);
  refreshView();
}

EquipOffer EquipGrowthMediator::offer() const {
  return _stars ? EquipOffer::star(world(), piece()) : EquipOffer::level(world(), piece());
}

void EquipGrowthMediator::refreshView() {
  const EquipOffer now = offer();
  // The remembered level and colour start anew only with another piece. A synchronization may
  // refresh the page before the success event arrives, and storing them here each time would hide
  // the gain from onRaised.
  if (_pieceId != piece().getId()) {
    _strength->forget();
    _level = piece().getLevel();
    _colour = HeroEquip::getColorIndex(piece().getQuality());
  }
  _pieceId = piece().getId();
  showGains(now);
  // The change is laid over the hero to get the combat after the step. 0 is passed when no step is
  // left.
  _strength->show(HeroNumbers::of(hero()).combat,
                  now.kind == Kind::Done ? 0 : HeroNumbers::with(hero(), onHero(now.change)).combat);
  _costs->show(now.step.costs, now.step.refusal == 0);
  _costs->setVisible(now.kind != Kind::Done);
  showButtons(now);
}

void EquipGrowthMediator::showGains(const EquipOffer& offer) {
  Node& list = child("gains");
  // Lines from earlier pieces stay in the list, so all are hidden first and only as many as there
  // are gains come back.
  for (const auto& line : list.children()) line->setVisible(false);
  for (std::size_t i = 0; i < offer.gains.size(); ++i) {
    if (list.children().size() <= i) list.add(child("gain").clone());
    Node& line = list.children()[i]->setVisible(true);
    const EquipOffer::Gain& gain = offer.gains[i];
    line.child<Label>("name").setText(HeroAttrTypeConfig::getAttName(world().strings(), gain.attrType));
    line.child<Label>("now").setText(HeroAttrTypeConfig::changePercentAttrNumStr(gain.attrType, gain.now));
    // Only the rise is shown: 100 now and 112 then gives "+12" for a plain number. An equal or
    // lower number shows nothing.
    const double more = gain.then - gain.now;
    line.child<Label>("more").setText(more > 0 ? "+" + HeroAttrTypeConfig::changePercentAttrNumStr(gain.attrType, more)
                                               : "");
  }
}

void EquipGrowthMediator::showButtons(const EquipOffer& offer) {
  const bool done = offer.kind == Kind::Done;
  // A refusal is about a level that is still too low, not about the price. A step that merely
  // costs too much doesn't count as waiting.
  const bool waits = offer.step.refusal != 0;
  const bool grows = std::ranges::any_of(offer.gains, [](const auto& gain) { return gain.then > gain.now; });
  const int opensAt = piece().getNextRefineStar();
  // All hints share the word "level", but it means the piece's level for a star, the cap of this
  // quality for a level and the player's level for a quality.
  const Value words = Value::map({{"level", _stars                      ? offer.pieceLevel
                                            : offer.kind == Kind::Level ? offer.levelCap
                                                                        : offer.playerLevel},
                                  {"star", opensAt}});
  // The first match wins, so the order matters: finished, then waiting, then the kind of step. The
  // last three are left for a star, which raises numbers, or only brings the piece nearer to a
  // refine slot, or does neither.
  setText("hint", text(done && _stars                ? "Equip_AllStars"
                       : done                        ? "Equip_Finished"
                       : waits && _stars             ? "Equip_PieceLevel"
                       : waits                       ? "Equip_PlayerLevel"
                       : offer.kind == Kind::Level   ? "Equip_LevelHint"
                       : offer.kind == Kind::Quality ? "Equip_QualityHint"
                       : grows                       ? "Equip_StarHint"
                       : opensAt                     ? "Equip_StarOpens"
                                                     : "Equip_StarIdle",
                       words));
  // The foot also stays for a finished piece as long as others can still be raised.
  const bool canRaiseAll = showRaiseAll();
  child("foot").setVisible(!done || canRaiseAll);
  child("foot.btn_up").setVisible(!done);
  // The quiet style marks a step that waits, or a star that neither raises a number nor leads
  // towards a refine slot.
  view()
      .child<Button>("foot.btn_up")
      .setStyle(waits || (_stars && !grows && !opensAt) ? Button::Style::Quiet : Button::Style::Main);
  // A star that waits for the piece's level leads to the tab for levels. Nothing here raises the player's own level.
  view().child<Button>("foot.btn_up").setEnabled(!waits || _stars);
  setText("foot.btn_up", text(_stars ? "Equip_AddStar" : offer.kind == Kind::Level ? "Equip_Sew" : "Equip_NewCut"));

  // Diamonds can replace materials that the next quality lacks. The button names them and the gold that the tap takes.
  const GrowthStep paid =
      offer.kind == Kind::Quality ? EquipGrowth(world()).qualityStepByDiamond(piece()) : GrowthStep();
  // Shows one currency of the price and tells whether any of it is needed. For steps other than a
  // quality the price is empty, so the amount is 0 and the child is hidden.
  const auto show = [&](std::string_view currency, const char* path) {
    const auto cost = std::ranges::find(paid.costs, currency, &Amount::id);
    const std::int64_t amount = cost == paid.costs.end() ? 0 : cost->amount;
    CostWidget::show(client(), child(path), {.id = std::string(currency), .amount = amount});
    child(path).setVisible(amount > 0);
    return amount > 0;
  };
  show(CurrencyIdKind::kGold, "btn_diamond.gold");
  // Only the diamonds decide whether the button appears. A price in gold alone would be the same
  // as the normal step.
  child("btn_diamond").setVisible(show(CurrencyIdKind::kDiamond, "btn_diamond.cost") && !waits);
  // Grey is just a look here. The tap still works and lets checkCostEnough deal with the shortage.
  child("btn_diamond").setGray(!world().get<Bag>().covers(paid.costs));
}

/// Shows the button that raises all four pieces. False when nothing can be paid. The button stays even then, because
/// the next tap of a quick series would hit another button in its place. A tap then tells what the pieces lack.
bool EquipGrowthMediator::showRaiseAll() {
  // The page for stars makes no forecast. Pieces and costs stay empty there, and the button is
  // hidden.
  const auto [pieces, costs] =
      _stars ? EquipGrowth::RaisedPieces() : EquipGrowth(world()).raisedPieces(hero(), piece().getId());
  child("foot.btn_all").setVisible(!_stars);
  child("foot.btn_all").setGray(costs.empty());
  child("foot.btn_all.cost").setVisible(!costs.empty());
  // The levels that the hero's pieces will have, also those that can't be raised.
  std::set<int> levels;
  for (const auto& equip : hero().getEquips()) {
    const auto raised = pieces.find(equip->getId());
    levels.insert(raised == pieces.end() ? equip->getLevel() : raised->second.level);
  }
  // The set is sorted, so its ends are the lowest and the highest level: 12, 15 and 15 give
  // "12–15", and four times 15 gives "15". The hero must have at least one piece, or there is no
  // last element to read.
  std::string reached = std::to_string(*levels.rbegin());
  if (levels.size() > 1) reached = std::to_string(*levels.begin()) + "–" + reached;
  setText("foot.btn_all.what",
          pieces.empty() ? text("Equip_SewAll") : text("Equip_SewAllTo", Value::map({{"level", reached}})));
  const std::string lacks = costs.empty() ? lackOfAll() : "";
  child("foot.btn_all.lacks").setVisible(!lacks.empty());
  setText("foot.btn_all.lacks", lacks);
  // The name points to the button that can do something now: the one for all pieces while it can
  // be paid, else the one for this piece.
  if (!_stars) setClickEnv("equip.quality_btn", costs.empty() ? "foot.btn_up" : "foot.btn_all");
  const auto gold = std::ranges::find(costs, CurrencyIdKind::kGold, &Amount::id);
  if (gold != costs.end())
    CostWidget::show(client(), child("foot.btn_all.cost"), {.id = gold->id, .amount = gold->amount});
  // The number of materials for new qualities, of all kinds together.
  std::int64_t materials = 0;
  // Three of one material and four of another make 7. Gold is left out, as it has its own place on
  // the button.
  for (const Amount& cost : costs)
    if (cost.id != CurrencyIdKind::kGold) materials += cost.amount;
  child("foot.btn_all.trimmings").setVisible(materials > 0);
  setText("foot.btn_all.trimmings.number", GameStyle::amountText(materials));
  return !costs.empty();
}

// The checks run from the general to the particular: the feature is open, a step is left, no level
// is missing, the costs are covered. Each of them ends the tap, so at most one request goes out.
void EquipGrowthMediator::onClickUp() {
  if (const auto unlock = SystemKeeper(world()).isUnlock("Hero_Equip"); !unlock) return showTip(unlock.tip);
  const EquipOffer now = offer();
  if (now.kind == Kind::Done) return;
  if (now.step.refusal) {
    // showButtons has already put the reason into the hint, so the tip repeats that text. On the
    // page for stars it is the piece's level that is missing, hence the change of tab.
    showTip(label("hint").text());
    if (_stars) screen().openTab(EquipViewType::kLevel);
    return;
  }
  if (!get<BagSystem>().checkCostEnough(now.step.costs, Shortage::Source)) return;
  EquipSystem& equips = get<EquipSystem>();
  if (now.kind == Kind::Level) equips.requestUpEquipLevel(heroId(), piece().getId());
  if (now.kind == Kind::Quality) equips.requestUpEquipQuality(heroId(), piece().getId());
  if (now.kind == Kind::Star) equips.requestUpEquipStar(heroId(), piece().getId());
}

void EquipGrowthMediator::onClickAll() {
  if (const auto unlock = SystemKeeper(world()).isUnlock("Hero_Equip"); !unlock) return showTip(unlock.tip);
  const auto raised = EquipGrowth(world()).raisedPieces(hero(), piece().getId()).pieces;
  // This has to be noted before the request. Once the pieces have risen, a new forecast would no
  // longer tell which ones were left out of this raise.
  _leftOut.clear();
  for (const auto& equip : hero().getEquips())
    if (!raised.contains(equip->getId())) _leftOut.push_back(equip->getId());
  // Without a raise no success event will follow, so the reasons are told at once. Otherwise
  // onRaised tells them.
  if (raised.empty()) return tellWhatIsMissing();
  get<EquipSystem>().requestOnceUpEquipLevel(heroId(), {}, piece().getId());
}

void EquipGrowthMediator::onClickDiamond() {
  // The price is worked out anew for the tap, as the bag may have changed since the button was
  // drawn.
  if (get<BagSystem>().checkCostEnough(EquipGrowth(world()).qualityStepByDiamond(piece()).costs, Shortage::Source))
    get<EquipSystem>().requestUpEquipQuality(heroId(), piece().getId(), true);
}

void EquipGrowthMediator::onRaised(const EquipChanged& change) {
  // An empty piece id stands for a raise of the whole equipment and is matched by the hero
  // instead. Changes of other pieces or heroes are passed over, as are those that arrive while the
  // page isn't shown.
  const bool isShown = change.equipId.empty() ? change.heroId == heroId() : change.equipId == piece().getId();
  if (!isShown || !view().shown()) return;
  // From level 10 to 13 there are three flashes. A new star or quality leaves the level as it was,
  // and the lower bound of 1 still gives it one flash.
  screen().getEquipShow().runLevelUpAnimByTimes(std::max(piece().getLevel() - _level, 1));
  _level = piece().getLevel();
  // With a new colour the "+2" behind the piece's name is gone. That looks like a loss, so a tip names the gain.
  const int colour = HeroEquip::getColorIndex(piece().getQuality());
  // The exchange stores the new colour while comparing the old one, so the tip comes once for each
  // change.
  if (std::exchange(_colour, colour) != colour)
    showTip(text("Equip_NewColour", Value::map({{"colour", qualityName(world(), piece().getQuality())}})));
  if (!_stars) notifyWaiting("enter_equipLevel_view");
  // Only a raise of all pieces can leave some behind that need a reason.
  if (change.equipId.empty()) tellWhatIsMissing();
}

/// What the piece lacks for its next step, in words; "" when nothing is left to raise.
std::string EquipGrowthMediator::lackOf(const HeroEquip& equip) const {
  const EquipOffer next = EquipOffer::level(world(), equip);
  if (next.kind == Kind::Done) return {};
  // A missing player level is named before any price, because paying wouldn't help then.
  if (next.step.refusal) return text("Equip_YourLevel", Value::map({{"level", next.playerLevel}}));
  // Materials are named before gold. When they suffice, the answer is gold without a look at the
  // bag, so this is meant for pieces whose next step can't be paid.
  const bool lacksMaterials = std::ranges::any_of(next.step.costs, [this](const Amount& cost) {
    return !Item::isCurrency(cost.id) && !world().get<Bag>().covers({cost});
  });
  return lacksMaterials ? text("Equip_Trimmings") : text("IR_Gold_Name");
}

/// What the button for all pieces waits for, in a few words; "" when nothing is left to raise. A tap on it tells more.
std::string EquipGrowthMediator::lackOfAll() const {
  std::set<std::string> lacks;
  // The set merges equal answers. If all pieces lack gold, the text names gold; if one lacks gold
  // and another materials, it only says that much is missing.
  for (const auto& equip : hero().getEquips()) lacks.insert(lackOf(*equip));
  lacks.erase("");
  if (lacks.empty()) return {};
  return lacks.size() > 1 ? text("Equip_LacksMuch") : text("Equip_Lacks", Value::map({{"what", *lacks.begin()}}));
}

/// After raising the whole equipment, says why some pieces did not rise. Pieces that have risen and now lack the same
/// are named with them.
void EquipGrowthMediator::tellWhatIsMissing() {
  // `waiting` groups all unfinished pieces by what they lack, while `reasons` takes only what the
  // left-out ones lack. If A was left out for gold, and B and C rose and now lack gold and
  // materials, there is one tip: gold, for A and B.
  std::map<std::string, std::string> waiting;
  std::set<std::string> reasons;
  for (const auto& equip : hero().getEquips()) {
    const std::string what = lackOf(*equip);
    if (what.empty()) continue;
    std::string& pieces = waiting[what];
    pieces += (pieces.empty() ? "" : ", ") + HeroEquip::getTypeName(world(), equip->getId());
    if (std::ranges::find(_leftOut, equip->getId()) != _leftOut.end()) reasons.insert(what);
  }
  // Emptied here, so that a later event doesn't explain the same pieces again.
  _leftOut.clear();
  for (const std::string& what : reasons)
    showTip(text("Equip_WaitsFor", Value::map({{"what", what}, {"pieces", waiting[what]}})));
}

}  // namespace qel
