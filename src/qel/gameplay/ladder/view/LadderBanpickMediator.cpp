/*
 * Runs the choice of heroes for both players. The poster is built once, and refresh() redraws it
 * from _controller.choice() at each EVT_LADDER_PICK_HERO. A tap passes whyNot(), is noted in
 * _asked and goes out with pick(); the hero is marked only when the controller's data holds him.
 * _step remembers the step shown last, and EVT_LADDER_TEAMUP_START leads on to the loading view.
 */
#include "qel/gameplay/ladder/view/LadderBanpickMediator.h"

#include <algorithm>

#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/ladder/model/LentHeroes.h"
#include "qel/gameplay/ladder/view/LadderViews.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

bool holds(const std::vector<std::string>& list, const std::string& id) {
  return std::ranges::find(list, id) != list.end();
}

}  // namespace

void LadderBanpickMediator::enterWithData() {
  begin();
  setText("main.my_name.name", world().get<Player>().getNickName());
  setText("main.player_name.name", rival().nickname);
  mapEvent(EVT_LADDER_PICK_HERO, [this](const auto&) {
    // This event also tells of the rival's choices, so only confirmed heroes are removed.
    const LadderChoice& choice = _controller.choice();
    // Has to run before refresh(), which sets _step to the new step. After it the steps would be
    // equal, and taps of the old step would stay and count against the new one.
    std::erase_if(_asked, [&](const std::string& id) {
      return choice.step != _step || holds(choice.out, id) || holds(ownPicks(), id);
    });
    refresh();
  });
  mapEvent(EVT_BECOME_ACTIVE, [this](const auto&) { askTime(); });
  mapEvent(EVT_LADDER_TEAMUP_START, [this](const auto&) { switchView(kLadderLoadingView); });
  // Creates the cells that refresh() goes through, so it comes first.
  build();
  countDown(_controller.choice().seconds,
            [this](int left) { setText("main.clock.Text_time", std::to_string(std::max(0, left))); });
  refresh();
  askTime();
}

/// Asks the server for the time, because the client may have been in the background.
void LadderBanpickMediator::askTime() {
  // If the step lasts 30 seconds and 12 have passed, the clock goes to 18.
  if (!_controller.choice().heroes.empty())
    _controller.requestPickTime(bind([this](int passed) { setSecondsLeft(_controller.choice().seconds - passed); }));
}

void LadderBanpickMediator::build() {
  const LentHeroes heroes(world());
  Node& poster = child("main.poster");
  for (const std::string& id : heroes.sortedForTeam(heroes.all())) {
    Node& hero = poster.add(child("hero").clone()).setName(id);
    showHead(hero.child("head"), id);
    hero.child<Label>("who").setText(heroes.nameOf(id));
    onTap(hero, [this, id] {
      if (const std::string why = whyNot(id); !why.empty()) return showTip(why);
      // Taps that aren't confirmed yet count, too: with 2 choices left and 1 in _asked, one more
      // tap is taken, and the next is ignored without a tip.
      if (_controller.choice().left <= static_cast<int>(_asked.size()) || holds(_asked, id)) return;
      _asked.push_back(id);
      get<Audio>().play("Se_Click_Pickup");
      _controller.pick(id);
    });
  }
}

/// A text that says why the hero can't be chosen; "" when he can.
std::string LadderBanpickMediator::whyNot(const std::string& hero) const {
  const LadderChoice& choice = _controller.choice();
  // Checked first, so while no choice is left, a tap on any hero gives the same answer.
  if (choice.left == 0) return text("Ladder_TheyChoose", Value::map({{"name", rival().nickname}}));
  const Value who = Value::map({{"hero", LentHeroes(world()).nameOf(hero)}});
  return holds(choice.out, hero) ? text("Ladder_Gone", who) : holds(ownPicks(), hero) ? text("Ladder_Yours", who) : "";
}

void LadderBanpickMediator::refresh() {
  const LadderChoice& choice = _controller.choice();
  // Stores the new step and compares the old one, so the clock restarts once per step and not at
  // each event within it.
  if (std::exchange(_step, choice.step) != choice.step) {
    setSecondsLeft(choice.seconds);
    setText("main.clock.Text_time", std::to_string(choice.seconds));
  }
  const std::string rivalName = rival().nickname;
  // With pick 2 and no ban, Ladder_Pick is shown at left 2 and Ladder_PickMore at left 1.
  const char* what = choice.ban ? "Ladder_Ban" : choice.left < choice.pick ? "Ladder_PickMore" : "Ladder_Pick";
  setText("main.clock.Text_step", choice.left > 0 ? text(what, Value::map({{"num", choice.left}}))
                                                  : text("Ladder_PickWait", Value::map({{"name", rivalName}})));
  setText("main.told.Text_rival", text(holds(choice.done, rival().rid) ? "Ladder_Chosen" : "Ladder_Thinking"));
  const std::vector<std::string> own = ownPicks();
  for (const auto& hero : child("main.poster").children()) {
    const bool gone = holds(choice.out, hero->name()), taken = holds(own, hero->name());
    hero->child("gone").setVisible(gone);
    hero->child("chosen").setVisible(taken);
    // Heroes out of the game are the darkest. While the player has to wait, the others are dimmed,
    // too, except his own.
    hero->child("head").setOpacity(gone ? 110 : choice.left > 0 || taken ? 255 : 170);
  }
  showPicks(child("main.myTeam"), own);
  showPicks(child("main.otherTeam"), rivalPicks());
  showRoles();
}

void LadderBanpickMediator::showPicks(Node& places, const std::vector<std::string>& picks) {
  // Never fewer places than picks, so the index below stays in range. A place that already has the
  // hero's name keeps its picture.
  const int most = std::max(_controller.choice().most, static_cast<int>(picks.size()));
  while (static_cast<int>(places.children().size()) < most) places.add(child("pick").clone());
  for (std::size_t i = 0; i < picks.size(); ++i) {
    Node& pick = *places.children()[i];
    if (pick.name() == picks[i]) continue;
    showHead(pick, picks[i]);
    pick.setName(picks[i]);
  }
}

/// Shows how many tanks, damage dealers and helpers the player has chosen.
void LadderBanpickMediator::showRoles() {
  const LentHeroes heroes(world());
  const std::vector<std::string> own = ownPicks();
  for (const std::string_view role : {HeroType::kTank, HeroType::kDPS, HeroType::kGank}) {
    const auto count =
        std::ranges::count_if(own, [&](const std::string& id) { return heroes.row(id)["Type"].view() == role; });
    // The text of the role is also the name of its node.
    setText("edges.roles." + std::string(role), std::to_string(count));
  }
}

}  // namespace qel
