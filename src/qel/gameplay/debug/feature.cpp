/*
 * Registers the debug popup and, when the client starts, lays the button that opens it over the
 * screens. One function decides whether the button is visible; it runs once at the start and again
 * after each EVT_VIEW_SHOWN.
 */
#include "engine/Layout.h"
#include "engine/Node.h"
#include "legs/GameConfigs.h"
#include "qel/base/Events.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/debug/view/DebugBoxMediator.h"

namespace qel {

void showDebugBox(Client& client) {
  client.views().add<DebugBoxMediator>(kDebugBoxView, "asset/ui/DebugBoxView.csb");
  client.atStart([](Client& started) {
    auto& box = started.get<DebugBox>();
    Node& handle = addFilling(screenLayer(started, ScreenLayer::Toast), loadLayout("asset/ui/DebugBoxHandle.csb"));
    box.keep(
        handle.child("btn_debug").tapped().connect([&box] { box.popup(kDebugBoxView, {}, {}, {.overAll = true}); }));
    const auto updateVisibility = [&started, &handle] {
      const Value& wanted = started.world().get<GameConfigs>()["openDebugBox"];
      // Only an explicit false hides the button; a missing value or one of another type leaves it
      // visible.
      handle.setVisible(!wanted.isBool() || wanted.boolean());
    };
    box.mapEvent(EVT_VIEW_SHOWN, [updateVisibility](const ViewShown&) { updateVisibility(); });
    updateVisibility();
  });
}

namespace features {

// Empty, because only clients of developers have the debug box. They call showDebugBox().
void debug(Client&) {}

}  // namespace features
}  // namespace qel
