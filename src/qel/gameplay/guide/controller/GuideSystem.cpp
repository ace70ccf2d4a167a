#include "qel/gameplay/guide/controller/GuideSystem.h"

#include <algorithm>
#include <array>
#include <functional>
#include <string_view>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ToastManager.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/sect/SectGrowth.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/myth/api.h"
#include "qel/gameplay/myth/model/MythGame.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

// Seconds between the last popup and the first text of a tutorial.
constexpr float kPauseBeforeTutorial = 0.4f;
// Seconds from the beginning of a tutorial to that of the next one.
constexpr double kBetweenTutorials = 15 * 60;
// The key of the custom data that says which tutorial was begun last.
constexpr const char* kLastBegunKey = "LastLesson";
// A value of the column "Club": the tutorial needs a club that takes part in the club arena. With 1 any club will do.
constexpr int kNeedsClubArena = 2;

std::string homeKey(RowOf<"Guide"> guide) { return "home." + guide["Entrance"].text(); }

// --- what players have found out without a tutorial

bool hasUpgradedSoul(World& world) {
  return !world.get<HeroSoulBag>().getSoulIds([](const HeroSoulItem& soul) { return soul.getLevel() > 1; }).empty();
}

bool hasUpgradedEquip(World& world) {
  const auto& heroes = world.get<HeroList>().getHeros();
  return std::ranges::any_of(heroes, [](const auto& entry) {
    const auto& pieces = entry.second->getEquips();
    return std::ranges::any_of(pieces, [](const auto& piece) { return piece->getLevel() > 1; });
  });
}

bool hasWonElitePoint(World& world) {
  const BaseStage* gala = world.get<Stages>().getStage(StageType::kElite);
  const BaseStageMap* first = gala ? gala->getMapByIndex(1) : nullptr;
  return first && first->getPointByIndex(1)->isPass();
}

bool hasMythPerk(World& world) { return world.get<PlayerSync>().part("mythData")["grow"].size() > 0; }

bool hasUpgradedPosture(World& world) {
  const auto& sects = world.get<SectList>().getSects();
  return std::ranges::any_of(sects, [](const auto& sect) {
    return std::ranges::any_of(sect->postures, [](const auto& posture) { return posture->getLevel() > 0; });
  });
}

// --- conditions that the rows of "Guide" can't name

/// The tutorial about souls (Shadows) needs a hero with an open place for one.
bool hasOpenSoulSlot(Client& client) {
  const auto& heroes = client.world().get<HeroList>().getHeros();
  return std::ranges::any_of(heroes,
                             [&](const auto& entry) { return client.get<HeroSoulSystem>().hasOpenSlot(entry.first); });
}

/// The tutorial about sects (Schools) upgrades the catalog once, unless that was done, and the first posture twice.
bool canPayForPostures(Client& client) {
  const Sect& school = SectGrowth(client.world()).nextToGrow();
  Amounts costs = school.catalog.getLevel() == 0 ? school.catalog.getUpgradeCostItem() : Amounts();
  for (const int level : {0, 1})
    for (Amount& cost : school.postures.front()->getUpgradeCostItem(level)) costs.push_back(std::move(cost));
  return client.world().get<Bag>().covers(costs);
}

// --- whether the screen of a tutorial is open today, which only the server knows

using Answer = std::function<void(bool open)>;

void askIfContestIsOpen(Client& client, std::string_view door, const std::function<bool()>& isOpen,
                        const Answer& answer) {
  for (const ContestDoor* one : client.get<ContestDoors>().shown())
    if (one->id == door) return one->ask([isOpen, answer] { answer(isOpen()); });
  answer(false);
}

/// The arena is closed between two seasons. The tutorial also waits while the player would almost certainly lose there.
void askIfArenaIsOpen(Client& client, const Answer& answer) {
  AnyArena& arena = arenaOf(client, ArenaSystemType::kArena);
  askIfContestIsOpen(
      client, "arena", [&arena] { return !arena.isResting(); },
      [&arena, answer](bool open) { open ? arena.askIfFair(answer) : answer(false); });
}

/// The club arena rests on Sundays, and is closed to small clubs.
void askIfClubArenaIsOpen(Client& client, const Answer& answer) {
  const auto& derby = client.get<ClubArenaSystem>();
  askIfContestIsOpen(
      client, "clubArena", [&derby] { return derby.getClubArena().takesPart && !derby.isResting(); }, answer);
}

/// The tutorial about perks begins at the screen with the maps, which can't be reached while a run is open.
void askIfPerksAreInReach(Client& client, const Answer& answer) {
  client.views().require(kMythMapView.name).tryEnter(client, {}, [&client, answer] {
    answer(!client.world().get<MythGame>().isOpen());
  });
}

/// This tutorial is for the first visit to the Moth Map, and for players who have left the tutorial on the very first
/// floor. All others know how to play, so the tutorial is noted as seen.
void askIfMythMapIsNew(Client& client, const Answer& answer) {
  if (client.world().get<MythGame>().isFirstEnter()) return answer(true);
  GuideAgent& guides = client.get<StoryDirector>().getGuideAgent();
  const auto markSeen = [&guides, answer] {
    guides.saveGuideStep({"mythGuide"});
    answer(false);
  };
  if (!guides.isSaved("guide_myth")) return markSeen();
  client.views().require(kMythMapView.name).tryEnter(client, {}, [&client, answer, markSeen] {
    const Value& reached = client.world().get<PlayerSync>().part("mythData");
    const bool isOnFirstFloor =
        client.world().get<MythGame>().isOpen() && reached["points"].empty() && reached["best"].empty();
    isOnFirstFloor ? answer(true) : markSeen();
  });
}

/// The conditions of one tutorial that its row in "Guide" can't name.
struct TutorialRules {
  std::string_view id;
  /// Whether the player has already done what the tutorial teaches. For other tutorials the feature itself notes that,
  /// with GuideAgent::saveGuideStep().
  bool (*isDone)(World&) = [](World&) { return false; };
  /// The step after which isDone() holds because of the tutorial itself, although more follows. A player who has closed
  /// the game there still gets the rest.
  const char* half = "";
  /// Whether the player can do and pay what the tutorial teaches.
  bool (*canFollow)(Client&) = [](Client&) { return true; };
  /// Asks whether the screen to which the tutorial leads is open today.
  void (*askIfOpen)(Client&, const Answer&) = [](Client&, const Answer& answer) { answer(true); };
};
constexpr TutorialRules kTutorialRules[] = {
    {.id = "equipGuide", .isDone = hasUpgradedEquip, .half = "guide_equip_levelup"},
    {.id = "eliteStageGuide", .isDone = hasWonElitePoint},
    {.id = "arenaGuide", .askIfOpen = askIfArenaIsOpen},
    {.id = "heroSoulGuide", .isDone = hasUpgradedSoul, .canFollow = hasOpenSoulSlot},
    {.id = "clubArenaGuide", .askIfOpen = askIfClubArenaIsOpen},
    {.id = "mythGuide", .askIfOpen = askIfMythMapIsNew},
    {.id = "mythPerkGuide", .isDone = hasMythPerk, .askIfOpen = askIfPerksAreInReach},
    {.id = "sectGuide", .isDone = hasUpgradedPosture, .canFollow = canPayForPostures}};

TutorialRules rulesOf(std::string_view id) {
  const auto* known = std::ranges::find(kTutorialRules, id, &TutorialRules::id);
  return known == std::end(kTutorialRules) ? TutorialRules() : *known;
}

}  // namespace

GuideSystem::GuideSystem(Client& client) : Actor(client) {
  keep(client.guideTargets().onSignal([this](const std::string& signal) {
    if (signal == "new_home_doors") return addShortcuts();
    noteVisit(signal);
    // Popups with news come first: a tutorial waits until the last of them is closed.
    constexpr std::array kMoments = {"enter_home_view", "exit_newsystem_view", "exit_playerlevelup_view",
                                     "close_getReward_view"};
    if (std::ranges::find(kMoments, signal) != kMoments.end())
      _waiting = this->client().stage().scheduler().after(kPauseBeforeTutorial, [this] {
        // Entrances that were added behind closed curtains can be found by now.
        addShortcuts();
        beginDue();
      });
  }));
  StoryDirector& director = get<StoryDirector>();
  mapEvent(EVT_MAINTEAM_CHANGE_SUCC,
           [&director](const auto&) { director.getGuideAgent().saveGuideStep({"guide_main_embattle"}); });
  director.setCheck("hasNewSystem", [](StoryContext&, const Value&) {
    // Tutorials begin only after all new functions were announced, so none is left at this point.
    return false;
  });
}

/// When the player visits a screen without help, the tutorial that leads there is noted as seen. Only tutorials count
/// that were open when the player was last at home: a tutorial that needs a camp could not begin before, if the player
/// chooses the camp on that very screen. Whoever follows the news of a new function, or the first hint of a tutorial,
/// has not found the screen by himself.
void GuideSystem::noteVisit(const std::string& signal) {
  if (isHeldByGuide(client())) return;
  GuideAgent& guides = get<StoryDirector>().getGuideAgent();
  const auto allOpen = [this] {
    std::vector<std::string> open = world().config().getKeysOfTable("Guide");
    std::erase_if(open, [this](const std::string& id) { return !isOpen(world().config().row<"Guide">(id)); });
    return open;
  };
  if (signal == "enter_home_view") _openAtHome = allOpen();
  if (signal == "follow_newsystem_view") _openAtHome.clear();
  for (const std::string& id : _openAtHome)
    if (world().config().row<"Guide">(id)["Behind"].view() == signal && id != guides.getCurrentScriptName())
      guides.saveGuideStep({id});
}

/// Whether the player can do and pay what the tutorial teaches.
bool GuideSystem::canFollow(RowOf<"Guide"> guide) const {
  for (const auto& [item, amount] : guide["Needs"].members())
    if (world().get<Bag>().count(item) < amount.integer()) return false;
  return rulesOf(guide["Id"].view()).canFollow(client());
}

bool GuideSystem::isOpen(RowOf<"Guide"> guide) const {
  const GuideAgent& guides = get<StoryDirector>().getGuideAgent();
  const TutorialRules rules = rulesOf(guide["Id"].view());
  return SystemKeeper(world()).isUnlock(guide["Unlock"].view()) &&
         // No tutorial makes the player choose a camp.
         (!guide["Camp"].integer() || !world().get<Player>().getGroupId().empty()) &&
         (!guide["Club"].integer() || get<ClubSystem>().getHasJoinClub()) &&
         (guide["Club"].integer() != kNeedsClubArena ||
          world().get<PlayerSync>().part("playerClubArena").has("league")) &&
         !guides.isSaved(guide["Id"].text()) && (!rules.isDone(world()) || guides.isSaved(rules.half));
}

std::vector<std::string> GuideSystem::checkLevelUpGuide() const {
  std::vector<std::string> due;
  if (client().clock().seconds() < _pauseEndsAt || get<StoryDirector>().getGuideAgent().isOff()) return due;
  std::vector<std::string> tutorials = world().config().getKeysOfTable("Guide");
  const Value last = get<CustomDataSystem>().getValue(PrefixType::kGlobal, kLastBegunKey);
  if (const auto begun = std::ranges::find(tutorials, last.view()); begun != tutorials.end())
    std::ranges::rotate(tutorials, begun + 1);
  for (const std::string& id : tutorials)
    if (const auto guide = world().config().row<"Guide">(id);
        !_closed.contains(id) && isOpen(guide) && canFollow(guide))
      due.push_back(id);
  return due;
}

/// Begins a tutorial that is due, but only on the home screen, so that it interrupts nothing else.
void GuideSystem::beginDue() {
  if (!client().hasScene() || client().scene().getTopViewName() != kHomeView.name) return;
  const bool reads = get<ToastManager>().isPlaying();
  if (isQuiet(client()) && !reads) {
    _closed.clear();
    return beginFirstOpen(checkLevelUpGuide());
  }
  // Tries again later while a popup or a tip lies over the home screen.
  if (reads || client().scene().popups().getViewCount() > 0)
    _waiting = client().stage().scheduler().after(kPauseBeforeTutorial, [this] { beginDue(); });
}

/// Begins the first of these tutorials whose screen is open. The next tutorial waits until the player comes home again.
void GuideSystem::beginFirstOpen(std::vector<std::string> due) {
  if (due.empty()) return;
  const std::string id = due.front();
  due.erase(due.begin());
  rulesOf(id).askIfOpen(client(), bind([this, id, due = std::move(due)](bool open) {
                          if (!open) {
                            _closed.insert(id);
                            return beginFirstOpen(due);
                          }
                          if (client().scene().getTopViewName() != kHomeView.name || !isQuiet(client())) return;
                          _pauseEndsAt = client().clock().seconds() + kBetweenTutorials;
                          get<CustomDataSystem>().setValue(PrefixType::kGlobal, kLastBegunKey, id);
                          get<StoryDirector>().getGuideAgent().trigger({id});
                        }));
}

/// Some tutorials lead to a view that has no entrance on the home screen. They point at the entrance of another view on
/// the way, and a tap on this entrance then opens the wanted view directly.
void GuideSystem::addShortcuts() const {
  for (const std::string& id : world().config().getKeysOfTable("Guide")) {
    const auto guide = world().config().row<"Guide">(id);
    const bool hasShortcut = !guide["Target"].view().empty();
    Node* entrance = hasShortcut ? client().guideTargets().find(homeKey(guide)) : nullptr;
    if (entrance)
      client().guideTargets().setClickEnv(guide["Target"].view(), *entrance,
                                          bind([this, way = guide["Opens"].text()] { openLink("view://" + way); }));
  }
}

std::vector<std::string> checkLevelUpGuide(Client& client) { return client.get<GuideSystem>().checkLevelUpGuide(); }

}  // namespace qel
