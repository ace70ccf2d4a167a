/*
 * Draws the mask halls a page at a time, and holds helpers that draw faces and halls, which
 * HeritagePopups.h declares for other screens. Entering loads the pages, counts those that the
 * player's level opens and picks one to start on. From then on refresh() draws whatever `_page`
 * points at, straight from the hall models. Taps turn the page, open another screen or ask
 * HeritageSystem to unlock a hall. `_pages` is filled only by enterWithData, so the other methods
 * need it to have run.
 */
#include "qel/gameplay/heritage/view/HeritageMainMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"
#include "qel/gameplay/rank/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

constexpr int kHallsPerPage = 3;

}  // namespace

std::string hallPicture(const HeritageHallModel& hall) {
  // The last digit of the id picks the picture: 1 gives index 0, "maskDragon", and 5 gives (5 - 1)
  // % 4 = 0, the same again.
  constexpr const char* kMasks[] = {"maskDragon", "maskWolf", "maskBear", "maskTurtle"};
  return kMasks[(hall.getId().back() - '1') % 4];
}

std::string maskKind(World& world, const HeritageHero* mask) {
  if (!mask) return world.strings().get("Heritage_Empty");
  // The config row holds a text key and not the name itself, so it takes two lookups.
  return world.strings().get(world.config().row<"HeritageHeroGroup">(mask->getGroup())["GroupName"].view());
}

void showFace(Node& place, const std::string& heroId) {
  // The portrait takes its size from the width alone; the height only serves to centre it. A call
  // adds a portrait and doesn't remove an earlier one.
  const Size size = place.size();
  place.add(makePortrait(heroId, size.width)).setPosition(size.width / 2, size.height / 2);
}

void paintMask(Node& face, const HeritageHero* mask) {
  const bool night = mask && mask->getGroup() == "Night";
  // The default transform also takes the blue off a face that showed a night mask before.
  face.setColorTransform(night ? ColorTransform{{0.5f, 0.55f, 0.7f, 1}, {0.04f, 0.08f, 0.3f, 0}} : ColorTransform());
}

void HeritageMainMediator::enterWithData(const OpenHeritage& data) {
  _pages = get<HeritageSystem>().getPageList();
  const int level = get<DevelopSystem>().getPlayerLevel();
  // The last page whose lock hall is within the level sets the count: with visual levels 10, 30
  // and 50, a player at level 35 sees two pages. If none fits, the count stays 1.
  for (std::size_t i = 0; i < _pages.size(); ++i)
    if (get<HeritageSystem>().getHallById(_pages[i].lockHeritageId)->getVisualLevel() <= level)
      _pageCount = static_cast<int>(i) + 1;
  // Has to follow the loop above, because firstPage() searches only the first `_pageCount` pages.
  _page = firstPage();
  showTopInfo(*this, text("Heritage_Title"), {CurrencyIdKind::kPower, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  onTap("leftbtn", [this] { turnPage(-1); });
  onTap("rightbtn", [this] { turnPage(1); });
  onTap("bottom.rulebtn", [this] { popup(kHeritageHelpTipView); });
  onTap("bottom.rankbtn", [this] { push(kHeritageRankView); });
  onTap("bottom.serverbtn", &HeritageMainMediator::openTasks);
  for (int place = 1; place <= kHallsPerPage; ++place)
    onTap("hall" + std::to_string(place), [this, place] { onClickHall(place); });
  setClickEnv("heritageMainView.heritage_btn", "hall1");
  // The reply to an unlock request only plays an animation, so the hall's new look has to come
  // from a refresh() such as this one.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeritageMainMediator::refresh);
  refresh();
  for (int place = 1; place <= kHallsPerPage; ++place)
    Movements::slideIn(child("hall" + std::to_string(place)), {0, -120}, 0.08f * static_cast<float>(place));
  if (data.enterActivityView) openTasks();
}

int HeritageMainMediator::firstPage() const {
  const HeritageSystem& halls = get<HeritageSystem>();
  // Gives the first visible page with a wanted hall. It gives 1 both for a match on page 1 and for
  // no match, which is why the tests below go on to the next wish unless they get more than 1.
  const auto pageWith = [&](const std::function<bool(const std::string&)>& wanted) {
    for (int page = 1; page <= _pageCount; ++page) {
      const auto& list = _pages[static_cast<std::size_t>(page - 1)].hallList;
      if (std::ranges::any_of(list, wanted)) return page;
    }
    return 1;
  };
  const auto is = [&](HeritageHallState state) {
    // `state` is captured by value, since the returned lambda is used after this call has ended.
    return [&halls, state](const std::string& id) { return halls.getHallById(id)->getStatus() == state; };
  };
  if (const int news = pageWith([&](const std::string& id) { return halls.hasHallRedPoint(id); }); news > 1)
    return news;
  if (const int ready = pageWith(is(HeritageHallState::kCanUnLock)); ready > 1) return ready;
  // A hall that is ready to unlock can match here only on page 1, because a first match further on
  // has already returned. Otherwise this finds the first unlocked hall.
  return pageWith(
      [&](const std::string& id) { return halls.getHallById(id)->getStatus() != HeritageHallState::kLock; });
}

void HeritageMainMediator::refresh() {
  const auto& list = _pages[static_cast<std::size_t>(_page - 1)].hallList;
  for (int place = 1; place <= kHallsPerPage; ++place) {
    // Places count from 1 and the list from 0. On a page with two halls, place 3 is hidden and
    // never looked up, as that would read past the end.
    const bool there = static_cast<std::size_t>(place) <= list.size();
    child("hall" + std::to_string(place)).setVisible(there);
    if (there) showHall(place, *get<HeritageSystem>().getHallById(list[static_cast<std::size_t>(place - 1)]));
  }
  child("leftbtn").setVisible(_page > 1);
  child("rightbtn").setVisible(_page < _pageCount);
  setText(
      "bottom.value",
      GameStyle::amountText(static_cast<std::int64_t>(get<HeritageSystem>().getHeritageHallListOj().getTotalValue())));
  child("bottom.serverbtn").setVisible(get<HeritageSystem>().isActivityOpen());
}

void HeritageMainMediator::showHall(int place, const HeritageHallModel& hall) {
  Node& shown = child("hall" + std::to_string(place));
  const HeritageHallState state = hall.getStatus();
  // Any state but these two is drawn as locked. The same three nodes serve every page, so each
  // part is set for every state; a part left out would keep the look of the hall shown there
  // before.
  const bool open = state == HeritageHallState::kUnLock, ready = state == HeritageHallState::kCanUnLock;
  shown.child("spill").setVisible(open);
  shown.child<Cutout>("house").setCutout(hallPicture(hall));
  shown.child("house").setGray(!open && !ready);
  shown.child("ribbon").setVisible(ready);
  shown.child("planks").setVisible(!open && !ready);
  // The title's style has to match the look of the sign that it stands on, so both depend on
  // `ready`.
  const Surface paper = ready ? Surface::Lit : Surface::Night;
  shown.child<Panel>("sign").setLook(ready ? "lit" : "night flat");
  shown.child("sign.lock").setVisible(!open && !ready);
  shown.child<Label>("sign.title").setText(hall.getHallName());
  shown.child<Label>("sign.title").setStyle(Skin::text("heading 22", paper));
  shown.child("sign.value").setVisible(open);
  shown.child<Label>("sign.value").setText(GameStyle::amountText(static_cast<std::int64_t>(hall.getTotalValue())));
  shown.child("sign.level").setVisible(!open && !ready);
  // Only a locked hall shows this line: the level that it needs, or "later" wording if the hall
  // isn't open at all yet.
  shown.child<Label>("sign.level")
      .setText(hall.getIsOpen() ? text("Hero_LevelNum", Value::map({{"level", hall.getUnlockLevel()}}))
                                : text("Heritage_Later"));
  shown.child("sign.news").setVisible(get<HeritageSystem>().hasHallRedPoint(hall.getId()));
}

void HeritageMainMediator::onClickHall(int place) {
  // The index isn't checked, so `place` must be one that refresh() has filled for this page.
  const std::string id = _pages[static_cast<std::size_t>(_page - 1)].hallList[static_cast<std::size_t>(place - 1)];
  const HeritageHallModel& hall = *get<HeritageSystem>().getHallById(id);
  if (hall.getStatus() == HeritageHallState::kUnLock) return push(kHeritageHallView, {id});
  if (hall.getStatus() == HeritageHallState::kLock) {
    get<Audio>().play("Se_Ty_Error");
    child("hall" + std::to_string(place)).run(rock());
    return showTip(hall.getIsOpen() ? text("Heritage_UI2", Value::map({{"level", hall.getUnlockLevel()}}))
                                    : text("Item_PleaseWait"));
  }
  // What is left is a hall that can be unlocked. The request gets the id, and the callback keeps
  // its own copy, because the page may change before the reply.
  get<HeritageSystem>().requestUnLockHeritage(id, bind([this, place, id] {
                                                const auto& list = _pages[static_cast<std::size_t>(_page - 1)].hallList;
                                                // If the player has turned the page meanwhile, this
                                                // place shows another hall, so nothing is played.
                                                if (std::ranges::find(list, id) == list.end()) return;
                                                get<Audio>().play("Se_Effect_Unlock");
                                                // Holds turnPage() back for half a second, or the
                                                // moving place would suddenly show a hall of another
                                                // page.
                                                _isAnimating = true;
                                                Movements::pop(child("hall" + std::to_string(place)));
                                                after(0.5f, [this] { _isAnimating = false; });
                                              }));
}

void HeritageMainMediator::turnPage(int step) {
  if (_isAnimating) return;
  // At either end the page stays: from page 1, a step of -1 gives 0, which is raised to 1. The
  // bounds are in order because `_pageCount` is never below 1.
  _page = std::clamp(_page + step, 1, _pageCount);
  refresh();
  // The sign of `step` makes the street slide in from opposite sides for back and forward.
  Movements::slideIn(child("street"), {step * 220.0f, 0});
}

void HeritageMainMediator::openTasks() {
  // The popup opens only when the tasks have arrived, since it gets them as its data.
  get<HeritageSystem>().requestGetHeritageTask(
      bind([this](const std::vector<HeritageTask>& tasks) { popup(kHeritageActivityTipView, {tasks}); }));
}

}  // namespace qel
