#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "support/LayoutFaults.h"
#include "support/TestClient.h"

namespace qel {

/// Nothing on the screen is cut off, and every button can be reached. QEL_PICTURES=folder writes what it looks like.
inline void look(TestClient& client, const std::string& name) {
  QelSceneMediator& scene = client.client().scene();
  Node& view = scene.popups().top() ? scene.popups().top()->view() : scene.topView()->view();
  for (const std::string& fault : findLayoutFaults(view)) ADD_FAILURE() << name << ": " << fault;
  if (!std::getenv("QEL_PICTURES")) return;
  client.run(1);
  client.shot(name);
}

}  // namespace qel
