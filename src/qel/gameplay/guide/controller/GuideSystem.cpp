#include "qel/gameplay/guide/controller/GuideSystem.h"

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/mailbox/api.h"
#include "qel/gameplay/task/api.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

constexpr float kBreath = 0.4f;  // seconds between the last popup and the first word

std::string homeKey(const Value& guide) { return "home." + guide["Entrance"].text(); }

}  // namespace

GuideSystem::GuideSystem(Client& client) : Actor(client) {
  keep(client.guideTargets().onSignal([this](const std::string& signal) {
    // Whoever comes home hears the news first; a tutorial waits until the last of it is closed. After a reward and a
    // new level it begins wherever the player is, and goes home.
    const bool atHome = signal == "enter_home_view" || signal == "exit_newsystem_view";
    if (!atHome && signal != "exit_playerlevelup_view" && signal != "close_getReward_view") return;
    _waiting = this->client().stage().scheduler().after(kBreath, [this, atHome] { begin(atHome); });
  }));
  StoryDirector& director = get<StoryDirector>();
  mapEvent(EVT_MAINTEAM_CHANGE_SUCC,
           [&director](const auto&) { director.getGuideAgent().saveGuideStep({"guide_main_embattle"}); });
  director.setCheck("hasNewSystem", [](StoryContext&, const Value&) {
    return false;  // it begins after the news
  });
}

/// Whoever can't pay what a tutorial begins with would learn nothing but that.
bool GuideSystem::canPay(const Value& needs) const {
  for (const auto& [id, amount] : needs.members())
    if (world().get<Bag>().count(id) < amount.integer()) return false;
  return true;
}

bool GuideSystem::isDue(const Value& guide) const {
  return SystemKeeper(world()).isUnlock(guide["Unlock"].view()) && canPay(guide["Needs"]) &&
         (!guide["Camp"].integer() || !world().get<Player>().getGroupId().empty()) &&  // nobody is hurried into one
         (!guide["Club"].integer() || get<ClubSystem>().getHasJoinClub()) &&
         !get<StoryDirector>().getGuideAgent().isSaved(guide["Id"].text());
}

std::vector<std::string> GuideSystem::checkLevelUpGuide() const {
  std::vector<std::string> due;
  if (get<StoryDirector>().getGuideAgent().isOff()) return due;
  for (const std::string& id : world().config().getKeysOfTable("Guide"))
    if (isDue(world().config().getRecordById("Guide", id))) due.push_back(id);
  return due;
}

bool GuideSystem::isQuiet() const {
  if (!client().hasScene()) return false;
  QelSceneMediator& scene = client().scene();
  const StoryDirector& director = get<StoryDirector>();
  const bool fights = dynamic_cast<const BattleScreen*>(scene.topView()) != nullptr;
  return scene.settled() && !fights && scene.popups().getViewCount() == 0 && !director.getGuideAgent().isGuiding() &&
         !director.getStoryAgent().isRunning();
}

/// One at a time: the next one waits until the player comes home again.
void GuideSystem::begin(bool atHome) {
  pointAtDetours();
  if (!isQuiet()) {
    // A poster hangs over the home screen: the tutorial begins when it is closed.
    if (client().hasScene() && client().scene().getTopViewName() == kHomeView.name &&
        client().scene().popups().getViewCount() > 0)
      _waiting = client().stage().scheduler().after(kBreath, [this, atHome] { begin(atHome); });
    return;
  }
  // News are told at home, too, and come first. Whoever takes one reward after the other is not called away from it.
  const std::string top = client().scene().getTopViewName();
  const bool taking = top == kTaskView.name || top == kMailboxView.name;
  if (top != kHomeView.name && (atHome || taking || hasNewFunctions(client()))) return;
  const std::vector<std::string> due = checkLevelUpGuide();
  if (due.empty()) return;
  get<StoryDirector>().getGuideAgent().trigger({due.front()});
}

/// What has no entrance of its own at home is shown on the way to it, and a tap leads straight there.
void GuideSystem::pointAtDetours() const {
  for (const std::string& id : world().config().getKeysOfTable("Guide")) {
    const Value& guide = world().config().getRecordById("Guide", id);
    const bool detour = !guide["Target"].view().empty();
    Node* entrance = detour ? client().guideTargets().find(homeKey(guide)) : nullptr;
    if (entrance)
      client().guideTargets().setClickEnv(guide["Target"].view(), *entrance,
                                          bind([this, way = guide["Opens"].text()] { openLink("view://" + way); }));
  }
}

std::vector<std::string> checkLevelUpGuide(Client& client) { return client.get<GuideSystem>().checkLevelUpGuide(); }

}  // namespace qel
