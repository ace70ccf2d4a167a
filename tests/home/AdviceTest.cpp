#include "protocol/tower.h"
#include "qel/gameplay/strong/api.h"
#include "support/TestClient.h"

namespace qel {
namespace {

std::string recommended(TestClient& client) {
  std::string ids;
  for (const BeStrongItem& item : client.client().get<StrongSystem>().getShowRecommendItems())
    ids += item.getId() + " ";
  return ids;
}

TEST(Advice, SendsNobodyWhereNothingCanBeDone) {
  TestClient client{newPlayer().with("player.level", 60).with("player.develop.artifacts.Artifact_1.stage", 1)};
  EXPECT_EQ(recommended(client).find("List_Rec_Artifact"), std::string::npos) << "no Varnish";
  EXPECT_EQ(recommended(client).find("List_Rec_Bag"), std::string::npos) << "nothing to open";
  EXPECT_NE(recommended(client).find("List_Rec_Tower"), std::string::npos) << "today's climb";
  client.player().set("player.bag.IR_ArtiUp.count", 5000);
  client.player().set("player.bag.IR_Gold.count", 900000);
  client.player().set("player.bag.IM_BoxSnippetR.count", 1);
  client.run(1);
  EXPECT_NE(recommended(client).find("List_Rec_Artifact"), std::string::npos);
  EXPECT_NE(recommended(client).find("List_Rec_Bag"), std::string::npos);
  client.open("InfiniteTowerView").run(2).open("homeView").run(1);
  EXPECT_NE(recommended(client).find("List_Rec_Tower"), std::string::npos) << "it goes on";
  client.player().set("player.tower.gameInfo.status", protocol::tower::kAllFolded);
  client.run(1);
  EXPECT_EQ(recommended(client).find("List_Rec_Tower"), std::string::npos) << "nobody stands any more";
}

}  // namespace
}  // namespace qel
