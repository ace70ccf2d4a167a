// The first visit to the hall, hand in hand.
#include <algorithm>
#include <set>

#include "campwar/SeatWarPlayer.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/home/api.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {
namespace {

// Plays the guide campWarGuide from the home screen through techs and armies by tapping wherever
// it points. The other guides are saved as done beforehand, so that none of them starts instead. A
// place leaves the list only when it is tapped while the guide is shown, so an empty list proves
// that the guide came by all of them in this order.
TEST(CampWarLesson, LeadsThroughTheHall) {
  TestClient player(seatedPlayer(), {.stories = true});
  player.clock().advance(36 * 3600);
  GuideAgent& guides = player.client().get<StoryDirector>().getGuideAgent();
  std::set<std::string> others;
  for (const std::string& id : testConfig().getKeysOfTable("Guide"))
    if (id != "campWarGuide") others.insert(id);
  guides.saveGuideStep({others.begin(), others.end()});
  player.open(kHomeView).run(2);
  for (int news = 0; news < 20 && !guides.isGuiding(); ++news) {
    player.client().scene().popups().closeAllPopups();
    player.run(2);
  }
  ASSERT_EQ(guides.getCurrentScriptName(), "campWarGuide");

  std::vector<std::string> places{"home.camp_btn",          "campwar_main.tech_btn",  "camp_tech.base_tech",
                                  "camp_tech_pop.levelUp_btn", "camp_tech_pop.back_btn", "camp_tech.back_btn",
                                  "campwar_main.team1_btn", "campwar_team.auto_btn",  "campwar_team.back_btn"};
  // The next place is taken from the back, so home.camp_btn has to be last.
  std::reverse(places.begin(), places.end());
  const GuideTargets& targets = player.client().guideTargets();
  for (int taps = 0; taps < 90 && guides.isGuiding(); ++taps) {
    player.run(1);
    seatWarPicture(player, ("lesson-" + std::to_string(100 + taps)).c_str());
    // The test for an empty list must come before find(), because back() of an empty vector is
    // undefined.
    const bool pointed = player.shows("guider") && !places.empty() && targets.find(places.back());
    player.hand().tap(pointed ? targets.find(places.back())->worldBounds().center() : Vec2{568, 20});
    if (pointed) places.pop_back();
  }
  EXPECT_FALSE(guides.isGuiding());
  EXPECT_TRUE(places.empty()) << "never came to " << places.back();
  EXPECT_EQ(player.viewName(), "campWarSingleMainView");
  EXPECT_EQ(player.client().get<CampWarSystem>().getCurrentCampWarGame().getMember().base, 1);
}

}  // namespace
}  // namespace qel
