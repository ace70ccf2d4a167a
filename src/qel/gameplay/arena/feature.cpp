/*
 * Connects the arenas to the rest of the game when it starts. arena() starts the Arena's system,
 * enters both arenas in Arenas, registers their views and adds the doors and the home screen's
 * entrance. Almost everything is handed over as callbacks that capture the client and fetch a
 * system when they run, so the client must outlive them. The doors' texts come from the state that
 * the systems hold, which a door's `ask` brings up to date.
 */
#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/arena/controller/ArenaGroupSystem.h"
#include "qel/gameplay/arena/controller/CampSystem.h"
#include "qel/gameplay/arena/controller/ContestDoors.h"
#include "qel/gameplay/arena/view/ArenaAwardMediator.h"
#include "qel/gameplay/arena/view/ArenaBuyTimeTipMediator.h"
#include "qel/gameplay/arena/view/ArenaChangeImageMediator.h"
#include "qel/gameplay/arena/view/ArenaEntranceMediator.h"
#include "qel/gameplay/arena/view/ArenaLoseResultMediator.h"
#include "qel/gameplay/arena/view/ArenaManifestoTipMediator.h"
#include "qel/gameplay/arena/view/ArenaMediator.h"
#include "qel/gameplay/arena/view/ArenaReportMediator.h"
#include "qel/gameplay/arena/view/ArenaWinTipMediator.h"
#include "qel/gameplay/arena/view/CampChooseMediator.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/home/api.h"
#include "story/StoryDirector.h"

namespace qel::features {
namespace {

/// A sample fight, to open the result popups without a battle.
ArenaResult sample(bool won) {
  ArenaReport report;
  report.reportId = "1";
  report.won = won;
  // Builds one side of the fight. `stands` marks the winner, who keeps 64 of 100 health, while the
  // loser has 0.
  const auto side = [](const char* name, const char* head, std::vector<std::string> heroes, bool stands, int before,
                       int rank) {
    ArenaReport::Side side;
    side.nickname = name;
    side.headImg = head;
    side.rid = name;
    side.level = 34;
    side.before = before;
    side.rank = rank;
    side.hpMax = 100;
    side.hp = stands ? 64 : 0;
    for (std::size_t i = 0; i < heroes.size(); ++i)
      side.heroes.push_back({.id = heroes[i], .pos = static_cast<int>(i) + 1, .left = stands && i != 2 ? 0.6 : 0.0});
    return side;
  };
  // A won sample moves the attacker from place 187 to 156, a lost one leaves him at 187.
  report.attacker = side("Hazel", "P001", {"H026", "H019", "H015", "H009", "H001", "H002"}, won, 187, won ? 156 : 187);
  report.defender = side("MidnightTea", "P014", {"H011", "H014", "H024", "H012", "H046", "H007"}, !won, 156, 187);
  // Only the lost sample has this seventh hero, whose wave is 0.
  if (!won) report.attacker.heroes.push_back({.id = "H016", .wave = 0});
  return {.fight = {.report = report}};
}

void addDoors(Client& client) {
  // Fills in what both arenas' doors have in common. Order, pictures, texts and reward are set by
  // the caller afterwards.
  const auto door = [&client](ArenaSystemType type) {
    // The callbacks below copy this small function, because it is local to a call that has ended
    // when they run. It looks the system up on each use, so building a door doesn't fetch it yet.
    const auto system = [&client, type]() -> ArenaSystem& { return arenaSystemOf(client, type); };
    ContestDoor door;
    door.id = ArenaKind::of(type).part;
    door.unlock = ArenaKind::of(type).unlock;
    door.state = [&client, system] {
      // The rest comes first, since tries are of no use between two seasons.
      if (system().isResting()) return client.world().strings().get("Arean_Text128");
      return client.get<ContestDoors>().triesText(system().getChallengeTime(), system().getMaxChallengeTime());
    };
    door.rank = [system] {
      // The place comes from the last reply. Until there is one above 0 the door shows no place.
      const int rank = system().getData().rank;
      return rank > 0 ? system().text("ArenaCurRank_Text", Value::map({{"rank", rank}})) : std::string();
    };
    door.now = [system] {
      return system().getArena().hasSeasonReward() ? system().text("Arena_PrizeWaits") : std::string();
    };
    // Refreshes the place and the rest, which `rank` and `state` read. The callback doesn't run
    // while the arena is closed to the player.
    door.ask = [system](std::function<void()> done) { system().requestGetMyRank(std::move(done)); };
    door.open = [system] { system().tryEnter(); };
    door.hasNew = [system] { return system().hasRedPoint(); };
    return door;
  };
  ContestDoor arena = door(ArenaSystemType::kArena);
  arena.order = 1;
  arena.icon = "arena";
  arena.scene = "jingjichang";
  arena.hero = "H049";
  arena.desc = "Arena_EnterDesc";
  arena.reward = [&client] {
    // While the player's data names no season, the row AS_1 stands in, so the door can still show
    // a reward.
    const std::string season = client.get<ArenaSystem>().getArena().data()["seasonId"].text();
    return client.world().config().row<"ArenaSeason">(season.empty() ? "AS_1" : season)["EntranceShow"].text();
  };
  client.get<ContestDoors>().add(std::move(arena));

  ContestDoor camp = door(ArenaSystemType::kGroupArena);
  camp.order = 9;
  camp.icon = "campArena";
  camp.scene = "tianqiao";
  camp.hero = "H016";
  camp.closeSwitch = "closeGroupArena";
  camp.desc = "GroupArena_EnterDesc";
  camp.reward = [&client] { return client.world().config().constant("Group_Arena_Reward_Show").text(); };
  camp.counted = false;
  // The same condition on the camp as in isOpen(), so a player without a camp doesn't see this
  // door at all.
  camp.canShow = [&client] { return !client.world().get<Player>().getGroupId().empty(); };
  client.get<ContestDoors>().add(std::move(camp));

  // Takes the place of the Camp Arena's door, with the same order, pictures and switch.
  // canChoose() needs an empty group id and the other door a set one, so the two never appear
  // together. It has no hasNew, so it never causes a red point.
  client.get<ContestDoors>().add({.id = "camps",
                                  .order = 9,
                                  .closeSwitch = "closeGroupArena",
                                  .name = "Camp_Door",
                                  .icon = "campArena",
                                  .scene = "tianqiao",
                                  .hero = "H016",
                                  .canShow = [&client] { return client.get<CampSystem>().canChoose(); },
                                  .state = [&client] { return client.world().strings().get("Camp_Once"); },
                                  .counted = false,
                                  .open = [&client] { client.get<CampSystem>().popup(kCampChooseView); }});
}

}  // namespace

void arena(Client& client) {
  // Started with the game, so that it hears when somebody attacks the player.
  client.startWith<ArenaSystem>();
  // Lets stories ask by this name whether an unread season rule is waiting. Only the Arena is
  // asked, not the Camp Arena.
  client.get<StoryDirector>().setCheck(
      "hasArenaTips", [&client](StoryContext&, const Value&) { return client.get<ArenaSystem>().hasArenaTips(); });
  // The return type has to be written out, because a lambda without one would return the system by
  // value instead of a reference to it.
  client.get<Arenas>().add(ArenaSystemType::kArena, [&client]() -> AnyArena& { return client.get<ArenaSystem>(); });
  client.get<Arenas>().add(ArenaSystemType::kGroupArena,
                           [&client]() -> AnyArena& { return client.get<ArenaGroupSystem>(); });
  ViewRegistry& views = client.views();
  // The entrance and the main screen carry the same unlock row as the button on the home screen.
  // The views below are registered without one.
  views.add<ArenaEntranceMediator>(kArenaEntranceView, "asset/ui/ArenaEntranceView.csb").unlock = "Arena_System";
  views.add<ArenaMediator>(kArenaView, "asset/ui/ArenaView.csb").unlock = "Arena_System";
  views.add<ArenaWinTipMediator>(kArenaWinResultView, "asset/ui/ArenaWinResultView.csb", sample(true));
  views.add<ArenaLoseResultMediator>(kArenaLoseResultView, "asset/ui/ArenaLoseResultView.csb", sample(false));
  views.add<ArenaBuyTimeTipMediator>(kArenaBuyTimeTipView, "asset/ui/ArenaBuyTimeTipView.csb");
  views.add<ArenaChangeImageMediator>(kArenaChangeImageView, "asset/ui/ArenaChangeImageView.csb");
  views.add<ArenaManifestoTipMediator>(kArenaManifestoTipView, "asset/ui/ArenaManifestoTipView.csb");
  views.add<ArenaAwardMediator>(kArenaAwardView, "asset/ui/ArenaAwardView.csb");
  views.add<ArenaReportMediator>(kArenaReportView, "asset/ui/ArenaReportView.csb");
  views.add<CampChooseMediator>(kCampChooseView, "asset/ui/CampChooseView.csb");
  addDoors(client);
  // The button leads to the screen with all contests, so its red point covers every unlocked door
  // shown there and not just the Arena's.
  client.get<HomeEntrances>().add({.id = "arena",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 200,
                                   .icon = "arena",
                                   .name = "Zhujiemian_PVP_Name",
                                   .unlock = "Arena_System",
                                   .open = [&client] { client.open(Route::to(kArenaEntranceView)); },
                                   .hasNew = [&client] { return client.get<ContestDoors>().hasRedPoint(); },
                                   .subtitle = {}});
}

}  // namespace qel::features
