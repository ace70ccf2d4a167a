/*
 * Supplies the scene that shows the game's main views, and registers it together with the alert
 * and loading views. The scene and Breadcrumbs work as a pair: leaving the scene stores its view
 * stack as routes, and an emptied stack takes the next stored route, or home when none is left.
 */
#include "qel/base/CommonViews.h"

#include "qel/base/AlertMediator.h"
#include "qel/base/Breadcrumbs.h"
#include "qel/base/LoadingMediator.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/ViewRegistry.h"

namespace qel {

namespace {

class MainScene : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  std::string getDefaultMusicId() const override { return "Mus_home"; }
  void enterScene(const Route& first) override {
    const Route shown = first.view.empty() ? Route{kHome, {}, {}, {}} : first;
    // Happens before the view is pushed, so the trail is already cut when the view opens. A name
    // that the registry doesn't know is still cut from the trail, but pushes nothing.
    get<Breadcrumbs>().forgetFrom(shown.view);
    if (client().views().find(shown.view)) pushView(shown);
  }
  void onEmpty() override {
    const Route next = get<Breadcrumbs>().takeNext().value_or(Route{kHome, Payload::ofLink(Value::map()), {}, {}});
    if (client().views().find(next.view)) pushView(next);
  }
  void onRemove() override {
    // Remembers the way back. Views that need more data than their linkParameters() can't open, and are skipped on it.
    std::vector<Route> screens;
    // View indexes count from 1. The routes are collected before the base class's onRemove() runs.
    for (std::size_t i = 1; i <= getViewStackSize(); ++i) screens.push_back(routeTo(*getViewAtIndex(i)));
    get<Breadcrumbs>().addScreens(std::move(screens));
    QelSceneMediator::onRemove();
  }

 private:
  static constexpr const char* kHome = "homeView";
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
