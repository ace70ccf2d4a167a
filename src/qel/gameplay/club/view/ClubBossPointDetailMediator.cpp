/*
 * Fills the popup for one club boss: a row for each reward and a hanging bag for each of the
 * leading damage dealers. Opening it sets the fixed texts and tap handlers, draws the bags once
 * from the data passed in, and then calls refresh, which reads the current boss state from
 * _system. Later refreshes come from the club event or from the answer to taking all rewards, and
 * they rebuild only the rewards, the health text and the buttons.
 */
#include "qel/gameplay/club/view/ClubBossPointDetailMediator.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <vector>

#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/PaperString.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/club/service/ClubService.h"
#include "qel/gameplay/club/view/ClubBossParts.h"
#include "qel/gameplay/club/view/FreeLayer.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

using namespace protocol::club;

void ClubBossPointDetailMediator::enterWithData(const ClubBossPointDetail& data) {
  _data = data;
  const auto point = _system.rules().getPoint(data.pointId);
  setText("main.parcels.name", text(point["EnemyName"].view()));
  onTap("main.shaft.btn_rank", [this] { popup(kClubBossRankView, {.pointId = _data.pointId}); });
  onTap("main.parcels.btn_fight", [this] {
    close();
    _system.requestBeginFight(_data.pointId);
  });
  onTap("main.parcels.btn_all", [this] { _system.requestOneKeyTakeReward(bind([this] { refresh(); })); });
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, &ClubBossPointDetailMediator::refresh);
  // showBags adds clones without removing earlier ones, so it runs once per opening. refresh
  // clears its rows first and may run any number of times.
  showBags();
  refresh();
  // The popup is already filled when this answer comes; only the label about who came today waits
  // for it.
  get<ClubService>().ask(kMembersProgress, {}, bind([this](const BossAttendance& today) {
                           std::vector<std::string> names;
                           for (const BossAttendance::Fighter& one : today.lb) names.push_back(one.nickname);
                           const Value count = Value::map({{"num", today.came}, {"max", today.all}});
                           const std::string came = text("ClubBoss_Came", count);
                           // There is room for two names, or for one and the number of the others.
                           const std::size_t most = names.size() > 2 ? 1 : 2;
                           setText("main.shaft.came",
                                   names.empty() ? came : came + ". " + get<ClubSystem>().getNamesStr(names, most));
                         }));
}

/// True when the boss belongs to a round that is over. Rewards that the player had not taken were mailed to him.
bool ClubBossPointDetailMediator::isOver() const {
  const ClubBoss& boss = _system.getClubBoss();
  return boss.currPoint.id != _data.pointId && !boss.passedPoints.contains(_data.pointId);
}

void ClubBossPointDetailMediator::refresh() {
  const ClubBoss& boss = _system.getClubBoss();
  const auto point = _system.rules().getPoint(_data.pointId);
  const bool current = boss.currPoint.id == _data.pointId, over = isOver();
  // A boss who is neither current nor over has been defeated, so 0 is shown. For the current one,
  // hpPct 5 still gives "0.1".
  setText("main.parcels.left",
          over ? text("ClubBoss_RoundOver")
               : text("ClubBoss_Left", Value::map({{"pct", exactBossPercent(current ? boss.currPoint.hpPct : 0)}})));
  child("main.parcels.btn_fight").setVisible(current);
  showFightsLeft(*this, child("main.parcels.btn_fight"), _system.getChallengeTimes());
  // The result may be empty, so each use tests it first. With a single open reward the button in
  // its own row is enough.
  const auto open = _system.rules().getPointReward(boss, _data.pointId);
  // The button takes the rewards of all bosses, not only of this one.
  child("main.parcels.btn_all").setVisible(open && open->size() > 1);
  // Only one button stands out: while the boss can be fought it is the fight button, otherwise
  // this one.
  view().child<Button>("main.parcels.btn_all").setStyle(current ? Button::Style::Plain : Button::Style::Main);
  Node& rewards = child("main.parcels.rewards");
  rewards.removeChildren();
  const Value& steps = point["ProgressPoint"];
  // The loop runs one past the steps: three steps give four rows, with i == 3 for the defeat.
  for (std::size_t i = 0; i <= steps.size(); ++i) {
    // The last row is the reward for the defeated boss.
    const bool last = i == steps.size();
    // Keys count from 1: for a point "p" the steps are "p_1", "p_2" and so on, and the defeat is
    // plain "p". The same keys are looked up in the open rewards and in rewardTaken.
    const std::string key = last ? _data.pointId : _data.pointId + "_" + std::to_string(i + 1);
    const bool ready = open && std::any_of(open->begin(), open->end(), [&](const auto& one) { return one.key == key; });
    const bool taken = over || boss.rewardTaken.contains(key);
    Node& row = rewards.add(child("reward").clone());
    row.setVisible(true).setName("reward" + std::to_string(i + 1));
    row.child<Sprite>("icon").setPicture(Pictures::icon(last ? "chestGold" : ready ? "gift" : "parcel", 48));
    row.child<Label>("need").setStyle(Skin::text("text left", Surface::Lit));
    // A step is the share of health lost, while the text names what remains: 0.25 becomes 75.
    // Rounding removes floating-point remainders.
    row.child<Label>("need").setText(
        last ? text("ClubBoss_Flat")
             : text("ClubBoss_At", Value::map({{"pct", std::round(100 - 100 * steps.at(i).number())}})));
    row.child("btn_take").setVisible(ready);
    // The lock is for a reward not yet earned, so it needs both other states to be false.
    row.child("lock").setVisible(!ready && !taken);
    row.child("taken").setVisible(taken);
    // last and i are captured by value because the handler runs after the loop has ended. The
    // request takes no callback, so the row changes with the next refresh.
    onTap(row.child("btn_take"), [this, last, i] {
      if (last)
        _system.requestTakePassReward(_data.pointId);
      else
        _system.requestPointProgressReward(_data.pointId, static_cast<int>(i) + 1);
    });
  }
}

/// Shows a sandbag for each of the five players who have dealt most damage. If the player himself isn't among them, his
/// bag takes the last place. While nobody has dealt any, only his own bag is shown.
void ClubBossPointDetailMediator::showBags() {
  constexpr std::array kPlaces = {84.0f, 192.0f, 300.0f, 408.0f, 516.0f};
  std::vector<BossDamageRanking::Hitter> shown = _data.hitters.lb;
  if (shown.size() > kPlaces.size()) shown.resize(kPlaces.size());
  // For a round that is over no bag of his own is made up, since he can no longer add damage.
  const bool nobody = shown.empty() && !isOver();
  BossDamageRanking::Hitter own = _data.hitters.pr.value_or(BossDamageRanking::Hitter());
  // The list was cut to five first, so a player ranked 9th replaces the fifth bag and the leader
  // stays in front.
  if (own.rank > static_cast<int>(kPlaces.size())) shown.back() = own;
  // This entry is built from the local player and also stored in own, so that the comparison by
  // rid below marks the bag as his.
  if (nobody) {
    const Player& player = world().get<Player>();
    own = {.rid = player.getRid(), .nickname = player.getNickName(), .headImg = player.getHeadId()};
    shown.push_back(own);
  }
  child("main.shaft.nobody").setVisible(nobody);
  // The front entry is taken as the highest damage. The minimum of 1 prevents a division by zero
  // when nobody has dealt any.
  const double most = shown.empty() ? 1 : std::max(shown.front().dps, 1.0);
  for (std::size_t i = 0; i < shown.size(); ++i) {
    // The weight runs from 0.55 to 1. The square root keeps small shares visible: a quarter of the
    // top damage gives 0.55 + 0.45 * 0.5 = 0.775.
    const auto weight = static_cast<float>(0.55 + 0.45 * std::sqrt(shown[i].dps / most));
    Node& bag = freeLayerOf(child("main.shaft.bags")).add(child("bag").clone());
    // The heaviest bag hangs lowest, at 82; one without damage is at about 199. A lone bag takes
    // the middle place, 300.
    bag.setVisible(true).setAnchor({0.5f, 0}).setPosition(kPlaces[nobody ? 2 : i], 82 + 290 * (1 - weight) * 0.9f);
    // Subtracting the bag's own height makes every line end at 358 in the layer, however low the
    // bag hangs. The lower end moves with the scaled sack, from 133 at weight 0.55 to 160 at
    // weight 1.
    const float line = 358 - bag.position().y;
    bag.child<PaperString>("line").setPoints({{65, line}, {65, 100 + 60 * weight}});
    bag.child("sack").setScale(weight);
    const bool self = shown[i].rid == own.rid;
    bag.child("sack.bag").setVisible(!self);
    bag.child("sack.own").setVisible(self);
    get<IconFactory>().showPlayer(bag.child("sack.head"), shown[i].headImg);
    bag.child<Label>("name").setText(shown[i].nickname);
    bag.child<Label>("damage").setText(GameStyle::amountText(static_cast<std::int64_t>(shown[i].dps)));
  }
}

}  // namespace qel
