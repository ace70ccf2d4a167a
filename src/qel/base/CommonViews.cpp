#include "qel/base/CommonViews.h"

#include "qel/base/AlertMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"

namespace qel {

namespace {

class MainScene : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  std::string getDefaultMusicId() const override { return "Mus_home"; }
};

}  // namespace

void registerCommonViews(Client& client) {
  ViewRegistry& views = client.views();
  views.addScene<MainScene>("mainScene");
  views.add<AlertMediator>(kAlertView, "asset/ui/AlertView.csb",
                           {.title = "A word before you go",
                            .content = "Leave the stage now? The lamps stay lit, and everybody waits for you.",
                            .sureBtn = true,
                            .cancelBtn = true});
}

}  // namespace qel
