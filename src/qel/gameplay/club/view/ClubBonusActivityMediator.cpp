/*
 * Builds the club's activity as a scroll list: a panel with the description, the club and the time
 * left, and below it a row for each task. The panel is the first child of the list and stays,
 * while refresh removes the rows behind it and builds them again. Fresh data is requested on
 * entering, on coming back and after the player has entered a club. Each row gets a scarf whose
 * pieces divide the task's progress among those who helped.
 */
#include "qel/gameplay/club/view/ClubBonusActivityMediator.h"

#include <algorithm>
#include <array>

#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/FreeLayer.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

void ClubBonusActivityMediator::enterWithData(const OpenActivity& data) {
  // If this fails, nothing is built and _desc stays null, which is why showTime checks it.
  if (!begin<ClubBonusActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kClub});
  // The panel has to be the first thing added to the list, because refresh spares the first child
  // and removes the others.
  _desc = &view().child<ScrollView>("main.list").content().add(child("panel_desc").clone());
  _desc->setVisible(true);
  _desc->child<Label>("desc").setText(activity()->getDesc());
  // This claim names no task, unlike the one from a button in a row, which sends the task's id.
  onTap(_desc->child("btn_all"), [this] { actForReward(BaseActivity::kClaim); });
  onTap(_desc->child("club"), [this] { push(kClubView); });
  // Entering a club changes the name and emblem at once, but the tasks have to be requested.
  mapEvent(EVT_CLUB_ENTER_SUCC, [this](const None&) {
    showClub();
    _system.requestActicityById(_id);
  });
  showClub();
  showTime();
  refresh();
  // Other members may have made progress in the meantime.
  _system.requestActicityById(_id);
}

void ClubBonusActivityMediator::resumeWithData(const Payload&) { _system.requestActicityById(_id); }

void ClubBonusActivityMediator::showTime() {
  if (_desc) _desc->child<Label>("time").setText(timeLeft());
}

// Without a club the emblem is hidden and a fixed text takes the place of the name, so the club's
// data is not read.
void ClubBonusActivityMediator::showClub() {
  const auto& clubs = get<ClubSystem>();
  const bool inside = clubs.getHasJoinClub();
  _desc->child("club.emblem").setVisible(inside);
  if (inside) _desc->child<Sprite>("club.emblem").setPicture(Pictures::icon(clubs.getClubInfoOj().icon, 34));
  _desc->child<Label>("club.name").setText(inside ? clubs.getName() : text("Rank_Text3"));
}

void ClubBonusActivityMediator::refresh() {
  Node& list = view().child<ScrollView>("main.list").content();
  while (list.children().size() > 1) list.children().back()->remove();
  const auto tasks = activityAs<ClubBonusActivity>().getSortActivityList();
  for (const ActivityTask* task : tasks) addTask(*task);
  const auto ready = std::ranges::count(tasks, ActivityTaskStatus::kFinishNotGet, &ActivityTask::getStatus);
  // For a single finished task the button in its own row is enough. This one appears from two on.
  _desc->child("btn_all").setVisible(ready > 1);
}

// Adds a row at the end of the list, so the order of the calls is the order on the screen.
void ClubBonusActivityMediator::addTask(const ActivityTask& task) {
  const bool ready = task.getStatus() == ActivityTaskStatus::kFinishNotGet;
  const bool got = task.getStatus() == ActivityTaskStatus::kGet;
  Node& row = view().child<ScrollView>("main.list").content().add(child("task").clone());
  row.setVisible(true).setName(task.getId()).setOpacity(got ? 150 : 255);
  // The look is set before drawScarf is called, because that takes the surface for its text styles
  // from this panel.
  row.as<Panel>().setLook(ready ? "lit flat" : "night flat");
  const Surface surface = ready ? Surface::Lit : Surface::Night;
  row.child<Label>("name").setStyle(Skin::text("left", surface));
  row.child<Label>("name").setText(task.getName());
  row.child<Label>("desc").setStyle(Skin::text("small left", surface));
  row.child<Label>("desc").setText(task.getDesc());
  // One value per task is shown, the first. front() requires that the task has at least one.
  const TaskModel::TaskValue& value = task.getTaskValueList().front();
  row.child<Label>("progress").setStyle(Skin::text("small quiet left", surface));
  const auto amount = [](double number) { return GameStyle::amountText(static_cast<std::int64_t>(number)); };
  row.child<Label>("progress")
      .setText(text("ClubBonus_Progress",
                    Value::map({{"num", amount(value.currentValue)}, {"max", amount(value.targetValue)}})));
  drawScarf(row, task);
  get<IconFactory>().fill(row.child("rewards"), world().get<RewardSystem>().getContent(task.getReward()), {.size = 56});
  row.child("btn_get").setVisible(ready);
  row.child("got").setVisible(got);
  // The handler keeps its own copy of the id and not the reference to the task, which need not
  // live as long as the row.
  onTap(row.child("btn_get"), [this, id = task.getId()] {
    actForReward(BaseActivity::kClaim, Value::map({{"taskId", id}}));
  });
}

/// Draws the task's progress as a scarf that is still being knitted. The more a member has done, the longer is the
/// piece in his colour.
void ClubBonusActivityMediator::drawScarf(Node& row, const ActivityTask& task) {
  constexpr std::array kWool = {"Red", "Cream", "Amber", "Blue", "Green", "Rose"};
  constexpr float kLong = 400, kLeft = 14;
  constexpr std::size_t kAcross = 4;
  const TaskModel::TaskValue& value = task.getTaskValueList().front();
  const auto& helpers = activityAs<ClubBonusActivity>().getContributions(task.getId());
  // Each task begins with another colour.
  const auto first = static_cast<std::size_t>(task.getOrderNum());
  const Surface surface = row.as<Panel>().surface();
  // Length of the finished part: 30 of 120 gives 400 * 0.25 = 100. A target below 1 counts as 1,
  // which avoids a division by zero.
  const float whole = kLong * static_cast<float>(value.currentValue / std::max(value.targetValue, 1.0));
  int all = 0;
  for (const ClubContribution& helper : helpers) all += helper.times;
  Node* line = nullptr;
  float from = 0;
  for (std::size_t i = 0; i < helpers.size(); ++i) {
    // The colour joins a helper's piece to his ball of wool in the list. If the first colour is 4,
    // the helper at index 3 gets 7 % 6 = 1, "Cream". From the seventh helper on, colours repeat.
    const std::string wool = kWool[(first + i) % kWool.size()];
    // A helper's share of the finished part. With a length of 100 and helpers who did 3 and 1, the
    // pieces are 75 and 25 long.
    const float piece = whole * static_cast<float>(helpers[i].times) / static_cast<float>(all);
    auto& part = freeLayerOf(row.child("scarf.wool")).add(child("wool").clone()).as<Cutout>();
    part.setCutout("wool" + wool);
    part.setVisible(true).setSize({piece, 28}).setAnchor({0, 0}).setPosition(from, 0);
    from += piece;
    // The fringe hangs at the start of the scarf, so it takes the colour of the first piece.
    if (i == 0) row.child<Cutout>("scarf.fringe").setCutout("woolFringe" + wool);

    // A new line begins at index 0, 4, 8 and so on. Index 0 begins one too, so line is set before
    // its first use.
    if (i % kAcross == 0) line = &row.child("helpers").add(child("four").clone()).setVisible(true);
    Node& name = line->add(child("helper").clone()).setVisible(true);
    name.child<Cutout>("ball").setCutout("woolBall" + wool);
    name.child<Label>("name").setStyle(Skin::text("small quiet", surface));
    name.child<Label>("name").setText(helpers[i].nickname.empty() ? text("ClubBonus_Others") : helpers[i].nickname);
    name.child<Label>("num").setStyle(Skin::text("number small", surface));
    name.child<Label>("num").setText(std::to_string(helpers[i].times));
  }
  // Without helpers no colour was chosen for the fringe, so it is hidden.
  row.child("scarf.fringe").setVisible(!helpers.empty());
  row.child("scarf.ribs").setSize({whole, 28});
  // The needles sit at the end of the finished part and disappear when the scarf has its full
  // length.
  row.child("scarf.needles").setVisible(whole < kLong);
  placeAt(row.child("scarf.needles"), {kLeft + whole, 20});
}

}  // namespace qel
