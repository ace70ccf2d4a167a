/*
 * Ties the launch scene and its screens to the mediators that run them and to their layout files,
 * so that a screen can be opened by its key alone. LaunchSceneMediator relies on this for
 * kGameUpdateView, which it opens when its route names no view.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameupdate/GameUpdateMediator.h"
#include "qel/launch/LaunchSceneMediator.h"
#include "qel/launch/api.h"
#include "qel/launch/login/LoginAgreementMediator.h"
#include "qel/launch/login/LoginMediator.h"
#include "qel/launch/login/ServerAnnounceMediator.h"
#include "qel/launch/login/ServerListMediator.h"

namespace qel::features {

void launch(Client& client) {
  ViewRegistry& views = client.views();
  views.addScene<LaunchSceneMediator>("launchScene");
  views.add<GameUpdateMediator>(kGameUpdateView, "asset/ui/GameUpdateView.csb");
  views.add<LoginMediator>(kLoginView, "asset/ui/LoginView.csb");
  views.add<ServerListMediator>(kServerListView, "asset/ui/ServerListView.csb");
  views.add<ServerAnnounceMediator>(kServerAnnounceView, "asset/ui/ServerAnnounceView.csb");
  views.add<LoginAgreementMediator>(kLoginAgreementView, "asset/ui/LoginAgreementView.csb");
}

}  // namespace qel::features
