#include "qel/base/CommonViews.h"

#include "qel/base/AlertMediator.h"
#include "qel/base/GetRewardMediator.h"
#include "qel/base/ItemTipsMediator.h"
#include "qel/base/LoadingMediator.h"
#include "qel/base/PushSystem.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/RewardBoxMediator.h"
#include "qel/base/SourceMediator.h"
#include "qel/base/ViewRegistry.h"

namespace qel {

namespace {

class MainScene : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  std::string getDefaultMusicId() const override { return "Mus_home"; }
  void enterScene(const Route& first) override { first.view.empty() ? onEmpty() : pushView(first); }
  void onEmpty() override {
    if (client().views().find("homeView")) pushView({"homeView", {}, {}, {}});
  }
};

}  // namespace

void registerCommonViews(Client& client) {
  client.startWith<PushSystem>();
  client.startWith<ResetSystem>();
  ViewRegistry& views = client.views();
  views.addScene<MainScene>("mainScene");
  views.add<AlertMediator>(kAlertView, "asset/ui/AlertView.csb",
                           {.title = "A word before you go",
                            .content = "Leave the stage now? The lamps stay lit, and everybody waits for you.",
                            .sureBtn = true,
                            .cancelBtn = true});
  views.add<LoadingMediator>(kLoadingView, "asset/ui/LoadingView.csb", {.loadingTask = {{}}, .minLoadingDuration = 1});
  views.add<RewardBoxMediator>(kRewardBoxView, "asset/ui/RewardBoxView.csb",
                               {.desc = "Play three shows before the lamp is filled.",
                                .rewards = {{.code = "IR_Diamond", .amount = 50},
                                            {.code = "IM_Cocoa2", .amount = 5},
                                            {.code = "IR_Gold", .amount = 20000}},
                                .state = RewardBox::State::kReady});
  views.add<ItemTipsMediator>(kItemTipsView, "asset/ui/ItemTipsView.csb", {.code = "IM_Cocoa2", .amount = 3});
  views.add<SourceMediator>(kSourceView, "asset/ui/SourceView.csb", {.id = "IM_Cocoa2", .needNum = 120});
  views.add<GetRewardMediator>(kGetRewardView, "asset/ui/GetRewardView.csb",
                               {.rewards = {{.code = "IR_Diamond", .amount = 120},
                                            {.code = "IM_Cocoa2", .amount = 15},
                                            {.code = "IM_QualityUp", .amount = 2, .isSurprise = true},
                                            {.code = "IR_Gold", .amount = 9000},
                                            {.code = "IM_FH002", .amount = 8},
                                            {.code = "IM_QS201"},
                                            {.code = "IR_Power", .amount = 20}}});
}

}  // namespace qel
