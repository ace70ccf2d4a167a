/*
 * Shows a page of perks as points joined by threads, with a card for the chosen perk. Levels and
 * states are read through new MythGrow objects at each drawing, so the view itself remembers
 * little more than the page, the chosen place and the perk just learnt. Tabs lead to showPage(),
 * taps on points to choose(), and a learnt perk comes back through onSkillDevelopSucc(), which
 * draws everything again. Places count from 1, while the lists behind them count from 0.
 */
#include "qel/gameplay/myth/view/MythGrowMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/PaperString.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/guide/GuideBookSystem.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/gameplay/myth/view/MythViews.h"
#include "qel/utils/Audio.h"
#include "qel/utils/TabController.h"

namespace qel {
namespace {
// Seconds that the thread to a perk takes to appear when the perk was just learnt.
constexpr float kThreadSeconds = 0.4f;

/// The path of a perk's button. The nodes around it take no taps.
std::string pointPath(int place) { return "main.grownode.point" + std::to_string(place) + ".point"; }
}  // namespace

void MythGrowMediator::enterWithData() {
  showTopInfo(*this, text("MYTH_Grow_title"));
  std::vector<Node*> tabs;
  for (int page = 1; page <= static_cast<int>(_pages.size()); ++page) {
    const std::string path = "tabs.tab_" + std::to_string(page);
    setText(path, _pages[static_cast<std::size_t>(page) - 1].name);
    tabs.push_back(&child(path));
    redPoint(path, [this, page] {
      const auto& perks = _pages[static_cast<std::size_t>(page) - 1].growList;
      // The open tab gets no red point, since its perks show their own.
      return page != _page &&
             std::ranges::any_of(perks, [this](const std::string& id) { return MythGrow(world(), id).canActive(); });
    });
  }
  const GuideBookSystem& book = get<GuideBookSystem>();
  child("guideBookBtn").setVisible(book.isOpen());
  redPoint("guideBookBtn", [&book] { return book.hasNew(); });
  onTap("guideBookBtn", [&book] { book.tryEnter("GuideBookC8"); });
  child("perk_panel.add_btn").setVisible(_system.getMythGame().isOpen());
  onTap("perk_panel.add_btn", [this] { popup(kMythBuyPerksView); });
  onTap("main.grow.develop_btn",
        [this] { _system.requestLearn(page().growList[static_cast<std::size_t>(_chosen) - 1]); });
  // Handlers are bound to places and not to perks, so the same points serve all pages. They are
  // made for as many places as the page that is current here has, so no other page may have more
  // perks, and _page must be valid already.
  for (int place = 1; place <= static_cast<int>(page().growList.size()); ++place) {
    onTap(pointNode(place), [this, place] { choose(place); });
    redPoint(pointNode(place), [this, place] {
      return MythGrow(world(), page().growList[static_cast<std::size_t>(place) - 1]).canActive();
    });
    greenPoint(pointPath(place), [this, place] {
      return MythGrow(world(), page().growList[static_cast<std::size_t>(place) - 1]).canUpLv();
    });
  }
  mapEvent(EVT_MYTH_LEARNSKILL_SUCC, &MythGrowMediator::onSkillDevelopSucc);
  mapEvent(EVT_MYTH_BUY_PERKS_SUCCESS, [this](const None&) {
    refresh();
    refreshRedPoints();
  });
  _tabs = &autoManageObject(std::make_unique<TabController>(client(), std::move(tabs), [this](int tab) {
    showPage(tab);
    return true;
  }));
  // This comes last because the first drawing happens through showPage(); nothing above calls
  // refresh() directly.
  _tabs->selectTabByTag(1);
}

// The points to tap are registered before the notice goes out, so that whoever waits for it finds
// them.
void MythGrowMediator::didFinishLaunching() {
  setClickEnv("myth.grow_point1", pointNode(1), [this] { choose(1); });
  setClickEnv("myth.develop_btn", "main.grow.develop_btn");
  notifyWaiting("enter_myth_grow_view");
}

/// First shows the details of a perk that can be learnt now.
void MythGrowMediator::showPage(int shown) {
  // Must be set first, because page() and the red points of the tabs depend on it.
  _page = shown;
  const auto& perks = page().growList;
  const auto next =
      std::ranges::find_if(perks, [this](const std::string& id) { return MythGrow(world(), id).canActive(); });
  // If no perk can be learnt, the first one is chosen. A match at index 2 becomes place 3.
  _chosen = next == perks.end() ? 1 : static_cast<int>(next - perks.begin()) + 1;
  refresh();
  refreshRedPoints();
  client().stage().protect(child("main.grow.develop_btn"));
}

void MythGrowMediator::refresh() {
  setText("perk_panel.Text_perks_num",
          text("MYTH_Grow_Perks", Value::map({{"count", _system.getMythGame().getPerks()}})));
  // showLines() adds new threads with each call, so the old ones have to be removed before the
  // loop.
  child("main.grownode.lines").removeChildren();
  for (int place = 1; place <= static_cast<int>(page().growList.size()); ++place) {
    showPoint(place);
    showLines(place);
  }
  showDetail();
}

void MythGrowMediator::showPoint(int place) {
  const MythGrow grow(world(), page().growList[static_cast<std::size_t>(place) - 1]);
  const GrowPointState state = grow.getState();
  const bool learnt = state == GrowPointState::kActiveState, locked = state == GrowPointState::kLockState;
  const bool full = grow.getLevel() == grow.getMaxLevel();
  Node& node = pointNode(place);
  // The order of the checks matters: a full perk is also a learnt one and would otherwise get the
  // look of "sewOn".
  node.child<Cutout>("ring").setCutout(full ? "sewFull" : learnt ? "sewOn" : locked ? "sewDull" : "sewNext");
  node.child<Sprite>("icon").setPicture(Pictures::icon(grow.getIcon(), 42));
  node.child("icon").setGray(locked).setOpacity(locked ? 120 : 255);
  // The level is shown while there is something left to raise: 2 of 5 has a tag, 5 of 5 has none.
  node.child("tag").setVisible(learnt && !full);
  node.child<Label>("tag.level")
      .setText(text("MYTH_KEY_COUNT", Value::map({{"cur", grow.getLevel()}, {"max", grow.getMaxLevel()}})));
}

/// Shows the threads from all perks that this one requires: golden when both are learnt, light when this one can be.
void MythGrowMediator::showLines(int place) {
  const auto& perks = page().growList;
  const MythGrow grow(world(), perks[static_cast<std::size_t>(place) - 1]);
  for (const Value& needed : grow.getUnlockCondition().items()) {
    const auto from = std::ranges::find(perks, needed["id"].view());
    // A required perk that isn't on this page has no point here, so no thread is drawn to it.
    if (from == perks.end()) continue;
    const bool begun = MythGrow(world(), *from).getState() == GrowPointState::kActiveState;
    const char* look = !begun || grow.getState() == GrowPointState::kLockState ? "quiet"
                       : grow.getState() == GrowPointState::kActiveState       ? "gold"
                                                                               : "lit";
    Node& lines = child("main.grownode.lines");
    auto& line = lines.add(child(look).clone()).as<PaperString>();
    // The thread's node covers its parent exactly, so the middles measured in "main.grownode" fit
    // without conversion as long as "lines" covers that node too.
    line.setSize(lines.size()).setPosition(lines.size().width / 2, lines.size().height / 2);
    const Vec2 begin = pointMiddle(static_cast<int>(from - perks.begin()) + 1), end = pointMiddle(place);
    line.setPoints({begin, end});
    // Just the threads to the new perk grow; the others stand at full length at once. From (100,
    // 40) to (300, 40), a share of 0.5 ends the thread at (200, 40).
    if (place != _justLearnt) continue;
    line.run(progress(kThreadSeconds, [begin, end](Node& thread, float share) {
      thread.as<PaperString>().setPoints({begin, begin + (end - begin) * share});
    }));
  }
}

Node& MythGrowMediator::pointNode(int place) const { return child(pointPath(place)); }

// Goes through world coordinates, because the point lies deeper in the tree than "main.grownode",
// whose coordinates the threads and the selection mark use.
Vec2 MythGrowMediator::pointMiddle(int place) const {
  return child("main.grownode").fromWorld(pointNode(place).worldBounds().center());
}

void MythGrowMediator::choose(int place) {
  _chosen = place;
  // Choosing changes no perk, so the card and the mark are enough and the points needn't be drawn
  // again.
  showDetail();
  notifyWaiting("enter_grow_detail_view");
}

void MythGrowMediator::showDetail() {
  const MythGrow grow(world(), page().growList[static_cast<std::size_t>(_chosen) - 1]);
  child("main.grownode.selected").setPosition(pointMiddle(_chosen));
  const int level = grow.getLevel();
  const bool full = level == grow.getMaxLevel(), locked = !grow.isUnlock();
  Node& card = child("main.grow");
  card.child<Sprite>("icon").setPicture(Pictures::icon(grow.getIcon(), 84));
  setText("main.grow.name", grow.getName());
  card.child<Bar>("level").setSteps(grow.getMaxLevel());
  // At level 2 of 5 the bar stands at 40 percent. The highest level must not be 0.
  card.child<Bar>("level").setPercent(100.0f * static_cast<float>(level) / static_cast<float>(grow.getMaxLevel()));
  // Describes what the next level brings: at level 2 of 5 the text is for level 3. At the highest
  // level it stays with that one.
  setText("main.grow.words.desc", grow.getDesc(std::min(level + 1, grow.getMaxLevel())));

  std::string missing;
  // Takes the name of the first required perk that has no level yet. If there is none, the name
  // stays empty.
  for (const Value& needed : grow.getUnlockCondition().items())
    if (const MythGrow other(world(), needed["id"].view()); missing.empty() && other.getLevel() == 0)
      missing = other.getName();
  child("main.grow.locked").setVisible(locked);
  setText("main.grow.locked", text("Myth_Grow_Locked", Value::map({{"name", missing}})));
  Button& develop = card.child<Button>("develop_btn");
  // A locked perk hides the button, while a full one keeps it visible but disabled, with its own
  // words and no cost.
  develop.setVisible(!locked);
  develop.setEnabled(!full);
  develop.child("dust").setVisible(!full);
  setText("main.grow.develop_btn.what", text(full        ? "Myth_Grow_Full"
                                             : level > 0 ? "Myth_Grow_Raise"
                                                         : "Myth_Grow_Learn"));
  setText("main.grow.develop_btn.cost", full ? "" : GameStyle::amountText(grow.getCost()));
  GameStyle::setCostText(label("main.grow.develop_btn.cost"), grow.isPerksEnough());
}

void MythGrowMediator::onSkillDevelopSucc(const protocol::myth::LearntPerk& book) {
  const auto& perks = page().growList;
  for (const auto& [id, learnt] : book.skillBook) {
    const auto found = std::ranges::find(perks, id);
    // The answer may name perks of another page, which have no point to animate here.
    if (found == perks.end()) continue;
    const int place = static_cast<int>(found - perks.begin()) + 1;
    const bool first = learnt.level == 1;
    get<Audio>().play("Se_Effect_Common_Levelup");
    // Has to be set before refresh(), where showLines() reads it to decide which threads grow.
    if (first) _justLearnt = place;
    const Action swells = sequence({scaleTo(0.12f, 1.25f), scaleTo(0.3f, 1).eased(Ease::outBack)});
    // The swelling takes as long as the thread needs to arrive; after that the point shrinks to
    // 0.8 and springs back to its size.
    const Action sewnOn =
        sequence({scaleTo(kThreadSeconds, 1.5f), scaleTo(0.1f, 0.8f), scaleTo(0.3f, 1).eased(Ease::outBack)});
    pointNode(place).run(first ? sewnOn : swells);
  }
  refresh();
  refreshRedPoints();
  // Cleared after the drawing, or the next refresh() would let the same threads grow once more.
  _justLearnt = 0;
  showMythHint(*this, "myth_grow_guide", "NewbieGuide_Text_228", {240, view().size().height - 120});
}

}  // namespace qel
