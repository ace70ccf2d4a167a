/*
 * Shows reward boxes along a bar that fills with the number of draws. enterWithData creates the
 * box nodes once, and refresh updates them after each synchronization of the player. Numbers,
 * boxes, time text and the opening of a box come from virtual methods, so a derived popup can put
 * another source behind the same view. Nodes and boxes are matched by index, so boxes() has to
 * keep its order.
 */
#include "qel/gameplay/recruit/view/RecruitHeroBoxMediator.h"

#include <algorithm>
#include <iterator>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/BarMarks.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/recruit/api.h"

namespace qel {

namespace {

// Where the boxes stand along their bar, in percent, whatever number of draws they ask for.
constexpr float kPlaces[] = {8, 28, 49, 71, 93};

/// The picture of a box: the last one is of gold, the one before it of silver, all others of bronze. `open`: the player
/// has taken its rewards.
Picture boxPicture(std::size_t place, std::size_t count, bool open) {
  // Counted from the end, so five boxes give three of bronze, one of silver and one of gold, while
  // a single box is gold.
  const std::string metal = place + 1 == count ? "Gold" : place + 2 == count ? "Silver" : "Bronze";
  return Pictures::icon("chest" + metal + (open ? "Open" : ""), 78);
}

}  // namespace

void RecruitHeroBoxMediator::enterWithData() {
  createBoxes();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refresh(); });
  mapEvent(EVT_RECRUIT_BOX_GET_SUCC,
           [this](const RecruitBoxOpened& opened) { popup(kGetRewardView, {.rewards = opened.rewards}); });
  every(1, [this] { setText("main.reset_text", timeText()); });
  refresh();
  // Sets the text at once instead of leaving it to the timer above.
  setText("main.reset_text", timeText());
  get<EventPointsSystem>().showEventPoints(*this, kRecruitHeroBoxView.name);
}

void RecruitHeroBoxMediator::createBoxes() {
  Node& row = child("main.boxes");
  // There are five places on the bar, so a sixth box would get no node. refresh uses the same
  // limit for its marks.
  const std::size_t count = std::min(boxes().size(), std::size(kPlaces));
  for (std::size_t i = 0; i < count; ++i) {
    Node& box = row.add(child("box").clone());
    box.setVisible(true);
    // Later boxes are larger.
    box.child("box").setScale(0.76f + 0.08f * static_cast<float>(i));
    // The handler keeps the index and not the box, so that a tap reads the state of that moment.
    onTap(box, [this, i] { onClickBox(i); });
  }
  // The layout has to run first; afterwards it leaves nodes where code puts them.
  qel::adjustLayout(view());
  // The places are percentages of the row: 49 in a row of width 1000 puts the third box at 490.
  for (std::size_t i = 0; i < count; ++i)
    row.children()[i]->setPosition(row.size().width * kPlaces[i] / 100, row.size().height / 2);
}

void RecruitHeroBoxMediator::refresh() {
  const std::vector<Recruit::Box> all = boxes();
  std::vector<BarMark> marks;
  // Pairs each box's number of draws with its place. The boxes stand at uneven distances, so the
  // share of draws alone wouldn't tell how far the bar has to reach.
  for (std::size_t i = 0; i < std::min(all.size(), std::size(kPlaces)); ++i)
    marks.push_back({static_cast<double>(all[i].times), kPlaces[i]});
  setText("main.recruit_num", std::to_string(draws()));
  view().child<Bar>("main.bar").setPercent(static_cast<float>(barPercent(draws(), marks)));
  const auto& nodes = child("main.boxes").children();
  // The nodes were counted when the popup opened, but boxes() may be shorter by now, for example
  // empty when an activity has ended. Hence both limits.
  for (std::size_t i = 0; i < nodes.size() && i < all.size(); ++i) {
    const bool ready = all[i].state == RecruitBoxState::kCanReceive;
    const bool done = all[i].state == RecruitBoxState::kHasReceived;
    Node& icon = nodes[i]->child("box");
    nodes[i]->child("Image_guangquan").setVisible(ready);
    nodes[i]->child("Image_done").setVisible(done);
    nodes[i]->child<Label>("Text_num").setText(std::to_string(all[i].times));
    nodes[i]->child<Sprite>("box").setPicture(boxPicture(i, nodes.size(), done));
    // This runs at every synchronization. Without the stop, a second rocking would start on top of
    // the first, and a box stopped in mid-swing would stay tilted without the reset.
    icon.stopActions();
    icon.setRotation(0);
    if (ready) icon.run(repeatForever(sequence({rock(6, 4), delay(1.1f)})));
  }
}

std::string RecruitHeroBoxMediator::timeText() const {
  // Never below 0, so a reset that is already due doesn't give a negative time. A rest of 90000
  // seconds exceeds a day and takes the pattern with days; 3600 seconds takes the shorter one.
  const std::int64_t left = std::max<std::int64_t>(Recruit(world()).nextBoxReset() - world().get<TimeUtil>().now(), 0);
  const char* pattern = left >= TimeUtil::kDaySeconds ? "${d} d ${HH}:${MM}:${SS}" : "${HH}:${MM}:${SS}";
  return text("RecruitBox_ResetTime", Value::map({{"time", TimeUtil::formatTime(pattern, static_cast<double>(left))}}));
}

void RecruitHeroBoxMediator::onClickBox(std::size_t index) {
  const std::vector<Recruit::Box> all = boxes();
  if (index >= all.size()) return;
  // Only a box that is ready gets opened. The others show their rewards in a popup, marked as
  // received or still closed.
  if (all[index].state == RecruitBoxState::kCanReceive) return openBox(all[index]);
  popup(kRewardBoxView, {.title = text("Recruit_box"),
                         .desc = text(boxText(), Value::map({{"num", draws()}, {"need", all[index].times}})),
                         .rewards = readFields<Rewards>(*all[index].rewards),
                         .state = all[index].state == RecruitBoxState::kHasReceived ? RewardBox::State::kReceived
                                                                                    : RewardBox::State::kClosed});
}

}  // namespace qel
