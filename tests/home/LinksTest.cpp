#include <gtest/gtest.h>

#include "common/Log.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "support/ExperiencedPlayer.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

/// Tables and news may contain links with missing or wrong parameters. No view may fail because of them.
TEST(Links, OpenEveryViewWithAnyParameters) {
  // The sink is shared by the whole process, so it is set back at the end of the test.
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  TestClient newcomer;
  ExperiencedPlayer experienced;
  for (TestClient* client : std::initializer_list<TestClient*>{&newcomer, &experienced}) {
    const Actor hand(client->client());
    for (const ViewInfo* info : notEmpty(client->client().views().all())) {
      // This view has nothing to show without a task.
      if (info->name == "loadingView") continue;
      for (const char* parameters : {"", "&id=nobody&heroId=nobody&pointId=nobody&tabType=99",
                                     "&tabType=-1&selectTab=-1&showType=-1&index=-1&equipIndex=-1&waveIndex=-1",
                                     "&activityId=Act_Meals&star=1000000000"}) {
        SCOPED_TRACE(info->name + parameters);
        // The expected answer depends on the view alone: areas and popups that are not locked
        // open, whatever the parameters are.
        const bool shows = (info->kind == ViewKind::Area || info->kind == ViewKind::Popup) &&
                           client->client().views().whyLocked(*info).empty();
        // An exception is recorded as a failure of this link, and the loop goes on with the
        // others.
        try {
          EXPECT_EQ(hand.openLink("view://" + info->name + "&viewType=push" + parameters), shows);
          client->run(1.2);
        } catch (const std::exception& error) {
          ADD_FAILURE() << error.what();
        }
        QelSceneMediator& scene = client->client().scene();
        // Popups go first, then the stack of views until it is empty, so that each link starts
        // from the same state.
        scene.popups().closeAllPopups();
        while (scene.getViewStackSize() > 0) {
          scene.topView()->dismiss();
          client->run(1);
        }
      }
    }
  }
  Log::setSink({});
}

TEST(Links, ShowATipWhenTheyLeadNowhere) {
  TestOptions options;
  options.client = [](Client& client) {
    ViewInfo& info = const_cast<ViewInfo&>(client.views().require("settingView"));
    info.unlock = "Arena_System";
  };
  TestClient client({}, options);
  const Actor hand(client.client());
  EXPECT_FALSE(hand.openLink("no link at all"));
  EXPECT_FALSE(client.shows("painted on"));
  for (const char* link : {"view://attic&viewType=push", "view://homeView&viewType=push&scene=attic",
                           "view://launchScene&viewType=push"}) {
    EXPECT_FALSE(hand.openLink(link)) << link;
    // The four seconds let the tip vanish, or the next link could pass with the old one.
    client.wait("painted on").run(4);
  }
  // This view exists but is locked, so the tip names the condition.
  EXPECT_FALSE(hand.openLink("view://settingView&viewType=popup"));
  client.wait("Reach level 11");
}

}  // namespace
}  // namespace qel
