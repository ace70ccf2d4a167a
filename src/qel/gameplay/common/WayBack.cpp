/*
 * Leaves a view by dismissing it if another view is stacked or a breadcrumb is left, and otherwise
 * switches the scene to a given route.
 */
#include "qel/gameplay/common/WayBack.h"

#include "qel/base/Breadcrumbs.h"
#include "qel/base/Client.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"

namespace qel {

void goBack(QelAreaViewMediator& view, const Route& host) {
  QelSceneMediator& scene = view.client().scene();
  const bool known = scene.getViewStackSize() > 1 || !view.client().get<Breadcrumbs>().empty();
  known ? view.dismiss() : scene.switchView(host);
}

}  // namespace qel
