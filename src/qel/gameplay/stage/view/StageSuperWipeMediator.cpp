/*
 * Lists the points of one campaign by map, either to sweep or to fight them. show() sets the mode,
 * load() fetches the maps for it, and the table then calls fillMap() for a row, which goes on to
 * fillPoint() and showButtons() for each point. A synchronization or a resume runs refresh(),
 * which loads and fills again but keeps the mode and the scroll positions. `_data.fastType` and
 * `_maps` are shared by all steps, so both must be up to date before the table draws.
 */
#include "qel/gameplay/stage/view/StageSuperWipeMediator.h"

#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ResourceDoubleWidget.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/view/SweepButton.h"

namespace qel {

// Keeps a copy of the data, since show() changes the mode in it.
void StageSuperWipeMediator::enterWithData(const FastStages& data) {
  _data = data;
  // Reads the mode at the tap, so one handler switches both ways.
  onTap("main.btn_mode",
        [this] { show(_data.fastType == StageFastType::kSweep ? StageFastType::kChallenge : StageFastType::kSweep); });
  bindWidget<ResourceDoubleWidget>("main.double", {.environment = data.stageType});
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StageSuperWipeMediator::refresh);
  show(data.fastType);
}

/// Lists the points to sweep or to fight. Scrolls to the end, because players mostly want the newest maps.
void StageSuperWipeMediator::show(StageFastType type) {
  // Must come first: load(), fillPoint() and showButtons() read the mode from `_data`.
  _data.fastType = type;
  const bool sweeps = type == StageFastType::kSweep;
  setText(
      "main.title",
      text("STAGE_SWEEP_Title",
           Value::map({{"what", text(sweeps ? "STAGE_SWEEP_Quick" : "STAGE_SWEEP_Challenge")},
                       {"where", text(_data.stageType == StageType::kElite ? "Stage_Tab_Elite" : "Stage_Tab_Main")}})));
  setText("main.btn_mode", text(sweeps ? "STAGE_SWEEP_Challenge" : "STAGE_SWEEP_Quick"));
  load();
  // The other mode can list other points, so positions stored for the old lists are dropped before
  // the table fills its cells.
  _places.clear();
  auto& table = view().child<TableView>("main.maps");
  // Rows count from 1, so row 1 shows `_maps[0]`. The callback reads the member and not a copy,
  // which lets refresh() replace the list and reload the same table.
  table.show(_maps.size(), [this](Node& cell, int row) { fillMap(cell, _maps[static_cast<std::size_t>(row - 1)]); });
  table.showRow(static_cast<int>(_maps.size()), false);
}

// Also updates the stamina shown and the hint for an empty list, so these follow each refresh().
void StageSuperWipeMediator::load() {
  const StageSystem& stages = get<StageSystem>();
  _maps = _data.fastType == StageFastType::kSweep ? stages.getFastSweepList(_data.stageType)
                                                  : stages.getFastChallengeList(_data.stageType);
  child("main.empty").setVisible(_maps.empty());
  setText("main.held", GameStyle::amountText(get<BagSystem>().getPower()));
}

// The list must be loaded before the reload, which takes its length and its rows from `_maps`.
// Calling show() instead would clear `_places` and scroll to the end after each sweep.
void StageSuperWipeMediator::refresh() {
  load();
  view().child<TableView>("main.maps").reload(_maps.size());
}

void StageSuperWipeMediator::fillMap(Node& cell, const StageSystem::FastMap& entry) {
  cell.child<Label>("Text_name").setText(std::to_string(entry.map->getIndex()) + " \u00B7 " + entry.map->getName());
  auto& list = cell.child<ScrollView>("ListView");
  // Removes the points of an earlier filling, so that they don't appear twice.
  list.content().removeChildren();
  for (const BaseStagePoint* point : entry.pointList) {
    Node& added = list.content().add(child("pointcell").clone());
    added.setVisible(true).setName(point->getId());
    fillPoint(added, *point);
  }
  // The points have no length before their layout is adjusted, and the list could not scroll.
  qel::adjustLayout(cell);
  // A map without a stored position gets a new zero entry here and so starts at offset zero.
  list.scrollTo(_places[entry.map->getId()]);
  // The handler refers to the map itself and not to `entry`, because load() replaces the entries
  // of `_maps`. The list keeps the connection, as the handler also refers to the list.
  list.keep(list.scrolled().connect([this, &list, &map = *entry.map] { _places[map.getId()] = list.offset(); }));
}

void StageSuperWipeMediator::fillPoint(Node& cell, const BaseStagePoint& point) {
  constexpr float kHead = 54, kGoods = 38, kStar = 22;
  const bool sweeps = _data.fastType == StageFastType::kSweep;
  cell.child<Label>("Text_name").setText(point.getName());
  cell.child("hero").add(makePortrait(point.getHeadId(), kHead)).setPosition(kHead / 2, kHead / 2);
  cell.child("icon").setVisible(sweeps);
  cell.child("star").setVisible(!sweeps);
  // To sweep, the player compares goods, shown without amounts; to fight, the stars still missing.
  if (sweeps)
    get<IconFactory>().fill(cell.child("icon"), readFields<Rewards>(point.getShowRewards()),
                            {.showAmount = false, .size = kGoods});
  else
    showStars(cell.child("star"), point.getStarCount(), point.getTotalStarCount(), kStar);
  showButtons(cell, point);
}

// Chooses a point's buttons. When sweeping, an elite point without tries shows just the reset
// button. One that can be swept and has tries shows just the multiple sweep. A point that can't be
// swept but has tries shows the fight button and the hint "needs". When fighting, each point shows
// just the fight button.
void StageSuperWipeMediator::showButtons(Node& cell, const BaseStagePoint& point) {
  const auto* elite = dynamic_cast<const EliteStagePoint*>(&point);
  const bool sweeps = _data.fastType == StageFastType::kSweep;
  // Only elite points have limited tries; all others count as having some.
  const bool hasTries = !elite || elite->getChallengeTimes() > 0;
  const bool sweepable = sweeps && point.canWipeOnce();
  // The small sweep is never larger than the big one. If they were 10 and 7, `once` would be 7,
  // and a main point would get one button instead of two equal ones.
  const int many = get<StageSystem>().getBigSweep(point), once = std::min(get<StageSystem>().getSmallSweep(), many);
  // Sets the visibility in both cases, but a tap handler only for a button that is shown.
  const auto show = [&](const char* name, bool shown, std::function<void()> tapped) {
    cell.child(name).setVisible(shown);
    if (shown) onTap(cell.child(name), std::move(tapped));
  };
  show("btn_wipe", sweepable && !elite, [this, &point, once] { wipe(point, once); });
  // An elite point has no small sweep button, so this one appears for it even if both counts are
  // equal.
  show("btn_wipemulti", sweepable && hasTries && (elite || many > once), [this, &point, many] { wipe(point, many); });
  show("btn_reset", sweeps && !hasTries, [this, &point] { get<StageSystem>().offerTries(point); });
  // A null reset price makes the button grey; its tap handler stays.
  cell.child("btn_reset").setGray(elite && elite->getResetPrice().isNull());
  show("btn_challenge", !sweeps || (!sweepable && hasTries),
       [this, id = point.getId()] { get<StageSystem>().requestEnter(id); });
  cell.child("needs").setVisible(sweeps && !sweepable && hasTries);
  CostWidget::show(client(), cell.child("btn_challenge.cost"),
                   {.id = std::string(CurrencyIdKind::kPower), .amount = point.getCostEnergy()});
  // Gets the same counts as the tap handlers above, so that a button shows what its tap will
  // request.
  showSweep(client(), cell.child("btn_wipe"), point, once);
  showSweep(client(), cell.child("btn_wipemulti"), point, many);
}

// This list is opened without a wanted item, so each sweep names the point's own main item.
void StageSuperWipeMediator::wipe(const BaseStagePoint& point, int times) {
  get<StageSystem>().requestWipe(point.getId(), times, {.id = point.getMainItemId()});
}

}  // namespace qel
