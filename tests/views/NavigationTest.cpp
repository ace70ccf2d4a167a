#include <gtest/gtest.h>

#include <cctype>
#include <map>

#include "common/Log.h"
#include "engine/Stage.h"
#include "qel/base/AlertView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/arena/controller/ContestDoors.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/home/api.h"
#include "support/ExperiencedPlayer.h"
#include "support/NotEmpty.h"
#include "views/Moments.h"

namespace qel {
namespace {

class Navigation : public testing::Test {
 protected:
  /// The name of the popup in front, or else of the view.
  std::string currentView() {
    QelSceneMediator& scene = ann.client().scene();
    if (const auto* popup = scene.popups().top()) return popup->getViewName();
    return scene.topView() ? scene.topView()->getViewName() : "";
  }
  /// Presses Back until this view is reached. That also closes popups and lessons on the way.
  void leaveTo(const std::string& place) {
    for (int i = 0; i < 30 && currentView() != place; ++i) {
      ann.client().stage().key(Key::Back);
      ann.run(0.8);
    }
    ASSERT_EQ(currentView(), place);
  }

  ExperiencedPlayer ann;
};

TEST_F(Navigation, EntrancesAtHomeLeadInAndBack) {
  ann.open(kHomeView).run(1);
  const auto& entrances = ann.client().get<HomeEntrances>();
  using Place = HomeEntrance::Place;
  for (const Place place : {Place::Left, Place::Right, Place::Bottom, Place::Main})
    for (const HomeEntrance* entrance : notEmpty(entrances.at(place))) {
      SCOPED_TRACE(entrance->id);
      leaveTo("homeView");
      entrances.enter(*entrance);
      ann.run(2);
      EXPECT_NE(currentView(), "homeView");
    }
  leaveTo("homeView");
}

TEST_F(Navigation, EntrancesOfContestsLeadInAndBack) {
  // Leave out digits, because clocks change by themselves.
  const auto words = [this] {
    std::vector<std::string> all = ann.texts();
    for (std::string& text : all) std::erase_if(text, [](unsigned char letter) { return std::isdigit(letter); });
    return all;
  };
  ann.open(kArenaEntranceView).run(1);
  for (const ContestDoor* door : notEmpty(ann.client().get<ContestDoors>().shown())) {
    SCOPED_TRACE(door->id);
    leaveTo("ArenaEntranceView");
    const std::vector<std::string> before = words();
    door->open();
    ann.run(0.5);
    EXPECT_NE(words(), before) << "neither a way in nor a word why not";
    ann.run(1.5);
  }
  leaveTo("ArenaEntranceView");
}

/// Players who press Back again and again must get out of every popup.
TEST_F(Navigation, TheBackKeyClosesEachPopup) {
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  for (const ViewInfo* info : notEmpty(ann.client().views().all())) {
    // In these popups the player has to decide something first.
    if (info->kind != ViewKind::Popup || info->name == "PotentialTreasureShowRewardView" ||
        info->name == "mythChooseReviveView")
      continue;
    ann.client().scene().popups().closeAllPopups();
    ann.run(0.5);
    const moments::Moment* moment = moments::find(info->name);
    moments::open(ann, *info, moment);
    EXPECT_EQ(ann.run(1).viewName(), info->name) << "it never opened";
    // The popup is opened below another one, so that Back comes without a look at it. Some popups show several things
    // one after another.
    ann.client().scene().showPopup(Route::to(kAlertView, {.content = "It rains.", .sureBtn = true}), {}, {});
    ann.run(1);
    for (int i = 0; i < 5 && (i == 0 || currentView() == info->name); ++i) {
      ann.client().stage().key(Key::Back);
      ann.run(0.45);
    }
    EXPECT_NE(currentView(), info->name);
    if (moment && moment->leave) moment->leave(ann);
  }
  Log::setSink({});
}

TEST_F(Navigation, ACallForADuelLeavesPopupsTheirClosingButton) {
  ann.open(kHomeView).run(1);
  ann.client().get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Who?"}}));
  for (const char* popup : {"stagePointDetailView", "HeroInnerAttrView", "mythDpRewardView"}) {
    ann.open(popup).run(1).tap("btn_close").run(0.5);
    EXPECT_NE(currentView(), popup);
    EXPECT_TRUE(ann.shows("Your call is out")) << popup;
  }
}

/// Both keys go on from popups that only tell something. The space bar never chooses, pays or writes anything.
TEST_F(Navigation, EnterAndTheSpaceBarCloseOnlyNews) {
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  std::map<std::string, bool, std::less<>> goesOn;
  for (const char* news :
       {"playerLevelupView", "buyGoldSuccView", "NewHeroView", "campWarGuideView", "InfiniteTowerWinView",
        "getRewardView", "rewardBoxView", "recruitShowHeroView", "GetHeroSoulShowTipView", "newFunctionView",
        "stageWinView", "NewStageLoseView", "ArenaWinResultView", "ladderResultView", "mainStageWipeView",
        "recruitHeroDiamondResultView", "mythRuleView", "ClubArenaRuleView"})
    goesOn[news] = true;
  for (const char* question : {"alertView", "buyEnergyView", "ShopBuyView", "FriendPvpInvitePopView", "CampMiniMapView",
                               "stageAnswerTipView", "ClubNameView", "chatMainView"})
    goesOn[question] = false;
  for (const ViewInfo* info : notEmpty(ann.client().views().all())) {
    const auto expected = goesOn.find(info->name);
    if (info->kind != ViewKind::Popup && expected == goesOn.end()) continue;
    for (const Key key : {Key::Enter, Key::Space}) {
      // Enter may also answer a question, so it is tested only where it should go on.
      if (key == Key::Enter && (expected == goesOn.end() || !expected->second)) continue;
      ann.client().scene().popups().closeAllPopups();
      ann.run(0.5);
      const moments::Moment* moment = moments::find(info->name);
      moments::open(ann, *info, moment);
      // Some popups take keys only after they can have been seen.
      ann.run(4);
      const Value goods = ann.player().at("player.bag");
      const bool opened = currentView() == info->name;
      ann.client().stage().key(key);
      ann.run(1);
      if (expected != goesOn.end())
        EXPECT_TRUE(opened && (currentView() != info->name) == expected->second) << info->name;
      for (const auto& [id, held] : goods.members())
        EXPECT_GE(ann.player().at("player.bag")[id]["count"].number(), held["count"].number()) << info->name << id;
      if (moment && moment->leave) moment->leave(ann);
    }
    if (expected != goesOn.end()) goesOn.erase(expected);
  }
  EXPECT_TRUE(goesOn.empty()) << "no view " << goesOn.begin()->first;
  Log::setSink({});
}

}  // namespace
}  // namespace qel
