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

/// Checks the layout of the view on top: no text may be cut off, and every button must be large enough to tap. With the
/// environment variable QEL_PICTURES=folder it also saves a picture there.
inline void checkLayout(TestClient& client, const std::string& name) {
  QelSceneMediator& scene = client.client().scene();
  Node& view = scene.popups().top() ? scene.popups().top()->view() : scene.topView()->view();
  for (const std::string& fault : findLayoutFaults(view)) ADD_FAILURE() << name << ": " << fault;
  if (!std::getenv("QEL_PICTURES")) return;
  client.run(1);
  client.savePictureIfWanted(name);
}

}  // namespace qel
