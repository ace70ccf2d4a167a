/*
 * Builds a row of doors from the list that ContestDoors gives, and keeps it up to date while the
 * screen is open. Whole rebuilds happen on entering, on returning, when the player's data is
 * synchronized, when an answer arrives and when the golden door changes. Between them a timer only
 * rewrites the state texts each second. The stored golden door tells the timer which of the two is
 * needed, and the opening time lets the lighting go on across rebuilds.
 */
#include "qel/gameplay/arena/view/ArenaEntranceMediator.h"

#include <algorithm>
#include <utility>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/StatisticSystem.h"
#include "qel/gameplay/arena/controller/ContestDoors.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/reward/model/RewardRow.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

// Pixels: the width of a door, and the space that stays free at both ends of the row.
constexpr float kDoor = 172, kEdge = 20;
// Seconds until the next door begins to light up, and until a door is fully lit.
constexpr float kNext = 0.1f, kLight = 0.3f;

std::string sceneOf(const ContestDoor& door) { return "place:" + door.scene + "/battle"; }

}  // namespace

void ArenaEntranceMediator::enterWithData() {
  showTopInfo(*this, text("Zhujiemian_PVP_Name"));
  // Must be set before showDoors(), because lightUp() measures from it.
  _opened = client().clock().seconds();
  showDoors();
  auto& strip = view().child<ScrollView>("main.scrollview");
  // Comes after showDoors(), since the range depends on the doors in the strip. This guide needs
  // the far end of the row.
  if (get<StoryDirector>().getGuideAgent().getCurrentScriptName() == "ladderGuide") strip.scrollTo(strip.range());
  askDoors();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { showDoors(); });
  // Seasons begin and end when a new day begins.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { askDoors(); });
  // Set before the timer starts, so that the first check covers only the time since the screen was
  // opened.
  _lastAsked = world().get<TimeUtil>().now();
  every(1, [this] {
    updateStates();
    askEndedContests();
  });
}

void ArenaEntranceMediator::didFinishLaunching() { notifyWaiting("enter_arenaEnter_view"); }

void ArenaEntranceMediator::resumeWithData(const Payload&) {
  // The doors are drawn at once from what is known, and again as each answer comes in.
  showDoors();
  askDoors();
}

void ArenaEntranceMediator::askDoors() {
  // Locked doors and doors without a request are left out. Each answer redraws the whole row.
  for (const ContestDoor* door : get<ContestDoors>().shown())
    if (door->ask && get<ContestDoors>().isUnlock(*door)) door->ask(bind([this] { showDoors(); }));
}

/// Asks about contests that have just ended while the screen is open, a second later because clocks differ a little.
void ArenaEntranceMediator::askEndedContests() {
  // Each check covers the time from the last check up to, but not including, now. A contest that
  // ends at 100 is not asked about at 100, but at 101, when the last check was 100. Because the
  // spans join without gaps, a late tick misses no end and no end is asked about twice.
  const std::int64_t now = world().get<TimeUtil>().now(), before = std::exchange(_lastAsked, now);
  for (const ContestDoor* door : get<ContestDoors>().shown())
    if (door->ends && before <= door->ends() && door->ends() < now) door->ask(bind([this] { showDoors(); }));
}

/// The first unlocked door with something happening now; null for none.
const ContestDoor* ArenaEntranceMediator::goldenDoor() const {
  for (const ContestDoor* door : get<ContestDoors>().shown())
    if (get<ContestDoors>().isUnlock(*door) && door->now && !door->now().empty()) return door;
  return nullptr;
}

/// Updates the doors' texts, which may count down. When a contest begins meanwhile, its door becomes golden.
void ArenaEntranceMediator::updateStates() {
  // A changed golden door needs other frames and signs, so the row is rebuilt. This also covers a
  // contest that stops, when the result may be null.
  if (goldenDoor() != _goldenDoor) return showDoors();
  Node& row = view().child<ScrollView>("main.scrollview").content();
  for (const ContestDoor* door : get<ContestDoors>().shown())
    if (Node* node = row.find(door->id); node && door->state && get<ContestDoors>().isUnlock(*door))
      node->child<Label>("plate.state").setText(door->state());
}

void ArenaEntranceMediator::showDoors() {
  auto& strip = view().child<ScrollView>("main.scrollview");
  Node& row = strip.content();
  row.removeChildren();
  // Stored before the loop, which compares each door with it, and kept for updateStates().
  _goldenDoor = goldenDoor();
  const std::vector<const ContestDoor*> doors = get<ContestDoors>().shown();
  for (const ContestDoor* door : doors) {
    const bool open = get<ContestDoors>().isUnlock(*door);
    Node& node = row.add(child(open ? "open" : "shut").clone());
    // The name is the door's id, by which updateStates() finds the node again.
    node.setVisible(true).setName(door->id);
    fillDoor(node, *door, open);
    if (!open) continue;
    node.child("now").setVisible(door == _goldenDoor);
    node.child("glow").setVisible(door == _goldenDoor);
    if (door != _goldenDoor) continue;
    // now can be called without a check here, because goldenDoor() returns only doors that have
    // it.
    node.child<Label>("now.text").setText(door->now());
    node.child<Cutout>("frame").setCutout("doorFrameLit");
  }
  // Few doors stand in the middle of the screen; many are scrolled.
  const float all = static_cast<float>(doors.size()) * kDoor, room = child("main").size().width - 2 * kEdge;
  // With a main area 1000 wide, 960 are free. Five doors need 860 and the strip shrinks to that;
  // six need 1032, so the strip stays at 960 and scrolls.
  strip.setSize({std::min(all, room), strip.size().height}).setAnchor({0.5f, 0});
  strip.setPosition(child("main").size().width / 2, strip.position().y);
  lightUp();
}

/// Lights up the doors from left to right. Doors that are made anew meanwhile continue where the old ones were.
void ArenaEntranceMediator::lightUp() {
  // Negative once a door's turn has come. At 0.25 s after opening, the first door has -0.25 and is
  // five sixths lit, so it fades for the last 0.05 s. The fourth has 0.05 left to wait, starts
  // dark and then takes the full 0.3 s.
  auto wait = static_cast<float>(_opened - client().clock().seconds());
  for (const auto& door : view().child<ScrollView>("main.scrollview").content().children()) {
    const float lit = std::clamp(-wait / kLight, 0.0f, 1.0f);
    if (lit < 1) {
      door->setOpacity(255 * lit);
      door->run(sequence({delay(std::max(wait, 0.0f)), fadeTo(kLight * (1 - lit), 255)}));
    }
    // Counted for fully lit doors too, or the later ones would start too early.
    wait += kNext;
  }
}

void ArenaEntranceMediator::fillDoor(Node& node, const ContestDoor& door, bool open) {
  const UnlockSystemRow& function = world().config().row<UnlockSystemRow>(door.unlock);
  node.child<Sprite>("icon").setPicture(Pictures::icon(door.icon, 62));
  // A door without a name of its own takes that of the function that unlocks it.
  node.child<Label>("plate.name").setText(text(door.name.empty() ? function.name : door.name));
  // A locked door shows what is missing, and a tap shakes its bar and shows the tip. It returns
  // early, so it gets no prizes, red point or click name for tutorials.
  if (!open) {
    const SystemKeeper::Unlock unlock = SystemKeeper(world()).isUnlock(door.unlock, door.name);
    node.child<Label>("plate.state").setText(unlock.missing);
    onTap(node, [this, &node, tip = unlock.tip] {
      Node& bar = node.child("bar");
      bar.run(sequence({rotateTo(0.05f, 4), rotateTo(0.08f, -4), rotateTo(0.05f, 0)}));
      showTip(tip);
    });
    return;
  }
  node.child<Label>("plate.state").setText(door.state ? door.state() : "");
  const std::string rank = door.rank ? door.rank() : "";
  node.child<Label>("plate.rank").setText(rank);
  node.child("plate.rank").setVisible(!rank.empty());
  node.child<Sprite>("view.scene").setPicture(Pictures::get(sceneOf(door)));
  auto host = std::make_unique<Figure>(door.hero, 0.86f);
  host->play("stand");
  node.child("host").add(std::move(host));
  onTap(node, [this, &door] {
    // The click is counted before the door opens, under a name such as "arena_rtpvp_click".
    if (door.counted) get<StatisticSystem>().send("arena_" + inSmallLetters(door.id) + "_click", "clickpoint");
    door.open();
  });
  Node& prizes = node.child("prizes");
  const Rewards rewards = world().config().row<RewardRow>(door.reward ? door.reward() : std::string()).content.read();
  for (const Reward& reward : rewards) {
    Node& prize = prizes.child("goods").add(child("prize").clone()).setVisible(true);
    prize.child("icon").add(
        get<IconFactory>().createRewardIcon(reward, {.showAmount = false, .tips = false, .size = 48}));
    prize.child<Label>("name").setText(world().get<RewardSystem>().getName(reward));
    GameStyle::setQualityText(prize.child<Label>("name"), world().get<RewardSystem>().getQuality(reward));
  }
  prizes.child<Label>("words").setText(text(door.desc));
  // The prizes show only while the door is held, and not at all if there are none.
  whilePressed(node, [&prizes, any = !rewards.empty()](bool held) { prizes.setVisible(held && any); });
  // Tutorials call the Ladder's door "realtime".
  setClickEnv("arenaEnter." + (door.id == "rtpvp" ? "realtime" : door.id) + "_btn", node);
  if (door.hasNew) redPoint(node.child("icon"), door.hasNew);
}

}  // namespace qel
