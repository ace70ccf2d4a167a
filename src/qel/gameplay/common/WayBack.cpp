#include "qel/gameplay/common/WayBack.h"

#include "qel/base/Client.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"

namespace qel {

void goBack(QelAreaViewMediator& view, const Route& host) {
  QelSceneMediator& scene = view.client().scene();
  scene.getViewStackSize() > 1 ? view.dismiss() : scene.switchView(host);
}

}  // namespace qel
