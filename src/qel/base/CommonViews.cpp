#include "qel/base/CommonViews.h"

#include "qel/base/AlertMediator.h"
#include "qel/base/LoadingMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ResetSystem.h"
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
  client.startWith<ResetSystem>();
  ViewRegistry& views = client.views();
  views.addScene<MainScene>("mainScene");
  views.add<AlertMediator>(kAlertView, "asset/ui/AlertView.csb",
                           {.title = "A word before you go",
                            .content = "Leave the stage now? The lamps stay lit, and everybody waits for you.",
                            .sureBtn = true,
                            .cancelBtn = true});
  views.add<LoadingMediator>(kLoadingView, "asset/ui/LoadingView.csb", {.loadingTask = {{}}, .minLoadingDuration = 1});
}

}  // namespace qel
